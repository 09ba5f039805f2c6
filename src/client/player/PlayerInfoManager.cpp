/*
 * Keeps the local player's id and origin, and passes the id on to whatever reports it. The id is
 * stored in the preferences at each login, so that the next start can use it before the server has
 * answered.
 */
#include "client/player/PlayerInfoManager.h"

#include "client/config/IniValues.h"
#include "framework/io/PlayerprefsConst.h"
#include "framework/io/PlayerprefsManager.h"
#include "sdk/XQGameClient.h"
#include "sdk/XQManager.h"

#include <stdexcept>

#include "cs_role.pb.h"

namespace brigade
{

PlayerInfoManager::PlayerInfoManager()
{
    // A missing entry reads as "0", and text that is no number also gives the id 0.
    SelfPlayerInfo.Id = IniValues::UInt64(PlayerprefsManager::GetString(PlayerprefsConst::T_KEY_UID, "0")).value_or(0);
    XQGameClient::RefreshHead("uid", std::to_string(SelfPlayerInfo.Id));
}

void PlayerInfoManager::Init(const ProtoPkg::PlayerInfoNtf& ntf)
{
    // Checked before anything is assigned, so a refused message leaves the former player intact.
    if (!ntf.player_info().has_account_info())
        throw std::invalid_argument("the player has no account");

    ClientIp = ntf.client_ip();
    CountryIsoCode = ntf.country_iso_code();
    Isp = ntf.isp();
    Asn = ntf.asn();
    City = ntf.city();
    SelfPlayerInfo.Id = ntf.player_info().account_info().uid();

    const std::string uid = std::to_string(SelfPlayerInfo.Id);
    PlayerprefsManager::SetString(PlayerprefsConst::T_KEY_UID, uid);
    XQManager::SetTracerUserId(uid);
    XQManager::SetCrashlyticsProperties("uid_key", uid);
    XQGameClient::RefreshHead("uid", uid);
    XQGameClient::RefreshHead("country", CountryIsoCode);
}

void PlayerInfoManager::Clear()
{
    throw std::logic_error("PlayerInfoManager::Clear is not implemented");
}

} // namespace brigade
