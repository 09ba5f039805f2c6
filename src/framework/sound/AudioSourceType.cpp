/*
 * Names the types of sound and the player's volumes, and says which of the two volumes a type
 * obeys.
 */
#include "framework/sound/AudioSourceType.h"

#include <iterator>

namespace brigade
{

std::string ToString(AudioSourceType type)
{
    // The value is the index, so the order must follow the enumeration: 3 gives "Effect", while 8
    // lies behind the end and gives "8".
    static constexpr const char* Names[] = {"START", "Music", "CG", "Effect", "OS", "UISounds", "StoryEffect", "END"};
    const int number = static_cast<int>(type);
    return number >= 0 && number < static_cast<int>(std::size(Names)) ? Names[number] : std::to_string(number);
}

std::string_view ToString(AudioVolumeType type)
{
    switch (type)
    {
    case AudioVolumeType::VolumeMusic:
        return "VolumeMusic";
    case AudioVolumeType::VolumeEffect:
        return "VolumeEffect";
    }
    return "";
}

AudioVolumeType VolumeOf(AudioSourceType type)
{
    return type == AudioSourceType::Music || type == AudioSourceType::CG ? AudioVolumeType::VolumeMusic
                                                                         : AudioVolumeType::VolumeEffect;
}

} // namespace brigade
