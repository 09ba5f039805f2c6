#pragma once

#include "framework/scene/RoutineTimer.h"
#include "platform/audio/AudioSource.h"
#include "platform/scene/SceneObject.h"

#include <functional>
#include <map>
#include <memory>

namespace brigade
{

/// Starts and ends the sound of a source, at once or fading. A source has one fade at a time: whatever is asked of it
/// next ends the one that runs, and what that would have done at its end.
class AudioPlayerManager
{
public:
    /// Fades run on the owner.
    explicit AudioPlayerManager(Component& owner) : mOwner(owner) {}

    void PlaySound(AudioSource& source, std::shared_ptr<AudioClip> clip, bool loop, float fadeTime);
    void StopSound(AudioSource& source, float fadeTime);
    void PauseSound(AudioSource& source, float fadeTime);
    void ResumeSound(AudioSource& source, float fadeTime);

    /// Moves the volume from one value to another, and then does what is left to do.
    void DoFade(AudioSource& source, float volumeFrom, float volumeTo, float fadeTime,
                std::function<void()> onEnd = {});

    /// Ends the fade of a source where it is.
    void RemoveFadeTimer(const AudioSource& source);

    /// Stops the source and takes its clip away.
    static void StopSoundImpl(AudioSource& source);

    /// Sees to it that the scenes have a listener.
    static void InitAudioListener(SceneObject& object);

private:
    Component& mOwner;
    std::map<int, std::shared_ptr<RoutineTimer>> mTimers; ///< by the source's instance id
};

} // namespace brigade
