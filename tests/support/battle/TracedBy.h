#pragma once

#include "battle/engine/EvolutionManager.h"

#include <vector>

namespace brigade
{

/// The trace ids that an action logs, in order. It must not run a step.
template <class Action>
std::vector<int> TracedBy(const Action& action)
{
    const std::vector<uint16_t>& ids = EvolutionManager::CurrLogTrackFrame()->ids;
    const auto before = std::ssize(ids);
    action();
    return {ids.begin() + before, ids.end()};
}

} // namespace brigade
