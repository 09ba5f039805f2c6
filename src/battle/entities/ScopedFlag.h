#pragma once

#include <utility>

namespace brigade
{

/// Sets a flag while it lives, and restores it also when a callback throws.
class ScopedFlag
{
public:
    explicit ScopedFlag(bool& flag) : mFlag(flag), mBefore(std::exchange(flag, true)) {}
    ~ScopedFlag() { mFlag = mBefore; }
    ScopedFlag(const ScopedFlag&) = delete;
    ScopedFlag& operator=(const ScopedFlag&) = delete;

private:
    bool& mFlag;
    bool mBefore;
};

} // namespace brigade
