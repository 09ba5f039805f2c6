#pragma once

#include "fixedpoint/FPQuaternion.h"

#include <ostream>

namespace brigade
{

/// The number with these 64 bits.
constexpr FP Raw(int64_t raw)
{
    return FP::FromRaw(raw);
}

// What a failed test shows of a value.

inline void PrintTo(FP value, std::ostream* out)
{
    *out << value.ToString() << " [raw " << std::hex << std::showbase << value.RawValue() << std::dec << "]";
}

inline void PrintTo(FPVector2 value, std::ostream* out)
{
    PrintTo(value.X, out);
    PrintTo(value.Y, &(*out << ", "));
}

inline void PrintTo(FPVector value, std::ostream* out)
{
    PrintTo(value.ToXY(), out);
    PrintTo(value.Z, &(*out << ", "));
}

inline void PrintTo(FPQuaternion value, std::ostream* out)
{
    PrintTo(FPVector(value.X, value.Y, value.Z), out);
    PrintTo(value.W, &(*out << ", "));
}

/// Matrices, transforms and the like.
template <class T>
requires requires(const T& value)
{
    value.ToString();
}
void PrintTo(const T& value, std::ostream* out)
{
    *out << value.ToString();
}

} // namespace brigade
