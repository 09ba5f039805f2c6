/*
 * Plays a single clip by adding up scaled frame time and handing the sum to a ClipPlayback, which
 * Play makes when there is none and SetClip releases. Play and Update each hold their own
 * reference while they advance it, because an event on the way may replace the playback.
 */
#include "platform/animation/Animation.h"

#include "core/Clock.h"
#include "platform/animation/ClipPlayback.h"
#include "platform/scene/Fields.h"

namespace brigade
{

void Animation::SetClip(std::shared_ptr<AnimationClip> clip)
{
    Stop();
    mClip = std::move(clip);
    if (const auto playback = std::exchange(mPlayback, nullptr))
        playback->Release();
}

float Animation::Length() const
{
    return mClip ? mClip->Length() : 0;
}

void Animation::Play()
{
    if (!mClip)
        return;
    if (!mPlayback)
        mPlayback = std::make_shared<ClipPlayback>(mClip, Object());
    mIsPlaying = true;
    mTime = 0;
    const auto playback = mPlayback;
    playback->Rewind();
    playback->AdvanceTo(0);
}

void Animation::Describe(Fields& fields)
{
    fields("clip", mClip);
    fields("playAutomatically", playAutomatically);
}

void Animation::OnEnable()
{
    if (playAutomatically)
        Play();
}

void Animation::Update()
{
    if (!mIsPlaying || speed <= 0)
        return;
    const auto playback = mPlayback;
    playback->AdvanceTo(mTime += Clock::DeltaTime() * speed);
    // An event may have changed the clip meanwhile, and then the old playback must not stop the
    // new one.
    if (playback == mPlayback && playback->IsFinished())
        Stop();
}

} // namespace brigade
