#pragma once

namespace brigade::physics
{

/// Sets a flag and gives it another value at the end, however that comes.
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
