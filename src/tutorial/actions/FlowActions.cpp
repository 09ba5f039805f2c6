/*
 * Steers the course of a tutorial battle: pausing, time scale, countdown, orders, slot machines
 * and gates. The actions keep no state of their own; each reads its arguments and passes them to
 * an engine singleton, a static setting, an event or Lua. PrepareTutorial disables the stations
 * and camera dragging at the start, and Clear unlocks and allows them again, besides removing what
 * other actions have left on screen. Lookups that find no station, gate controller or mode leave
 * that part of the battle as it is.
 */
#include "battle/engine/EngineBattle.h"
#include "battle/engine/GNS.h"
#include "battle/engine/LockStepManager.h"
#include "battle/kitchen/stations/StationSlotMachine.h"
#include "battle/orders/Order.h"
#include "battle/orders/OrderManager.h"
#include "battle/ports/BattleServer.h"
#include "battle/stages/LogicStageManager.h"
#include "config/DataManager.h"
#include "core/Debugger.h"
#include "events/EventBus.h"
#include "events/EventViewToView.h"
#include "tutorial/GateController.h"
#include "tutorial/TutorialCallLua.h"
#include "tutorial/TutorialEventCounter.h"
#include "tutorial/TutorialHelper.h"
#include "tutorial/TutorialManager.h"
#include "tutorial/actions/ActionArguments.h"
#include "tutorial/actions/TutorialAction.h"
#include "view/camera/CameraControl.h"
#include "view/flow/BaseMonoManager.h"
#include "view/flow/MonoStageManager.h"

#include <element.pb.h>

