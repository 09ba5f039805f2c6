#pragma once

#include "platform/io/Files.h"
#include "platform/io/Preferences.h"
#include "support/SavedValue.h"

#include <cstdlib>
#include <filesystem>
#include <stdexcept>
#include <string>

namespace brigade
{

/// An empty folder that is deleted when the test ends. While it lives it is the device's writable folder, with
/// preferences of its own.
class TemporaryFolder
{
public:
    TemporaryFolder() : mWritable(Files::WritableFolder()), mPackaged(Files::PackagedFolder())
    {
        std::string path = std::filesystem::temp_directory_path() / "brigade-XXXXXX";
        if (!mkdtemp(path.data()))
            throw std::runtime_error("no temporary folder");
        mPath = path;
        Files::SetFolders(mPath, mPackaged);
        Preferences::OfDevice() = Preferences(mPath + "/preferences.json");
    }

    ~TemporaryFolder()
    {
        Files::SetFolders(mWritable, mPackaged);
        std::error_code ignored;
        std::filesystem::remove_all(mPath, ignored);
    }

    TemporaryFolder(const TemporaryFolder&) = delete;
    TemporaryFolder& operator=(const TemporaryFolder&) = delete;

    const std::string& Path() const { return mPath; }

    /// The path of something inside it.
    std::string operator/(const std::string& name) const { return mPath + "/" + name; }

private:
    const SavedValue<Preferences> mPreferences{Preferences::OfDevice()};
    std::string mPath;
    std::string mWritable;
    std::string mPackaged;
};

} // namespace brigade
