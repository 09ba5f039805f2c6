#pragma once

#include "platform/scene/Handle.h"
#include "platform/scene/Transform.h"

#include <vector>

namespace brigade
{

/// Carries a camera along a spline through points in the world; each stretch between two takes the same time.
class CameraPath : public Component
{
public:
    struct Point
    {
        Vector3 position;
        Quaternion rotation; ///< written as degrees

        void Describe(Fields& fields);
    };

    std::vector<Point> points;
    Handle<Transform> target; ///< what is carried; the main camera when there is none

    /// Starts at the first point and arrives at the last after so many seconds.
    void Play(float seconds);
    void Pause() { mIsPaused = true; }
    void Resume() { mIsPaused = false; }

    /// Leaves the camera where it is; the progress is 0 again.
    void Stop();

    bool IsPlaying() const { return mIsUnderWay && !mIsPaused; }

    /// From 0 to 1; it stays 1 after the arrival.
    float Progress() const { return mProgress; }

    /// The placement at a progress; the path must have a point.
    Point Evaluate(float progress) const;

protected:
    void Describe(Fields& fields) override;
    void LateUpdate() override;

private:
    float mSeconds = 0;
    float mProgress = 0;
    bool mIsUnderWay = false;
    bool mIsPaused = false;
};

} // namespace brigade
