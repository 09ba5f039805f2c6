/*
 * Hands out random numbers from one stream per team. Each draw passes through StreamOf and moves
 * the stream on, so clients stay equal only if they make the same draws in the same order. Before
 * Initialize and after Clear there is no stream: a draw then logs an error, Range gives minValue
 * and RangeDistinct an empty list.
 */
#include "battle/engine/RandomManager.h"

#include "battle/engine/EngineBattle.h"
#include "battle/engine/EvolutionManager.h"
#include "battle/engine/SimulationScope.h"
#include "battle/engine/room/GameRoom.h"
#include "core/Debugger.h"

#include <algorithm>
#include <ctime>

namespace brigade
{

void RandomManager::Initialize(int seed)
{
    auto start = static_cast<uint32_t>(seed);
    const LockStepMode mode = EngineBattle::Instance()->GetLockStepMode();
    // In the other modes 0 stays the seed, since the clocks of several clients may differ.
    if (seed == 0 && (mode == LockStepMode::Local || mode == LockStepMode::License))
    {
        // Logged as a room's seed, so that the battle can be played again.
        start = static_cast<uint32_t>(std::time(nullptr));
        Debugger::Log("Random Seed from the clock {0}", static_cast<int>(start));
    }

    mTeamRandoms.clear();
    for (const auto& member : GameRoom::Instance()->GetPlayer())
        mTeamRandoms.Add(member->GetTeam(), RandomEntity(start));
}

int RandomManager::Range(int minValue, int maxValue, Team team)
{
    RandomEntity* const stream = StreamOf(team);
    return stream ? stream->Range(minValue, maxValue) : minValue;
}

bool RandomManager::RandomProbability(FP probability, Team team)
{
    if (probability == FP::Zero)
        return false;
    if (probability == FP::One)
        return true;
    // The draw is 0 to 99 and the comparison strict: for 0.5, 49 passes and 50 does not.
    return FP(Range(0, 100, team)) / FP(100) < probability;
}

void RandomManager::RangeDistinct(int count, int minValue, int maxValue, Team team, std::vector<int>& values)
{
    values.clear();
    // Without this check the loop could not end. The range 3 to 6 has three values, so a count of
    // 4 takes no stream. 64 bits keep the subtraction from overflowing.
    const int64_t possible = std::min<int64_t>(int64_t{maxValue} - minValue, RandomEntity::Modulus);
    RandomEntity* const stream = possible < count ? nullptr : StreamOf(team);
    while (stream && std::ssize(values) < count)
    {
        EvolutionManager::LogTrack(TraceId::RandomDistinctAttempt, 0);
        const int value = stream->Range(minValue, maxValue);
        // A repeated value is dropped, but its draw has already been traced and has moved the
        // stream.
        if (std::ranges::find(values, value) == values.end())
            values.push_back(value);
    }
}

void RandomManager::Clear()
{
    EvolutionManager::LogTrack(TraceId::RandomClear);
    mTeamRandoms.clear();
}

RandomEntity* RandomManager::StreamOf(Team team)
{
    // Only reported: the draw still goes ahead.
    if (!SimulationScope::MayChangeBattle()) [[unlikely]]
        Debugger::LogError("A random number of team {0} is drawn outside the step, on this client only",
                           static_cast<int>(team));
    RandomEntity* stream = mTeamRandoms.Find(team);
    if (!stream)
        stream = mTeamRandoms.Find(Team::TeamA);
    if (!stream)
        Debugger::LogError("No random stream for team {0}", static_cast<int>(team));
    return stream;
}

} // namespace brigade
