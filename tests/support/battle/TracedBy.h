#pragma once

#include "battle/engine/EvolutionManager.h"

#include <ostream>
#include <vector>

namespace brigade
{

/// Failures tell an id by its name.
inline std::ostream& operator<<(std::ostream& out, TraceId id)
{
    return out << NameOf(id);
}

/// The trace ids of a record, or of its end.
inline std::vector<TraceId> TracesOf(const LogTrackFrame& record, std::ptrdiff_t first = 0)
{
    std::vector<TraceId> traces;
    for (const uint16_t id : std::span(record.ids).subspan(first))
        traces.push_back(TraceId{id});
    return traces;
}

/// The trace ids that an action logs, in order. It must not run a step.
template <class Action>
std::vector<TraceId> TracedBy(const Action& action)
{
    const LogTrackFrame& record = *EvolutionManager::CurrLogTrackFrame();
    const auto before = std::ssize(record.ids);
    action();
    return TracesOf(record, before);
}

} // namespace brigade
