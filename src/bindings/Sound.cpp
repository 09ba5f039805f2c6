/*
 * Gives scripts sound effects, music and voice chat. BindSound runs BindSounds for clips, sources,
 * cues and the managers that play them, then BindVoice for the VoiceManager. The managers are
 * reached through their Instance property, and the AudioPlayerManager through the AudioManager
 * that owns it. Because that player is part of another object, scripts hold it by a handle to its
 * owner, which the ScriptHolder below provides.
 */
#include "bindings/Bindings.h"
#include "framework/sound/AudioCue.h"
#include "framework/sound/AudioManager.h"
#include "framework/sound/LoopAudioCue.h"
#include "framework/sound/MusicManager.h"
#include "framework/sound/PlayerStateAudio.h"
#include "framework/voice/VoiceManager.h"
#include "platform/script/ScriptType.h"

namespace brigade
{

/// Part of the one AudioManager, and gone with it.
template <>
struct ScriptHolder<AudioPlayerManager>
{
    // Stores a handle to the owner instead of the player's address, and asks the owner for the
    // player at each use.
    class Type
    {
    public:
        Type() = default;
        // Ignores the pointer it is given: there is one AudioManager, so its instance is enough to
        // find the player again.
        Type(AudioPlayerManager*) : mAudio(AudioManager::Instance()) {}
        // Gives null for an empty holder and once the handle no longer leads to an AudioManager,
        // so a caller has to test the result.
        AudioPlayerManager* operator->() const { return mAudio ? &mAudio->PlayerManager() : nullptr; }

    private:
        Handle<AudioManager> mAudio;
    };
};

namespace
{

using ClipPointer = std::shared_ptr<AudioClip>;

void BindSounds(ScriptMachine& scripts)
{
    ScriptType<AudioClip, Asset>(scripts, "AudioClip").Property<&AudioClip::Length>("length");
    // clip and volume are assigned through their setters, while isPlaying can only be read.
    ScriptType<AudioSource, Component>(scripts, "AudioSource")
        .Property<&AudioSource::Clip, &AudioSource::SetClip>("clip")
        .Property<&AudioSource::Volume, &AudioSource::SetVolume>("volume")
        .Property<&AudioSource::IsPlaying>("isPlaying")
        .Methods<&AudioSource::SetLoop, &AudioSource::Play, &AudioSource::Stop, &AudioSource::Pause,
                 &AudioSource::UnPause>();
    ScriptType<AudioCue, Component>(scripts, "AudioCue");

    using Player = AudioPlayerManager;
    // DoFade is offered with exactly four arguments: the source, the two volumes and the time. The
    // lambda returns nothing to the script.
    ScriptType<Player>(scripts, "AudioPlayerManager")
        .Methods<&Player::PlaySound, &Player::StopSound, &Player::PauseSound, &Player::ResumeSound,
                 &Player::RemoveFadeTimer>()
        .Method<[](Player& player, AudioSource& source, float volumeFrom, float volumeTo, float fadeTime)
                { player.DoFade(source, volumeFrom, volumeTo, fadeTime); }>("DoFade");

    using Sounds = AudioManager;
    // PlaySound has four forms, told apart by their arguments: a number, a clip with its source
    // type, an AudioCue, or a component. The first two return the AudioSource, the last two return
    // nothing.
    ScriptType<Sounds, Component>(scripts, "AudioManager")
        .Property<&Sounds::Instance>("Instance")
        .Property<&Sounds::PlayerManager>("PlayerManager")
        .Method<Pick<AudioSource*(int, bool, float)>(&Sounds::PlaySound),
                Pick<AudioSource*(const ClipPointer&, AudioSourceType, bool, float)>(&Sounds::PlaySound),
                Pick<void(const AudioCue*)>(&Sounds::PlaySound), Pick<void(const Component&)>(&Sounds::PlaySound)>(
            "PlaySound")
        .Methods<&Sounds::StopSound, &Sounds::PauseSound, &Sounds::ResumeSound, &Sounds::StopAll, &Sounds::Clear,
                 &Sounds::SetAudioMaxNumber, &Sounds::GetBgmSource, &Sounds::SetAudioMixerGroup,
                 &Sounds::SetSoundEnable, &Sounds::SetVolume, &Sounds::SetMuted>();
    // These numbers are written out by hand, so a change to AudioSourceType has to be repeated
    // here. START and END enclose the usable types, 1 to 6.
    scripts.SetConstants("AudioSourceType", {{"START", 0},
                                             {"Music", 1},
                                             {"CG", 2},
                                             {"Effect", 3},
                                             {"OS", 4},
                                             {"UISounds", 5},
                                             {"StoryEffect", 6},
                                             {"END", 7}});
    // Also kept by hand, with music as 0 and effects as 1.
    scripts.SetConstants("AudioVolumeType", {{"VolumeMusic", 0}, {"VolumeEffect", 1}});

    using Music = MusicManager;
    // Play accepts a number, a clip, or a source with a clip, a bool and a float. None of the
    // three forms returns anything.
    ScriptType<Music>(scripts, "MusicManager")
        .Property<&Music::Instance>("Instance")
        .Method<Pick<void(int)>(&Music::Play), Pick<void(const ClipPointer&)>(&Music::Play),
                Pick<void(AudioSource*, const ClipPointer&, bool, float)>(&Music::Play)>("Play")
        .Methods<&Music::Stop, &Music::StopAll, &Music::Clear, &Music::Pause, &Music::Resume>();

    // The two components below can be switched with SetEnable, which each of them defines for
    // itself.
    ScriptType<LoopAudioCue, Component>(scripts, "LoopAudioCue")
        .Methods<&LoopAudioCue::SetEnable, &LoopAudioCue::Play, &LoopAudioCue::Stop>();
    ScriptType<PlayerStateAudio, Component>(scripts, "PlayerStateAudio")
        .Methods<&PlayerStateAudio::SetEnable, &PlayerStateAudio::PlayStateAudio, &PlayerStateAudio::StopAudio>();
}

// The two audio switches are properties with setters, so an assignment in a script runs the
// VoiceManager's own code and does not merely change a field.
void BindVoice(ScriptMachine& scripts)
{
    using Voice = VoiceManager;
    ScriptType<Voice, Component>(scripts, "VoiceManager")
        .Property<&Voice::Instance>("Instance")
        .Property<&Voice::EnableLocalAudio, &Voice::SetEnableLocalAudio>("EnableLocalAudio")
        .Property<&Voice::EnableRemoteAudio, &Voice::SetEnableRemoteAudio>("EnableRemoteAudio")
        .Methods<&Voice::PrepareChannel, &Voice::JoinChannel, &Voice::LeaveChannel, &Voice::ClearChannel,
                 &Voice::SetVoiceVolume, &Voice::IsSelfSpeaking, &Voice::IsOtherSpeaking, &Voice::ReLogin>();
}

} // namespace

// Neither helper uses a type that the other registers as a base, so they may run in either order.
void BindSound(ScriptMachine& scripts)
{
    BindSounds(scripts);
    BindVoice(scripts);
}

} // namespace brigade
