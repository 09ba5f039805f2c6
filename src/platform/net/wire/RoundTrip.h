#pragma once

#include <cmath>
#include <cstdint>
#include <optional>

namespace brigade
{

/// The smoothed round-trip time and its mean deviation, in milliseconds, as TCP estimates them. Both are 0 at first.
class RoundTrip
{
public:
    /// The age of a time stamp that the other side has echoed; nothing for one that cannot have been ours.
    static std::optional<int> Since(uint32_t stamp, int64_t now)
    {
        constexpr uint32_t MaxAge = 60'000;
        const uint32_t age = static_cast<uint32_t>(now) - stamp;
        return age <= MaxAge ? std::optional<int>(age) : std::nullopt;
    }

    void Add(int sample)
    {
        if (mIsMeasured)
        {
            mDeviation += (std::abs(sample - mSmoothed) - mDeviation) / 4;
            mSmoothed += (sample - mSmoothed) / 8;
        }
        else
            mSmoothed = sample;
        mLatest = sample;
        mIsMeasured = true;
    }

    bool IsMeasured() const { return mIsMeasured; }
    int Latest() const { return mLatest; }
    int Smoothed() const { return std::lround(mSmoothed); }
    int Deviation() const { return std::lround(mDeviation); }

private:
    bool mIsMeasured = false;
    int mLatest = 0;
    float mSmoothed = 0;
    float mDeviation = 0;
};

} // namespace brigade
