#pragma once

#include "battle/entities/AbstractGuidObject.h"
#include "battle/entities/TimerList.h"
#include "battle/map/movers/MoveTypes.h"
#include "battle/types/DeathTriggerType.h"
#include "battle/types/KitchenUtensilState.h"
#include "battle/types/Team.h"

#include <memory>
#include <span>
#include <string_view>

namespace brigade
{

class AbstractContainer;
class AiComponent;
class ISkill;
class MoveComponent;
class NavigateComponent;
class PhysicsComponent;
class PropertyData;

/// Who may interact with an object.
enum class InteractiveAuthority : int
{
    Not = 0,
    SameTeam = 1, ///< NoTeam is compatible with every team
    All = 2
};

/// The values that a holder gives the food inside it.
enum class AppendAttributeType : int
{
    CookingSpeed = 0,
    ToWarningSpeed = 1,
    ToWarningValue = 2,
    ToOverSpeed = 3,
    ToOverValue = 4,
    ExtraWarningValue = 5
};

/// Every object of the kitchen: chefs, NPCs, stations, utensils, foods and map items.
///
/// In all transfers `handler` is the guid of the acting chef or NPC (0 for none), and a `valid` of false only asks
/// whether the transfer would succeed.
class AbstractMoveable : public AbstractGuidObject
{
public:
    using ReleaseCallback = std::function<void(AbstractMoveable*)>;

    AbstractMoveable();
    ~AbstractMoveable() override;

    // Life cycle

    /// Begins a life: a new guid, the team and fresh property data.
    virtual void Reset(Team team);
    /// Takes the property data of the object's kind.
    virtual void ResetPropertyData();
    /// Announces the object to the view.
    virtual void Rebuild() {}
    /// Announces its state, once all objects are announced.
    virtual void Rebuild2();
    /// The battle's set-up is complete.
    virtual void AfterInit() {}
    /// One step: timers, buff states, navigation. Any of them may release the object; see IsAlive.
    virtual void Update(FP deltaTime);
    /// The battle has ended.
    virtual void StopAllMonitor() {}
    /// Leaves its holder, gives up its parts and is cleared. The subclass then unregisters it.
    virtual void Release();
    void Clear() override;
    /// Release runs the callbacks in the order in which they were added.
    void AddReleaseCallback(ReleaseCallback callback) { mReleaseCallbacks.push_back(std::move(callback)); }

    /// The registry skips a paused object.
    bool Paused() const { return mState.paused; }
    void SetPaused(bool paused) { mState.paused = paused; }
    /// Unregistered during a pass of the registry.
    bool Removed() const { return mRemoved; }
    void SetRemoved(bool removed) { mRemoved = removed; }

    // Place

    /// Kept by the body when there is one; otherwise a change is announced to the view.
    FPVector Position() const;
    void SetPosition(FPVector position);
    /// In degrees; kept like the position.
    FP Angle() const;
    void SetAngle(FP angle);
    /// The forward unit vector; zero without a body. An object that no mover carries keeps its first answer.
    FPVector Direction();
    /// +Z turned by an angle, or by the object's own.
    static FPVector GetDirection(FP degree);
    FPVector GetDirection() const { return GetDirection(Angle()); }
    /// The shorter signed turn from one angle to another.
    static FP GetRotationDegree(FP degreeA, FP degreeB);
    virtual FP Radius() const { return 1; }

    /// Shown and colliding.
    virtual bool ActiveSelf() const { return mActiveSelf; }
    /// Switches the object, its body and what it carries on or off; with `hideRender` its model too.
    virtual void ChangeActive(bool active, bool hideRender);
    /// It fell, was crushed or touched something deadly.
    virtual void OnDeath(DeathTriggerType /*deathType*/) {}

    // Walking

    virtual FPVector MoveDirection() const { return {}; }
    virtual FPVector PhyMoveDirection() const { return {}; }
    virtual void MoveInDirection(FPVector /*direction*/) {}
    virtual void StopMove() {}

    // Movers

