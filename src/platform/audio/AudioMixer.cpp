/*
 * Keeps the gains of the groups and has AudioOutput apply them to the playing sources after a
 * change. The sources share the group objects, so a new value reaches them without being handed
 * over.
 */
#include "platform/audio/AudioMixer.h"

#include "platform/audio/AudioOutput.h"

#include <cmath>

namespace brigade
{

AudioMixer::AudioMixer(const std::vector<std::string>& groupPaths)
{
    for (const std::string& path : groupPaths)
        mGroups.push_back(std::make_shared<AudioMixerGroup>(AudioMixerGroup{path}));
}

std::shared_ptr<const AudioMixerGroup> AudioMixer::FindGroup(std::string_view path) const
{
    for (const auto& group : mGroups)
        if (group->path.find(path) != std::string::npos)
            return group;
    return nullptr;
}

void AudioMixer::SetFloat(std::string_view parameter, float decibels)
{
    // The slash must follow directly: "Music" reaches "Music/Theme" but not "MusicBox/Theme".
    // Decibels become a factor, so 0 gives 1 and -20 gives 0.1.
    for (const auto& group : mGroups)
        if (group->path.starts_with(parameter) && group->path[parameter.size()] == '/')
            group->volume = std::pow(10.0f, decibels / 20);
    AudioOutput::Open()->UpdateVolumes();
}

void AudioMixer::SetMuted(std::string_view path, bool isMuted)
{
    for (const auto& group : mGroups)
        if (group->path == path)
            group->isMuted = isMuted;
    AudioOutput::Open()->UpdateVolumes();
}

} // namespace brigade
