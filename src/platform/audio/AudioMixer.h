#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace brigade
{

/// A mixer bus: sources that share one gain.
struct AudioMixerGroup
{
    std::string path; ///< the parameter that sets its volume, "/", and its name
    float volume = 1;
    bool isMuted = false;

    /// What its sources are multiplied with.
    float Gain() const { return isMuted ? 0 : volume; }
};

/// Groups of sources, and the parameters that set their volumes.
class AudioMixer
{
public:
    explicit AudioMixer(const std::vector<std::string>& groupPaths);

    /// The first group whose path has this in it; null when there is none.
    std::shared_ptr<const AudioMixerGroup> FindGroup(std::string_view path) const;

    /// Sets the volume of all groups below the parameter, in decibels.
    void SetFloat(std::string_view parameter, float decibels);

    /// Silences the group of that path, whose volume stays as it is.
    void SetMuted(std::string_view path, bool isMuted);

private:
    std::vector<std::shared_ptr<AudioMixerGroup>> mGroups;
};

} // namespace brigade
