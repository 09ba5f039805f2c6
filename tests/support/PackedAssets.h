#pragma once

#include "framework/resources/ResManager.h"
#include "platform/assets/BundlePacker.h"
#include "platform/io/Files.h"
#include "platform/scene/MainThread.h"
#include "support/TemporaryFolder.h"

#include <filesystem>
#include <string>
#include <string_view>

namespace brigade
{

/// Assets made by a test, packed into real bundles, from which the resource manager loads while this lives.
class PackedAssets
{
public:
    ~PackedAssets()
    {
        ResManager::Instance()->Clear();
        MainThread::RunPosted(); // the unloading that Clear has queued
        ResManager::Instance()->IsInit = false;
        LoaderAB::SetABDict({});
    }

    /// Writes the file of an asset, given by its path below the resource root.
    void Add(const std::string& path, std::string_view bytes) { Files::Write(mFolder / "source/" + path, bytes); }

    /// Packs what was added, and starts the resource manager on it.
    void Open()
    {
        BundlePacker::Pack(mFolder / "source", mFolder / "bundles");
        Open(mFolder / "bundles");
    }

    /// Starts the resource manager on bundles that exist already.
    static void Open(const std::string& folder)
    {
        LoaderAB::BundleFiles index;
        for (const auto& file : std::filesystem::directory_iterator(folder))
            index[file.path().filename()] = file.path();
        LoaderAB::SetABDict(std::move(index));
        ResManager::Instance()->Init();
    }

    /// The folder that holds everything, and is the device's writable folder meanwhile.
    const TemporaryFolder& Folder() const { return mFolder; }

private:
    TemporaryFolder mFolder;
};

} // namespace brigade
