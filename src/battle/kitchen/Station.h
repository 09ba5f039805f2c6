#pragma once

#include "battle/entities/AbstractContainer.h"
#include "battle/kitchen/StationType.h"
#include "battle/types/CookingFoodAction.h"
#include "physics/common/AABB.h"

#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace PB_MapStationData
{
class PB_MapStation;
} // namespace PB_MapStationData

namespace RES
{
class PB_Station;
class PB_StationKitchen;
} // namespace RES

namespace brigade
{

namespace physics
{
class Joint;
} // namespace physics

class Food;
class PhysicsBoxComponent;
class Player;
class Utensil;
enum class Direction : int;
enum class PlayerStateType : int;

/// A piece of kitchen furniture: a container with a box on the lattice, a work loop, and rules for what may be put on
/// it. StationFactory makes them. A handler is the guid of the chef on whose behalf something happens, or 0.
class Station : public AbstractContainer
{
public:
    using MapRecord = PB_MapStationData::PB_MapStation;

    explicit Station(ContainerType type, InteractiveAuthority authority = InteractiveAuthority::SameTeam);
    ~Station() override;

    // Life cycle

    /// Starts a new life from a copy of the record. The resource id is 0 for the stations of the map.
    virtual void Reset(const MapRecord& record, int resId);
    using AbstractContainer::Reset;
    void ResetPropertyData() override;
    void Rebuild() override;
    void Rebuild2() override;
    void Update(FP deltaTime) override;
    /// Empties the station between two rounds. One that moves goes home.
    void RoundReset();
    /// Names the mover that the map put the station on. Its home is there, wherever that is.
    void SetCarrier(MoveComponent& carrier) { mLife.carrier = &carrier; }
    /// Takes a station that was made in mid-battle into the lattice, which the map's own enter together. Its release
    /// takes it out again.
    void JoinRunningBattle();
    bool JoinedRunningBattle() const { return mLife.joinedRunningBattle; }
    void Release() override;
    void Clear() override;

    // What the map and the tables say

    StationType GetStationType() const { return static_cast<StationType>(GetContainerType()); }
    /// The id by which tables name the station; not unique.
    const std::string& GetStationId() const;
    /// The same as a number, if it is one.
    std::optional<int> StationNumber() const;
    /// The name by which other map records refer to the station.
    const std::string& Key() const;
    /// The element that a box, a basket or a huge food hands out.
    int ElementId() const;
    PlayerHandle GetPlayerHandle() const { return mLife.handle; }
    /// Notes in the record that the station rides a mover.
    void SetIsMoveStation(bool isMoveStation);
    /// The station's own copy of its map record; null outside a battle.
    const MapRecord* PbMapStation() const { return mLife.record; }
    /// The rows of the station's kind; either may be null.
    const RES::PB_Station* PbStation() const { return mLife.row; }
    const RES::PB_StationKitchen* PbStationKitchen() const { return mLife.kitchenRow; }
    /// The kind under which recipes know the station.
    ContainerType GetVirtualType() const override { return mLife.virtualType; }

    // Work by hand

    /// Whether the chef can start to work here; if valid, he does.
    virtual bool TryBeginWork(Player* player, bool valid);
    /// Lets one chef go before the work is done.
    virtual void StopWork(Player* player);
    virtual bool HasWorkingPlayer(const Player* player) const;
    /// The chefs at work, in the order in which they began.
    std::span<Player* const> WorkingPlayers() const { return mWorkingPlayers; }
    /// Whether the work loop runs in this step.
    virtual bool CheckCanWork() const { return !mWorkingPlayers.empty(); }
    /// The work of this step; with 0 or less the step is skipped.
    virtual FP CalcWorkSpeed(FP deltaTime);
    /// Applies that work, and tells whether all is done.
    virtual bool ExecuteWorkValue(FP speed);
    /// Ends the work for everybody.
    virtual void WorkDone();

    // Cooking

