/*
 * Turns a click into what the chef does at a station: work, take, give, swap or push. DoDealClick
 * picks the station, by touch or by highlight, and ActOn tries the possible actions in order. Work
 * starts at once or, for a running chef, is saved in mChef for StopRunning to begin when he halts.
 * The highlight is cached per client step, and the cache is written only inside the simulation.
 * operationStation marks the station he works at from WorkStart until WorkStop or WorkEnd clears
 * it.
 */
#include "battle/entities/player/Player.h"

#include "battle/engine/EngineBattle.h"
#include "battle/engine/RandomManager.h"
#include "battle/engine/SimulationScope.h"
#include "battle/engine/room/RoomPlayer.h"
#include "battle/entities/MoveableManager.h"
#include "battle/kitchen/stations/StationAutoSink.h"
#include "battle/kitchen/stations/StationChoppingBoard.h"
#include "battle/kitchen/stations/StationSpray.h"
#include "battle/map/LatticeReadOnlyScope.h"
#include "battle/properties/PropertyData.h"
#include "battle/statistics/GameInfoRecorder.h"
#include "events/EventToLogic.h"
#include "events/EventToView.h"

namespace brigade
{
namespace
{

constexpr int SideCellHighlight = 1;
constexpr int LookAheadHighlight = 2;

/// How long a click on the run waits for the chef to stop, in milliseconds.
constexpr FP SavedWorkTime = 300;

/// In a corner two stations score the same but for rounding, and which is ahead changes while the chef's body settles:
/// that must not end his work.
constexpr FP WorkplaceBonusAtRest = FP::Ratio(1, 100000);

/// After a run or a dash into the corner, his body has yet to settle by more than that.
constexpr FP WorkplaceBonusInMotion = FP::Ratio(1, 100);

} // namespace

Station* Player::GetHighLightTarget()
{
    const int step = EngineBattle::Instance()->StepCountClient();
    // Checks within one step share a single search. Null is a valid cached answer too, so the step
    // number decides and not the pointer.
    if (mChef.selectFrame == step)
        return mChef.selectStation;

    Station* const target = GetHighLightTarget(Position(), Angle());
    // A query from outside the simulation must leave the cache alone, or it could decide which
    // station the simulation sees in the same step.
    if (SimulationScope::IsActive())
    {
        mChef.selectStation = target;
        mChef.selectFrame = step;
    }
    return target;
}

Station* Player::GetHighLightTarget(FPVector position, FP angle)
{
    // An onlooker asks about places where this client alone shows the chef.
    std::optional<LatticeReadOnlyScope> readOnly;
    if (!SimulationScope::IsActive())
        readOnly.emplace();

    switch (mChef.member ? mChef.member->PlayerHighLightType : 0)
    {
    case SideCellHighlight:
        return GetHighLightTarget_2(position, angle);
    case LookAheadHighlight:
        return GetHighLightTarget_3(position, angle);
    default:
        return GetHighLightTarget_1(position, angle);
    }
}

Station* Player::HighLightStrategy_2(std::span<Station* const> targets, FPVector position, FP angle) const
{
    return mHighlight.BestFaced(targets, position, angle);
}

Station* Player::HighLightStrategy_3(std::span<Station* const> targets, FPVector position, FP /*angle*/) const
{
    return mHighlight.Nearest(targets, position);
}

bool Player::CheckHighLightIsChoppingBoard()
{
    return As<StationChoppingBoard>(GetHighLightTarget()) != nullptr;
}

bool Player::CheckHighLightIsSink()
{
    return As<StationAutoSink>(GetHighLightTarget()) != nullptr;
}

bool Player::CheckHighLightIsSpray()
{
    return As<StationSpray>(GetHighLightTarget()) != nullptr;
}

bool Player::CheckButtonAClick() const
{
    return AbleTransitionState(PlayerStateType::Serve);
}

// True means the click was used up, even if it did no more than end a push or came while he was
// cutting, washing or fishing. Putting something on the ground returns without the view event.
bool Player::DoDealClick(int operationGuid)
{
    if (!CheckButtonAClick())
        return false;
    Station* const station = ClickedStation(operationGuid);

    const bool busy =
        CheckInState(PlayerStateType::Cut, PlayerStateType::Wash) || CheckInState(PlayerStateType::Fishing);
    if (!busy && !TryStopPush())
    {
        if (!station)
            return TryPutGround();
        if (!ActOn(*station))
        {
            station->ShowTips(this);
            return false;
        }
    }
    DispatchEvent(EventToView::EVT_PLAYER_OPTION, GetGuid());
    return true;
}

Station* Player::ClickedStation(int operationGuid)
{
    AbstractMoveable* const touched = MoveableManager::Instance()->GetMoveable(operationGuid);
    Station* const station = touched ? As<Station>(touched->GetRoot()) : nullptr;
    if (!station)
        return GetHighLightTarget();

    const FPVector position = Position();
    const FPVector closest = station->ClosestPointOnBounds(position);
    // Height is left out by using the chef's own Y, and the distance counts from the edge of his
    // body: a point 0.9 away with a radius of 0.3 gives a reach of 0.6. Beyond MaxCheckDistance
    // the highlighted station is used instead.
    const FP reach = FPVector::Distance(position, {closest.X, position.Y, closest.Z}) - Radius();
    return reach > mHighlight.options.MaxCheckDistance ? GetHighLightTarget() : station;
}

// The order settles what a click means when several actions are possible: work with empty hands,
// then take, give, swap and push. Giving can also make work possible, so the station is asked
// again after it.
bool Player::ActOn(Station& station)
{
    if (!HasContent() && station.TryBeginWork(this, false))
    {
        BeginWorkOrSaveIt(station);
        return true;
    }

    // Take from the station.
    if (TryMix(&station, GetGuid(), true, false))
    {
        Transition2State(PlayerStateType::Serve);
        return true;
    }

    // Give to it.
    if (station.TryMix(this, GetGuid(), true, false))
    {
        BeginWorkOrSaveIt(station);
        if (!HasContent())
            ExitState(PlayerStateType::Serve);
        return true;
    }
    return TryExchange(&station, GetGuid(), true) || station.TryPush(this);
}

// A run has to end before work begins, so the click is kept for 300 ms. If he halts in that time,
// StopRunning tries the highlighted station, and workplaceGuid tips the highlight towards the one
// clicked.
void Player::BeginWorkOrSaveIt(Station& station)
{
    if (!CheckInState(PlayerStateType::Run))
    {
        station.TryBeginWork(this, true);
        return;
    }
    mChef.saveWorking = true;
    mChef.workplaceGuid = station.GetGuid();
    mChef.slidesToWorkplace = true;
    AddTimer(SavedWorkTime, [this] { mChef.saveWorking = false; });
}

bool Player::TryPutGround()
{
    auto* const carried = As<Station>(GetTopContent());
    if (!carried)
        return false;
    carried->PutToGround();
    if (!HasContent())
        ExitState(PlayerStateType::Serve);
    return true;
}

void Player::PutContent(AbstractMoveable* content, int handler, bool top)
{
    EvolutionManager::LogTrack(TraceId::PlayerPutContent, handler, top);
    Character::PutContent(content, handler, top);
    EventManager.DispatchEvent(EventToLogic::EVT_PLAYER_PUTIN, GetGuid(), content->GetGuid());
    GameInfoRecorder::Instance()->PlayerPickUpContent(this, content);
}

void Player::HideHandObj()
{
    if (!HasContent())
        return;
    GetTopContent()->ChangeActive(false, true);
    EvolutionManager::LogTrack(TraceId::PlayerHideHand);
    ExitState(PlayerStateType::Serve);
}

void Player::ShowHandObj()
{
    if (!HasContent())
        return;
    GetTopContent()->ChangeActive(true, true);
    EvolutionManager::LogTrack(TraceId::PlayerShowHand);
    Transition2State(PlayerStateType::Serve);
}

void Player::WorkStart(Station* station, PlayerStateType stateType, const OptionalStateData& stateData)
{
    if (mChef.operationStation)
        return;
    mChef.operationStation = station;
    // Starting at the station saved during a run keeps the larger bonus while his body settles.
    // Any other station drops it to the value at rest.
    if (std::exchange(mChef.workplaceGuid, station->GetGuid()) != station->GetGuid())
        mChef.slidesToWorkplace = false;
    EvolutionManager::LogTrack(TraceId::PlayerWorkStart);
    Transition2State(stateType, stateData);
    EventManager.DispatchEvent(EventToLogic::EVT_PLAYER_START_WORK, GetGuid(), static_cast<int>(stateType));
}

// Keeps the chef's workplace ahead in a near tie. With scores of 0.500 for it and 0.505 for its
// neighbour, the bonus in motion gives 0.510 and it wins; the one at rest gives 0.50001 and it
// loses.
FP Player::WorkplaceBonus(const Station& station) const
{
    if (station.GetGuid() != mChef.workplaceGuid)
        return 0;
    return mChef.slidesToWorkplace ? WorkplaceBonusInMotion : WorkplaceBonusAtRest;
}

// Breaks work off and tells the station, which WorkEnd does not. Both return early without a
// station, so a repeated call sends no second event.
void Player::WorkStop()
{
    if (!mChef.operationStation)
        return;
    mChef.operationStation->StopWork(this);
    mChef.operationStation = nullptr;
    EvolutionManager::LogTrack(TraceId::PlayerWorkStop);
    EventManager.DispatchEvent(EventToLogic::EVT_PLAYER_STOP_WORK, GetGuid());
}

void Player::WorkEnd()
{
    if (!mChef.operationStation)
        return;
    mChef.operationStation = nullptr;
    EvolutionManager::LogTrack(TraceId::PlayerWorkEnd);
    EventManager.DispatchEvent(EventToLogic::EVT_PLAYER_WORK_END, GetGuid());
}

void Player::StopWorkState(PlayerStateType stateType, int type)
{
    // Must come before the exit, which passes this record to OnExit and then discards it. The
    // whole record is replaced, so its other fields go back to their defaults.
    UpdateStateData(stateType, PlayerStateData{.WorkStopType = type});
    ExitState(stateType);
    EventManager.DispatchEvent(EventToLogic::EVT_PLAYER_STOP_WORK, GetGuid());
}

void Player::CheckWorkStation()
{
    if (mChef.operationStation && CheckInState(PlayerStateType::Cut, PlayerStateType::Wash) &&
        !IsHighLightTarget(mChef.operationStation))
        WorkStop();
}

FP Player::CalculateChopValue()
{
    const FP value = Data()->GetPropertyValue(CPropType::ChopValue);
    // Scaled to thousandths: a chance of 0.25 becomes 250, so a draw of 249 is critical and one of
    // 250 is not. The draw is made even when the chance is zero.
    const FP chance = Data()->GetPropertyValue(CPropType::PlayerChopCrit) * 1000;
    EvolutionManager::LogTrack(TraceId::PlayerChop, 0);
    if (RandomManager::Instance()->Range(0, 1000, GetTeam()) >= chance)
        return value;

    const FP critical = value * Data()->GetPropertyValue(CPropType::PlayerChopCritPower);
    DispatchEvent(EventToView::EVT_PLAYER_CHOPPING_CRIT, GetGuid());
    return critical;
}

void Player::StartPush(Station* station)
{
    // Kept even if the transition is refused, which is why TryStopPush goes by this pointer and
    // not by the state.
    mChef.pushStation = station;
    Transition2State(PlayerStateType::Push);
}

bool Player::TryStopPush()
{
    if (!mChef.pushStation)
        return false;
    ExitState(PlayerStateType::Push);
    // A chef who was refused the state has none to leave, and is welded on all the same.
    OnStopPush();
    return true;
}

void Player::OnStopPush()
{
    if (mChef.pushStation)
        mChef.pushStation->OnStopPush();
    mChef.pushStation = nullptr;
}

} // namespace brigade
