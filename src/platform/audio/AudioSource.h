#pragma once

#include "platform/audio/AudioClip.h"
#include "platform/audio/AudioMixer.h"
#include "platform/scene/Component.h"

#include <memory>

namespace brigade
{

/// Plays one clip at a time. Its position follows the clock, so it behaves the same headless. That is real time and not
/// the frame's: a slow frame may begin long before its sounds.
class AudioSource : public Component
{
public:
    const std::shared_ptr<AudioClip>& Clip() const { return mClip; }

    /// A new clip ends the one that plays.
    void SetClip(std::shared_ptr<AudioClip> clip);

    bool Loops() const { return mLoop; }
    void SetLoop(bool loop) { mLoop = loop; }

    /// From 0 to 1.
    float Volume() const { return mVolume; }
    void SetVolume(float volume);

    /// The group whose volume counts too; none leaves the source alone.
    const std::shared_ptr<const AudioMixerGroup>& OutputGroup() const { return mGroup; }
    void SetOutputGroup(std::shared_ptr<const AudioMixerGroup> group);

    /// Plays the clip from its beginning.
    void Play();
    void Stop();

    /// A paused source is not playing; UnPause goes on where it was.
    void Pause();
    void UnPause();
    bool IsPlaying() const;

    /// The effective volume, from 0 to 1; 0 without an active listener.
    float Loudness() const;

protected:
    void OnDisable() override { Stop(); }

private:
    enum class State
    {
        Stopped,
        Playing,
        Paused
    };

    /// Seconds of the clip that have been played.
    double Played() const;

    std::shared_ptr<AudioClip> mClip;
    std::shared_ptr<const AudioMixerGroup> mGroup;
    float mVolume = 1;
    bool mLoop = false;
    State mState = State::Stopped;
    double mStartedAt = 0; ///< in real time; for a paused source, seconds played
};

} // namespace brigade
