/*
 * Runs the local chef ahead of the simulation on a collision capsule. OnPredictionAxisBegin queues
 * the stick's move, OnPredictionAxisRevise drops the moves that the simulation has executed, and
 * OnPredictionAxisEnd replays the rest; OnFlowTransform then draws the model after the capsule.
 * The whole queue is replayed each time, so the capsule must first be back at the simulated
 * position, or the same moves would add up. For other chefs the queue is only counted.
 */
#include "battle/engine/EngineBattle.h"
#include "battle/engine/EvolutionManager.h"
#include "battle/engine/LockStepActionManager.h"
#include "battle/entities/MoveableManager.h"
#include "battle/entities/player/Player.h"
#include "battle/kitchen/Station.h"
#include "battle/properties/PlayerData.h"
#include "platform/collision/CharacterController.h"
#include "telemetry/PerformanceMonitoring.h"
#include "view/characters/AnimatorParameters.h"
#include "view/characters/MonoPlayer.h"
#include "view/flow/MonoMoveableManager.h"

#include <algorithm>

namespace brigade
{
namespace
{

/// A speed in units a second as the distance of one step.
float DistancePerStep(FP speed)
{
    // The frame length is in milliseconds, hence the factor: 4 units a second at 50 ms a frame
    // make 0.2 a step.
    return speed.AsFloat() * EngineBattle::Instance()->FrameLength().AsFloat() * 0.001f;
}

bool ChefMayRun(const Player* chef)
{
    return chef && !chef->Failed() && chef->GetPlayerData() &&
           !chef->GetPlayerData()->CheckRestrictState(PlayerStateType::Run);
}

} // namespace

void MonoPlayer::CreateCapsule()
{
    const Player* const chef = Chef();
    // The capsule is a sibling of the model, not a child, so that the model can glide after it
    // without dragging it along.
    SceneObject& object = SceneObject::Create("MonoPhysics_" + std::to_string(BindGuid), transform->Parent());
    mCharacterController = object.AddComponent<CharacterController>();
    mCharacterController->skinWidth = 0.0001f;
    mCharacterController->center = {0, 0.7f, 0};
    if (!chef)
        return;

    // A little thinner than the body, so that it slides wherever the simulation lets the chef stand.
    mRadius = chef->Radius().AsFloat();
    // mRadius keeps the full value for OnSqueeze; a chef of 0.4 gets a capsule of 0.398.
    mCharacterController->radius = mRadius - 0.002f;
    mCharacterController->height = chef->Height().AsFloat();
}

void MonoPlayer::PredictionReset()
{
    const Player* const chef = Chef();
    if (!EngineBattle::Instance()->CheckPredictionEnable() || !chef)
        return;
    MonoContainer::PredictionReset();
    SetPredictionEnable(true);
    // CachePredictionData still accepts a move when the queue holds PredictionStepCount entries,
    // so it can grow to one more.
    PredictionViewQueue.reserve(EngineBattle::PredictionStepCount + 1);
    mPredictionSpeed = DistancePerStep(chef->Data()->GetDefaultPropertyValue(CPropType::PlayerMoveSpeed));
    mNormalOffsetSqrHalf = mPredictionSpeed * mPredictionSpeed / 4;
}

void MonoPlayer::ClearPredictionData()
{
    SetPredictedRun(false);
    mIsAhead = false;
    // Left at its old value, it would stamp the next moves with too late a frame if the count
    // starts lower.
    mPredictionViewNextFrame = 0;
    MonoContainer::ClearPredictionData();
}

void MonoPlayer::SetPosition(FPVector position)
{
    RecordPosition(position);
    // With moves still queued the capsule stays where the replay left it; only the recorded
    // position changes.
    if (PredictionViewQueue.empty())
        OnResetLogicPosition();
}

void MonoPlayer::SetForcePosition(FPVector position)
{
    MonoContainer::SetForcePosition(position);
    // After a jump the old glide speed would carry the model past its new place.
    PositionDampVelocity = {};
    OnResetLogicPosition();
}

void MonoPlayer::SetRotation(FP angle)
{
    // The local chef already faces where the stick points now.
    if (PredictionViewQueue.empty() || !IsLocal())
        SetSelfRotation(angle);
}

void MonoPlayer::SetSelfRotation(FP angle)
{
    const Vector3 now = Rotation();
    // Only the yaw is replaced; pitch and roll stay as the model has them. This is just the goal,
    // which OnFlowTransform turns towards.
    mRealRotation = FromEuler({now.x, angle.AsFloat(), now.z});
    mRealAngle = angle;
}

void MonoPlayer::OnPredictionAxisBegin()
{
    if (IsLocal())
        PredictionSelfAxis();
    else
        PredictionOtherAxis();
}

void MonoPlayer::PredictionSelfAxis()
{
    const AxesDirection stick = LockStepActionManager::Instance()->CurrentAxes();
    const Player* const chef = Chef();
    const bool mayRun = ChefMayRun(chef) && !chef->StopPlayerUpdate();
    // What he is held back from is never confirmed, and would keep him away from where he stands.
    if (!mayRun)
        PredictionViewQueue.clear();

    // While a robot cooks for him, the server takes none of his moves.
    if (chef && chef->Offline())
        return SetPredictedRun(chef->CheckInState(PlayerStateType::Run));

    const bool isRunning = mayRun && (stick.X != 0 || stick.Z != 0);
    SetPredictedRun(isRunning);
    if (!isRunning)
        return;

    // Remembers that he faces the stick rather than the simulated angle, until
    // OnPredictionAxisRevise turns him back.
    mIsAhead = true;
    // Normalized, so that a diagonal is no faster: (1, 1) becomes about (0.71, 0.71).
    const Vector3 direction = Normalized(Vector3{static_cast<float>(stick.X), 0, static_cast<float>(stick.Z)});
    SetSelfRotation(chef->GetDegree(FPVector(direction)));
    CachePredictionData(direction, stick.PredictionFrame);
}

void MonoPlayer::PredictionOtherAxis()
{
    const Vector3 delta = GetPredictionAxis();
    // The base version is named outright, since the override below stamps frames and speeds that
    // only the local chef's replay needs.
    if (ChefMayRun(Chef()) && Dot(delta, delta) != 0)
        MonoContainer::CachePredictionData(delta, LockStepActionManager::Instance()->StepCountAxes());
}

void MonoPlayer::SetPredictedRun(bool running)
{
    // The animator is touched only when the value changes, not at each step.
    if (std::exchange(mPredictionAxes, running) != running)
        SetAnimatorBool(NewPlayerAnimationConfig::RunBool, running);
}

void MonoPlayer::CachePredictionData(Vector3 axis, int stepCount)
{
    const Player* const chef = Chef();
    // A full queue refuses the new move and keeps the older ones, which are confirmed first.
    if (!chef || std::ssize(PredictionViewQueue) > EngineBattle::PredictionStepCount)
        return;

    // A stick command lasts two steps: found a second time, it stands for the later one.
    const float speed = DistancePerStep(chef->Data()->GetPropertyValue(CPropType::PlayerMoveSpeed));
    // A command of frame 10 is queued as 10 and, when read again, as 11. The speed is capped at
    // the default: with 0.2 a step, a boost to 0.3 is replayed as 0.2, but a slowdown to 0.1 as
    // 0.1. The offset stays empty until the replay measures it.
    PredictionViewQueue.push_back(
        {std::max(stepCount, mPredictionViewNextFrame), axis, std::min(speed, mPredictionSpeed), {}});
    mPredictionViewNextFrame = stepCount + 1;
}

void MonoPlayer::OnPredictionAxisRevise()
{
    if (!IsLocal())
        return MonoContainer::OnPredictionAxisRevise();

    Player* const chef = Chef();
    if (const PredictionLogicData* const executed = chef ? chef->GetPredictionLogicData() : nullptr)
    {
        // With ExecuteExtra the simulation ran two moves at once, so each gets half of the
        // distance: 0.4 for frames 9 and 10 is 0.2 apiece. The earlier frame goes first, because
        // removing frame 10 would also drop 9 without comparing it.
        const Vector3 delta = GetPredictionAxis() * (executed->ExecuteExtra ? 0.5f : 1);
        if (executed->ExecuteExtra)
            RemovePredictionAxis(executed->ClientFrame - 1, delta);
        RemovePredictionAxis(executed->ClientFrame, delta);

        // Nothing confirms the moves from before a robot took over.
        if (chef->Offline())
            PredictionViewQueue.clear();

        // The last move before the stick's release has run. It may not have turned him: a dash ignores that.
        const AxesDirection stick = LockStepActionManager::Instance()->CurrentAxes();
        const bool hasRunLast = stick.X == 0 && stick.Z == 0 && executed->ClientFrame >= stick.PredictionFrame - 1;
        if (mIsAhead && (hasRunLast || chef->Offline()))
        {
            mIsAhead = false;
            SetSelfRotation(chef->Angle());
        }
    }
    ForgetDeltaWhenStill();
}

void MonoPlayer::RemovePredictionAxis(int frame, Vector3 axis)
{
    auto move = PredictionViewQueue.begin();
    // Stops at the first later frame, which relies on the queue being in frame order. Entries from
    // before the frame are dropped as unconfirmed.
    for (; move != PredictionViewQueue.end() && move->PredictionViewFrame <= frame; ++move)
    {
        // Compares along the simulated move only. At a step of 0.2 the tolerance is 0.01: a
        // replayed 0.16 differs by 0.2 * 0.04 = 0.008 and passes, while 0.14 gives 0.012 and
        // fails.
        const bool isConfirmed = move->PredictionViewFrame == frame &&
                                 std::abs(Dot(axis, axis - move->PredictionOffset)) <= mNormalOffsetSqrHalf;
        PerformanceMonitoring::Instance()->FailedPredictionMonitor(isConfirmed);
    }
    PredictionViewQueue.erase(PredictionViewQueue.begin(), move);
}

void MonoPlayer::OnResetLogicPosition()
{
    if (mCharacterController)
        mCharacterController->GetTransform().SetPosition(RealPositionCurrent);
}

void MonoPlayer::OnSqueeze(MonoPlayer& other)
{
    constexpr float Push = 0.01f;

    if (IsDead || other.IsDead || !mCharacterController || !other.mCharacterController)
        return;
    const Vector3 apart =
        mCharacterController->GetTransform().Position() - other.mCharacterController->GetTransform().Position();
    // Two chefs with a radius of 0.4 are pushed once their centres are within 0.81, each by 0.01
    // in opposite directions.
    if (Length(apart) > GetRadius() + other.GetRadius() + Push)
        return;
    mCharacterController->Move(Normalized(apart) * Push);
    other.mCharacterController->Move(Normalized(apart) * -Push);
}

void MonoPlayer::OnPredictionAxisEnd()
{
    // Other chefs' entries have no speed: they are counted, but there is nothing to replay.
    const int count = static_cast<int>(PredictionViewQueue.size());
    if (!IsLocal())
        return PerformanceMonitoring::Instance()->PredictionCountMonitor(count);

    PerformanceMonitoring::Instance()->SelfPredictionCountMonitor(count);
    if (!mCharacterController || IsDead)
        return;
    const Transform& capsule = mCharacterController->GetTransform();
    for (PredictionViewData& move : PredictionViewQueue)
    {
        // A wall may shorten a move or make it slide, so the distance really covered is kept for
        // RemovePredictionAxis to compare. Each move starts where the one before ended.
        const Vector3 before = capsule.Position();
        mCharacterController->Move(move.PredictionAxis * move.PredictionSpeed);
        move.PredictionOffset = capsule.Position() - before;
    }
}

void MonoPlayer::OnFlowTransform()
{
    if (!mCharacterController || !transform)
        return;
    const Vector3 capsule = mCharacterController->GetTransform().Position();
    // The capsule decides only x and z; the height comes from the simulation.
    SmoothTowards({capsule.x, RealPositionCurrent.y, capsule.z});
    TurnTowards(mRealRotation);
}

void MonoPlayer::OnPredictionButtonADown()
{
    Player* const chef = Chef();
    Station* const station =
        mStationSelected ? MoveableManager::Instance()->Get<Station>(mStationSelected->BindGuid) : nullptr;
    if (!chef || !station || !station->HasContent() || chef->HasContent())
        return;

    // Only this client asks, so nothing of it may reach the state hash.
    const UntracedScope untraced;
    // An idle chef first tries to work at the station, and only when that is refused is a pick-up
    // considered. Work that begins anywhere but at a chopping board shows nothing early.
    if (chef->CheckInState(PlayerStateType::Idle) && station->TryBeginWork(chef, /*valid=*/false))
    {
        if (station->GetContainerType() == ContainerType::ChoppingBoard)
            ChangeToPreState(NewPlayerAnimationConfig::PreCut);
    }
    else if (chef->TryMix(station, 0, /*valid=*/false, /*self=*/false))
        ChangeToPreState(NewPlayerAnimationConfig::PreCatch);
}

} // namespace brigade
