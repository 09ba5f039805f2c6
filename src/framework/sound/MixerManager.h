#pragma once

#include "framework/sound/AudioSourceType.h"
#include "platform/audio/AudioMixer.h"
#include "platform/audio/AudioSource.h"

#include <map>
#include <memory>
#include <string>
#include <string_view>

namespace brigade
{

/// Sends each source to the mixer group of its type, and sets the player's two volumes.
class MixerManager : public Component
{
public:
    MixerManager();

    /// The group of a type of sound; null, with one line in the log, when the mixer has none.
    std::shared_ptr<const AudioMixerGroup> GetMixerGroup(AudioSourceType type);

    /// The path of that group in the mixer.
    static std::string GetGroupName(AudioSourceType type);

    void SetAudioMixerGroup(AudioSource& source, AudioSourceType type) { source.SetOutputGroup(GetMixerGroup(type)); }

    /// Sets a volume from 0 to 1.
    void SetVolume(AudioVolumeType type, float volume) { mMixer.SetFloat(ToString(type), FixValue(volume)); }

    void SetMuted(AudioSourceType type, bool isMuted) { mMixer.SetMuted(GetGroupName(type), isMuted); }

    /// The decibels of a volume from 0 to 1.
    static float FixValue(float volume);

    /// The type of a sound by the folder of its path that follows "SoundClips/".
    static AudioSourceType GetSourceType(std::string_view path);

private:
    AudioMixer mMixer;
    std::map<AudioSourceType, std::shared_ptr<const AudioMixerGroup>> mMixerGroupCache;
};

} // namespace brigade
