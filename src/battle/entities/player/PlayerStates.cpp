/*
 * Carries out what a chef does as a state is entered, stepped and left, by switching on the state
 * type and calling back into the chef. Most states only send a show or hide signal, while running,
 * dashing, working, pushing, dying and fishing do more. Death and fishing share a set of timers
 * that their entry fills and their update runs down, so an update relies on the entry before it. A
 * death also ends from here: its update leaves the state and asks for Idle.
 */
#include "battle/entities/player/PlayerStates.h"

#include "battle/entities/player/Player.h"
#include "battle/kitchen/Station.h"
#include "battle/map/bodies/PhysicsCharacterComponent.h"
#include "battle/properties/PropertyData.h"
#include "battle/statistics/GameInfoRecorder.h"
#include "events/EventToLogic.h"
#include "events/EventToView.h"
#include "physics/PhysicsManager.h"

namespace brigade
{
namespace
{

constexpr FP DeathShowTime = 1000;

/// A state that falls back from the stack, or that a script asks for, has no data.
PlayerStateData OrDefaults(const OptionalStateData& data)
{
    return data.value_or(PlayerStateData{});
}

} // namespace

void PlayerStates::OnEnter(PlayerStateType type, const OptionalStateData& data)
{
    switch (type)
    {
    case PlayerStateType::Skill:
    case PlayerStateType::Morph:
        break;
    case PlayerStateType::Death:
        EnterDeath(OrDefaults(data).DeathType);
        break;
    case PlayerStateType::Fishing:
        EnterFishing(OrDefaults(data));
        break;
    default:
        mChef.PlayerChangeState(type, true);
    }
}

void PlayerStates::OnUpdate(PlayerStateType type, const OptionalStateData& data, FP deltaTime)
{
    switch (type)
    {
    case PlayerStateType::Run:
        UpdateRun();
        break;
    case PlayerStateType::Dash:
        MoveBody(mChef.GetDirection().Normalized());
        break;
    case PlayerStateType::Death:
        UpdateDeath(deltaTime);
        break;
    case PlayerStateType::Fishing:
        UpdateFishing(OrDefaults(data).TargetGuid, deltaTime);
        break;
    default:
        break;
    }
}

void PlayerStates::OnExit(PlayerStateType type, const OptionalStateData& data)
{
    switch (type)
    {
    case PlayerStateType::Idle:
    case PlayerStateType::Skill:
    case PlayerStateType::Morph:
        break;
    case PlayerStateType::Wash:
    case PlayerStateType::Cut:
        EndWork(data);
        mChef.PlayerChangeState(type, false);
        break;
    case PlayerStateType::Push:
        mChef.OnStopPush();
        mChef.PlayerChangeState(type, false);
        break;
    case PlayerStateType::Run:
        mChef.PlayerChangeState(type, false);
        EvolutionManager::LogTrack(TraceId::RunStateExit);
        // A run sets a velocity that the body keeps, so without this the chef would glide on after
        // leaving the state.
        mChef.GetPhysicsCharacterComponent()->Stop();
        break;
    case PlayerStateType::Death:
        ExitDeath();
        break;
    case PlayerStateType::Fishing:
        ExitFishing(data);
        break;
    default:
        mChef.PlayerChangeState(type, false);
    }
}

void PlayerStates::Rebuild(PlayerStateType type, const OptionalStateData& data)
{
    if (type == PlayerStateType::Death)
        AnnounceDeath(OrDefaults(data).DeathType);
    // A fisher shows his state only once he holds the rod.
    else if (type != PlayerStateType::Fishing || mTimers.rodLeft <= 0)
        mChef.PlayerChangeState(type, true);
}

void PlayerStates::UpdateRun()
{
    // The body keeps its velocity, so a stick's entry acts only once.
    PredictionLogicData* const entry = mChef.GetPredictionLogicData();
    // Marks an entry with a client frame above 0 as done while testing it. With ClientFrame 7 the
    // first step finds ExecuteDone false and goes on, and the second finds it true and returns. An
    // entry with frame 0 is carried out in every step.
    if (!entry || (entry->ClientFrame > 0 && std::exchange(entry->ExecuteDone, true)))
        return;
    if (entry->Axis.X == 0 && entry->Axis.Z == 0)
        return;

    // A merged entry may end in the stop, which has no direction: he still faces where he last went.
    const bool endsInStop = entry->AxisOriginal == FPVector::Zero;
    mChef.OnPlayerRotation(mChef.GetDegree(endsInStop ? entry->Axis : entry->AxisOriginal));
    MoveBody(entry->Axis);
}

void PlayerStates::MoveBody(FPVector direction)
{
    mChef.GetPhysicsCharacterComponent()->Move(direction, mChef.Data()->GetPropertyValue(CPropType::PlayerMoveSpeed));
}

void PlayerStates::EndWork(const OptionalStateData& data)
{
    // The data the state is left with decides how the work ends; a value other than these two
    // calls neither.
    const int how = OrDefaults(data).WorkStopType;
    if (how == PlayerStateData::StopWork)
        mChef.WorkStop();
    else if (how == PlayerStateData::EndWork)
        mChef.WorkEnd();
}

void PlayerStates::EnterDeath(DeathTriggerType deathType)
{
    mChef.PlayerChangeState(PlayerStateType::Death, true);
    if (auto* const carried = As<Station>(mChef.GetTopContent()))
        carried->OnDeath(DeathTriggerType::Normal);
    GameInfoRecorder::Instance()->RecorderPlayerDeath(mChef.PlayerId(), deathType);
    // Also makes the state machine leave the restricted states at once, so a chef who dies while
    // cutting passes through the exit of Cut, and through EndWork, here.
    mChef.AddAllRestrictType();
    mChef.OnStopPush(); // the push state may have been refused
    mChef.GetPhysicsComponent()->SetActive(false);

    mTimers.dying = true;
    mTimers.deathLeft = DeathShowTime;
    mTimers.resurrection = mChef.Data()->GetPropertyValue(CPropType::PlayerResurrectionTime) * 1000;
    // Reads the timers, so they have to be set by now.
    AnnounceDeath(deathType);
    LogicEventManager.DispatchEvent(EventToLogic::EVT_PLAYER_DEATH_TO_LOGIC, mChef.GetGuid());
}

// Runs both phases of a death on one countdown. With steps of 50 ms and a resurrection property of
// 5, the twentieth step brings 1000 down to 0, clears the contents and loads 5000; a hundred steps
// later the state is left. Time that overshoots a phase is not carried into the next.
void PlayerStates::UpdateDeath(FP deltaTime)
{
    mTimers.deathLeft -= deltaTime;
    if (mTimers.deathLeft > 0)
        return;

    if (!mTimers.dying)
    {
        // Death is left first, so that ExitDeath has restored body, place and restrictions before
        // Idle is asked for.
        mChef.ExitState(PlayerStateType::Death);
        mChef.Transition2State(PlayerStateType::Idle);
        return;
    }
    mChef.ClearContent();
    EvolutionManager::LogTrack(TraceId::DeathStateDrop, mChef.GetGuid());
    mTimers.dying = false;
    mTimers.deathLeft = mTimers.resurrection;
}

void PlayerStates::ExitDeath()
{
    mChef.PlayerChangeState(PlayerStateType::Death, false);
    mChef.RemoveAllRestrictType();

    PhysicsComponent& body = *mChef.GetPhysicsComponent();
    body.SetActive(true);
    body.SetGravity(FPVector::Zero);
    mChef.SetPosition(mChef.RebornPosition());
    PhysicsManager::Instance()->NotifyRefreshContact();
    EventManager.DispatchEvent(EventToView::EVT_PLAYER_REBORN, mChef.GetGuid(), mChef.Position());
}

void PlayerStates::AnnounceDeath(DeathTriggerType deathType)
{
    // A view that joins late is told what is left. With 400 ms of the show remaining and a
    // resurrection time of 5000 it gets 400 and 5000; with 3000 of the wait remaining it gets 0
    // and 3000.
    const FP left = FPMath::Max(mTimers.deathLeft, 0);
    const FP showTime = mTimers.dying ? left : FP::Zero;
    const FP waitTime = mTimers.dying ? mTimers.resurrection : left;
    EventManager.DispatchEvent(EventToView::EVT_PLAYER_DEATH_TO_VIEW, mChef.GetGuid(), static_cast<int>(deathType),
                               showTime, waitTime, mChef.RebornPosition());
}

void PlayerStates::EnterFishing(const PlayerStateData& data)
{
    // Adding a restriction also leaves the state if it is entered, so a running chef is stopped
    // before he is turned.
    mChef.AddRestrictStateType(PlayerStateType::Run);
    mChef.AddRestrictStateType(PlayerStateType::Skill);
    mChef.OnPlayerRotation(mChef.GetDegree((data.LookAtPos - mChef.Position()).Normalized()));
    EventManager.DispatchEvent(EventToView::EVT_SYNC_FORCE_ROTATION, mChef.GetGuid(), mChef.Angle());
    mTimers.rodLeft = data.DurationTime;
}

void PlayerStates::UpdateFishing(int rodGuid, FP deltaTime)
{
    // At 0 nothing is pending, so the rod appears once: with a duration of 500 and steps of 50 the
    // tenth step shows it, and later ones return here.
    if (mTimers.rodLeft <= 0)
        return;
    mTimers.rodLeft -= deltaTime;
    if (mTimers.rodLeft > 0)
        return;
    mChef.PlayerChangeState(PlayerStateType::Fishing, true);
    EventManager.DispatchEvent(EventToView::EVT_SHOW_FISHING_ROD_IN_HANDLE, mChef.GetGuid(), rodGuid);
}

void PlayerStates::ExitFishing(const OptionalStateData& data)
{
    EndWork(data);
    mTimers.rodLeft = 0;
    mChef.PlayerChangeState(PlayerStateType::Fishing, false);
    // Takes back the two restrictions made on entry; the two lists have to match, or the chef
    // could stay barred from a state after fishing.
    mChef.RemoveRestrictState(PlayerStateType::Run);
    mChef.RemoveRestrictState(PlayerStateType::Skill);
}

} // namespace brigade
