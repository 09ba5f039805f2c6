#pragma once

#include <string>

namespace brigade
{

/// A host name or a numeric address, and a port.
struct HostAddress
{
    std::string host;
    int port = 0;

    bool operator==(const HostAddress&) const = default;
};

} // namespace brigade
