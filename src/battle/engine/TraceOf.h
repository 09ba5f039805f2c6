#pragma once

#include "battle/engine/TraceId.h"
#include "fixedpoint/FPVector.h"

#include <concepts>
#include <initializer_list>
#include <string_view>

namespace brigade
{

/// How TraceIds.inc marks the type of a trace's argument. Integers have no mark.
template <class T>
inline constexpr std::string_view TraceMark = std::same_as<T, FP>         ? "FP"
                                              : std::same_as<T, FPVector> ? "FPVector"
                                                                          : "";

/// Whether the row of an id names arguments of these types.
consteval bool IsTraceOf(TraceId id, std::initializer_list<std::string_view> marks)
{
    std::string_view row;
    switch (id)
    {
#define TRACE(name, number, ...)                                                                                       \
    case TraceId::name:                                                                                                \
        row = #__VA_ARGS__;                                                                                            \
        break;
#include "battle/engine/TraceIds.inc"
#undef TRACE
    }

    for (const std::string_view mark : marks)
    {
        const size_t comma = row.find(", ");
        const std::string_view argument = row.substr(0, comma);
        const std::string_view type = argument.substr(0, argument.find(' '));
        if (argument.empty() || mark != (type == "FP" || type == "FPVector" ? type : ""))
            return false;
        row = comma == row.npos ? "" : row.substr(comma + 2);
    }
    return row.empty();
}

/// A trace id that is logged with arguments of these types. One that TraceIds.inc describes otherwise does not compile.
template <class... Arguments>
class TraceOf
{
public:
    consteval TraceOf(TraceId id) : mId(id)
    {
        if (!IsTraceOf(id, {TraceMark<Arguments>...}))
            throw "TraceIds.inc names other arguments for this id";
    }

    constexpr operator TraceId() const { return mId; }

private:
    TraceId mId;
};

} // namespace brigade
