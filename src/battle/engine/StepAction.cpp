/*
 * Carries out one command on one chef. Action chooses a handler by the command's type, and the
 * handler traces the command before it changes anything; how the arguments are read depends on
 * that type. The result tells whether the kind was known, not whether anything changed. Most
 * handlers only pass the arguments to the chef, while GmAction works on the scores and the stage
 * mode.
 */
#include "battle/engine/StepAction.h"

#include "battle/engine/BattleDef.h"
#include "battle/engine/EvolutionManager.h"
#include "battle/engine/room/RoomPlayer.h"
#include "battle/entities/player/Player.h"
#include "battle/stages/LogicStageManager.h"
#include "battle/stages/TeamManager.h"
#include "battle/statistics/GameInfoRecorder.h"
#include "data/SingleCommand.h"
#include "events/EventBus.h"
#include "events/EventToView.h"

#include <algorithm>

namespace brigade
{

namespace
{

/// A stick argument, in thousandths; a peer may send any number.
FP StickComponent(int argument)
{
    constexpr int Full = 1000;
    // 500 gives 0.5, and 2500 is cut to 1000 and gives 1. Each component is limited by itself, so
    // a full diagonal is longer than 1.
    return FP(std::clamp(argument, -Full, Full)) / FP(Full);
}

void AxisMove(const SingleCommand& command, Player& chef)
{
    EvolutionManager::LogTrack(TraceId::CommandJoystick);
    // The middle component stays 0, and the third argument is passed on unscaled.
    chef.SetAxisMove({StickComponent(command.args[0]), 0, StickComponent(command.args[1])}, command.args[2]);
}

void ButtonAClick(const SingleCommand& command, Player& chef)
{
    EvolutionManager::LogTrack(TraceId::CommandOperation);
    chef.DealClick(command.args[0]);
}

void ButtonBDown(const SingleCommand& command, Player& chef)
{
    EvolutionManager::LogTrack(TraceId::CommandSkill);
    chef.ReleaseSkill(command.args[0]);
}

// A subtype other than Offline and Online is traced but leaves the chef as it is, and Action still
// returns true for it.
void StatusChange(const SingleCommand& command, Player& chef)
{
    EvolutionManager::LogTrack(TraceId::CommandStatus, command.subType);
    const auto status = static_cast<StatusCommandType>(command.subType);
    if (status == StatusCommandType::Offline)
        chef.SetOffline();
    else if (status == StatusCommandType::Online)
        chef.SetOnline();
}

// Here the trace is written only once the subtype is known, so an unknown signal leaves none and
// makes Action return false.
bool TipsAction(const SingleCommand& command, Player& chef)
{
    switch (static_cast<SignalCommandType>(command.subType))
    {
    case SignalCommandType::QuickChat:
        EvolutionManager::LogTrack(TraceId::CommandSignal);
        // The switch covers the notice to the view alone; the chat is recorded either way.
        if (BattleDef::EventEnable)
            EventManager.DispatchEvent(EventToView::EVT_NOTIFY_SHORT_CUT_MSG, command.args[0], chef.GetRoomPlayer());
        GameInfoRecorder::Instance()->RecordSendSignalCommandQuickChat(chef.PlayerId());
        return true;
    case SignalCommandType::Ping:
        EvolutionManager::LogTrack(TraceId::CommandSignal);
        chef.ShowPlayerPing(command.args[0], command.args[1]);
        return true;
    }
    return false;
}

/// Ends the battle as won or lost by the chef's team.
void GmAction(const SingleCommand& command, const Player& chef)
{
    constexpr int DecisiveScore = 99999;

    EvolutionManager::LogTrack(TraceId::CommandGm);
    const TeamManager& teams = *TeamManager::Instance();
    const Team team = chef.GetTeam();
    TeamController* const own = teams.GetTeamController(team);
    // Without a controller for the chef's team nothing is decided, though the trace is already
    // written.
    if (!own)
        return;

    // Every subtype but Victory counts as a defeat.
    const bool wins = static_cast<GMCommandType>(command.subType) == GMCommandType::Victory;
    // A defeat of TeamA or TeamB is scored as points for the other of the two. Any other team has
    // no single opponent, so its own score is reduced. If the opponent has no controller the
    // scores stay, but the mode is still told the result below.
    if (wins)
        own->AddScore(DecisiveScore, 0);
    else if (team != Team::TeamA && team != Team::TeamB)
        own->ReduceScore(DecisiveScore);
    else if (TeamController* opponent = teams.GetTeamController(team == Team::TeamA ? Team::TeamB : Team::TeamA))
        opponent->AddScore(DecisiveScore, 0);

    AbstractStageMode& mode = *LogicStageManager::Instance()->RaceMode();
    mode.Decide(team, wins);
    mode.SetDone();
}

} // namespace

bool StepAction::Action(const SingleCommand& command, Player& chef)
{
    switch (command.type)
    {
    case OperateCommandType::Joystick:
        AxisMove(command, chef);
        return true;
    case OperateCommandType::Operation:
        ButtonAClick(command, chef);
        return true;
    case OperateCommandType::Skill:
        ButtonBDown(command, chef);
        return true;
    case OperateCommandType::Status:
        StatusChange(command, chef);
        return true;
    case OperateCommandType::Signal:
        return TipsAction(command, chef);
    case OperateCommandType::Gm:
        GmAction(command, chef);
        return true;
    case OperateCommandType::Invalid:
        break;
    }
    // Reached by Invalid and by numbers that the enum does not name.
    return false;
}

} // namespace brigade
