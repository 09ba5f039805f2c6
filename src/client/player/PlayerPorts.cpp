/*
 * Answers the questions of other libraries about the local player by copying from
 * PlayerInfoManager at the moment of the call. Nothing is cached here, so a change made by the
 * scripts shows in the next answer.
 */
#include "client/player/PlayerPorts.h"

#include "client/player/PlayerInfoManager.h"
#include "frontend/lua/LuaManager.h"

namespace brigade
{

LocalPlayerInfo PlayerPorts::SelfPlayerInfo()
{
    const PlayerInfoWrap& player = PlayerInfoManager::Instance()->SelfPlayerInfo;
    LocalPlayerInfo info{.id = player.Id,
                         .nickName = player.NickName,
                         .rank = player.Rank,
                         .level = player.Level,
                         .heroIdInUse = player.HeroIdInUse,
                         .heroSkinInUsePendantIds = {},
                         .battlePassAdvanced = player.BPEnableAdvanced,
                         .battlePassLevel = player.BPLevel,
                         .noble = player.Noble};

    // The start-up's telemetry asks before there are scripts.
    if (LuaManager::Instance()->IsInit)
    {
        // These three call into Lua. Before it is up, the skin fields keep their defaults and the
        // pendant list stays empty, while the plain fields above are filled either way.
        info.heroSkinIdInUse = player.HeroSkinIdInUse();
        info.heroSkinInUseIsAdvance = player.HeroSkinInUseIsAdvance();
        info.heroSkinInUsePendantIds = player.HeroSkinInUsePendantIds();
    }
    return info;
}

uint64_t PlayerPorts::PlayerId()
{
    return PlayerInfoManager::Instance()->SelfPlayerInfo.Id;
}

PlayerOrigin::Facts PlayerPorts::Origin()
{
    const PlayerInfoManager& info = *PlayerInfoManager::Instance();
    // The number becomes text here, so an Asn that nobody has set yet is given as "0".
    return {.country = info.CountryIsoCode,
            .city = info.City,
            .isp = info.Isp,
            .asn = std::to_string(info.Asn),
            .clientIp = info.ClientIp,
            .serverRegion = info.SelfPlayerInfo.ServerRegion,
            .serverProvider = info.SelfPlayerInfo.ServerProvider};
}

} // namespace brigade
