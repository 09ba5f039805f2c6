#pragma once

#include "platform/net/BackgroundResult.h"

#include <string>

namespace brigade
{

/// Finds the routers on the way to an IPv4 address or a host name. The result has a line for each hop, such as
/// "1 192.168.0.1 3ms" or "2 *" for one that is silent; or it begins with "Cannot trace" and says why.
BackgroundResult<std::string> TraceRoute(std::string host);

} // namespace brigade
