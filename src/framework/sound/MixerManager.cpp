/*
 * Finds the mixer group for a type of sound, the decibels for a volume and the type for a resource
 * path. GetGroupName builds the group paths for the mixer's construction, the lookup and the
 * muting alike, which keeps the three in step.
 */
#include "framework/sound/MixerManager.h"

#include "core/Debugger.h"

#include <charconv>
#include <cmath>
#include <fmt/format.h>

namespace brigade
{

namespace
{

// START and END are left out, so the mixer gets no group for them.
constexpr AudioSourceType Types[] = {AudioSourceType::Music, AudioSourceType::CG,       AudioSourceType::Effect,
                                     AudioSourceType::OS,    AudioSourceType::UISounds, AudioSourceType::StoryEffect};

std::vector<std::string> AllGroups()
{
    std::vector<std::string> groups;
    for (const AudioSourceType type : Types)
        groups.push_back(MixerManager::GetGroupName(type));
    return groups;
}

} // namespace

MixerManager::MixerManager() : mMixer(AllGroups())
{
}

std::shared_ptr<const AudioMixerGroup> MixerManager::GetMixerGroup(AudioSourceType type)
{
    // A new entry starts out null and stays so when the lookup fails, so a missing group is
    // searched for and logged once per type.
    const auto [entry, isNew] = mMixerGroupCache.try_emplace(type);
    if (isNew)
    {
        entry->second = mMixer.FindGroup(GetGroupName(type));
        if (!entry->second)
            Debugger::LogError("Not Find Mixer Group: {0}", ToString(type));
    }
    return entry->second;
}

std::string MixerManager::GetGroupName(AudioSourceType type)
{
    return fmt::format("{}/{}", ToString(VolumeOf(type)), ToString(type));
}

float MixerManager::FixValue(float volume)
{
    // The upper half is linear and the rest logarithmic; they nearly meet at 0.5, with -3 on one
    // side and -3.01 on the other. So 0.75 gives -1.5 and 0.1 gives -10. Volumes next to zero are
    // cut to -80, since the logarithm runs to minus infinity.
    if (volume > 0.5f)
        return 6 * volume - 6;
    return volume <= 1e-8 ? -80 : 10 * std::log10(volume);
}

AudioSourceType MixerManager::GetSourceType(std::string_view path)
{
    constexpr std::string_view folder = "SoundClips/";
    const std::size_t found = path.find(folder);
    if (found == std::string_view::npos)
        return AudioSourceType::Effect;
    const std::size_t begin = found + folder.size();
    const std::size_t end = path.find('/', begin + 1);
    // A file directly in the folder has no second slash and counts as Effect.
    if (end == std::string_view::npos)
        return AudioSourceType::Effect;

    const std::string_view name = path.substr(begin, end - begin);
    for (int type = 0; type <= static_cast<int>(AudioSourceType::END); ++type)
        if (ToString(static_cast<AudioSourceType>(type)) == name)
            return static_cast<AudioSourceType>(type);
    // Reads back the numbers that ToString gives for types without a name. The number must fill
    // the whole folder name, so "12a" is an Effect.
    int number = 0;
    const auto [rest, error] = std::from_chars(name.data(), name.data() + name.size(), number);
    return error == std::errc() && rest == name.data() + name.size() ? static_cast<AudioSourceType>(number)
                                                                     : AudioSourceType::Effect;
}

} // namespace brigade
