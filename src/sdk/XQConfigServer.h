#pragma once

#include <string>

namespace brigade
{

/// For packaging: each platform has an active SDK configuration file, and a debug and a release variant of it. The
/// platforms are 1 Android, 2 iOS and 3 the desktop.
class XQConfigServer
{
public:
    static inline std::string configPath_Android = "Assets/Plugins/Android/assets";
    static inline std::string configPath_iOS = "Assets/Plugins/iOS/XQSDK/Resources/SDKConfig";
    static inline std::string configPath_Editor = "Assets/Sdk_src/XQSDK/Editor";

    /// Activates one variant on every platform that has it.
    static void SetXQSDKConfig(bool isDebug);

    /// Copies a platform's active file back over the variant that its "debug" value names. Throws
    /// std::invalid_argument when that is no boolean.
    static void CopyXQSDKConfigToEditor(int platform);

private:
    static void CopyEditorToXQSDKConfig(int platform, bool isDebug);

    /// The path of a platform's files, up to their suffixes; empty, and logged, for an unknown platform.
    static std::string StemOf(int platform);
};

} // namespace brigade
