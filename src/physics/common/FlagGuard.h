#pragma once

namespace brigade::physics
{

/// Sets a flag for a scope and gives it another value at the end, also when an exception passes.
class FlagGuard
{
public:
    FlagGuard(bool& flag, bool during, bool after) : mFlag(flag), mAfter(after) { mFlag = during; }
    ~FlagGuard() { mFlag = mAfter; }
    FlagGuard(const FlagGuard&) = delete;
    FlagGuard& operator=(const FlagGuard&) = delete;

private:
    bool& mFlag;
    bool mAfter;
};

} // namespace brigade::physics
