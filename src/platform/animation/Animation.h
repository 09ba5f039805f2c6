#pragma once

#include "platform/scene/Component.h"

#include <memory>

namespace brigade
{

class AnimationClip;
class ClipPlayback;

/// Plays one clip on a scene object.
class Animation : public Component
{
public:
    bool playAutomatically = true; ///< from the start, each time it is enabled
    float speed = 1;               ///< 0 holds it still; nothing plays backwards

    /// Stops the clip before and puts the object back to rest.
    void SetClip(std::shared_ptr<AnimationClip> clip);

    /// Of the clip, in seconds; 0 without one.
    float Length() const;

    /// Plays from the start.
    void Play();

    /// Leaves the object as it is.
    void Stop() { mIsPlaying = false; }

    bool IsPlaying() const { return mIsPlaying; }

protected:
    void Describe(Fields& fields) override;
    void OnEnable() override;
    void Update() override;

private:
    std::shared_ptr<AnimationClip> mClip;
    std::shared_ptr<ClipPlayback> mPlayback; ///< shared with a running update, whose events may replace it
    double mTime = 0;
    bool mIsPlaying = false;
};

} // namespace brigade
