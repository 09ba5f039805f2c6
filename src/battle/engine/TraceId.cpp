/*
 * Finds the name of a trace id by a switch whose cases are generated from TraceIds.inc, so a new
 * row needs no change here.
 */
#include "battle/engine/TraceId.h"

namespace brigade
{

std::string_view NameOf(TraceId id)
{
    switch (id)
    {
#define TRACE(name, number, ...)                                                                                       \
    case TraceId::name:                                                                                                \
        return #name;
#include "battle/engine/TraceIds.inc"
#undef TRACE
    }
    // For numbers without a row.
    return "a script's id";
}

} // namespace brigade