    /// Driven or carried by a mover.
    bool EnableMoved() const { return mState.enableMoved; }
    void SetEnableMoved(bool enable) { mState.enableMoved = enable; }
    /// Kept by the body when there is one.
    MoveComponent* GetMoveComponent() const;
    void SetMoveComponent(MoveComponent* mover);
    /// The objects that are carried along with this one, each once.
    std::span<AbstractMoveable* const> MoveChildList() const { return mMoveChildren; }
    void AddMoveChild(AbstractMoveable* child);
    /// Warns the view of a movement of this object and of all that it carries.
    void OnMoveWaring(MoveSystemStepType stepType, int warningTime);
    /// A mover has been attached.
    virtual void SetMoveEvent() {}
    /// Whether the cells under its box count as walkable.
    bool IsWalkAble() const { return mState.isWalkAble; }
    void SetIsWalkAble(bool walkable) { mState.isWalkAble = walkable; }
    /// The step in which a conveyor last took the object.
    int ConveyStepCount() const { return mState.conveyStepCount; }
    void SetConveyStepCount(int step) { mState.conveyStepCount = step; }

    // Team

    Team GetTeam() const { return mState.team; }
    void SetTeam(Team team) { mState.team = team; }
    /// The team that the interaction rule compares.
    virtual Team GetVirtualTeam() const { return mState.team; }
    InteractiveAuthority GetInteractiveAuthority() const { return mAuthority; }
    /// What a constructor sets is what every life starts with.
    void SetInteractiveAuthority(InteractiveAuthority authority) { mAuthority = authority; }
    /// Whether this object and all its holders may interact with the other.
    virtual bool CheckSameTeam(AbstractMoveable* other, int handler);
    /// The same for this object alone.
    virtual bool CheckInsideSameTeam(AbstractMoveable* other, int handler);

    // Holder

    /// The container that holds the object, or null.
    AbstractContainer* Parent() const { return mState.parent; }
    /// Only sets the link; containers use ChangeParent and UnLinkParent.
    void SetParent(AbstractContainer* parent) { mState.parent = parent; }
    /// The outermost holder, or the object itself.
    AbstractMoveable* GetRoot();
    /// Links a holder, which takes this object's working state.
    virtual void ChangeParent(AbstractContainer* parent);
    /// Unlinks the holder, which becomes idle.
    virtual void UnLinkParent();
    /// Who last put this object, or something inside it, into a container; 0 for nobody.
    int LastHandler() const { return mState.lastHandler; }
    void SetLastHandler(int handler) { mState.lastHandler = handler; }
    /// Records the handler here and up the holders, as far as the first that names it already.
    void ChangeHandler(int handler);
    /// Asks the holders whether they let go of the content; null stands for this object.
    virtual bool CanTakeOut(AbstractMoveable* content, bool exchange);
    /// Asks the holders for a cooking value; 0 without one.
    virtual FP GetAttribute(AppendAttributeType type, AbstractMoveable* content);

    // Transfers

    /// Receives the content. With `self` it must not be passed on to this object's top content.
    virtual bool TryMix(AbstractMoveable* content, int handler, bool valid, bool self) = 0;
    /// Swaps places with the content.
    virtual bool TryExchange(AbstractMoveable* content, int handler, bool valid) = 0;
    virtual bool CanPutTo(AbstractContainer* container) = 0;
    virtual bool TryPutTo(AbstractContainer* container, int handler, bool valid) = 0;
    virtual void PutTo(AbstractContainer* container, int handler) = 0;

    // Work

    /// Whether its holder works on it. The setter tells nobody; ChangeWorking does.
    bool Working() const { return mState.working; }
    void SetWorking(bool working) { mState.working = working; }
    virtual void ChangeWorking(bool working);
    /// The setter tells nobody; ChangeWorkingState does.
    KitchenUtensilState WorkingState() const { return mState.workingState; }
    void SetWorkingState(KitchenUtensilState state) { mState.workingState = state; }
    /// Passes a new state up the holders and tells the view; false when it is the current one.
    virtual bool ChangeWorkingState(KitchenUtensilState state);
    virtual bool CheckWorking() const { return mState.workingState == KitchenUtensilState::Working; }

