#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace brigade
{

/// The folders that the device gives the application, and whole files.
class Files
{
public:
    /// The folder that the application may write to; empty when the device has none.
    static const std::string& WritableFolder();

    /// The read-only folder that was installed with the application.
    static const std::string& PackagedFolder();

    /// Puts other folders in place of the device's.
    static void SetFolders(std::string writable, std::string packaged);

    /// Whether there is a file, not a folder, at the path.
    static bool Exists(const std::string& path);

    /// The whole file; a failure is logged and gives nothing.
    static std::optional<std::string> Read(const std::string& path);

    /// Creates or replaces the file atomically (write beside it, sync, rename), with the folders that it needs. A
    /// failure is logged, and its reason given to whoever asks.
    static bool Write(const std::string& path, std::string_view bytes, std::string* reason = nullptr);
};

} // namespace brigade
