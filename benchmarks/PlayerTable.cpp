// PlayerTable [SEEDS [STAGE [RIVALS MATE]]]: how a player who follows the orders, and thinks before each press, fares
// in each sample stage. The robots around him have a level, a key of the table robot_behavior_config.

#include "battle/engine/EngineBattle.h"
#include "battle/engine/room/GameRoom.h"
#include "battle/stages/AbstractStageMode.h"
#include "battle/stages/LogicStageManager.h"
#include "battle/stages/TeamManager.h"
#include "battle/statistics/GameInfoRecorder.h"
#include "support/CapturedLog.h"
#include "support/battle/LocalBattle.h"
#include "support/battle/OrderCook.h"
#include "support/battle/SampleTables.h"

#include "PB_MapStationData.pb.h"

#include <array>
#include <fmt/format.h>

using namespace brigade;

namespace
{

struct Pace
{
    const char* name;
    int thinkingSteps; ///< before each press, at least; at most twice as long
};

constexpr std::array Paces{Pace{"beginner", Seconds(1.5)}, Pace{"brisk", Seconds(0.5)}, Pace{"idle", 0}};

/// The sums over the battles of one pace.
struct Record
{
    int won = 0, dishes = 0, score = 0, rivalScore = 0;
    std::array<int, 4> stars{}; ///< battles with so many
};

void Play(SampleTables& tables, RoomSetup setup, const Pace& pace, Record& record)
{
    const CapturedLog log;
    LocalBattle battle(tables.MapOf(setup.stage), setup);
    OrderCook cook(battle, 0, pace.thinkingSteps, setup.seed);
    while (!battle.IsOver())
    {
        if (pace.thinkingSteps > 0)
            cook.Play();
        battle.Run();
    }

    const RoomPlayer& player = *GameRoom::Instance()->GetSelfPlayer();
    const TeamManager& teams = *TeamManager::Instance();
    record.won += teams.CheckTeamWinner(player.GetTeam());
    record.dishes += GameInfoRecorder::Instance()->GetFinishedOrderCount(player.playerId);
    record.score += teams.GetScore(player.GetTeam());
    int best = 0;
    for (const Team team : {Team::TeamA, Team::TeamB, Team::TeamC, Team::TeamD})
        if (team != player.GetTeam())
            best = std::max(best, teams.GetScore(team));
    record.rivalScore += best;
    ++record.stars[std::clamp(LogicStageManager::Instance()->RaceMode()->GetStarCount(), 0, 3)];
}

} // namespace

int main(int count, char** arguments)
{
    const auto number = [&](int index, int otherwise)
    { return count > index ? std::atoi(arguments[index]) : otherwise; };
    const int seeds = std::max(1, number(1, 40)), chosen = number(2, 0), rivals = number(3, 2), mate = number(4, 2);
    const auto setLevels = [&]
    {
        GameRoom& room = *GameRoom::Instance();
        for (const auto& member : room.GetPlayer())
            member->IqLevel = member->teamId == room.GetSelfPlayer()->teamId ? mate : rivals;
    };

    SampleTables tables(BRIGADE_SAMPLE_FILES);
    fmt::print("stage | player | battles won | his dishes | battles with 0, 1, 2, 3 stars | score, best rival's\n");
    for (const int stage : chosen ? std::vector{chosen} : std::vector(Stages::All.begin(), Stages::All.end()))
        for (const Pace& pace : Paces)
        {
            Record record;
            for (int seed = 1; seed <= seeds; ++seed)
                Play(tables,
                     {.stage = stage, .seed = seed, .robots = "123", .randomEvents = true, .beforeInit = setLevels},
                     pace, record);
            fmt::print("{} | {} | {} of {} | {:.1f} | {} | {}, {}\n", stage, pace.name, record.won, seeds,
                       static_cast<double>(record.dishes) / seeds, fmt::join(record.stars, " "), record.score / seeds,
                       record.rivalScore / seeds);
        }
}
