#pragma once

#include <map>
#include <string>
#include <vector>

namespace brigade
{

/// The local configuration: the packaged text "config", or in its place "pre_config.bytes" of the writable folder. It
/// is loaded by the first read.
class Config
{
public:
    /// A value of the section "CONFIG"; empty when the key is missing, or the whole configuration.
    static std::string Get(const std::string& key);

    /// The entries of a value that are not empty; vertical bars separate them.
    static std::vector<std::string> GetList(const std::string& key);

    /// Whether the store's expansion file is in place, which holds the text "checkobb".
    static bool HasObb();

    /// Values that hold in this process, in place of the loaded ones.
    static inline std::map<std::string, std::string> overrides;

    /// Has the next read load the configuration again.
    static void Unload();
};

} // namespace brigade
