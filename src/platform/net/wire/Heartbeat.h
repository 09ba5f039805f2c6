#pragma once

#include "platform/net/wire/RoundTrip.h"

namespace brigade
{

/// When to ping on one route, and what the answers say of it. An unanswered ping is repeated quickly, so that a dead
/// route is soon told from an unlucky one.
class Heartbeat
{
public:
    /// The route is dead when `maxUnanswered` pings, `retryMs` apart, have had their time.
    Heartbeat(int retryMs, int maxUnanswered) : mRetryMs(retryMs), mMaxUnanswered(maxUnanswered) {}

    /// Whether a ping is to be sent now. With `isInDoubt` it does not wait for the interval.
    bool Beat(int64_t now, int intervalMs, bool isInDoubt)
    {
        const bool isHurried = (isInDoubt || mUnanswered > 0) && !IsDead();
        if (mSentAt && now - *mSentAt < (isHurried ? mRetryMs : intervalMs))
            return false;
        mSentAt = now;
        ++mUnanswered;
        return true;
    }

    /// Has the next Beat send.
    void Hurry() { mSentAt.reset(); }

    /// Something has shown that the route works.
    void OnAlive() { mUnanswered = 0; }

    int Unanswered() const { return mUnanswered; }
    bool IsDead() const { return mUnanswered > mMaxUnanswered; }

    RoundTrip roundTrip;

private:
    int mRetryMs;
    int mMaxUnanswered;
    int mUnanswered = 0;
    std::optional<int64_t> mSentAt;
};

} // namespace brigade
