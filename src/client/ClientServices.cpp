/*
 * Registers the player input component when the client's services start, and passes trace files on
 * to the FTP uploader.
 */
#include "client/ClientServices.h"

#include "client/input/PlayerInputManager.h"
#include "platform/scene/ComponentTypes.h"
#include "telemetry/FTPUpload.h"

namespace brigade
{

ClientServices::ClientServices()
{
    ComponentTypes::Register<PlayerInputManager>();
}

void ClientServices::UploadFTPFile(const std::string& fileName, std::string bytes)
{
    FTPUpload::UploadFTPFile(fileName, std::move(bytes));
}

} // namespace brigade
