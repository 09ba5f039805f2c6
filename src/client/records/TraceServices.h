#pragma once

#include "core/Port.h"

#include <string>

namespace brigade
{

/// What trace dumps need of the rest of the client.
class TraceServices : public Port<TraceServices>
{
public:
    /// The version of the installed resources, which is part of a dump's name.
    virtual int GetResVersion() { return 0; }

    /// Sends a file to the makers' FTP server; it reports its own failures.
    virtual void UploadFTPFile(const std::string& /*fileName*/, std::string /*bytes*/) {}
};

} // namespace brigade
