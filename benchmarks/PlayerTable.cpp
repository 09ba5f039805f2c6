// PlayerTable [SEEDS [STAGE]]: how a player who follows the orders, and thinks before each press, fares in each sample
// stage among robots that are set up as in the lobby, and what mishaps his team has.

#include "battle/engine/EngineBattle.h"
#include "battle/engine/room/GameRoom.h"
#include "battle/stages/AbstractStageMode.h"
#include "battle/stages/LogicStageManager.h"
#include "battle/stages/TeamManager.h"
#include "battle/statistics/GameInfoRecorder.h"
#include "support/CapturedLog.h"
#include "support/battle/LocalBattle.h"
#include "support/battle/MishapLog.h"
#include "support/battle/OrderCook.h"
#include "support/battle/SampleScripts.h"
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

// Zero thinking steps means that the player never presses anything, so the idle row shows what the
// team gets done without him.
constexpr std::array Paces{Pace{"beginner", Seconds(1.5)}, Pace{"brisk", Seconds(0.5)}, Pace{"idle", 0}};

/// The sums over the battles of one pace.
struct Record
{
    int won = 0, dishes = 0, mateDishes = 0, score = 0, rivalScore = 0, errors = 0;
    MishapLog::Record mishaps;
    std::array<int, 4> stars{}; ///< battles with so many
};

// Plays one battle to its end and adds the outcome to the record. The results come from the
// managers' shared instances, so they are read while the battle still exists.
void Play(SampleTables& tables, RoomSetup setup, const Pace& pace, Record& record)
{
    // Declared before the battle, so it is there while the battle is built and goes only after the
    // battle has gone.
    const CapturedLog log;
    LocalBattle battle(tables.MapOf(setup.stage), setup);
    // Plays seat 0, which the setup in main leaves out of its robots, "123".
    OrderCook cook(battle, 0, pace.thinkingSteps, setup.seed);
    MishapLog watch;
    while (!battle.IsOver())
    {
        // The cook acts before the step and the watch looks after it, so each step is observed
        // with that step's presses already in it.
        if (pace.thinkingSteps > 0)
            cook.Play();
        battle.Run();
        watch.Observe(battle);
    }

    const RoomPlayer& player = *GameRoom::Instance()->GetSelfPlayer();
    const TeamManager& teams = *TeamManager::Instance();
    record.won += teams.CheckTeamWinner(player.GetTeam());
    // The team's list includes the player himself, so comparing pointers parts his dishes from
    // those of his mates.
    for (const RoomPlayer* member : GameRoom::Instance()->GetPlayerByTeam(player.GetTeam()))
        (member == &player ? record.dishes : record.mateDishes) +=
            GameInfoRecorder::Instance()->GetFinishedOrderCount(member->playerId);
    record.mishaps += watch.teams[player.GetTeam()];
    record.errors += log.Has(LogLevel::Error, "");
    record.score += teams.GetScore(player.GetTeam());
    // The highest score among the other teams, and never below 0. If the player is in TeamB and
    // the scores are 30, 50, 20 and 10, this ends at 30.
    int best = 0;
    for (const Team team : {Team::TeamA, Team::TeamB, Team::TeamC, Team::TeamD})
        if (team != player.GetTeam())
            best = std::max(best, teams.GetScore(team));
    record.rivalScore += best;
    // The clamp keeps the index inside the array of four: more than three stars count as three.
    ++record.stars[std::clamp(LogicStageManager::Instance()->RaceMode()->GetStarCount(), 0, 3)];
}

} // namespace

int main(int count, char** arguments)
{
    // Text that is not a number reads as 0 and is raised to 1, so the divisions by seeds below
    // never meet a zero.
    const int seeds = std::max(1, count > 1 ? std::atoi(arguments[1]) : 40);
    SampleTables tables(BRIGADE_SAMPLE_FILES);
    SampleScripts scripts;
    fmt::print("stage | player | battles won | dishes: his, his mate's | battles with 0, 1, 2, 3 stars | score, best "
               "rival's | {} | errors\n",
               MishapLog::Record::Headings);
    for (const int stage :
         count > 2 ? std::vector{std::atoi(arguments[2])} : std::vector(Stages::All.begin(), Stages::All.end()))
        for (const Pace& pace : Paces)
        {
            Record record;
            // Each pace plays the same seeds from 1 up, so the rows of a stage differ by the
            // player's pace and not by the draw of seeds.
            for (int seed = 1; seed <= seeds; ++seed)
                Play(tables,
                     {.stage = stage,
                      .seed = seed,
                      .robots = "123",
                      .randomEvents = true,
                      .beforeInit = [&] { scripts.SetUpRoom(); }},
                     pace, record);
            // Dishes keep a fraction, while the scores below are divided as whole numbers: a sum
            // of 12 over 5 seeds prints as 2.4 dishes but as a score of 2.
            const auto mean = [&](int sum) { return static_cast<double>(sum) / seeds; };
            fmt::print("{} | {} | {} of {} | {:.1f}, {:.1f} | {} | {}, {} | {} | {}\n", stage, pace.name, record.won,
                       seeds, mean(record.dishes), mean(record.mateDishes), fmt::join(record.stars, " "),
                       record.score / seeds, record.rivalScore / seeds, record.mishaps.Text(), record.errors);
        }
}
