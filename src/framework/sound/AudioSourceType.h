#pragma once

#include <string>
#include <string_view>

namespace brigade
{

/// What kind of sound a source plays: a folder below "SoundClips/" and a group of the mixer.
enum class AudioSourceType
{
    START,
    Music,
    CG,
    Effect,
    OS,
    UISounds,
    StoryEffect,
    END
};

/// The two volumes that the player can set; each is a parameter of the mixer.
enum class AudioVolumeType
{
    VolumeMusic,
    VolumeEffect
};

/// The name of the type; the number of one that has none.
std::string ToString(AudioSourceType type);

/// The name of the mixer's parameter; empty for a number that is no volume.
std::string_view ToString(AudioVolumeType type);

/// The volume that a type of sound goes by.
AudioVolumeType VolumeOf(AudioSourceType type);

} // namespace brigade
