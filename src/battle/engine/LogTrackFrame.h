#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace brigade
{

/// What the trace recorded during one step.
struct LogTrackFrame
{
    int32_t frameIndex = 0;           ///< 0 for the battle's set-up, then the step
    uint64_t hash = 0;                ///< the state hash when the record was closed; 0 while it is open
    std::vector<uint16_t> ids;        ///< in the order of logging
    std::vector<int64_t> args;        ///< the arguments of all ids, one after the other
    std::vector<std::string> luaLogs; ///< the texts that scripts logged
    std::string result;               ///< the serialized battle statistics, if they were made in this step
};

} // namespace brigade
