#pragma once

#include "platform/net/BackgroundResult.h"
#include "platform/net/wire/Sockets.h"

#include <utility>

namespace brigade
{

/// Finds the numeric addresses of a host without blocking. A numeric host is done at once.
class NameLookup
{
public:
    using Addresses = std::vector<HostAddress>;

    NameLookup(const HostAddress& address, bool enableIpv6)
    {
        if (IsNumericHost(address.host))
            mNumeric = ResolveHost(address, enableIpv6);
        else
            mQuery.emplace([=] { return ResolveHost(address, enableIpv6); });
    }

    /// Gives the addresses once, when they are known: none for an unknown host.
    std::optional<Addresses> Take() { return mQuery ? mQuery->Take() : std::exchange(mNumeric, std::nullopt); }

private:
    std::optional<Addresses> mNumeric;
    std::optional<BackgroundResult<Addresses>> mQuery;
};

} // namespace brigade
