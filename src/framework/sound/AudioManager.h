#pragma once

#include "framework/scene/ComponentSingleton.h"
#include "framework/sound/AudioPlayerManager.h"
#include "framework/sound/AudioSourcePool.h"
#include "framework/sound/AudioSourceType.h"
#include "framework/sound/MixerManager.h"
#include "platform/device/Application.h"

#include <memory>

namespace brigade
{

class AudioCue;

/// The one entry for the client's sounds. Whoever keeps the source of a sound can stop, pause and resume it.
class AudioManager : public PersistentComponentSingleton<AudioManager>
{
public:
    /// Plays the clip of a resource id, as the type of sound that its path names.
    AudioSource* PlaySound(int soundId, bool loop, float fadeInTime);

    /// Plays a clip on a free source; null when there is no clip or every source is busy.
    AudioSource* PlaySound(const std::shared_ptr<AudioClip>& clip, AudioSourceType type, bool loop, float fadeInTime);

    /// Plays the clip of a cue, as the type of sound that the cue names.
    void PlaySound(const AudioCue* cue);

    /// Plays the cue that is on the same object as the component, as a sound of the user interface.
    void PlaySound(const Component& component);

    /// Stops a source, fading out first; a source that is gone is ignored.
    void StopSound(Handle<AudioSource> source, float fadeOutTime);
    void PauseSound(AudioSource& source, float fadeTime) { mPlayerManager.PauseSound(source, fadeTime); }
    void ResumeSound(AudioSource& source, float fadeTime) { mPlayerManager.ResumeSound(source, fadeTime); }

    /// Stops every sound but the background music.
    void StopAll() { mSourcePoolEffect.StopAll(); }

    /// Destroys the sources that are not playing, but for music that is paused.
    void Clear() override;

    /// How many sounds may play at once, the background music aside.
    void SetAudioMaxNumber(int number) { Application::maxSounds = number; }

    /// The source of the background music.
    AudioSource* GetBgmSource();

    AudioPlayerManager& PlayerManager() { return mPlayerManager; }

    void SetAudioMixerGroup(AudioSource& source, AudioSourceType type)
    {
        mMixerManager->SetAudioMixerGroup(source, type);
    }

    /// Sets a volume to what the player chose, or to silence.
    void SetSoundEnable(AudioVolumeType type, bool enable);

    /// Sets a volume from 0 to 1.
    void SetVolume(AudioVolumeType type, float value) { mMixerManager->SetVolume(type, value); }

    /// Silences all sounds of a type, those to come too, until it is called with false.
    void SetMuted(AudioSourceType type, bool isMuted) { mMixerManager->SetMuted(type, isMuted); }

protected:
    void Awake() override;
    void OnSceneLoaded() override;

private:
    AudioSourcePool mSourcePoolBgm;
    AudioSourcePool mSourcePoolEffect;
    AudioPlayerManager mPlayerManager{*this};
    MixerManager* mMixerManager = nullptr;
};

} // namespace brigade
