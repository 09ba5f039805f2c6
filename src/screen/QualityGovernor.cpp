#include "screen/QualityGovernor.h"

#include <algorithm>
#include <utility>

namespace brigade
{

void QualityGovernor::Report(double seconds, int best)
{
    mLevel = std::max(mLevel, best);
    mTimes[mCount++] = seconds;
    if (mCount < mTimes.size())
        return;
    mCount = 0;
    std::ranges::sort(mTimes);
    const double median = mTimes[mTimes.size() / 2];

    // An attempt that fails has the next one wait longer, so that the picture does not flicker between two levels.
    constexpr int Longest = 256;
    if (mTrialRounds > 0 && --mTrialRounds == 0)
        mPatience = 1;

    // The steps are small, but for the anti-aliasing, which costs at least as much as all the rest.
    const double easy = mLevel == 1 ? Budget / 2 : Budget;
    mEasyRounds = median < easy ? mEasyRounds + 1 : 0;
    if (median > Budget && mLevel + 1 < std::ssize(Levels))
    {
        ++mLevel;
        if (std::exchange(mTrialRounds, 0) > 0)
            mPatience = std::min(mPatience * 4, Longest);
    }
    else if (mEasyRounds >= mPatience && mLevel > best)
    {
        --mLevel;
        mEasyRounds = 0;
        mTrialRounds = Longest;
    }
}

} // namespace brigade
