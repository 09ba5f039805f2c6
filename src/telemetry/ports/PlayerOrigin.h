#pragma once

#include "core/Port.h"

#include <string>

namespace brigade
{

/// Where the player connects from, as the game server told it at login.
class PlayerOrigin : public Port<PlayerOrigin>
{
public:
    struct Facts
    {
        std::string country;
        std::string city;
        std::string isp;
        std::string asn;
        std::string clientIp;
        std::string serverRegion;
        std::string serverProvider;
    };

    virtual Facts Origin() { return {}; }
};

} // namespace brigade
