#pragma once

#include "core/Port.h"

#include <string>

namespace RES
{
class PB_Channel;
} // namespace RES

namespace brigade
{

/// The package that is installed.
class Distribution : public Port<Distribution>
{
public:
    /// The row of the channel that it came through; null when there is none.
    virtual const RES::PB_Channel* Channel() { return nullptr; }

    virtual std::string ApkVersion() { return {}; }
};

} // namespace brigade
