#pragma once

#include <string>

namespace brigade
{

/// The versions of the package and of the resources. It keeps them in the device's preferences.
class VersionManager
{
public:
    /// The package's version.
    static std::string GetApkVersion();

    /// The version of the resources that came with the package.
    static std::string GetApkResVersion();

    /// The newer of that and the one that a hot update reached. A stored version that is no number is ignored.
    static std::string GetResVersion();

    /// Stores the version that a hot update reached.
    static void SetResVersion(const std::string& version);

    /// Both, as the player sees them.
    static std::string GetFullVersion();

    /// After another package was installed over the last one: deletes the downloaded bundles and, once they are copied,
    /// the preferences. The scripts restore what the player chose from the copy.
    static void CheckVersion();

    /// Takes the server's battle check number; a lower one only when the server allows going back.
    static void SetFightCheckNum();
    static int GetFightCheckNum();

    /// The revision of a developer's working copy; elsewhere the resource version.
    static int GetSvnVersion();
};

} // namespace brigade
