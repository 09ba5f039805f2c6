#pragma once

#include "battle/engine/RandomEntity.h"
#include "battle/types/Team.h"
#include "core/OrderedMap.h"
#include "core/Singleton.h"
#include "fixedpoint/FP.h"

#include <vector>

namespace brigade
{

/// The battle's only source of random numbers: a stream for each team of the room, all from the same seed. Any other
/// team draws from TeamA's. Every draw is traced.
class RandomManager : public Singleton<RandomManager>
{
public:
    /// Makes the streams. In a battle that no other client computes, the seed 0 stands for the clock.
    void Initialize(int seed);

    /// From minValue to one below maxValue. An empty range gives minValue and draws nothing.
    int Range(int minValue, int maxValue, Team team);

    /// True with that probability, in whole per cent. Exactly 0 and 1 draw nothing.
    bool RandomProbability(FP probability, Team team);

    /// Replaces `values` by `count` different values of the range, in the order drawn; by none when it has too few.
    void RangeDistinct(int count, int minValue, int maxValue, Team team, std::vector<int>& values);

    /// Drops the streams.
    void Clear() override;

private:
    RandomEntity* StreamOf(Team team);

    OrderedMap<Team, RandomEntity> mTeamRandoms;
};

} // namespace brigade
