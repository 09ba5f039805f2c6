#pragma once

#include <memory>
#include <vector>

struct Mix_Chunk;

namespace brigade
{

class AudioSource;

/// The audio device, or a dummy on a machine that has none. Each playing source holds one of its channels.
class AudioOutput
{
public:
    static constexpr int SamplesPerSecond = 44100;
    static constexpr int BytesPerSecond = SamplesPerSecond * 2 * 2; ///< stereo, 16 bits

    /// The one output, opened on first use.
    static std::shared_ptr<AudioOutput> Open();

    ~AudioOutput();

    /// Starts the samples on a free channel; with all channels busy the source stays silent.
    void Play(AudioSource& source, Mix_Chunk& samples, bool loop);
    void Stop(const AudioSource& source);
    void SetPaused(const AudioSource& source, bool paused);

    /// Gives every channel the volume that its source has now.
    void UpdateVolumes();

private:
    AudioOutput();

    /// The channel that the source holds; -1 for none.
    int ChannelOf(const AudioSource& source) const;

    std::vector<const AudioSource*> mChannels; ///< who plays on which channel
};

} // namespace brigade
