#pragma once

#include "core/Singleton.h"
#include "platform/audio/AudioSource.h"

#include <memory>
#include <vector>

namespace brigade
{

/// The background music: a stack of tracks, so that stopping one resumes the one before.
class MusicManager : public Singleton<MusicManager>
{
public:
    /// Plays a clip in a loop on the music's source, fading in.
    void Play(const std::shared_ptr<AudioClip>& clip) { PlayLoop(clip, 2); }

    /// Plays the clip of a resource id in a loop; an id below 1 stands for none.
    void Play(int path);

    /// Plays a clip on a source of the caller's choice.
    void Play(AudioSource* source, const std::shared_ptr<AudioClip>& clip, bool loop, float fadeTime);

    /// Stops the track and returns to the one before; at once when forced, else fading out.
    void Stop(bool force);

    /// Ends the music and forgets what played before.
    void StopAll();
    void Clear() override { StopAll(); }

    void Pause();
    void Resume();

private:
    void PlayLoop(const std::shared_ptr<AudioClip>& clip, float fadeTime);

    std::vector<std::shared_ptr<AudioClip>> mMusicStack; ///< the current track is the last
};

} // namespace brigade
