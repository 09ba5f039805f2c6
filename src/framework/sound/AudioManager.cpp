/*
 * Turns requests for a sound, by id, clip, cue or component, into a playing source. The overloads
 * all end in the one that takes a clip, which draws a source from the effect pool, sets its mixer
 * group and hands it to the player manager. Background music has a pool of its own, so the limit
 * on simultaneous sounds is not applied to it. Awake has to run first, as it sets the mixer
 * manager that the other methods dereference.
 */
#include "framework/sound/AudioManager.h"

#include "core/Debugger.h"
#include "framework/ports/StoredSettings.h"
#include "framework/resources/ResManager.h"
#include "framework/sound/AudioCue.h"

namespace brigade
{

namespace
{

constexpr int BgmMusic = 1; ///< the id of the background music's source

float StoredVolume(AudioVolumeType type)
{
    switch (type)
    {
    case AudioVolumeType::VolumeMusic:
        return StoredSettings::Instance().SettingFloat(SettingItem::VolumeMusic);
    case AudioVolumeType::VolumeEffect:
        return StoredSettings::Instance().SettingFloat(SettingItem::VolumeSound);
    }
    // Scripts may pass any number.
    Debugger::LogError("Not Find Audio Type{0}", static_cast<int>(type));
    // An unknown type counts as full volume.
    return 1;
}

} // namespace

void AudioManager::Awake()
{
    mMixerManager = GetComponent<MixerManager>();
    if (!mMixerManager)
        mMixerManager = &Object().AddComponent<MixerManager>();
    mSourcePoolBgm.SetParent(GetTransform());
    mSourcePoolEffect.SetParent(GetTransform());
    AudioPlayerManager::InitAudioListener(Object());
}

void AudioManager::OnSceneLoaded()
{
    AudioPlayerManager::InitAudioListener(Object());
}

AudioSource* AudioManager::PlaySound(int soundId, bool loop, float fadeInTime)
{
    const std::string path = ResManager::GetResourcePath(soundId);
    const auto clip = ResManager::Load<AudioClip>(path, ResLoaderType::Add);
    if (!clip)
        Debugger::LogError("not found the sound, path = {0}", path);
    // A missing clip is passed on after the log line; the overload below answers it with null.
    return PlaySound(clip, MixerManager::GetSourceType(path), loop, fadeInTime);
}

AudioSource* AudioManager::PlaySound(const std::shared_ptr<AudioClip>& clip, AudioSourceType type, bool loop,
                                     float fadeInTime)
{
    if (!clip)
        return nullptr;
    // Applied before each sound, so a new limit from SetAudioMaxNumber takes effect with the next
    // one.
    mSourcePoolEffect.SetAudioMaxNumber(Application::maxSounds);
    AudioSource* const source = mSourcePoolEffect.GetAudioSource(0);
    if (!source)
        return nullptr;
    SetAudioMixerGroup(*source, type);
    mPlayerManager.PlaySound(*source, clip, loop, fadeInTime);
    return source;
}

void AudioManager::PlaySound(const AudioCue* cue)
{
    // START is the type that a cue has by default; such a cue plays as UISounds.
    if (cue)
        PlaySound(cue->Clip(), cue->Type() == AudioSourceType::START ? AudioSourceType::UISounds : cue->Type(), false,
                  0);
}

void AudioManager::PlaySound(const Component& component)
{
    // The cue's own type is not consulted here, and a component without a cue beside it stays
    // silent.
    if (const auto* cue = component.GetComponent<AudioCue>())
        PlaySound(cue->Clip(), AudioSourceType::UISounds, false, 0);
}

void AudioManager::StopSound(Handle<AudioSource> source, float fadeOutTime)
{
    if (source)
        mPlayerManager.StopSound(*source, fadeOutTime);
}

// Paused music is not playing but still has its clip, so the clip decides whether the music pool
// is cleared.
void AudioManager::Clear()
{
    // Music that has been paused goes on later.
    if (!GetBgmSource()->Clip())
        mSourcePoolBgm.Clear(false);
    mSourcePoolEffect.Clear(false);
}

AudioSource* AudioManager::GetBgmSource()
{
    return mSourcePoolBgm.GetAudioSource(BgmMusic);
}

void AudioManager::SetSoundEnable(AudioVolumeType type, bool enable)
{
    // Enabling reads the stored setting again, so a value given to SetVolume in the meantime
    // returns only if it was stored.
    SetVolume(type, enable ? StoredVolume(type) : 0);
}

} // namespace brigade