    // One-shot timers, in milliseconds

    /// Fires in the next step at the earliest.
    void AddTimer(FP duration, FixTimer::Action action);
    /// A duration of 0 or less only measures. Null, and nothing is added, when the id is in use.
    FixTimer* AddTimer(int id, FP duration, FixTimer::TimerAction action);
    FixTimer* GetTimer(int id) const { return mTimers.Find(id); }
    void RemoveTimer(int id) { mTimers.Remove(id); }

    // Skill

    /// Null when it has none.
    ISkill* TalentSkill() const { return mTalentSkill.get(); }
    /// Asks the scripts for the skill of an id above 0.
    virtual void InitializeSkill(int skillId);
    /// Set from the release of the skill until it ends or is cancelled.
    bool PrepareReleaseSkill() const { return mPrepareReleaseSkill; }
    void SetPrepareReleaseSkill(bool prepare) { mPrepareReleaseSkill = prepare; }
    virtual bool CheckReleaseCondition(bool showTips);
    virtual bool ReleaseSkill(int frame);
    virtual void CancelSkill();
    virtual void OnSkillReleaseEnd();
    virtual void BeforeSkillAnim() {}
    /// Asks the view to play an animation.
    virtual void PlayAnimator(std::string_view name, int animatorType, bool arg);

    // Parts; each is null when the object has none, and after its release

    PropertyData* Data() const { return mState.data; }
    void SetData(PropertyData* data) { mState.data = data; }
    PhysicsComponent* GetPhysicsComponent() const { return mPhysics.get(); }
    void SetPhysicsComponent(std::shared_ptr<PhysicsComponent> component) { mPhysics = std::move(component); }
    AiComponent* AIComponent() const { return mAi.get(); }
    void SetAIComponent(std::shared_ptr<AiComponent> component) { mAi = std::move(component); }
    NavigateComponent* GetNavigateComponent() const { return mNavigation.get(); }
    void SetNavigateComponent(std::shared_ptr<NavigateComponent> component) { mNavigation = std::move(component); }

protected:
    void BeginLife() override;

    /// Tells the view the angle and the position: to move there, or to jump there.
    void AnnouncePlace();
    void ForcePlace();

    /// Whether each of the two may interact with the other.
    bool CheckBothTeams(AbstractMoveable* other, int handler);
    /// Whether both lie in holders that would take the other one instead.
    bool HoldersAllowExchange(AbstractMoveable* other, int handler);

private:
    /// What Clear resets.
    struct State
    {
        Team team = Team::NoTeam;
        KitchenUtensilState workingState = KitchenUtensilState::Idle;
        bool working = false;
        bool paused = false;
        bool enableMoved = false;
        bool isWalkAble = false;
        int lastHandler = 0;
        int conveyStepCount = 0;
        AbstractContainer* parent = nullptr;
        PropertyData* data = nullptr;
        MoveComponent* mover = nullptr;
        FPVector position;
        FP angle;
        FPVector direction; ///< zero until it is first asked for
    };

    bool AuthorityAllows(const AbstractMoveable& other) const;
    void RunReleaseCallbacks();

    State mState;
    TimerList mTimers;
    std::shared_ptr<NavigateComponent> mNavigation;
    std::shared_ptr<PhysicsComponent> mPhysics;
    std::shared_ptr<AiComponent> mAi;
    std::shared_ptr<ISkill> mTalentSkill;
    std::vector<AbstractMoveable*> mMoveChildren;
    std::vector<ReleaseCallback> mReleaseCallbacks;

    // These outlast Clear, and are reset when the next life begins.
    InteractiveAuthority mAuthority = InteractiveAuthority::All;
    InteractiveAuthority mConstructedAuthority = InteractiveAuthority::All;
    bool mActiveSelf = true;
    bool mIsModelHidden = false;
    bool mRemoved = false;
    bool mPrepareReleaseSkill = false;
};

} // namespace brigade
