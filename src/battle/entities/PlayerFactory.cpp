/*
 * Both factory methods take an object from its pool, fill it from the map record, register it as a
 * container and only then rebuild it. Put ends that path through the registry rather than by
 * handing the object to a pool here.
 */
#include "battle/entities/PlayerFactory.h"

#include "battle/entities/BattlePool.h"
#include "battle/entities/MoveableManager.h"
#include "battle/entities/player/Player.h"
#include "battle/stages/npcs/NpcMarmot.h"
#include "battle/stages/npcs/NpcNinjaCat.h"

namespace brigade
{
namespace
{

Npc* TakeNpc(NPCType type)
{
    switch (type)
    {
    case NPCType::Mouse:
        return BattlePool::Get<NpcMarmot>();
    case NPCType::Cat:
        return BattlePool::Get<NpcNinjaCat>();
    default:
        return BattlePool::Get<Npc>();
    }
}

} // namespace

Player* PlayerFactory::Get(const PB_MapPlayer* pbMapPlayer, RoomPlayer* roomPlayer)
{
    auto* const chef = BattlePool::Get<Player>();
    chef->Reset(pbMapPlayer, roomPlayer);
    // The order of these calls gives the chefs their seats. Registering before Rebuild lets
    // lookups by guid find the chef while it is announced.
    MoveableManager::Instance()->AddContainer(chef);
    chef->Rebuild();
    return chef;
}

Npc* PlayerFactory::GetNpc(const PB_MapNpc* pbMapNpc, NPCType type)
{
    Npc* const npc = TakeNpc(type);
    npc->Reset(pbMapNpc);
    MoveableManager::Instance()->AddContainer(npc);
    npc->Rebuild();
    return npc;
}

void PlayerFactory::Put(Character* character)
{
    MoveableManager::Instance()->RemoveContainer(character);
}

} // namespace brigade
