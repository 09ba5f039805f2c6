#pragma once

#include "core/Port.h"

#include <string>
#include <string_view>

namespace brigade
{

/// The key-value configuration: the one fetched from the content server, and the one in the package.
class ConfigValues : public Port<ConfigValues>
{
public:
    /// A value of the server configuration; empty when the key is missing.
    virtual std::string ServerConfig(std::string_view /*key*/) { return {}; }

    /// An integer of the server configuration; -1 when the key is missing.
    virtual int ServerConfigInt(std::string_view /*key*/) { return -1; }

    /// A flag of the server configuration; false when the key is missing.
    virtual bool ServerConfigBool(std::string_view /*key*/) { return false; }

    /// The URL under which a content server keeps the configuration of this build.
    virtual std::string ConfigUrl(std::string_view server) { return std::string(server); }

    /// A value of the local configuration; empty when the key is missing.
    virtual std::string LocalConfig(std::string_view /*key*/) { return {}; }
};

} // namespace brigade
