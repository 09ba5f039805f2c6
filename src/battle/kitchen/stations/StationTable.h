#pragma once

#include "battle/kitchen/Station.h"

namespace brigade
{

/// A table that every team may use, whichever it was placed for.
class StationTable final : public Station
{
public:
    StationTable() : Station(ContainerType::Table, InteractiveAuthority::All) {}

    Team GetVirtualTeam() const override { return Team::NoTeam; }
};

} // namespace brigade