    /// How fast the content cooks, per second, with and without buffs.
    virtual FP GetCookingSpeed(const AbstractMoveable* content) const;
    virtual FP GetDefaultCookingSpeed(const AbstractMoveable* content) const;
    FP GetAttribute(AppendAttributeType type, AbstractMoveable* content) override;
    /// By what factor buffs speed an attribute up.
    FP GetAttributeRatio(AppendAttributeType type) const;
    /// The percentage to which the food on top is cooked.
    FP GetCookProgress() const;

    // Putting and taking

    bool CanPut(AbstractMoveable* content, int handler) override;
    /// Whether the station takes that kind of utensil; true for null, which stands for anything else.
    virtual bool CanPutUtensil(const Utensil* utensil) const;
    /// Whether more may be put on what is there.
    virtual bool CheckMultiContainer() const { return false; }
    bool CanExchange(AbstractMoveable* content, int handler) override;
    /// True also when an empty utensil stands on top.
    bool CheckEmpty() const override;
    bool CheckSameTeam(AbstractMoveable* other, int handler) override;
    bool CheckInsideSameTeam(AbstractMoveable* other, int handler) override;
    /// Whether a utensil of that kind, which the station must accept, is on it.
    bool HasInsideContent(ContainerType type) const;
    void PutContent(AbstractMoveable* content, int handler, bool top) override;
    /// Takes what a conveyor hands on.
    virtual void PutMoveContent(AbstractMoveable* content, int handler);
    /// Whether a chef can aim at the station.
    virtual bool CanSelected() const { return ActiveSelf() && !Parent(); }

    /// Bars a chef from the station; each call needs its own RemoveRestrictHandler.
    void AddRestrictHandler(int handler) { mRestrictHandler.push_back(handler); }
    void RemoveRestrictHandler(int handler);
    bool HasRestrictHandler(int handler) const;
    bool CheckRestrict(int handler) const { return HasRestrictHandler(handler); }

    // Tips

    /// Tells a chef why his click did nothing.
    virtual void ShowTips(AbstractContainer* other);
    /// Tells a chef to wait while the station, or a utensil on it, is cooking; whether it did.
    bool ShowWorkingTips(AbstractContainer* other, KitchenUtensilState state);
    /// The text that says where a food must go for an action; throws std::invalid_argument for an unknown one.
    static std::string_view GetMatchTipsKey(CookingFoodAction action);

    // Pushing and carrying

    /// Welds the station to a chef, if both are empty and free.
    bool TryPush(Player* player);
    /// Loosens the weld; the chef calls it when he leaves his push state.
    void OnStopPush();
    /// Whether a chef may lift the station, or set it on another.
    bool CanPutTo(AbstractContainer* container) override;
    bool TryPutTo(AbstractContainer* container, int handler, bool valid) override;
    void PutTo(AbstractContainer* container, int handler) override;
    /// Sets a carried station down in front of its holder.
    void PutToGround();
    /// Snaps the position to the half-unit grid.
    void ResetPosition();
    void SetPhysicsActive(bool active);
    /// Tells the view where the station is: in the world, or relative to what carries it.
    void SyncPositionRotation();
    /// Called when the box has moved.
    virtual void OnPositionUpdateCallBack(FPVector position, FP angle);
    /// A station that drowns or is crushed is home at once.
    void OnDeath(DeathTriggerType deathType) override;
    /// The same for the stations that a container holds, before it is emptied.
    static void SendHomeFrom(const AbstractContainer& holder);
    /// The world axis that is closest to where the object faces.
    static FPVector GetMoveableForward(const AbstractMoveable* moveable);
    /// The nearest multiple of one half.
    static FP GetGridPos(FP value);

    // Geometry

