#pragma once

#include "battle/kitchen/Station.h"

namespace brigade
{

/// Stacks plates, as long as the top one is empty.
class StationPlateTable final : public Station
{
public:
    StationPlateTable() : Station(ContainerType::PlateTable) {}

    bool CheckMultiContainer() const override { return !HasFilledContainerOnTop(); }
};

} // namespace brigade
