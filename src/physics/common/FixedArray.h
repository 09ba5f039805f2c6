#pragma once

#include <array>
#include <stdexcept>
#include <string>

namespace brigade::physics
{

/// An array whose length is part of its type and whose index is always checked.
template <typename T, int N>
struct FixedArray
{
    static constexpr int Length = N;

    std::array<T, N> values{};

    constexpr T& operator[](int index) { return values[Check(index)]; }
    constexpr const T& operator[](int index) const { return values[Check(index)]; }

private:
    static constexpr unsigned Check(int index)
    {
        if (index < 0 || index >= N) [[unlikely]]
            throw std::out_of_range("FixedArray" + std::to_string(N) + "'s index can't be " + std::to_string(index));
        return static_cast<unsigned>(index);
    }
};

} // namespace brigade::physics
