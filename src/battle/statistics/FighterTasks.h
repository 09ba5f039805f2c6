#pragma once

#include "battle/types/Team.h"

namespace brigade
{

struct FighterTask;
struct PlayerRecord;

/// What each fight mode adds to the report on a player.
struct FighterTasks
{
    static void AddScoreRace(FighterTask& task, const PlayerRecord& record, Team team);
    static void AddCustomerRace(FighterTask& task, const PlayerRecord& record, Team team);
    static void AddLiveRace(FighterTask& task, const PlayerRecord& record, Team team);
    static void AddEndless(FighterTask& task, const PlayerRecord& record, Team team);
    static void AddSlotMachine(FighterTask& task, const PlayerRecord& record, Team team);
    static void AddPve(FighterTask& task, const PlayerRecord& record, Team team);
};

} // namespace brigade
