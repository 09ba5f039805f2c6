#pragma once

#include "core/Port.h"

#include <string>

namespace brigade
{

/// Where trace dumps go after a desync.
class TraceUpload : public Port<TraceUpload>
{
public:
    /// Sends a file to the makers' FTP server; it reports its own failures.
    virtual void UploadFTPFile(const std::string& /*fileName*/, std::string /*bytes*/) {}
};

} // namespace brigade
