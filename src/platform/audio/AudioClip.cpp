#include "platform/audio/AudioClip.h"

#include "platform/audio/AudioOutput.h"

#include <SDL2/SDL_mixer.h>
#include <stdexcept>

namespace brigade
{

std::shared_ptr<AudioClip> AudioClip::Parse(const std::string& bytes)
{
    // Samples are kept in the form of the output, so that needs to be there, and to stay for as long as they do.
    auto output = AudioOutput::Open();
    // Closed here, since the library forgets to when the content is no sound.
    const std::unique_ptr<SDL_RWops, int (*)(SDL_RWops*)> file(
        SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size())), SDL_RWclose);
    Mix_Chunk* const samples = Mix_LoadWAV_RW(file.get(), 0);
    if (!samples)
        throw std::runtime_error(std::string("not a sound: ") + Mix_GetError());

    auto clip = std::make_shared<AudioClip>();
    clip->mSamples = {samples, [output](Mix_Chunk* chunk) { Mix_FreeChunk(chunk); }};
    return clip;
}

float AudioClip::Length() const
{
    return static_cast<float>(mSamples->alen) / AudioOutput::BytesPerSecond;
}

} // namespace brigade
