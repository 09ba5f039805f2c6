/*
 * Asks the scripts for the hero's look on each call and keeps no copy, which is why PlayerPorts
 * checks LuaManager's IsInit first.
 */
#include "client/player/PlayerInfoWrap.h"

#include "frontend/lua/LuaManager.h"

namespace brigade
{

int PlayerInfoWrap::HeroSkinIdInUse() const
{
    return LuaManager::Instance()->GetHeroSkinIdInUse();
}

bool PlayerInfoWrap::HeroSkinInUseIsAdvance() const
{
    return LuaManager::Instance()->GetHeroSkinInUseIsAdvance();
}

std::vector<int> PlayerInfoWrap::HeroSkinInUsePendantIds() const
{
    return LuaManager::Instance()->GetHeroSkinInUsePendantIds();
}

} // namespace brigade