    PhysicsBoxComponent* GetPhysicsBoxComponent() const { return mLife.box; }
    FPVector Size() const;
    /// The size along the world's axes.
    FPVector TransformSize() const;
    void SetTransformSize(FPVector size);
    physics::AABB BoundingBox() const;
    /// Where contents lie, in the world.
    FPVector AttachPointPos() const;
    void SetAttachPointPos(FPVector position) { mLife.attachPointPos = position; }
    bool ContainsPoint(FPVector point) const;
    FPVector ClosestPointOnBounds(FPVector origin) const;
    /// The middle of the free side at which a chef who comes from there should stand.
    FPVector ClosestPointOnBoundsMiddle(FPVector origin) const;
    /// Replaces the buffer's points by a place in front of each free side: -X, +X, -Z, +Z.
    void AllClosestPointOnBoundsMiddle(std::vector<FPVector>& points) const;
    /// The same, but a neighbour that rides a mover blocks no side.
    void AllClosestPointIgnoreMovingTables(std::vector<FPVector>& points) const;
    /// One of the four directions, turned as the station is.
    FPVector GetDirVec(brigade::Direction worldDir) const;
    /// The station that this one faces, or null.
    Station* StationInFront() const;

protected:
    /// Adds a chef to the workers, with a working time of 0. He leaves any other work.
    void AddWorker(Player* player);
    void ClearWorkers();
    /// Visits the workers from the last to the first. The function may send workers away.
    template <class Function>
    void ForEachWorkerLastFirst(const Function& function)
    {
        for (size_t i = mWorkingPlayers.size(); i-- > 0;)
        {
            if (i < mWorkingPlayers.size())
                function(mWorkingPlayers[i]);
        }
    }
    /// Tells the workers, last first, that the work of their state is done.
    void EndWorkStates(PlayerStateType state);
    /// Lets a step pass for a worker who cuts; gives the value of his chop, if one falls in this step.
    std::optional<FP> Chop(Player* player);
    /// Credits a finished chop to the food's cutters, and to whoever fetched the food.
    static void RecordFinishedChop(const Food& food, std::span<Player* const> chefs);

    /// The hooks of ShowTips, before and after the failed click is counted; true ends the search for a tip.
    virtual bool ShowEmptyHandTips(AbstractContainer* other);
    virtual bool ShowSpecialTips(AbstractContainer* other);
    /// Shows a text about this station to a chef. Always true, for the hooks to return.
    bool ShowTip(const AbstractContainer* other, std::string_view key);
    /// The same in a speech bubble.
    void ShowDialogTip(const AbstractContainer* other, std::string_view key);
    /// Shows what is wrong with a plate or a food, if anything.
    bool TryContentTips(AbstractMoveable* content, AbstractContainer* container, bool isContentInHand);

    /// Whether a container that holds something is on top: nothing stacks on that.
    bool HasFilledContainerOnTop() const;

private:
    void CreateBox();
    /// Its place on the map.
    FPVector Home() const;
    /// Ends what the station was doing when it was brought there.
    void SettleAtHome();
    void SettleAfterPush();
    /// Gives a station that was carried its body back.
    void StandAt(FPVector place);
    void EndPushForGood();
    const RES::PB_StationKitchen& Rules() const;
    bool ShowEmptyPlateErrorTips(AbstractMoveable* handInsideContent, AbstractMoveable* stationInsideContent);
    bool ShowTopUtensilTips(AbstractContainer* other);

    struct Life
    {
        const MapRecord* record = nullptr;
        const RES::PB_Station* row = nullptr;
        const RES::PB_StationKitchen* kitchenRow = nullptr;
        PhysicsBoxComponent* box = nullptr;
        MoveComponent* carrier = nullptr; ///< null for a station that stands on the floor
        ContainerType virtualType = ContainerType::NoType;
        PlayerHandle handle = PlayerHandle::None;
        int resId = 0;
        bool joinedRunningBattle = false;
        FPVector attachPoint;    ///< in the station's frame
        FPVector attachPointPos; ///< in the world, while the station rides no mover
        Player* pushPlayer = nullptr;
        std::shared_ptr<physics::Joint> joint;
        bool sliding = false; ///< the box moved in the last step
    };

    Life mLife;
    std::unique_ptr<MapRecord> mRecord;
    std::vector<int> mRestrictHandler;
    std::vector<Player*> mWorkingPlayers;
    std::vector<FP> mWorkingTimes; ///< one for each of mWorkingPlayers
};

} // namespace brigade
