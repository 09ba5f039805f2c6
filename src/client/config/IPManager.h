#pragma once

#include "platform/scene/Routine.h"

#include <string>

namespace brigade
{

/// Finds the device's public address.
class IPManager
{
public:
    /// Asks the echo services of the local configuration's "ip_web_list" in turn, until one answers.
    static Routine<> TryGetIp();

    /// The last address found; empty before the first.
    static const std::string& Ip() { return sIp; }

private:
    static inline std::string sIp;
};

} // namespace brigade
