#include "screen/QualityGovernor.h"

#include <algorithm>

namespace brigade
{

void QualityGovernor::Report(double seconds)
{
    mTimes[mCount++] = seconds;
    if (mCount < mTimes.size())
        return;
    mCount = 0;
    std::ranges::sort(mTimes);
    const double median = mTimes[mTimes.size() / 2];

    mEasyRounds = median < Budget / 2 ? mEasyRounds + 1 : 0;
    if (median > Budget && mLevel + 1 < std::ssize(Levels))
    {
        // Each attempt waits longer than the last, so that the picture does not flicker between two levels.
        constexpr int MostPatience = 512;
        ++mLevel;
        mPatience = std::min(mPatience * 2, MostPatience);
    }
    else if (mEasyRounds >= mPatience && mLevel > 0)
    {
        --mLevel;
        mEasyRounds = 0;
    }
}

} // namespace brigade
