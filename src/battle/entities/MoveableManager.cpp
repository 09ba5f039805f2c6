/*
 * Keeps the registry of a battle's objects and drives their updates. A station registers as
 * station, container and moveable in turn, each step adding its own list or table entry, and
 * removal walks the same chain. Lookups by guid go through a table, the others search the lists.
 * While VisitAll walks the objects, removals are only noted; the objects leave the list and return
 * to the pool after the walk.
 */
#include "battle/entities/MoveableManager.h"

#include "battle/entities/BattlePool.h"
#include "battle/entities/ScopedFlag.h"
#include "battle/entities/food/Food.h"
#include "battle/entities/player/Player.h"
#include "battle/kitchen/stations/StationFoodCreator.h"
#include "battle/kitchen/stations/StationHugeFood.h"
#include "battle/stages/items/FixedItems.h"
#include "battle/stages/items/ItemMove.h"
#include "battle/stages/npcs/Npc.h"
#include "core/Debugger.h"
#include "physics/PhysicsManager.h"

#include "PB_MapStationData.pb.h"

namespace brigade
{
namespace
{

// An object of NoTeam serves whichever team asks.
bool ServesTeam(const AbstractMoveable& object, Team team)
{
    return object.GetTeam() == team || object.GetTeam() == Team::NoTeam;
}

// True for a food source that gives out the element, and for a container whose top content is a
// food that includes it. A source of another element is still judged by its content.
bool SuppliesElement(AbstractContainer& container, int elementId)
{
    const ContainerType type = container.GetContainerType();
    const bool isSource =
        type == ContainerType::FoodBox || type == ContainerType::FoodBasket || type == ContainerType::FishingRod;
    if (const auto* source = isSource ? As<Station>(&container) : nullptr; source && source->ElementId() == elementId)
        return true;

    const Food* const food = As<Food>(container.GetTopContent());
    return food && std::ranges::find(food->ElementIds(), elementId) != food->ElementIds().end();
}

// The class of the object decides which map data is read. An object without map data matches no
// key, not even an empty one.
bool HasMapKey(const AbstractMoveable* object, std::string_view key)
{
    if (const auto* station = As<Station>(object))
        return station->PbMapStation() && station->Key() == key;
    if (const auto* moving = As<ItemMove>(object))
        return moving->PbMapMoveDataList() && moving->PbMapMoveDataList()->key() == key;
    const auto* plane = As<ItemPlane>(object);
    return plane && plane->PbMapItem() && plane->PbMapItem()->key() == key;
}

/// The first object of a list that matches, or null.
template <class List, class Predicate>
std::ranges::range_value_t<List> FirstMatch(const List& list, const Predicate& matches)
{
    const auto found = std::ranges::find_if(list, matches);
    return found == list.end() ? nullptr : *found;
}

} // namespace

// The table starts at FirstGuid and grows on demand: FirstGuid + 5 in an empty table makes six
// entries. The reference holds only until the table grows again.
MoveableManager::Entry& MoveableManager::MakeEntry(int guid)
{
    const auto index = static_cast<size_t>(guid - AbstractGuidObject::FirstGuid);
    if (index >= mByGuid.size())
        mByGuid.resize(index + 1);
    return mByGuid[index];
}

// Only the moveable entry tells whether a guid is taken. AddStation, AddContainer and AddMoveable
// each ask in turn, which works because that entry is written last.
bool MoveableManager::CanRegister(const AbstractMoveable& object, std::string_view kind) const
{
    const int guid = object.GetGuid();
    if (guid < AbstractGuidObject::FirstGuid)
        Debugger::LogError("{0}:[{1}] was not reset.", kind, guid);
    else if (GetMoveable(guid))
        Debugger::LogError("{0}:[{1}] is exist.", kind, guid);
    else
        return true;
    return false;
}

void MoveableManager::AddMoveable(AbstractMoveable* moveable)
{
    if (!CanRegister(*moveable, "Moveable"))
        return;
    mMoveables.push_back(moveable);
    MakeEntry(moveable->GetGuid()).moveable = moveable;
}

void MoveableManager::AddContainer(AbstractContainer* container)
{
    if (!CanRegister(*container, "Container"))
        return;
    const auto type = static_cast<size_t>(container->GetContainerType());
    if (type >= mByType.size())
        mByType.resize(type + 1);
    mByType[type].push_back(container);
    if (container->GetContainerType() == ContainerType::Player)
        mPlayers.push_back(As<Player>(container));
    MakeEntry(container->GetGuid()).container = container;
    // Must stay last: once the moveable entry is set, CanRegister refuses the object.
    AddMoveable(container);
}

void MoveableManager::AddStation(Station* station)
{
    if (!CanRegister(*station, "Station"))
        return;
    mStations.push_back(station);
    AddContainer(station);
}

// Lists the food without touching the guid table, so a double entry has to be found by searching
// the list.
void MoveableManager::AddFood(Food* food)
{
    if (std::ranges::find(mFoods, food) == mFoods.end())
        mFoods.push_back(food);
    else
        Debugger::LogError("Moveable:[{0}] is exist.", food->GetGuid());
}

void MoveableManager::RemoveMoveable(AbstractMoveable* moveable)
{
    const int guid = moveable->GetGuid();
    if (GetMoveable(guid) != moveable)
    {
        Debugger::LogError("Moveable:[{0}] not exist.", guid);
        return;
    }
    // The guid stops resolving at once, even when the rest of the removal has to wait.
    MakeEntry(guid).moveable = nullptr;

    // Erasing during a walk would shift the list: with object 3 gone, object 4 moves into its
    // place and the walk goes on at 4, skipping it.
    if (mUpdating)
    {
        moveable->SetRemoved(true);
        mRemoved.push_back(moveable);
        return;
    }
    std::erase(mMoveables, moveable);
    // Put ends the object's life and clears it, so nothing may read its data after this.
    BattlePool::Put(moveable);
}

void MoveableManager::RemoveContainer(AbstractContainer* container)
{
    const int guid = container->GetGuid();
    if (GetContainer(guid) != container)
    {
        Debugger::LogError("Container:[{0}] not exist.", guid);
        return;
    }
    // Only the list of the present type is searched, so a container must keep the type under which
    // it was registered.
    std::erase(mByType[static_cast<size_t>(container->GetContainerType())], container);
    std::erase(mPlayers, container);
    if (container == mSelfPlayer)
        mSelfPlayer = nullptr;
    MakeEntry(guid).container = nullptr;
    // Comes last because it may hand the container to the pool, which clears the guid and type
    // used above.
    RemoveMoveable(container);
}

void MoveableManager::RemoveStation(Station* station)
{
    std::erase(mStations, station);
    RemoveContainer(station);
}

void MoveableManager::RemoveFood(Food* food)
{
    std::erase(mFoods, food);
}

Station* MoveableManager::GetStationByID(ContainerType type, std::string_view stationID) const
{
    const auto hasId = [&](AbstractContainer* container)
    { return container->Is<Station>() && As<Station>(container)->GetStationId() == stationID; };
    // The search stays within one type, so the same id under another type is not found.
    return As<Station>(FirstMatch(GetAllContainers(type), hasId));
}

Station* MoveableManager::GetStationByKey(std::string_view key) const
{
    return FirstMatch(mStations, [&](const Station* station) { return HasMapKey(station, key); });
}

AbstractMoveable* MoveableManager::GetMoveableByKey(std::string_view key) const
{
    return FirstMatch(mMoveables, [&](const AbstractMoveable* object) { return HasMapKey(object, key); });
}

Npc* MoveableManager::GetNpcByNpcId(int id) const
{
    const auto hasId = [&](AbstractContainer* container)
    {
        const Npc* const npc = As<Npc>(container);
        // An NPC without map data has no id to compare and is passed over.
        return npc && npc->PbMapNpc() && npc->PbMapNpc()->npcid() == id;
    };
    return As<Npc>(FirstMatch(GetAllContainers(ContainerType::Npc), hasId));
}

// The result is a view of the registry's own list, not a copy. Registering or removing a container
// may invalidate it. A type beyond the table gives an empty view.
std::span<AbstractContainer* const> MoveableManager::GetAllContainers(ContainerType type) const
{
    const auto index = static_cast<size_t>(type);
    if (index >= mByType.size())
        return {};
    return mByType[index];
}

// Replaces what the list held. Objects of NoTeam are included.
void MoveableManager::GetContainers(ContainerType type, Team team, std::vector<AbstractContainer*>& list) const
{
    list.clear();
    std::ranges::copy_if(GetAllContainers(type), std::back_inserter(list),
                         [&](AbstractContainer* container) { return ServesTeam(*container, team); });
}

// Appends, so the caller clears the list when it wants a fresh one. The team must match exactly;
// unlike GetContainers, this does not add objects of NoTeam.
void MoveableManager::GetAllTeamContainers(Team team, ContainerType type, std::vector<AbstractContainer*>& list) const
{
    std::ranges::copy_if(GetAllContainers(type), std::back_inserter(list),
                         [&](AbstractContainer* container) { return container->GetTeam() == team; });
}

// Appends the containers that are filled, or with hasContent false the empty ones, including those
// of NoTeam.
void MoveableManager::GetContentContainers(ContainerType type, Team team, bool hasContent,
                                           std::vector<AbstractContainer*>& list) const
{
    std::ranges::copy_if(GetAllContainers(type), std::back_inserter(list),
                         [&](AbstractContainer* container)
                         { return ServesTeam(*container, team) && container->HasContent() == hasContent; });
}

// Appends to the list and includes containers of NoTeam.
void MoveableManager::GetFoodContainers(ContainerType type, Team team, int foodID,
                                        std::vector<AbstractContainer*>& list) const
{
    std::ranges::copy_if(GetAllContainers(type), std::back_inserter(list),
                         [&](AbstractContainer* container)
                         { return ServesTeam(*container, team) && SuppliesElement(*container, foodID); });
}

// Appends to the list. The team must match exactly, and station groups are left out.
void MoveableManager::GetAllTeamStationList(Team team, std::vector<Station*>& list) const
{
    std::ranges::copy_if(mStations, std::back_inserter(list),
                         [&](Station* station) {
                             return station->GetTeam() == team &&
                                    station->GetContainerType() != ContainerType::StationGroup;
                         });
}

void MoveableManager::GetAllGround(std::vector<AbstractMoveable*>& list) const
{
    list.clear();
    for (AbstractMoveable* object : mMoveables)
    {
        // Objects without a physics body cannot count as ground.
        const PhysicsComponent* const body = object->GetPhysicsComponent();
        if (body && body->LayerGroup() == EnumGroup::Ground)
            list.push_back(object);
    }
}

void MoveableManager::GetTeamPlayers(Team team, std::vector<Player*>& list) const
{
    list.clear();
    std::ranges::copy_if(mPlayers, std::back_inserter(list), [&](Player* chef) { return chef->GetTeam() == team; });
}

// The index follows the order of registration, and a removed chef moves the later ones down by
// one. An index out of range, negative ones included, gives null.
Player* MoveableManager::GetPlayerByIndex(int index) const
{
    return index >= 0 && index < std::ssize(mPlayers) ? mPlayers[index] : nullptr;
}

Player* MoveableManager::GetPlayerByPlayerId(uint64_t playerId) const
{
    return FirstMatch(mPlayers, [&](const Player* chef) { return chef->PlayerId() == playerId; });
}

// An unknown id leaves no own player: the former one is dropped and null is returned.
Player* MoveableManager::SetSelfPlayer(uint64_t playerId)
{
    return mSelfPlayer = GetPlayerByPlayerId(playerId);
}

// The position of the own player in the order of registration: 2 for the third chef. Without any
// chefs it is 0; when there are chefs but the own player is not set, it is -1.
int MoveableManager::GetPlayerSeatIndex() const
{
    if (mPlayers.empty())
        return 0;
    const auto found = std::ranges::find(mPlayers, mSelfPlayer);
    return found == mPlayers.end() ? -1 : static_cast<int>(found - mPlayers.begin());
}

bool MoveableManager::CheckSelfCanMove() const
{
    return mSelfPlayer && mSelfPlayer->CheckCanMove();
}

bool MoveableManager::CheckSelfSameTeam(Team team) const
{
    return mSelfPlayer && mSelfPlayer->GetTeam() == team;
}

FP MoveableManager::DeathHeight() const
{
    return PhysicsManager::Instance()->DeathHeight;
}

// The value lives in the physics manager, so setting it here changes it for every reader there.
void MoveableManager::SetDeathHeight(FP height)
{
    PhysicsManager::Instance()->DeathHeight = height;
}

// Visits the objects in the order of registration. The index loop allows for objects that are
// added on the way: the list may move in memory, and the new ones are visited in the same pass.
template <class Visit>
void MoveableManager::VisitAll(const Visit& visit)
{
    {
        const ScopedFlag updating(mUpdating);
        for (size_t i = 0; i < mMoveables.size(); ++i)
            visit(*mMoveables[i]);
    }
    // The flag is down again, so the objects noted during the walk can now leave the list and go
    // to the pool. A removal that happens from here on takes effect directly.
    for (size_t i = 0; i < mRemoved.size(); ++i)
    {
        std::erase(mMoveables, mRemoved[i]);
        BattlePool::Put(mRemoved[i]);
    }
    mRemoved.clear();
}

void MoveableManager::Update(FP deltaTime)
{
    VisitAll(
        [deltaTime](AbstractMoveable& object)
        {
            // An object removed earlier in this pass is still in the list and must not be updated.
            // A chef that is skipped leaves a trace entry; other objects leave none.
            if (!object.Paused() && !object.Removed())
                object.Update(deltaTime);
            else if (object.Is<Player>())
                EvolutionManager::LogTrack(TraceId::RegistrySkipPlayer, object.GetGuid());
        });
}

void MoveableManager::AfterInit()
{
    // By index, since AfterInit may register further objects; they get their call in the same
    // loop.
    for (size_t i = 0; i < mMoveables.size(); ++i)
        mMoveables[i]->AfterInit();
}

void MoveableManager::Rebuild()
{
    for (size_t i = 0; i < mMoveables.size(); ++i)
        mMoveables[i]->Rebuild();
    // A second pass, so that Rebuild2 can count on the first step being done for the other
    // objects, such as a holder that comes later in the list.
    for (size_t i = 0; i < mMoveables.size(); ++i)
        mMoveables[i]->Rebuild2();
}

void MoveableManager::StopAllMonitor()
{
    for (Player* chef : mPlayers)
        chef->StopAllMonitor();
}

void MoveableManager::StopPlayerUpdate(bool stop)
{
    for (Player* chef : mPlayers)
    {
        chef->SetStopPlayerUpdate(stop);
        // The chefs leave the run state both when they are stopped and when they are let go again.
        chef->ExitState(PlayerStateType::Run);
        chef->GetPhysicsComponent()->IsNeedLateUpdate = !stop;
    }
}

void MoveableManager::RefreshHugeFood()
{
    for (AbstractContainer* container : GetAllContainers(ContainerType::HugeFood))
        As<StationHugeFood>(container)->ResetHugeFood();
}

// Tells the food creators of the team, and those of NoTeam, for which team the order was finished.
void MoveableManager::FinishOrder(Team team)
{
    for (AbstractContainer* container : GetAllContainers(ContainerType::FoodCreator))
    {
        if (ServesTeam(*container, team))
            As<StationFoodCreator>(container)->SetCreateFood(team);
    }
}

// Releases the objects first, while the tables are still filled, because unregistering looks them
// up there. Only then are the lists emptied for the next battle.
void MoveableManager::Clear()
{
    EvolutionManager::LogTrack(TraceId::RegistryClear);
    VisitAll(
        [](AbstractMoveable& object)
        {
            // The release of one object may already have unregistered a later one, which must not
            // be released twice.
            if (!object.Removed())
                object.Release();
        });

    // Those that did not unregister themselves.
    for (AbstractMoveable* object : mMoveables)
        BattlePool::Put(object);

    mMoveables.clear();
    mByGuid.clear();
    // Empties the list of each type but keeps the outer table, so the types need not be added
    // again.
    for (std::vector<AbstractContainer*>& containers : mByType)
        containers.clear();
    mStations.clear();
    mFoods.clear();
    mPlayers.clear();
    mSelfPlayer = nullptr;
    mDeathTrigger = DeathTriggerType::Normal;
    // The height is kept outside this class, so emptying the lists would not reset it.
    SetDeathHeight(0);
}

} // namespace brigade
