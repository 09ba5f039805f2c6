/*
 * Passes a chef's state requests to his state machine, keeps the restrictions that refuse states,
 * and measures how long he is offline or without input. A new restriction is first entered in the
 * chef's data and then handed to the state machine, which leaves what is no longer allowed. The
 * two absences run on timers without an end or a callback. Their length is recorded when a timer
 * is removed or reset, or when the monitors close, after which these reports record nothing.
 */
#include "battle/entities/player/Player.h"

#include "battle/ai/decisions/PlayerAiComponent.h"
#include "battle/entities/player/PlayerStateMachine.h"
#include "battle/properties/PropertyData.h"
#include "battle/statistics/GameInfoRecorder.h"
#include "config/DataManager.h"
#include "events/EventToView.h"

#include "credit.pb.h"

namespace brigade
{
namespace
{

/// Both timers only measure. Scripts number theirs from 0.
constexpr int OfflineTimer = -2;
constexpr int NoOperationTimer = -3;
static_assert(OfflineTimer != FixTimer::NoId && NoOperationTimer != FixTimer::NoId);
constexpr FP NeverExpires = -1;

/// Without the row nothing reaches the threshold.
int CreditThreshold(RES::CreditOptionType option)
{
    const auto* row = DataManager::Instance()->Get<RES::PB_CreditOption>(option);
    return row ? row->value() : std::numeric_limits<int>::max();
}

int ElapsedSeconds(const FixTimer& timer)
{
    return (timer.ElapsedDuration() / 1000).AsInt();
}

} // namespace

bool Player::Transition2State(PlayerStateType stateType, const OptionalStateData& stateData)
{
    return mStateMachine->Transition2State(stateType, stateData);
}

void Player::ExitState(PlayerStateType stateType)
{
    mStateMachine->ExitState(stateType);
}

void Player::UpdateStateData(PlayerStateType stateType, const OptionalStateData& data)
{
    mStateMachine->UpdateStateData(stateType, data);
}

bool Player::CheckInState(PlayerStateType stateType) const
{
    return mStateMachine->CheckStateActived(stateType);
}

bool Player::CheckInState(PlayerStateType stateType1, PlayerStateType stateType2) const
{
    return CheckInState(stateType1) || CheckInState(stateType2);
}

// Only tells the view; the state machine's record does not change here.
void Player::PlayerChangeState(PlayerStateType stateType, bool show)
{
    DispatchEvent(EventToView::EVT_PLAYER_CHNAGE_STATE, GetGuid(), stateType, show);
}

bool Player::AbleTransitionState(PlayerStateType stateType) const
{
    return Data() && !Data()->CheckRestrictState(stateType);
}

void Player::AddRestrictStateType(PlayerStateType stateType)
{
    Data()->AddRestrictType(stateType);
    mStateMachine->RestraintState(Data()->PlayerStateLables());
}

// Lets the state be asked for again, but does not enter one that was left because of the
// restriction.
void Player::RemoveRestrictState(PlayerStateType stateType)
{
    Data()->RemoveRestrictType(stateType);
}

void Player::AddAllRestrictType()
{
    using enum PlayerStateType;
    // All six are counted before the single pass over the entered states, so that it sees the full
    // set. A Serve already entered goes on, as that pass spares it, and Death and Idle are not
    // restricted here.
    for (const PlayerStateType state : {Run, Serve, Cut, Wash, Skill, Push})
        Data()->AddRestrictType(state);
    mStateMachine->RestraintState(Data()->PlayerStateLables());
}

void Player::RemoveAllRestrictType()
{
    Data()->RemoveAllRestrictType();
}

void Player::OnDeath(DeathTriggerType deathType)
{
    Transition2State(PlayerStateType::Death, PlayerStateData{.DeathType = deathType});
    if (PlayerAiComponent* const ai = GetPlayerAiComponent())
        ai->OnPlayerDie();
}

void Player::SetOffline()
{
    // A repeated call returns here, so each absence gets one timer and one start of the
    // trusteeship.
    if (std::exchange(mChef.offline, true))
        return;
    AddTimer(OfflineTimer, NeverExpires, nullptr);
    // Robots push nothing, and would never let go.
    TryStopPush();
    AIComponent()->BeginAiTrusteeship();
    DispatchEvent(EventToView::EVT_PLAYER_OFF_LINE, GetGuid());
}

void Player::SetOnline()
{
    if (!std::exchange(mChef.offline, false))
        return;
    RemoveMonitorOffline();
    AIComponent()->StopAiTrusteeship();
    DispatchEvent(EventToView::EVT_PLAYER_ON_LINE, GetGuid());
}

void Player::StartMonitors()
{
    // The thresholds come first because the reset below reports at once and compares with them.
    mChef.hangUpSeconds = CreditThreshold(RES::CREDIT_OPTION_TYPE_HANG_UP_EFFECT_MIN_TIME);
    mChef.escapeSeconds = CreditThreshold(RES::CREDIT_OPTION_TYPE_ESCAPE_EFFECT_MIN_TIME);
    ResetMonitorOption();
}

void Player::RemoveMonitorOffline()
{
    const FixTimer* const timer = GetTimer(OfflineTimer);
    if (!timer)
        return;

    // The report reads the timer, so it has to come before the removal.
    ReportOffline(*timer);
    RemoveTimer(OfflineTimer);
}

void Player::ResetMonitorOption()
{
    FixTimer* timer = GetTimer(NoOperationTimer);
    if (!timer)
        timer = AddTimer(NoOperationTimer, NeverExpires, nullptr);

    // Recorded before the reset wipes it, so each call reports the stretch since the one before.
    ReportNoOperation(*timer);
    timer->Reset();
}

void Player::StopAllMonitor()
{
    RemoveMonitorOffline();
    ResetMonitorOption();
}

void Player::CloseMonitors()
{
    if (const FixTimer* const timer = GetTimer(OfflineTimer))
        ReportOffline(*timer);
    if (const FixTimer* const timer = GetTimer(NoOperationTimer))
        ReportNoOperation(*timer);
    // Set last, because both reports return at once when it is set. A second call therefore
    // records nothing.
    mChef.monitorsClosed = true;
}

void Player::ReportOffline(const FixTimer& timer) const
{
    if (mChef.monitorsClosed)
        return;
    const int seconds = ElapsedSeconds(timer);
    // With a threshold of 60, an absence of 45 seconds is recorded as trusteeship only, and one of
    // 60 as offline time as well.
    if (seconds >= mChef.escapeSeconds)
        GameInfoRecorder::Instance()->RecorderOffline(PlayerId(), seconds);
    GameInfoRecorder::Instance()->RecordAITrusteeship(PlayerId(), seconds);
}

void Player::ReportNoOperation(const FixTimer& timer) const
{
    if (mChef.monitorsClosed)
        return;
    const int seconds = ElapsedSeconds(timer);
    if (seconds >= mChef.hangUpSeconds)
        GameInfoRecorder::Instance()->RecorderHangUp(PlayerId(), seconds);
    GameInfoRecorder::Instance()->RecordNoOperationTime(PlayerId(), seconds);
}

} // namespace brigade
