#pragma once

#include <cinttypes>
#include <cstdint>
#include <cstdio>
#include <cstring>
#include <type_traits>

namespace brigade
{

/// Folds everything a program computes into one number that every compiler and processor must reach.
class Digest
{
public:
    /// Takes numbers and structures of them, as long as no byte of them is padding.
    template <class... Values>
    void Add(const Values&... values)
    {
        (AddOne(values), ...);
    }

    bool operator==(const Digest&) const = default;

    /// The line that tests/golden/check and the tests look for.
    void Print() const { std::printf("%016" PRIx64 "\n", mState); }

private:
    template <class Value>
    void AddOne(const Value& value)
    {
        static_assert(std::has_unique_object_representations_v<Value>);
        for (size_t offset = 0; offset < sizeof(Value); offset += 8)
        {
            uint64_t word = 0;
            std::memcpy(&word, reinterpret_cast<const char*>(&value) + offset,
                        sizeof(Value) - offset < 8 ? sizeof(Value) - offset : 8);
            mState = (mState ^ word) * 0x9E3779B97F4A7C15;
            mState ^= mState >> 32;
        }
    }

    uint64_t mState = 0xCBF29CE484222325;
};

} // namespace brigade
