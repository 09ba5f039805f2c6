/*
 * Sends data or a local file to the configured FTP server. Both public methods lead to Start,
 * which checks the address, builds the URL and starts a routine. That routine, Finish, is owned by
 * FtpUploads, so clearing this component stops the uploads under way.
 */
#include "telemetry/FTPUpload.h"

#include "config/DataManager.h"
#include "core/Debugger.h"
#include "framework/scene/ComponentSingleton.h"
#include "platform/io/Files.h"
#include "platform/net/HttpRequest.h"
#include "telemetry/ports/Distribution.h"

#include <filesystem>

#include "common.pb.h"

namespace brigade
{

namespace
{

/// Owns the uploads that are under way.
class FtpUploads : public PersistentComponentSingleton<FtpUploads>
{
public:
    void Clear() override { Routines::StopAll(*this); }
};

// Takes the request and the name by value, as both must live until the upload is done, long after
// Start has returned.
Routine<> Finish(HttpRequest upload, std::string name)
{
    while (!upload.IsDone())
        co_await NextFrame();
    if (!upload.Error().empty())
        Debugger::LogError("{0} is not uploaded: {1}", name, upload.Error());
}

// An empty text fails, so a missing port is refused as well.
bool ConsistsOf(const std::string& text, std::string_view characters)
{
    return !text.empty() && text.find_first_not_of(characters) == std::string::npos;
}

} // namespace

void FTPUpload::UploadFTPFile(const std::string& fileName, std::string data)
{
    if (!data.empty())
        Start(fileName, std::move(data));
}

// A file that cannot be read is passed over like a missing one, without a log line.
void FTPUpload::UploadFTPFile(const std::string& filePath)
{
    if (auto data = Files::Exists(filePath) ? Files::Read(filePath) : std::nullopt)
        Start(filePath, std::move(*data));
}

void FTPUpload::Start(const std::string& fileName, std::string data)
{
    const auto* const row = DataManager::Instance()->Get<RES::PB_CommonOption>(RES::COMMON_FTP_ADDRESS);
    // The values 0 to 3 are read below, so fewer than four would be read out of range.
    if (!row || row->value_str_size() < 4)
        return Debugger::LogError("{0} is not uploaded: COMMON_FTP_ADDRESS needs host, port, user and password",
                                  fileName);

    const std::string &host = row->value_str(0), &port = row->value_str(1);
    // Characters such as "/" or "@" would move the end of the host within the URL; with "a/b" the
    // host would be just "a".
    if (host.empty() || host.find_first_of("/@?# ") != std::string::npos || !ConsistsOf(port, "0123456789"))
        return Debugger::LogError("{0} is not uploaded: the address of COMMON_FTP_ADDRESS is malformed", fileName);

    // A name never leaves the version's folder.
    const std::string name = std::filesystem::path(fileName).filename();
    // Version "1.2" and the file "logs/a b.txt" give the path "/1.2/a%20b.txt".
    const std::string address =
        fmt::format("ftp://{}:{}/{}/{}", host, port, HttpRequest::PercentEncode(Distribution::Instance().ApkVersion()),
                    HttpRequest::PercentEncode(name));
    HttpRequest upload({.address = address, .body = std::move(data), .ftp = {{row->value_str(2), row->value_str(3)}}});
    FtpUploads::Instance()->StartRoutine(Finish(std::move(upload), name));
}

} // namespace brigade
