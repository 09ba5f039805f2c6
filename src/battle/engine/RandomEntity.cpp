/*
 * Maps a raw value of the stream into a half-open range and traces it: from 3 to 7, a raw 10 gives
 * 3 + 10 % 4 = 5.
 */
#include "battle/engine/RandomEntity.h"

#include "battle/engine/EvolutionManager.h"

namespace brigade
{

int RandomEntity::Range(int minValue, int maxValue)
{
    if (minValue >= maxValue)
        return minValue;

    const auto span = static_cast<uint32_t>(maxValue - minValue);
    const int result = minValue + static_cast<int>(Rand() % span);
    EvolutionManager::LogTrack(TraceId::RandomRange, result);
    return result;
}

} // namespace brigade
