#pragma once

#include "battle/entities/food/FoodCreatorConfig.h"

#include <optional>
#include <utility>

namespace brigade
{

class AbstractMoveable;
class Station;

/// What serving windows, flowerpots, lucky cats and slot machines make out of nothing.
class Produce
{
public:
    /// The stage's food list for a station, if it has one.
    static std::optional<FoodCreatorConfig> ListOf(const Station& station);
    /// The same for a station that cannot do without: a missing list is logged.
    static std::optional<FoodCreatorConfig> RequiredListOf(const Station& station);

    /// How many of a list's intervals fit into a time, and what is left over; none fit when the interval is 0.
    static std::pair<int, int> IntervalsIn(int milliseconds, const FoodCreatorConfig& list);

    /// Puts a new item on a station. An id above 10000 names an element model, which may come on a plate; a smaller
    /// one names an element.
    static void PutOn(Station& target, int id);

private:
    static AbstractMoveable* Make(int id);
};

} // namespace brigade
