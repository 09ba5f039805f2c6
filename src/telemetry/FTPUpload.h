#pragma once

#include <string>

namespace brigade
{

/// Uploads to the FTP server of the common options, into the folder of the package's version, off the main thread.
/// Nobody waits for the outcome; a failure is logged.
class FTPUpload
{
public:
    /// No data is no upload.
    static void UploadFTPFile(const std::string& fileName, std::string data);

    /// A local file under its own name; nothing happens when it does not exist.
    static void UploadFTPFile(const std::string& filePath);

private:
    static void Start(const std::string& fileName, std::string data);
};

} // namespace brigade
