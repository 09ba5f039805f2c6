/*
 * Turns queued stick input into running, facing and speed, and passes contacts with other chefs to
 * the AI. SetAxisMove queues a direction, UpdateAxisMove advances the queue, and CheckPlayerMove
 * compares the current direction with the Run state and enters or leaves it. The saved click in
 * mChef links this to the click handling, since a run that ends may turn into work.
 */
#include "battle/entities/player/Player.h"

#include "battle/ai/decisions/PlayerAiComponent.h"
#include "battle/entities/MoveableManager.h"
#include "battle/kitchen/Station.h"
#include "battle/map/bodies/PhysicsCharacterComponent.h"
#include "battle/ports/BattleTelemetry.h"
#include "battle/properties/PropertyData.h"
#include "config/DataManager.h"

#include "keywords_client.pb.h"

namespace brigade
{

void Player::SetAxisMove(FPVector direction, int frame)
{
    if (mMoves.PushStick(direction, frame))
        BattleTelemetry::Instance().RecvAxisCountMonitor(static_cast<int>(mMoves.Waiting().size()));
}

void Player::StopMove()
{
    MoveInDirection(FPVector::Zero);
    ExitState(PlayerStateType::Run);
}

void Player::UpdateAxisMove()
{
    // The queue stands still while the chef may not run. When Advance reports true, a click saved
    // during the run lapses.
    if (CheckCanMove() && mMoves.Advance())
        mChef.saveWorking = false;
}

void Player::CheckPlayerMove()
{
    const bool running = CheckInState(PlayerStateType::Run);
    const bool wantsToRun = MoveDirection() != FPVector::Zero;
    // Running on without a saved click gives up the last workplace, and with it the bonus in the
    // highlight.
    if (wantsToRun && !mChef.saveWorking)
        mChef.workplaceGuid = 0;
    if (wantsToRun && !running)
        Transition2State(PlayerStateType::Run);
    else if (running && !wantsToRun)
        StopRunning();

    // The state is asked for anew, because the calls above may have changed it or been refused.
    if (!CheckInState(PlayerStateType::Run, PlayerStateType::Dash))
        GetPhysicsCharacterComponent()->Stop();
}

// The saved click is cleared as it is read, so work is tried once per click. If the station
// declines, the next step finds no saved click and leaves Run.
void Player::StopRunning()
{
    // Work that begins ends the run by itself. Otherwise the run ends in the next step. Since the click he may have
    // taken something, and work needs empty hands.
    if (!std::exchange(mChef.saveWorking, false))
        ExitState(PlayerStateType::Run);
    else if (Station* const target = GetHighLightTarget(); target && !HasContent())
        target->TryBeginWork(this, true);
}

bool Player::CheckCanMove() const
{
    return AbleTransitionState(PlayerStateType::Run) && !mChef.stopPlayerUpdate;
}

FPVector Player::MoveDirection() const
{
    return mMoves.Current() ? mMoves.Current()->Axis : FPVector::Zero;
}

FPVector Player::PhyMoveDirection() const
{
    const PhysicsCharacterComponent* const body = GetPhysicsCharacterComponent();
    return body ? body->MoveDirection() : FPVector::Zero;
}

FP Player::MaxSpeed() const
{
    DataManager& tables = *DataManager::Instance();
    return tables.GetBattleOptionValue(RES::BATTLE_OPTION_CLIENT_TYPE_MOVE_FORCE) *
           Data()->GetPropertyValue(CPropType::PlayerMoveSpeed) /
           tables.GetBattleOptionValue(RES::BATTLE_OPTION_CLIENT_TYPE_DRAG_FACTOR);
}

// While pushing, the chef faces the station squarely, whatever direction is given: an offset of
// (0.9, 0.4) yields 90 and (-0.2, -0.8) yields 180. Equal offsets go by Z.
FP Player::GetDegree(FPVector direction) const
{
    if (!mChef.pushStation || !CheckInState(PlayerStateType::Push))
        return DegreeOf(direction);

    const FPVector toStation = mChef.pushStation->Position() - Position();
    if (FP::Abs(toStation.X) > FP::Abs(toStation.Z))
        return toStation.X > 0 ? 90 : 270;
    return toStation.Z > 0 ? 0 : 180;
}

void Player::OnPlayerRotation(FP degreeY)
{
    const FP turn = GetRotationDegree(Angle(), degreeY);
    // With a rotateSpeed of 200, a turn of 60 degrees becomes 30, so repeated calls close in on
    // the target. Below minRotateDegree the rest is turned in one go, or the heading would
    // approach without arriving.
    TurnBy(FP::Abs(turn) >= mChef.minRotateDegree ? turn / mChef.rotateSpeed * 100 : turn);
}

void Player::PlayerDash()
{
    EvolutionManager::LogTrack(TraceId::PlayerDash);
    Transition2State(PlayerStateType::Dash);
}

void Player::PlayerStopDash()
{
    EvolutionManager::LogTrack(TraceId::PlayerStopDash);
    ExitState(PlayerStateType::Dash);
}

void Player::OnPositionUpdateCallBack(FPVector /*position*/, FP /*angle*/)
{
    AnnouncePlace();
}

void Player::OnCollisionEnterCallback(int guid)
{
    Player* const other = MoveableManager::Instance()->Get<Player>(guid);
    if (other && AIComponent())
        GetPlayerAiComponent()->PlayerCollisionEnter(other);
}

void Player::OnCollisionStayCallback(int guid, FPVector position, FPVector normal)
{
    Player* const other = MoveableManager::Instance()->Get<Player>(guid);
    if (other && AIComponent())
        GetPlayerAiComponent()->PlayerCollisionStay(other, position, normal);
}

void Player::OnCollisionExitCallback(int guid)
{
    Player* const other = MoveableManager::Instance()->Get<Player>(guid);
    if (other && AIComponent())
        GetPlayerAiComponent()->PlayerCollisionExit(other);
}

} // namespace brigade
