#pragma once

#include "client/player/PlayerInfoWrap.h"
#include "core/Singleton.h"

namespace ProtoPkg
{
class PlayerInfoNtf;
} // namespace ProtoPkg

namespace brigade
{

/// What the client knows of the local player outside a battle. Scripts read and write the fields by these names.
class PlayerInfoManager : public Singleton<PlayerInfoManager>
{
public:
    PlayerInfoWrap SelfPlayerInfo;

    // Where the game server sees the player connect from.
    std::string CountryIsoCode;
    std::string ClientIp;
    std::string Isp;
    int Asn = 0;
    std::string City;

    /// Starts as the player who was logged in last on this device.
    PlayerInfoManager();

    /// Takes the player's id and origin from the game server, and tells the preferences and the SDK.
    /// Throws std::invalid_argument when no account is named.
    void Init(const ProtoPkg::PlayerInfoNtf& ntf);

    /// Not implemented: throws std::logic_error.
    void Clear() override;
};

} // namespace brigade
