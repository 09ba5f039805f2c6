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

    /// The file of a row of the resource table; null, and not logged, without such a row. It is the same file at every
    /// graphics level, since it may feed the simulation.
    static std::shared_ptr<const std::string> ReadResource(int id);
};

} // namespace brigade
