#include "battle/engine/KitchenSetup.h"

#include "battle/engine/room/GameRoom.h"
#include "battle/entities/MoveableManager.h"
#include "battle/entities/PlayerFactory.h"
#include "battle/entities/food/ElementData.h"
#include "battle/entities/food/Food.h"
#include "battle/entities/food/FoodFactory.h"
#include "battle/entities/player/Player.h"
#include "battle/kitchen/StationFactory.h"
#include "battle/kitchen/stations/StationSlime.h"
#include "battle/kitchen/utensils/Utensil.h"
#include "battle/kitchen/utensils/UtensilFactory.h"
#include "battle/map/LatticeManager.h"
#include "battle/stages/items/ItemFactory.h"
#include "battle/stages/npcs/NpcMarmot.h"
#include "battle/types/FightMode.h"
#include "battle/types/NPCType.h"
#include "config/DataManager.h"
#include "core/Debugger.h"

#include <algorithm>

#include "PB_MapStationData.pb.h"
#include "battleinfo.pb.h"
#include "chef.pb.h"

namespace brigade
{

namespace
{

/// More utensils than this on one station are a slip in the table.
constexpr int MaxUtensilStack = 1000;

void CreateItems(const google::protobuf::RepeatedPtrField<PB_MapItem>& records)
{
    for (const PB_MapItem& record : records)
        ItemFactory::Get(record, nullptr, static_cast<MapItemType>(record.itemtype()));
}

} // namespace

void KitchenSetup::InitCharacters() const
{
    InitChefs();

    const auto npcType = static_cast<NPCType>(mStage.npc_type());
    for (const PB_MapNpc& record : mMap.npcs())
        PlayerFactory::GetNpc(&record, npcType)->SetData(mStage.npc_res_id(), npcType);

    for (Player* chef : MoveableManager::Instance()->GetAllPlayers())
        chef->InitializeSkill(chef->GetRoomPlayer()->HeroData->skillid());
}

void KitchenSetup::InitChefs() const
{
    std::vector<const PB_MapPlayer*> freeSlots;
    for (const PB_MapPlayer& slot : mMap.players())
        freeSlots.push_back(&slot);

    for (const auto& member : GameRoom::Instance()->GetPlayer())
    {
        const auto slot = std::ranges::find(freeSlots, member->teamId, &PB_MapPlayer::team);
        if (slot == freeSlots.end())
        {
            Debugger::LogError("The kitchen has no start for player {0} of team {1}", member->playerId, member->teamId);
            continue;
        }
        PlayerFactory::Get(*slot, member.get());
        freeSlots.erase(slot);
    }
}

void KitchenSetup::InitStationsAndItems() const
{
    for (const PB_MapStation& record : mMap.stations())
        StationFactory::Get(static_cast<StationType>(record.stationtype()), record, false, 0);

    CreateItems(mMap.items());
    if (static_cast<FightMode>(mStage.battle_mode()) == FightMode::Endless)
        CreateItems(mMap.challengeitems());
}

void KitchenSetup::InitSlimeArea() const
{
    const auto& cells = mMap.slime().gridids();
    std::vector<int>& freeCells = LatticeManager::Instance()->SlimeGrid();
    freeCells.insert(freeCells.end(), cells.begin(), cells.end());

    // The slimes grow their areas in turns until none can. Without free cells, each has the one under it.
    for (bool grown = true; grown;)
    {
        grown = false;
        for (AbstractContainer* slime : MoveableManager::Instance()->GetAllContainers(ContainerType::Slime))
            grown |= static_cast<StationSlime*>(slime)->InitArea();
    }
}

void KitchenSetup::InitNpcStation() const
{
    for (AbstractContainer* npc : MoveableManager::Instance()->GetAllContainers(ContainerType::Npc))
    {
        if (auto* const marmot = As<NpcMarmot>(npc))
            marmot->InitBonfire();
    }
}

void KitchenSetup::InitUtensil() const
{
    DataManager& tables = *DataManager::Instance();
    const auto* const set = tables.Get<RES::PB_BattleKitchenUtensil>(mStage.battle_kitchen_utensil_id());
    if (!set)
        return;

    for (const RES::SingleKitchenUtensilConfig& entry : set->single_utensil_init_config_array())
    {
        Station* const station = MoveableManager::Instance()->GetStationByID(
            static_cast<ContainerType>(entry.utensil_type()), entry.scene_container_id());
        const auto* const row = station ? tables.Get<RES::PB_KitchenUtensil>(entry.utensil_id()) : nullptr;
        if (!row)
            continue;
        if (entry.utensil_count() > MaxUtensilStack)
        {
            Debugger::LogError("Utensil set {0} has too many of utensil {1}", set->id(), entry.utensil_id());
            continue;
        }

        for (int i = 0; i < entry.utensil_count(); ++i)
        {
            Utensil* const utensil = UtensilFactory::Get(static_cast<ContainerType>(row->type()), station->GetTeam());
            if (!utensil)
                break;
            utensil->SetBornStation(station);
            station->PutContent(utensil, 0, true);
        }
    }
}

void KitchenSetup::InitElement() const
{
    if (mStage.battle_element_init_id() < 1)
        return;
    if (const auto* set = DataManager::Instance()->Get<RES::PB_BattleElementInit>(mStage.battle_element_init_id()))
        std::ranges::for_each(set->single_element_init_config_array(), PlaceFood);
}

void KitchenSetup::PlaceFood(const RES::SingleElementInitConfig& entry)
{
    const auto stationType = static_cast<ContainerType>(entry.container_type());
    const auto holderType = static_cast<ContainerType>(entry.element_container_type());
    Station* const station = MoveableManager::Instance()->GetStationByID(stationType, entry.scene_container_id());
    if (!station)
    {
        Debugger::LogError("Not Found Match Controller. Id:{0}", entry.scene_container_id());
        return;
    }

    AbstractContainer* const holder =
        holderType == stationType ? station : As<AbstractContainer>(station->GetContent(0));
    if (!holder || holder->GetContainerType() != holderType)
        return;

    const std::span<const int> elements(entry.element_id_array().data(), entry.element_id_array().size());
    if (Food* const food = FoodFactory::Get(ElementData::GetElementsModel(elements, holderType), Team::NoTeam))
        holder->PutContent(food, 0, true);
}

} // namespace brigade
