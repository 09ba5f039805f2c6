/*
 * Starts, stops, pauses and resumes audio sources, either at once or with a linear volume fade.
 * Each of these four first cancels the fade that runs on the source, so the latest request wins.
 * DoFade files the timer of a fade in mTimers under the source's instance id; RemoveFadeTimer or
 * the fade's own completion takes it out again. With a fade, stopping and pausing reach the source
 * only as the end action, so a cancelled fade never carries them out.
 */
#include "framework/sound/AudioPlayerManager.h"

#include "framework/sound/AudioSourcePool.h"
#include "platform/audio/AudioListener.h"
#include "platform/scene/SceneManager.h"

namespace brigade
{

void AudioPlayerManager::PlaySound(AudioSource& source, std::shared_ptr<AudioClip> clip, bool loop, float fadeTime)
{
    RemoveFadeTimer(source);
    source.SetClip(std::move(clip));
    source.SetLoop(loop);
    // Set before Play, so that a sound that fades in is not heard at the source's former volume
    // first.
    source.SetVolume(fadeTime > 0 ? 0 : 1);
    source.Play();
    if (fadeTime > 0)
        DoFade(source, 0, 1, fadeTime);
}

void AudioPlayerManager::StopSound(AudioSource& source, float fadeTime)
{
    RemoveFadeTimer(source);
    if (fadeTime > 0)
        DoFade(source, source.Volume(), 0, fadeTime, [&source] { StopSoundImpl(source); });
    else
        StopSoundImpl(source);
}

void AudioPlayerManager::PauseSound(AudioSource& source, float fadeTime)
{
    RemoveFadeTimer(source);
    if (fadeTime > 0)
        DoFade(source, source.Volume(), 0, fadeTime, [&source] { source.Pause(); });
    else
        source.Pause();
}

void AudioPlayerManager::ResumeSound(AudioSource& source, float fadeTime)
{
    RemoveFadeTimer(source);
    source.SetVolume(fadeTime > 0 ? 0 : 1);
    source.UnPause();
    if (fadeTime > 0)
        DoFade(source, 0, 1, fadeTime);
}

void AudioPlayerManager::DoFade(AudioSource& source, float volumeFrom, float volumeTo, float fadeTime,
                                std::function<void()> onEnd)
{
    RemoveFadeTimer(source);
    // Volume per second, negative when fading out: from 0.8 to 0 in 0.5 seconds is -1.6.
    const float perSecond = (volumeTo - volumeFrom) / fadeTime;
    // Taken now, because the source may be gone when the fade completes and its entry must still
    // be found.
    const int id = source.InstanceId();
    const Handle<AudioSource> fading = source;

    const auto step = [fading, perSecond](float deltaTime)
    {
        if (fading)
            fading->SetVolume(fading->Volume() + perSecond * deltaTime);
    };
    const auto complete = [this, fading, id, volumeTo, end = std::move(onEnd)]
    {
        // Erased before the end action runs; a fade which that action starts on the same source
        // would otherwise lose its new entry.
        mTimers.erase(id);
        if (!fading)
            return;
        // The steps add up frame times and need not land on the target, so the last value is set
        // outright.
        fading->SetVolume(volumeTo);
        if (end)
            end();
    };
    mTimers[id] = RoutineTimer::StartTimer(mOwner, fadeTime, step, complete);
}

void AudioPlayerManager::RemoveFadeTimer(const AudioSource& source)
{
    const auto found = mTimers.find(source.InstanceId());
    if (found == mTimers.end())
        return;
    found->second->StopTimer();
    mTimers.erase(found);
}

void AudioPlayerManager::StopSoundImpl(AudioSource& source)
{
    AudioSourcePool::StopSound(source);
}

void AudioPlayerManager::InitAudioListener(SceneObject& object)
{
    // A listener that is disabled or inactive does not count, so another is added beside it.
    const auto listens = [](const AudioListener& listener) { return listener.IsActiveAndEnabled(); };
    if (!SceneManager::FindComponent<AudioListener>(listens))
        object.AddComponent<AudioListener>();
}

} // namespace brigade
