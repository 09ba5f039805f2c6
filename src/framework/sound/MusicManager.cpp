/*
 * Plays music and keeps its clips on a stack with the current track on top. Play pushes a clip;
 * Stop takes it off and plays the one below, which goes through Play and is pushed again. Pause
 * and Resume leave the stack alone.
 */
#include "framework/sound/MusicManager.h"

#include "framework/resources/ResManager.h"
#include "framework/sound/AudioManager.h"

namespace brigade
{

void MusicManager::Play(AudioSource* source, const std::shared_ptr<AudioClip>& clip, bool loop, float fadeTime)
{
    // Checked before the push, so a clip that did not load never gets onto the stack.
    if (!source || !clip)
        return;
    auto& audio = *AudioManager::Instance();
    // The same clip is pushed again when it is played twice, and then takes two stops to end.
    mMusicStack.push_back(clip);
    audio.StopSound(source, 0);
    audio.SetAudioMixerGroup(*source, AudioSourceType::Music);
    audio.PlayerManager().PlaySound(*source, clip, loop, fadeTime);
}

void MusicManager::Play(int path)
{
    if (path >= 1)
        PlayLoop(ResManager::Load<AudioClip>(path), 1);
}

void MusicManager::PlayLoop(const std::shared_ptr<AudioClip>& clip, float fadeTime)
{
    Play(AudioManager::Instance()->GetBgmSource(), clip, true, fadeTime);
}

void MusicManager::Stop(bool force)
{
    if (AudioSource* const source = AudioManager::Instance()->GetBgmSource())
    {
        AudioManager::Instance()->StopSound(source, force ? 0 : 0.5f);
        if (!mMusicStack.empty())
            mMusicStack.pop_back();
    }
    // With A below B, B is gone by now and A plays again; with A alone, the music ends here.
    if (mMusicStack.empty())
        return;

    // Playing it puts it on the stack again.
    const auto before = std::move(mMusicStack.back());
    mMusicStack.pop_back();
    Play(before);
}

void MusicManager::StopAll()
{
    mMusicStack.clear();
    AudioManager::Instance()->StopSound(AudioManager::Instance()->GetBgmSource(), 0);
}

void MusicManager::Pause()
{
    if (AudioSource* const source = AudioManager::Instance()->GetBgmSource())
        AudioManager::Instance()->PauseSound(*source, 0.5f);
}

void MusicManager::Resume()
{
    if (AudioSource* const source = AudioManager::Instance()->GetBgmSource())
        AudioManager::Instance()->ResumeSound(*source, 0.5f);
}

} // namespace brigade
