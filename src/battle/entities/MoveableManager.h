#pragma once

#include "battle/entities/AbstractContainer.h"
#include "core/Singleton.h"

namespace brigade
{

class Food;
class Npc;
class Player;
class Station;

/// The registry of the battle's objects. The order of registration is the order of updates, and gives the chefs their
/// seats. The lists that it returns are its own: valid until an object of that list comes or goes.
class MoveableManager : public Singleton<MoveableManager>
{
public:
    // Registration. A doubled or unknown guid is logged and changes nothing.

    void AddMoveable(AbstractMoveable* moveable);
    void AddContainer(AbstractContainer* container);
    void AddStation(Station* station);
    /// Only enters the list of foods; AddMoveable registers it.
    void AddFood(Food* food);
    /// Returns the object to its pool: at once, or when the running pass is over.
    void RemoveMoveable(AbstractMoveable* moveable);
    void RemoveContainer(AbstractContainer* container);
    void RemoveStation(Station* station);
    /// Only leaves the list of foods.
    void RemoveFood(Food* food);

    // Single objects; null when there is none.

    AbstractMoveable* GetMoveable(int guid) const { return EntryOf(guid).moveable; }
    AbstractContainer* GetContainer(int guid) const { return EntryOf(guid).container; }
    /// The object of a guid, when it is a T.
    template <class T>
    T* Get(int guid) const
    {
        return As<T>(GetMoveable(guid));
    }
    /// The type's first container of the team or of no team.
    AbstractContainer* GetFirstContainer(ContainerType type, Team team) const
    {
        for (AbstractContainer* container : GetAllContainers(type))
        {
            if (container->GetTeam() == team || container->GetTeam() == Team::NoTeam)
                return container;
        }
        return nullptr;
    }

    Station* GetStationByID(ContainerType type, std::string_view stationID) const;
    /// By the key of the map record.
    Station* GetStationByKey(std::string_view key) const;
    /// A station, a moving item or a plane, by the key of its map record.
    AbstractMoveable* GetMoveableByKey(std::string_view key) const;
    Npc* GetNpcByNpcId(int id) const;

    // Lists, in the order of registration.

    /// During a pass, also those that are Removed.
    std::span<AbstractMoveable* const> GetAllMoveables() const { return mMoveables; }
    std::span<Station* const> GetAllStation() const { return mStations; }
    std::span<Food* const> GetAllFood() const { return mFoods; }
    std::span<AbstractContainer* const> GetAllContainers(ContainerType type) const;
    /// The chefs, by seat.
    std::span<Player* const> GetAllPlayers() const { return mPlayers; }

    /// Empties the list and fills it with the type's containers of the team or of no team.
    void GetContainers(ContainerType type, Team team, std::vector<AbstractContainer*>& list) const;
    /// Appends the type's containers of exactly that team.
    void GetAllTeamContainers(Team team, ContainerType type, std::vector<AbstractContainer*>& list) const;
    /// Appends the type's full, or empty, containers of the team or of no team.
    void GetContentContainers(ContainerType type, Team team, bool hasContent,
                              std::vector<AbstractContainer*>& list) const;
    /// Appends the type's containers of the team or of no team that supply an element.
    void GetFoodContainers(ContainerType type, Team team, int foodID, std::vector<AbstractContainer*>& list) const;
    /// Appends the stations of exactly that team, without station groups.
    void GetAllTeamStationList(Team team, std::vector<Station*>& list) const;
    /// Empties the list and fills it with the objects whose bodies are ground.
    void GetAllGround(std::vector<AbstractMoveable*>& list) const;
    /// Empties the list and fills it with the chefs of exactly that team.
    void GetTeamPlayers(Team team, std::vector<Player*>& list) const;
    /// Appends every object that is a T.
    template <class T>
    void GetItemsByType(std::vector<T*>& list) const
    {
        for (AbstractMoveable* moveable : mMoveables)
        {
            if (T* const match = As<T>(moveable))
                list.push_back(match);
        }
    }

    // Chefs

    /// The chef of a seat, or null.
    Player* GetPlayerByIndex(int index) const;
    Player* GetPlayerByPlayerId(uint64_t playerId) const;
    /// The local player's chef; null for an observer.
    Player* GetSelfPlayer() const { return mSelfPlayer; }
    Player* SetSelfPlayer(uint64_t playerId);
    /// The local chef's seat: 0 while there are no chefs, -1 when it is not among them.
    int GetPlayerSeatIndex() const;
    /// Both are false without a local chef.
    bool CheckSelfCanMove() const;
    bool CheckSelfSameTeam(Team team) const;

    // The stage's abyss; both end with the battle.

    DeathTriggerType DeathTrigger() const { return mDeathTrigger; }
    void SetDeathTrigger(DeathTriggerType type) { mDeathTrigger = type; }
    FP DeathHeight() const;
    void SetDeathHeight(FP height);

    // Passes over the objects

    /// Steps every object, including those that are registered meanwhile.
    void Update(FP deltaTime);
    /// Whether Update or Clear is running.
    bool Updating() const { return mUpdating; }
    void AfterInit();
    /// Announces all objects to the view, then their states.
    void Rebuild();
    /// Closes the chefs' offline and idle measurements.
    void StopAllMonitor();
    /// Halts all chefs, or lets them go on.
    void StopPlayerUpdate(bool stop);
    /// Refills every huge food.
    void RefreshHugeFood();
    /// Tells the team's food creators that an order is finished.
    void FinishOrder(Team team);
    /// Releases every object.
    void Clear() override;

private:
    struct Entry
    {
        AbstractMoveable* moveable = nullptr;
        AbstractContainer* container = nullptr;
    };

    Entry EntryOf(int guid) const
    {
        const auto index = static_cast<size_t>(int64_t{guid} - AbstractGuidObject::FirstGuid);
        return index < mByGuid.size() ? mByGuid[index] : Entry{};
    }
    Entry& MakeEntry(int guid);
    /// Logs why not.
    bool CanRegister(const AbstractMoveable& object, std::string_view kind) const;
    /// A pass over all objects; those that are removed meanwhile go to their pools when it is over.
    template <class Visit>
    void VisitAll(const Visit& visit);

    std::vector<AbstractMoveable*> mMoveables;
    std::vector<AbstractMoveable*> mRemoved; ///< during the running pass, in the order of removal
    std::vector<Entry> mByGuid;              ///< indexed from the first guid
    std::vector<std::vector<AbstractContainer*>> mByType;
    std::vector<Station*> mStations;
    std::vector<Food*> mFoods;
    std::vector<Player*> mPlayers;
    Player* mSelfPlayer = nullptr;
    DeathTriggerType mDeathTrigger = DeathTriggerType::Normal;
    bool mUpdating = false;
};

} // namespace brigade
