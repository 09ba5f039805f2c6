#pragma once

#include "core/Port.h"

#include <memory>
#include <string>

namespace brigade
{

/// Where the bytes of configuration files come from: the resource manager in the game, a folder in tests.
class ConfigSource : public Port<ConfigSource>
{
public:
    /// The content of the file at an asset path, such as "Data/@db/station.bytes"; null when there is none.
    virtual std::shared_ptr<const std::string> Read(const std::string& /*path*/) { return nullptr; }
};

} // namespace brigade
