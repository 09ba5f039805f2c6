// RobotTable [SEEDS [STAGE]]: how well robots play each sample stage, set up as in the lobby, over so many seeds.

#include "battle/entities/MoveableManager.h"
#include "battle/entities/player/Player.h"
#include "support/CapturedLog.h"
#include "support/battle/Cook.h"
#include "support/battle/LocalBattle.h"
#include "support/battle/MishapLog.h"
#include "support/battle/SampleScripts.h"
#include "support/battle/SampleTables.h"
#include "support/battle/ServeLog.h"

#include "PB_MapStationData.pb.h"

#include <algorithm>
#include <fmt/core.h>

using namespace brigade;

namespace
{

/// Who plays besides the first robot of each team.
enum class Mate
{
    Robot,
    Idle,    ///< a player who does nothing
    Offline, ///< a player who leaves in the middle of something, so a robot takes over
};

constexpr std::array Mates{std::pair(Mate::Robot, "a robot"), std::pair(Mate::Idle, "idle"),
                           std::pair(Mate::Offline, "offline")};

/// The seats whose team has a robot in an earlier seat.
std::vector<int> SeatsOfMates(const PB_MapStationData::PB_MapStations& map)
{
    std::vector<int> teams;
    for (const auto& slot : map.players())
        teams.push_back(slot.team());
    // A seat is a place in this sorted list, not in the map's own: teams 1, 2, 1, 2 become 1, 1,
    // 2, 2, so the mates sit at 1 and 3.
    std::ranges::sort(teams);
    std::vector<int> seats;
    for (int seat = 1; seat < std::ssize(teams); ++seat)
        if (teams[seat] == teams[seat - 1])
            seats.push_back(seat);
    return seats;
}

/// Plays for those who will leave: errands at random, until a moment that depends on the seed.
class Leavers
{
public:
    // The leaving falls between second 15 and second 44: seed 1 gives 16, seed 30 gives 15. The
    // battle is held by reference and must outlive this object.
    Leavers(LocalBattle& battle, const std::vector<int>& seats, int seed)
        : mBattle(battle), mSeats(seats), mLeave(Seconds(15 + seed % 30))
    {
        // A number of its own for each seat and seed: seed 3 at seat 1 gives 31.
        for (const int seat : seats)
            mCooks.emplace_back(battle, seat, static_cast<unsigned>(seed * 10 + seat));
    }

    void Play()
    {
        for (Cook& cook : mCooks)
            cook.Play();
        // The cooks have just acted once more, so the leaving may cut into an errand. An empty
        // list means that they have left or that there were none, so Offline is sent only once.
        if (mBattle.Step() < mLeave || mCooks.empty())
            return;
        mCooks.clear();
        for (const int seat : mSeats)
            mBattle.Send(seat,
                         {.type = OperateCommandType::Status, .subType = static_cast<int>(StatusCommandType::Offline)});
    }

private:
    LocalBattle& mBattle;
    std::vector<int> mSeats;
    std::vector<Cook> mCooks;
    int mLeave;
};

void PrintRow(SampleTables& tables, SampleScripts& scripts, int stage, std::pair<Mate, const char*> mate, int seeds)
{
    const auto map = tables.MapOf(stage);
    const std::vector<int> seatsOfMates = SeatsOfMates(map);
    // Without mates these rows would repeat that of the robots.
    if (mate.first != Mate::Robot && seatsOfMates.empty())
        return;
    std::string robots = "0123";
    // Seats taken off the string get no robot: with mates at 1 and 3, "0123" becomes "02".
    if (mate.first != Mate::Robot)
        std::erase_if(robots, [&](char seat) { return std::ranges::count(seatsOfMates, seat - '0') > 0; });

    std::vector<int> dishes;
    std::pair<int, int> longestPause;
    std::pair<RestWatch::Rest, int> longestRest;
    double restingShares = 0;
    int goodSeeds = 0;
    MishapLog::Record mishaps;
    int errors = 0;
    std::string firstError;
    for (int seed = 1; seed <= seeds; ++seed)
    {
        // Made before the battle, so it is there while the battle is set up, and anew for each
        // seed, so errors don't carry over.
        const CapturedLog log;
        ServeLog serves;
        MishapLog watch;
        LocalBattle battle(map,
                           {.stage = stage, .seed = seed, .robots = robots, .randomEvents = true, .beforeInit = [&] {
                                scripts.SetUpRoom();
                            }});
        // Idle mates get neither a robot nor a cook. With the empty list each call of Play returns
        // without effect.
        Leavers leavers(battle, mate.first == Mate::Offline ? seatsOfMates : std::vector<int>(), seed);
        const auto beforeStep = [&]
        {
            watch.Observe(battle);
            leavers.Play();
        };
        const bool hasEnded = serves.Watch(battle, beforeStep);
        const auto error = std::ranges::find(log.lines, LogLevel::Error, &CapturedLog::Line::level);
        // Counts seeds, not lines: a battle that logs ten errors adds 1, as does one that doesn't
        // end.
        errors += !hasEnded || error != log.lines.end();
        if (firstError.empty() && error != log.lines.end())
            firstError = error->text;
        mishaps += watch.All();

        // A battle without a team on record is not good; otherwise each team needs 5 dishes, so 9
        // and 4 fail.
        bool isGood = !serves.teams.empty();
        for (const auto& [team, record] : serves.teams)
        {
            dishes.push_back(record.dishes);
            isGood = isGood && record.dishes >= 5;
            // Pairs compare by pause, then by seed, so among equal pauses the latest seed is
            // shown. The longest rest below keeps the earliest.
            longestPause = std::max(longestPause, {record.longestPause, seed});
        }
        goodSeeds += isGood;
        restingShares += watch.Rests().RestingShare();
        if (watch.Rests().Longest().steps > longestRest.first.steps)
            longestRest = {watch.Rests().Longest(), seed};
    }

    std::sort(dishes.begin(), dishes.end());
    // With no records a single 0 stands in, as front() needs an element. The median of an even
    // number is the upper middle one: index 100 of 200.
    dishes.resize(std::max<size_t>(dishes.size(), 1));
    const auto& [rest, seedOfRest] = longestRest;
    // Steps become whole seconds, rounded down. The resting share is the mean over the seeds.
    fmt::print("{} | {} | {}, {} | {} of {} | {} s ({}) | {:.1f} % | {} s (seed {}, second {}) | {} | {}\n", stage,
               mate.second, dishes.front(), dishes[dishes.size() / 2], goodSeeds, seeds,
               longestPause.first / Seconds(1), longestPause.second, 100 * restingShares / seeds,
               rest.steps / Seconds(1), seedOfRest, rest.begin / Seconds(1), mishaps.Text(), errors);
    if (!firstError.empty())
        fmt::print("  {}\n", firstError);
}

} // namespace

int main(int count, char** arguments)
{
    // atoi gives 0 for a word that is no number; the lower bound of 1 also keeps the mean from
    // dividing by zero.
    const int seeds = std::max(1, count > 1 ? std::atoi(arguments[1]) : 100);
    SampleTables tables(BRIGADE_SAMPLE_FILES);
    SampleScripts scripts;
    fmt::print("stage | mate | dishes a team: least, median | seeds with 5 each | longest pause (seed) | resting | "
               "longest rest | {} | errors\n",
               MishapLog::Record::Headings);
    for (const int stage :
         count > 2 ? std::vector{std::atoi(arguments[2])} : std::vector(Stages::All.begin(), Stages::All.end()))
        for (const auto& mate : Mates)
            PrintRow(tables, scripts, stage, mate, seeds);
}
