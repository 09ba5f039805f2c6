/*
 * Plays a clip and tells its position from the clock alone, without asking the mixer. Play, Pause,
 * UnPause and Stop change mState and pass the command on to AudioOutput. A clip that runs out
 * leaves the state at Playing; only IsPlaying, which compares the time with the length, tells that
 * it is over.
 */
#include "platform/audio/AudioSource.h"

#include "core/Clock.h"
#include "platform/audio/AudioListener.h"
#include "platform/audio/AudioOutput.h"

#include <algorithm>

namespace brigade
{

void AudioSource::SetClip(std::shared_ptr<AudioClip> clip)
{
    if (clip == mClip)
        return;
    Stop();
    mClip = std::move(clip);
}

void AudioSource::SetVolume(float volume)
{
    // NaN is silence too.
    mVolume = volume > 0 ? std::min(volume, 1.0f) : 0;
    AudioOutput::Open()->UpdateVolumes();
}

void AudioSource::SetOutputGroup(std::shared_ptr<const AudioMixerGroup> group)
{
    mGroup = std::move(group);
    AudioOutput::Open()->UpdateVolumes();
}

void AudioSource::Play()
{
    Stop();
    if (!mClip || !IsActiveAndEnabled())
        return;
    mState = State::Playing;
    mStartedAt = Clock::RealTime();
    AudioOutput::Open()->Play(*this, *mClip->mSamples, mLoop);
}

void AudioSource::Stop()
{
    if (mState == State::Stopped)
        return;
    mState = State::Stopped;
    AudioOutput::Open()->Stop(*this);
}

void AudioSource::Pause()
{
    if (!IsPlaying())
        return;
    // From here mStartedAt holds the seconds played, and UnPause turns it back into a start time.
    // Started at 100 and paused at 103, it is 3; resumed at 110, it becomes 107, so Played goes on
    // from 3.
    mStartedAt = Played();
    mState = State::Paused;
    AudioOutput::Open()->SetPaused(*this, true);
}

void AudioSource::UnPause()
{
    if (mState != State::Paused)
        return;
    mState = State::Playing;
    mStartedAt = Clock::RealTime() - mStartedAt;
    AudioOutput::Open()->SetPaused(*this, false);
}

bool AudioSource::IsPlaying() const
{
    // There is a clip while the state is Playing, since Play does not start without one and
    // SetClip stops first.
    return mState == State::Playing && (mLoop || Played() < mClip->Length());
}

float AudioSource::Loudness() const
{
    return AudioListener::HasActiveListener() ? mVolume * (mGroup ? mGroup->Gain() : 1) : 0;
}

double AudioSource::Played() const
{
    return Clock::RealTime() - mStartedAt;
}

} // namespace brigade
