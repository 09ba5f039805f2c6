#pragma once

#include "battle/kitchen/Station.h"

namespace brigade
{

/// A station that a script has made. It has no place on the map to return to, so its death is final.
class StationCustom final : public Station
{
public:
    StationCustom() : Station(ContainerType::StationCustom) {}

    void Release() override;
    void OnDeath(DeathTriggerType) override { Release(); }
};

} // namespace brigade
