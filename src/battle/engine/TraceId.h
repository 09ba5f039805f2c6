#pragma once

#include <cstdint>
#include <string_view>

namespace brigade
{

/// What a trace record is about. The numbers feed the state hash: they never change.
enum class TraceId : uint16_t
{
#define TRACE(name, number, ...) name = number,
#include "battle/engine/TraceIds.inc"
#undef TRACE
};

/// The name of an id, for the log.
std::string_view NameOf(TraceId id);

} // namespace brigade
