#pragma once

#include "platform/assets/Asset.h"

#include <memory>
#include <string>

struct Mix_Chunk;

namespace brigade
{

/// A sound, ready to be played.
class AudioClip : public Asset
{
public:
    /// Reads the content of a sound file, WAV or OGG. Throws for anything else.
    static std::shared_ptr<AudioClip> Parse(const std::string& bytes);

    /// How long it plays, in seconds.
    float Length() const;

private:
    friend class AudioSource;

    std::shared_ptr<Mix_Chunk> mSamples;
};

} // namespace brigade
