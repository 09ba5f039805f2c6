#pragma once

#include "platform/scene/SceneObject.h"

#include <memory>
#include <vector>

namespace brigade
{

class AnimationClip;
class ClipPlayback;

/// Plays a prepared sequence of clips on the objects of a scene. Each starts from the pose that its object is in, and
/// its last pose stays until the timeline is stopped.
class TimelinePlayer : public Component
{
public:
    struct Cue
    {
        float start = 0;            ///< in seconds
        Handle<SceneObject> target; ///< the player's own object when there is none
        bool onMainCamera = false;  ///< in place of a target
        std::shared_ptr<AnimationClip> clip;

        void Describe(Fields& fields);
    };

    std::vector<Cue> cues;

    /// Plays from the start.
    void Play();

    /// Puts everything back as it was found.
    void Stop();

    /// Until the last clip has ended.
    bool IsPlaying() const { return mIsPlaying; }

protected:
    void Describe(Fields& fields) override;
    void OnDisable() override { Stop(); }
    void LateUpdate() override;

private:
    struct Started
    {
        float start;
        std::shared_ptr<ClipPlayback> playback; ///< shared with a running update, whose events may stop the timeline
    };

    void Begin(const Cue& cue);

    /// Brings the started clips to a time. Whether any of them goes on.
    bool AdvanceTo(double time);

    std::vector<Started> mStarted;
    std::size_t mNextCue = 0;
    double mTime = 0;
    bool mIsPlaying = false;
};

} // namespace brigade
