#pragma once

#include "client/config/ConfigPorts.h"
#include "client/net/NetworkPorts.h"
#include "client/player/PlayerPorts.h"
#include "client/ports/TraceUpload.h"
#include "client/records/DeviceBattleFiles.h"

namespace brigade
{

/// While it lives, the client is plugged into the ports of the libraries above it. The application holds one.
class ClientServices : private TraceUpload
{
public:
    /// Also makes the components of this library known to blueprints.
    ClientServices();

private:
    void UploadFTPFile(const std::string& fileName, std::string bytes) override;

    ConfigPorts mConfig;
    PlayerPorts mPlayer;
    NetworkPorts mNetwork;
    DeviceBattleFiles mFiles;
    ScopedPlug<BattleFiles> mFilesPlug{mFiles};
    ScopedPlug<TraceUpload> mUpload{*this};
};

} // namespace brigade
