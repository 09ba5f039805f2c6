/*
 * Runs a timeline by stepping the started clips to the frame's time. LateUpdate walks the cues by
 * their start and brings the running clips to a cue's moment before it begins that cue. Clip
 * events may call Stop or Play in the middle of this, so the loops read the shared state anew at
 * each step.
 */
#include "platform/animation/TimelinePlayer.h"

#include "core/Clock.h"
#include "platform/animation/ClipPlayback.h"
#include "platform/render/Camera.h"
#include "platform/scene/Fields.h"

#include <algorithm>

namespace brigade
{

void TimelinePlayer::Cue::Describe(Fields& fields)
{
    fields("start", start);
    fields("target", target);
    fields("onMainCamera", onMainCamera);
    fields("clip", clip);
}

void TimelinePlayer::Play()
{
    Stop();
    // Cues with the same start keep their listed order, and mNextCue counts on the sorting.
    std::ranges::stable_sort(cues, {}, &Cue::start);
    mIsPlaying = true;
}

void TimelinePlayer::Stop()
{
    mIsPlaying = false;
    mNextCue = 0;
    mTime = 0;

    // The latest first: each puts back what it found.
    const auto started = std::exchange(mStarted, {});
    for (auto latest = started.rbegin(); latest != started.rend(); ++latest)
        latest->playback->Release();
}

void TimelinePlayer::Describe(Fields& fields)
{
    fields("cues", cues);
}

void TimelinePlayer::LateUpdate()
{
    if (!mIsPlaying)
        return;
    mTime += Clock::DeltaTime();

    // A cue finds its object as it is at the cue's own time, whatever the frame rate.
    while (mIsPlaying && mNextCue < cues.size() && cues[mNextCue].start <= mTime)
    {
        const Cue cue = cues[mNextCue++];
        // With a cue at 1.0 and a frame from 0.9 to 1.1, the others go to 1.0 first, and the new
        // clip then gets 0.1.
        AdvanceTo(cue.start);
        // The index was just raised, so zero means that an event has stopped or restarted the
        // timeline, and this cue is void.
        if (mNextCue > 0)
            Begin(cue);
    }
    if (!AdvanceTo(mTime) && mNextCue == cues.size())
        mIsPlaying = false;
}

void TimelinePlayer::Begin(const Cue& cue)
{
    const Camera* const camera = cue.onMainCamera ? Camera::Main() : nullptr;
    if (!cue.clip || (cue.onMainCamera && !camera))
        return;
    SceneObject& animated = camera ? camera->Object() : cue.target ? *cue.target : Object();
    mStarted.push_back({cue.start, std::make_shared<ClipPlayback>(cue.clip, animated)});
}

bool TimelinePlayer::AdvanceTo(double time)
{
    bool goesOn = false;
    for (std::size_t i = 0; i < mStarted.size(); ++i)
    {
        const auto [start, playback] = mStarted[i];
        if (!playback->IsFinished())
            playback->AdvanceTo(time - start);
        goesOn |= !playback->IsFinished();
    }
    return goesOn;
}

} // namespace brigade
