/*
 * Gives a kitchen object its life, place, holder link, team rule, timers and skill. BeginLife and
 * Reset start a life, Update drives it, and Release ends it in a fixed order: callbacks, holder,
 * parts, view event, Clear, EndLife. Position, angle and mover are read from the physics body
 * while there is one, and from mState otherwise. Questions about teams, taking out and attributes
 * climb from the object through its holders, and so do changes of the working state.
 */
#include "battle/entities/AbstractMoveable.h"

#include "battle/ai/decisions/AiComponent.h"
#include "battle/ai/navigation/NavigateComponent.h"
#include "battle/engine/SimulationScope.h"
#include "battle/entities/AbstractContainer.h"
#include "battle/entities/SkillManager.h"
#include "battle/map/bodies/PhysicsComponent.h"
#include "battle/map/bodies/PhysicsHelper.h"
#include "battle/ports/ISkill.h"
#include "battle/properties/PropertyData.h"
#include "battle/properties/PropertyDataFactory.h"
#include "events/EventToLogic.h"
#include "events/EventToView.h"
#include "physics/PhysicsManager.h"

namespace brigade
{

AbstractMoveable::AbstractMoveable() = default;
AbstractMoveable::~AbstractMoveable() = default;

void AbstractMoveable::BeginLife()
{
    // Life is 0 only at the first hand-out, before the base counts it up. Later lives must not
    // record an authority that was changed in play.
    if (Life() == 0)
        mConstructedAuthority = mAuthority;
    AbstractGuidObject::BeginLife();
    mAuthority = mConstructedAuthority;
    mActiveSelf = true;
    mIsModelHidden = false;
}

void AbstractMoveable::Reset(Team team)
{
    EvolutionManager::LogTrack(TraceId::MoveableReset, team);
    ResetGuid();
    mState.team = team;
    mState.paused = false;
    mState.enableMoved = false;
    mState.isWalkAble = false;
    mPrepareReleaseSkill = false;
    mRemoved = false;
    mMoveChildren.clear();
    ResetPropertyData();
}

void AbstractMoveable::ResetPropertyData()
{
    SetData(PropertyDataFactory::Get(PropGroup::NoGroup, GetTeam(), this));
}

void AbstractMoveable::Rebuild2()
{
    DispatchEvent(EventToView::EVT_ENTITY_WORKING, GetGuid(), mState.working);
    DispatchEvent(EventToView::EVT_ENTITY_STATE, GetGuid(), mState.workingState);
    if (mIsModelHidden)
        DispatchEvent(EventToView::EVT_ENTITY_ACTIVE_CHANGED, GetGuid(), false, true);
}

void AbstractMoveable::Update(FP deltaTime)
{
    if (!mTimers.IsEmpty())
        mTimers.Update(deltaTime);
    // Read after the timers: one that released the object has left data and navigation null, so
    // the rest of the step does nothing.
    if (mState.data)
        mState.data->UpdateState(deltaTime);
    // Held, since its callbacks may release the object.
    if (const auto navigation = mNavigation)
        navigation->Update();
}

void AbstractMoveable::Release()
{
    EvolutionManager::LogTrack(TraceId::MoveableRelease);
    RunReleaseCallbacks();
    if (mState.parent)
        mState.parent->TakeContent(this, 0);

    // Each part is still in place while it ends, since it may call the object.
    if (const auto ai = mAi)
        ai->Clear();
    mAi = nullptr;
    if (const auto navigation = mNavigation)
        navigation->Clear();
    mNavigation = nullptr;
    PropertyDataFactory::Put(mState.data);
    mState.data = nullptr;
    if (const auto body = mPhysics)
        PhysicsManager::Instance()->RemovePhysicsComponent(*body);
    mPhysics = nullptr;
    mState.mover = nullptr;

    DispatchEvent(EventToView::EVT_ENTITY_REMOVE, GetGuid());
    Clear();
    EndLife();
}

void AbstractMoveable::RunReleaseCallbacks()
{
    // Each leaves the list before it runs, so it may release the object once more.
    while (!mReleaseCallbacks.empty())
    {
        // The list is tested anew each round, so a callback added meanwhile runs too.
        const ReleaseCallback callback = std::move(mReleaseCallbacks.front());
        mReleaseCallbacks.erase(mReleaseCallbacks.begin());
        callback(this);
    }
}

void AbstractMoveable::Clear()
{
    EvolutionManager::LogTrack(TraceId::MoveableClear);
    mState = {};
    mTalentSkill = nullptr;
    mAi = nullptr;
    mNavigation = nullptr;
    mPhysics = nullptr;
    mReleaseCallbacks.clear();
    mTimers.Clear();
    mMoveChildren.clear();
    AbstractGuidObject::Clear();
}

FPVector AbstractMoveable::Position() const
{
    return mPhysics ? mPhysics->Position() : mState.position;
}

void AbstractMoveable::SetPosition(FPVector position)
{
    if (mPhysics)
        mPhysics->SetPosition(position);
    else
        DispatchEvent(EventToView::EVT_SYNC_POSITION, GetGuid(), position);
    // Stored with a body too, so that Position has an answer once the body is gone.
    mState.position = position;
}

FP AbstractMoveable::Angle() const
{
    return mPhysics ? mPhysics->Angle() : mState.angle;
}

void AbstractMoveable::SetAngle(FP angle)
{
    if (mPhysics)
        mPhysics->SetAngle(angle);
    else
        DispatchEvent(EventToView::EVT_SYNC_ROTATION, GetGuid(), angle);
    mState.angle = angle;
}

void AbstractMoveable::AnnouncePlace()
{
    DispatchEvent(EventToView::EVT_SYNC_ROTATION, GetGuid(), Angle());
    DispatchEvent(EventToView::EVT_SYNC_POSITION, GetGuid(), Position());
}

void AbstractMoveable::ForcePlace()
{
    DispatchEvent(EventToView::EVT_SYNC_FORCE_ROTATION, GetGuid(), Angle());
    DispatchEvent(EventToView::EVT_SYNC_FORCE_POSITION, GetGuid(), Position());
}

FPVector AbstractMoveable::Direction()
{
    if (!mPhysics)
        return {};
    // The zero vector marks an empty cache. A moved object skips the cache and is computed anew.
    if (!mState.enableMoved && mState.direction != FPVector::Zero)
        return mState.direction;

    const FPVector direction = PhysicsHelper::Transform(FPVector::UnitZ, Angle()).Normalized();
    // Filled only inside a simulation scope, so that a question from elsewhere leaves the object's
    // state alone.
    if (!mState.enableMoved && SimulationScope::IsActive())
        mState.direction = direction;
    return direction;
}

FPVector AbstractMoveable::GetDirection(FP degree)
{
    // 0 degrees gives +Z, (0, 0, 1); 90 degrees gives +X, (1, 0, 0).
    return {FPMath::Sin(degree), 0, FPMath::Cos(degree)};
}

FP AbstractMoveable::GetRotationDegree(FP degreeA, FP degreeB)
{
    // From 350 to 10 the direct turn is -340 and the wrapped one 20, so 20 wins. On a tie the
    // wrapped one is taken: 0 to 180 gives -180. Only one full turn is corrected, so both angles
    // should lie within the same one.
    const FP direct = degreeB - degreeA;
    const FP wrapped = degreeA < degreeB ? direct - 360 : direct + 360;
    return FP::Abs(direct) < FP::Abs(wrapped) ? direct : wrapped;
}

void AbstractMoveable::ChangeActive(bool active, bool hideRender)
{
    // Without a change nothing is passed on to the carried objects, and mIsModelHidden keeps its
    // value.
    if (active == ActiveSelf())
        return;
    mActiveSelf = active;
    if (hideRender)
        mIsModelHidden = !active;
    if (mPhysics)
        mPhysics->SetActive(active);
    DispatchEvent(EventToView::EVT_ENTITY_ACTIVE_CHANGED, GetGuid(), ActiveSelf(), hideRender);
    // What somebody holds was taken off.
    for (size_t i = 0; i < mMoveChildren.size(); ++i)
        if (!mMoveChildren[i]->Parent())
            mMoveChildren[i]->ChangeActive(active, hideRender);
}

MoveComponent* AbstractMoveable::GetMoveComponent() const
{
    return mPhysics ? mPhysics->GetMoveComponent() : mState.mover;
}

void AbstractMoveable::SetMoveComponent(MoveComponent* mover)
{
    if (mPhysics)
        mPhysics->SetMoveComponent(mover);
    mState.mover = mover;
}

void AbstractMoveable::AddMoveChild(AbstractMoveable* child)
{
    if (std::ranges::find(mMoveChildren, child) == mMoveChildren.end())
        mMoveChildren.push_back(child);
}

void AbstractMoveable::OnMoveWaring(MoveSystemStepType stepType, int warningTime)
{
    DispatchEvent(EventToView::EVT_ENTITY_MOVE_WARNING, GetGuid(), static_cast<int>(stepType), warningTime);
    for (size_t i = 0; i < mMoveChildren.size(); ++i)
        mMoveChildren[i]->OnMoveWaring(stepType, warningTime);
}

bool AbstractMoveable::AuthorityAllows(const AbstractMoveable& other) const
{
    if (mAuthority == InteractiveAuthority::Not || other.mAuthority == InteractiveAuthority::Not)
        return false;
    // Two objects open to All skip the team test. One SameTeam on either side is enough to require
    // it, and there NoTeam matches every team.
    if (mAuthority != InteractiveAuthority::SameTeam && other.mAuthority != InteractiveAuthority::SameTeam)
        return true;

    const Team ownTeam = GetVirtualTeam();
    const Team otherTeam = other.GetVirtualTeam();
    return ownTeam == otherTeam || ownTeam == Team::NoTeam || otherTeam == Team::NoTeam;
}

bool AbstractMoveable::CheckSameTeam(AbstractMoveable* other, int handler)
{
    return AuthorityAllows(*other) && (!mState.parent || mState.parent->CheckSameTeam(other, handler));
}

bool AbstractMoveable::CheckInsideSameTeam(AbstractMoveable* other, int /*handler*/)
{
    return AuthorityAllows(*other);
}

bool AbstractMoveable::CheckBothTeams(AbstractMoveable* other, int handler)
{
    // Asked both ways because each call climbs only its own object's holders.
    return CheckSameTeam(other, handler) && other->CheckSameTeam(this, handler);
}

bool AbstractMoveable::HoldersAllowExchange(AbstractMoveable* other, int handler)
{
    // Each holder is asked about the object that would arrive, not the one it holds.
    return Parent() && other->Parent() && Parent()->CanExchange(other, handler) &&
           other->Parent()->CanExchange(this, handler);
}

AbstractMoveable* AbstractMoveable::GetRoot()
{
    AbstractMoveable* root = this;
    while (root->Parent())
        root = root->Parent();
    return root;
}

void AbstractMoveable::ChangeParent(AbstractContainer* parent)
{
    EvolutionManager::LogTrack(TraceId::MoveableChangeParent);
    if (!parent || parent == mState.parent)
        return;
    mState.parent = parent;
    // The link is set first; the state then climbs from the new holder to its own holders.
    parent->ChangeWorkingState(mState.workingState);
}

void AbstractMoveable::UnLinkParent()
{
    EvolutionManager::LogTrack(TraceId::MoveableUnlinkParent);
    if (!mState.parent)
        return;
    // Needs the link, so it comes before the cut. The idle state climbs further up, while this
    // object keeps its own.
    mState.parent->ChangeWorkingState(KitchenUtensilState::Idle);
    mState.parent = nullptr;
}

void AbstractMoveable::ChangeHandler(int handler)
{
    // With handler 7 and a holder that already names 7, only the content is marked and the climb
    // stops at that holder.
    for (AbstractMoveable* object = this; object && object->LastHandler() != handler; object = object->Parent())
        object->SetLastHandler(handler);
}

bool AbstractMoveable::CanTakeOut(AbstractMoveable* content, bool exchange)
{
    // A null becomes this object at the first step, so holders further up still hear which content
    // is meant.
    return !mState.parent || mState.parent->CanTakeOut(content ? content : this, exchange);
}

FP AbstractMoveable::GetAttribute(AppendAttributeType type, AbstractMoveable* /*content*/)
{
    // Passes this object instead of the content, so each holder sees what lies directly in it.
    return mState.parent ? mState.parent->GetAttribute(type, this) : FP::Zero;
}

void AbstractMoveable::ChangeWorking(bool working)
{
    EvolutionManager::LogTrack(TraceId::MoveableChangeWorking, working);
    // Unlike ChangeWorkingState, this tells the view even when the flag stays the same.
    mState.working = working;
    DispatchEvent(EventToView::EVT_ENTITY_WORKING, GetGuid(), working);
}

bool AbstractMoveable::ChangeWorkingState(KitchenUtensilState state)
{
    if (state == mState.workingState)
        return false;
    mState.workingState = state;
    // The holders come first, so their events reach the view before this object's.
    if (mState.parent)
        mState.parent->ChangeWorkingState(state);
    DispatchEvent(EventToView::EVT_ENTITY_STATE, GetGuid(), state);
    return true;
}

void AbstractMoveable::AddTimer(FP duration, FixTimer::Action action)
{
    // A timer without a duration would never fire.
    constexpr FP Shortest = FP::FromRaw(1);
    mTimers.Add(FixTimer(FPMath::Max(duration, Shortest), std::move(action)));
}

FixTimer* AbstractMoveable::AddTimer(int id, FP duration, FixTimer::TimerAction action)
{
    return mTimers.Find(id) ? nullptr : mTimers.Add(FixTimer(id, duration, std::move(action)));
}

void AbstractMoveable::InitializeSkill(int skillId)
{
    // An id of 0 or less leaves a former skill in place.
    if (skillId > 0)
        mTalentSkill = SkillManager::Instance()->GetPlayerSkill(this, skillId);
}

bool AbstractMoveable::CheckReleaseCondition(bool showTips)
{
    return !mPrepareReleaseSkill && mTalentSkill && mTalentSkill->check_release_condition(showTips);
}

bool AbstractMoveable::ReleaseSkill(int /*frame*/)
{
    // Held, so the skill outlives its own calls even if they clear mTalentSkill.
    const auto skill = mTalentSkill;
    if (!CheckReleaseCondition(true))
        return false;
    // Set before the call, so a skill that ends at once can reset it through OnSkillReleaseEnd.
    // Set afterwards, it would stay up and block the next release.
    mPrepareReleaseSkill = true;
    skill->click_down_action();
    return true;
}

void AbstractMoveable::CancelSkill()
{
    if (const auto skill = mTalentSkill)
        skill->cancel();
    mPrepareReleaseSkill = false;
}

void AbstractMoveable::OnSkillReleaseEnd()
{
    mPrepareReleaseSkill = false;
    // Goes to the bus directly, so it is raised even while BattleDef::EventEnable is off. The flag
    // is down already, so a listener may release the skill again.
    EventManager.DispatchEvent(EventToLogic::EVT_SKILL_END, GetGuid());
}

void AbstractMoveable::PlayAnimator(std::string_view name, int animatorType, bool arg)
{
    // Nothing is stored, so Rebuild2 does not replay an animation.
    DispatchEvent(EventToView::EVT_PLAYER_PLAY_ANIMATION_BOOL, GetGuid(), name, animatorType, arg);
}

} // namespace brigade