namespace brigade
{

namespace
{

void AllowCameraDrag(bool allow)
{
    // The clear-up may run when the scene and its camera have gone; Instance would make another.
    if (CameraControl* const camera = SceneManager::FindComponent<CameraControl>())
        camera->EnableDrag = allow;
}

// When no order is generated, nothing is shown and nothing is reported. Both kinds of order pass
// through here and differ only in the team and the final flag.
void EmergeStandingOrder(int formulaId, Team team, bool isFinal)
{
    const auto* const formula = DataManager::Instance()->Get<RES::PB_Formula>(formulaId);
    if (Order* const order = TutorialHelper::GenerateOrder(team, formula, isFinal))
    {
        // Its clock is stopped before the interface hears of the order, so the first notice is
        // already of a standing one.
        order->ChangeStopTimeCount(true);
        order->NotifyUiOrder();
    }
}

// Null both when the place has no station and when its station is of another kind; the warning is
// the same for the two, and callers only have to test the result.
StationSlotMachine* SlotMachineAt(const ChartArguments& args)
{
    auto* const machine = As<StationSlotMachine>(TutorialHelper::GetStation(args, 0));
    if (!machine)
        Debugger::LogWarning("Not Found Food Creator In Pos{0}, {1}", args.Text(0), args.Text(1));
    return machine;
}

} // namespace

void TutorialAction::Clear()
{
    // The order matters further down: StartCreateFood sets the conveying factor to 1/4, so the
    // assignment of 1 has to come after it, or conveying would go on at a quarter.
    ClearScene();
    TutorialHelper::HideBubble();
    TutorialCallLua::TutorialTutorialHighlightUi("Hide");
    TutorialCallLua::TutorialCloseImageGuide();
    StartCreateFood();
    GNS::ConveySpeedFactor = 1;
    TutorialHelper::UnlockStations();
    AllowCameraDrag(true);
    TutorialCallLua::tutorial_close_dialog_corner();
}

void TutorialAction::PrepareTutorial()
{
    // ShowReadyGo lifts this stop for the length of one call and sets it again.
    EngineBattle::Instance()->SetStopReadyCook(true);
    DisableStations();
    OrderManager::Instance()->StopPrepareOrder();
    AllowCameraDrag(false);
    OrderManager::Instance()->PrepareOrder();
}

void TutorialAction::PauseGame()
{
    // The engine and the world of the view are stopped separately, so both calls are needed, and
    // ResumeGame has to release both.
    EngineBattle::Instance()->SetPaused(true);
    BaseMonoManager::Instance()->StopWorld();
}

void TutorialAction::ResumeGame()
{
    EngineBattle::Instance()->SetPaused(false);
    BaseMonoManager::Instance()->Resume();
}

void TutorialAction::SetTimeSpeed(Args args)
{
    // The argument is a percentage: 50 gives 0.5. The cast comes before the division, as 50 / 100
    // in integers would be 0. The lock step then takes the value back from Clock, so the two run
    // at the same scale.
    Clock::SetTimeScale(static_cast<float>(args.Int(0)) / 100);
    LockStepManager::Instance()->SetTimeScale(Clock::TimeScale());
}

void TutorialAction::ShowReadyGo()
{
    // The stop is lifted only while RunReadyCook runs; whatever reads it after this method finds
    // it set again.
    EngineBattle::Instance()->SetStopReadyCook(false);
    MonoStageManager::Instance()->RunReadyCook();
    EngineBattle::Instance()->SetStopReadyCook(true);
}

void TutorialAction::ChangeStageTimeCount(Args args)
{
    LogicStageManager::Instance()->ChangeCountDown(args.Bool(0));
}

void TutorialAction::ChangFireType(Args args)
{
    // An unknown name throws before SetFireType is reached, so the present fire type stays.
    LogicStageManager::Instance()->SetFireType(static_cast<FireType>(SchemaMember(args, 0, "FireType")));
}

void TutorialAction::EndGame(Args args)
{
    // The argument may be left out and then counts as false. The event goes out even when there is
    // no race mode to mark as done.
    EventManager.DispatchEvent(EventViewToView::EVT_SHOW_TIME_UP, args.Has(0) && args.Bool(0));
    if (AbstractStageMode* const mode = LogicStageManager::Instance()->RaceMode())
        mode->SetDone();
}

void TutorialAction::EndMission()
{
    BattleServer::Instance().SendMissionEnd(true, false);
}

void TutorialAction::SetOrderManagerState(Args args)
{
    if (!args.Bool(0))
        return OrderManager::Instance()->StopPrepareOrder();
    // Continuing comes first, then the orders of TeamA alone are refreshed.
    OrderManager::Instance()->ContinuePrepareOrder();
    TutorialHelper::RefreshTeamOrder(Team::TeamA);
}

void TutorialAction::EmergeOrder(Args args)
{
    // TeamA unless a third argument names another. The names count up from 0, so "TeamB" gives 2,
    // and their sequence has to match the Team enumeration because the number is cast to it.
    Team team = Team::TeamA;
    if (args.Has(2))
        team = static_cast<Team>(
            args.Require(2, TryMember(args, 2, {"NoTeam", "TeamA", "TeamB", "TeamC", "TeamD"}), "a Team"));
    EmergeStandingOrder(args.Int(0), team, false);
}

void TutorialAction::EmergeFinalOrder(Args args)
{
    EmergeStandingOrder(args.Int(0), Team::TeamA, true);
}

void TutorialAction::HideOrder()
{
    Order* const served = TutorialEventCounter::PreOrder();
    if (!served)
        return Debugger::Log("No Order!!");
    // Only the first final order is announced, ahead of the served one; front() needs the test for
    // an empty list.
    if (const auto finals = OrderManager::Instance()->GetFinalOrders(); !finals.empty())
        EventManager.DispatchEvent(EventViewToView::EVT_TUTORIAL_REFRESH_FINAL_ORDER, finals.front());
    EventManager.DispatchEvent(EventViewToView::EVT_TUTORIAL_SEND_FOOD, served);
}

void TutorialAction::SetSlotGenerateOrder(Args args)
{
    // Only the exact text "true" enables; every other text disables.
    if (StationSlotMachine* const machine = SlotMachineAt(args))
        machine->SetEnableGenerateOrder(args.Text(2) == "true");
}

void TutorialAction::EmergeSlotOrder(Args args)
{
    if (StationSlotMachine* const machine = SlotMachineAt(args))
        machine->SetNextOrderQuality(args.Int(2), args.Int(3));
}

// Turns two opposite corners into a centre and a size. Parsed corners (2, 6) and (8, 4) give the
// centre (5, 1/2, 5) and the size (6, 1, 2). The absolute differences let the corners come in
// either order, and a height of 1 centred at 1/2 makes the gate stand on height 0.
std::pair<FPVector, FPVector> TutorialAction::GetGate(Args args)
{
    const FPVector2 a = TutorialHelper::ParseFPVector2_10(args, 0);
    const FPVector2 b = TutorialHelper::ParseFPVector2_10(args, 2);
    return {{(a.X + b.X) / 2, FP::Ratio(1, 2), (a.Y + b.Y) / 2}, {FP::Abs(b.X - a.X), 1, FP::Abs(b.Y - a.Y)}};
}

void TutorialAction::CloseGate(Args args)
{
    // Argument 0 is the gate's name, so the four coordinates are cut out to count from 0, as
    // GetGate reads them. OpenGate removes the gate by the same name.
    const auto [centre, size] = GetGate(args.SubArray(1, 4));
    if (GateController* const gates = TutorialManager::Instance()->Gate())
        gates->AddGate(args.Text(0), centre, size);
}

void TutorialAction::CloseGateNoAnim(Args args)
{
    const auto [centre, size] = GetGate(args.SubArray(1, 4));
    if (GateController* const gates = TutorialManager::Instance()->Gate())
        gates->AddGateNoAnim(args.Text(0), centre, size);
}

void TutorialAction::OpenGate(Args args)
{
    if (GateController* const gates = TutorialManager::Instance()->Gate())
        gates->RemoveGate(args.Text(0));
}

} // namespace brigade
