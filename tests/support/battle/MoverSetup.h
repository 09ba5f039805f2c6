#pragma once

#include "support/battle/Kitchen.h"

#include <fmt/format.h>
#include <initializer_list>

#include "PB_MapStationData.pb.h"

namespace brigade
{

/// A row for Kitchen that gives a mover of a stage its timetable.
inline std::pair<std::string, std::string> Timetable(const std::string& mover, const std::string& periods,
                                                     const std::string& durations, int id = 90,
                                                     int stage = Stages::ScoreRace)
{
    return {"move_object_config", fmt::format("id: {} battle_info_id: {} object_name: '{}' move_time_period: '{}' "
                                              "path_using_time: '{}'",
                                              id, stage, mover, periods, durations)};
}

/// Makes each path of a platform lead straight up or down, from one of these heights to the next, in tenths. The floors
/// of the map are around it.
inline void MakeLift(PB_MapStationData::PB_MapStations& map, const std::string& key, std::initializer_list<int> heights)
{
    for (auto& mover : *map.mutable_movedatalist())
    {
        if (mover.key() != key)
            continue;
        for (int i = 0; i < mover.path_size(); ++i)
        {
            auto& path = *mover.mutable_path(i);
            path.mutable_points(0)->set_y(heights.begin()[i]);
            path.mutable_points(1)->set_y(heights.begin()[i + 1]);
            path.set_pathlengths(0, 10);
        }
        for (const auto& item : map.items())
            if (item.key().starts_with("floor"))
                mover.add_aroundkeys(item.key());
    }
}

} // namespace brigade
