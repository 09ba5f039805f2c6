/*
 * Owns the sound device and a table that tells which source holds which mixer channel. AudioSource
 * calls in here to start, stop and pause, and UpdateVolumes asks the sources in the table for
 * their loudness. A sound that runs out leaves its source in the table until the source stops or
 * the channel is taken again.
 */
#include "platform/audio/AudioOutput.h"

#include "core/Console.h"
#include "platform/audio/AudioSource.h"

#include <SDL2/SDL.h>
#include <SDL2/SDL_mixer.h>
#include <algorithm>
#include <string>

namespace brigade
{

namespace
{

constexpr int Channels = 64;

bool OpenDevice()
{
    return SDL_InitSubSystem(SDL_INIT_AUDIO) == 0 &&
           Mix_OpenAudioDevice(AudioOutput::SamplesPerSecond, AUDIO_S16SYS, 2, 1024, nullptr, 0) == 0;
}

} // namespace

std::shared_ptr<AudioOutput> AudioOutput::Open()
{
    // Clips hold a share too, so the device stays open until the last of them has freed its
    // samples.
    static const std::shared_ptr<AudioOutput> output(new AudioOutput);
    return output;
}

AudioOutput::AudioOutput() : mChannels(Channels)
{
    if (!OpenDevice())
    {
        Console::Write(LogLevel::Info, std::string("No sound device, playing silently: ") + SDL_GetError());
        // SDL picks its driver when the subsystem starts, so that is shut down before the dummy is
        // chosen.
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
        SDL_setenv("SDL_AUDIODRIVER", "dummy", 1);
        OpenDevice();
    }
    Mix_AllocateChannels(Channels);
}

AudioOutput::~AudioOutput()
{
    Mix_CloseAudio();
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

void AudioOutput::Play(AudioSource& source, Mix_Chunk& samples, bool loop)
{
    // A source holds one channel at most, which ChannelOf relies on.
    Stop(source);
    // Finds a channel that is not playing; a paused one still counts as playing.
    const int channel = Mix_GroupAvailable(-1);
    if (channel < 0)
        return;
    // The volume comes first, or the sound might begin with that of the last one.
    mChannels[channel] = &source;
    UpdateVolumes();
    Mix_PlayChannel(channel, &samples, loop ? -1 : 0);
}

void AudioOutput::Stop(const AudioSource& source)
{
    const int channel = ChannelOf(source);
    if (channel < 0)
        return;
    Mix_HaltChannel(channel);
    mChannels[channel] = nullptr;
}

void AudioOutput::SetPaused(const AudioSource& source, bool paused)
{
    const int channel = ChannelOf(source);
    if (channel < 0)
        return;
    if (paused)
        Mix_Pause(channel);
    else
        Mix_Resume(channel);
}

void AudioOutput::UpdateVolumes()
{
    // A loudness from 0 to 1 becomes 0 to 128, so 0.5 gives 64.
    for (int channel = 0; channel < Channels; ++channel)
        if (const AudioSource* const source = mChannels[channel])
            Mix_Volume(channel, static_cast<int>(source->Loudness() * MIX_MAX_VOLUME));
}

int AudioOutput::ChannelOf(const AudioSource& source) const
{
    const auto found = std::find(mChannels.begin(), mChannels.end(), &source);
    return found == mChannels.end() ? -1 : static_cast<int>(found - mChannels.begin());
}

} // namespace brigade
