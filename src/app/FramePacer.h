#pragma once

#include <chrono>

namespace brigade
{

/// Spreads the pictures evenly over time, and runs further frames between them while work is pending.
class FramePacer
{
public:
    using Clock = std::chrono::steady_clock;

    explicit FramePacer(Clock::time_point now) : mNextPicture(now) {}

    /// Whether a picture follows the frame that has just run.
    bool IsPictureDue(Clock::time_point now, bool hasWork) const { return !hasWork || now >= mNextPicture; }

    /// When the next frame begins after one without a picture.
    static Clock::time_point AfterFrame(Clock::time_point start);

    /// When the next frame begins after a picture that is now done.
    Clock::time_point AfterPicture(Clock::time_point now, bool hasWork);

private:
    Clock::time_point mNextPicture;
};

} // namespace brigade
