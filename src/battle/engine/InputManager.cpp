#include "battle/engine/InputManager.h"

#include "battle/engine/EngineBattle.h"
#include "battle/engine/LockStepActionManager.h"
#include "battle/entities/MoveableManager.h"
#include "battle/entities/player/Player.h"
#include "battle/ports/BattleServer.h"
#include "battle/ports/BattleView.h"
#include "events/EventBus.h"
#include "events/EventToView.h"

#include <cmath>

namespace brigade
{

namespace
{

/// The direction of a stick value; zero for one that is too short to have any.
Vector3 StickDirection(Vector3 axes)
{
    const float length = std::sqrt(axes.x * axes.x + axes.y * axes.y + axes.z * axes.z);
    if (!std::isfinite(length) || length <= 1e-5F)
        return {};
    return {axes.x / length, axes.y / length, axes.z / length};
}

bool InputAllowed()
{
    return EngineBattle::Instance()->CheckCanInput();
}

/// Chefs stand still between two rounds, but a dish that one of them serves then would still count.
bool ButtonsAllowed()
{
    const Player* const chef = MoveableManager::Instance()->GetSelfPlayer();
    return InputAllowed() && chef && !chef->StopPlayerUpdate();
}

bool InMode(LockStepMode mode)
{
    return EngineBattle::Instance()->GetLockStepMode() == mode;
}

void StoreLocally(const SingleCommand& command)
{
    LockStepActionManager::Instance()->AddLockStepAction(MoveableManager::Instance()->GetPlayerSeatIndex(), command);
}

void SendOrStore(const SingleCommand& command)
{
    if (InMode(LockStepMode::Server))
        BattleServer::Instance().SendCommand(command);
    else
        StoreLocally(command);
}

/// The guid of the station that the view has selected, or of what lies on top of it; 0 for none.
int SelectedTarget()
{
    const auto* const station = MoveableManager::Instance()->GetContainer(BattleView::Instance().GetSelectedStation());
    if (!station)
        return 0;
    return station->HasContent() ? station->GetTopContent()->GetGuid() : station->GetGuid();
}

} // namespace

void InputManager::SendMove(Vector3 axes)
{
    // A release comes only once, and without it the chef would run on after an interruption.
    const Vector3 direction = StickDirection(axes);
    if (!InputAllowed() && !AxesDirection::Same(direction, {}))
        return;
    mRealAxis = axes;
    if (AxesDirection::Same(direction, mPreviousAxes))
        return;
    mPreviousAxes = direction;
    LockStepActionManager::Instance()->SetAxes(
        BattleView::Instance().CalcuCameraSpaceVector({direction.x, 0, direction.y}));
}

void InputManager::OnButtonADown()
{
    if (!ButtonsAllowed() || !MoveableManager::Instance()->GetSelfPlayer()->CheckButtonAClick())
        return;

    // Without a target the chef chooses one in the step.
    SingleCommand command = MadeFrameData(OperateCommandType::Operation);
    if (InMode(LockStepMode::Server))
    {
        BattleView::Instance().OnPredictionButtonADown();
        command.args[0] = SelectedTarget();
        BattleServer::Instance().SendCommand(command);
    }
    else if (InMode(LockStepMode::LocalServer))
    {
        StoreLocally(command);
        BattleServer::Instance().SendCommand(command);
    }
    else
    {
        EventManager.DispatchEvent(EventToView::EVT_PLAYER_BUTTON_A_DOWN);
        StoreLocally(command);
    }
}

void InputManager::OnButtonBDown()
{
    if (!ButtonsAllowed())
        return;
    EventManager.DispatchEvent(EventToView::EVT_BUTTON_B_DOWN);
    if (!MoveableManager::Instance()->GetSelfPlayer()->CheckReleaseCondition(true))
        return;

    SingleCommand command = MadeFrameData(OperateCommandType::Skill);
    if (InMode(LockStepMode::Server))
        BattleView::Instance().OnPredictionButtonBDown();
    else
        StoreLocally(command);

    if (InMode(LockStepMode::Server) || InMode(LockStepMode::LocalServer))
    {
        command.args[0] = LockStepActionManager::Instance()->StepCountAxes();
        BattleServer::Instance().SendCommand(command);
    }
}

void InputManager::SendBattleTips(int id)
{
    if (!InputAllowed())
        return;
    SingleCommand command = MadeFrameData(OperateCommandType::Signal, static_cast<int>(SignalCommandType::QuickChat));
    command.args[0] = id;
    BattleServer::Instance().SendCommand(command);
}

void InputManager::SendBattlePing(int playerGuid, int stationGuid, int pingType)
{
    if (!InputAllowed())
        return;
    SingleCommand command = MadeFrameData(OperateCommandType::Signal, static_cast<int>(SignalCommandType::Ping));
    command.args = {playerGuid, stationGuid};
    command.pingType = pingType;
    SendOrStore(command);
}

void InputManager::OnGmTool(GMCommandType commandType)
{
    SendOrStore(MadeFrameData(OperateCommandType::Gm, static_cast<int>(commandType)));
}

SingleCommand InputManager::MadeFrameData(OperateCommandType commandType, int subCommandType)
{
    return {.type = commandType, .subType = subCommandType};
}

void InputManager::Clear()
{
    mRealAxis = {};
    mPreviousAxes = {};
}

} // namespace brigade
