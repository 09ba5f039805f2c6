#pragma once

#include "battle/kitchen/Station.h"

namespace brigade
{

/// The invisible body that carries several stations along a mover's path.
class StationGroup final : public Station
{
public:
    StationGroup() : Station(ContainerType::StationGroup) {}

    /// It has no view to tell.
    void OnPositionUpdateCallBack(FPVector, FP) override {}
};

} // namespace brigade
