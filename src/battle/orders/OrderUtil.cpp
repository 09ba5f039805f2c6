/*
 * Draws a dish at random in proportion to its weight: it sums the weights, draws once and walks
 * the list.
 */
#include "battle/orders/OrderUtil.h"

#include "battle/engine/EvolutionManager.h"
#include "battle/engine/RandomManager.h"

#include "battle_mode_info.pb.h"

namespace brigade
{

const RES::SingleOrderConfig* OrderUtil::RanFormula(std::span<const RES::SingleOrderConfig* const> formulas, Team team)
{
    int total = 0;
    for (const RES::SingleOrderConfig* entry : formulas)
        total += entry->order_weight();

    EvolutionManager::LogTrack(TraceId::FormulaDraw, 0);
    int rest = RandomManager::Instance()->Range(0, total, team);
    for (const RES::SingleOrderConfig* entry : formulas)
    {
        // With weights 2, 3 and 5, a draw of 4 leaves 2, then -1, so the second entry wins.
        rest -= entry->order_weight();
        if (rest < 0)
            return entry;
    }
    return nullptr;
}

} // namespace brigade
