/*
 * Turns a table row of weighted foods into lists in which each id is repeated by its weight, and
 * draws from them at random. The constructor builds the lists once, and each draw copies them into
 * a scratch list, takes out one copy of each recently drawn id and picks from the rest. The draw
 * depends on the remembered ids, so the order of calls affects the results. A separate look-up
 * finds the row through the stage's exits and returns a new configuration with an empty memory.
 */
#include "battle/entities/food/FoodCreatorConfig.h"

#include "battle/engine/EvolutionManager.h"
#include "battle/engine/RandomManager.h"
#include "battle/tables/CellText.h"
#include "config/DataManager.h"
#include "core/Debugger.h"

#include <algorithm>
#include <stdexcept>

#include "battleinfo.pb.h"

namespace brigade
{

namespace
{

/// Ids below it are listed as elements, those above it as models; itself is neither.
constexpr int FoodListBoundary = 1000;

constexpr int MaxUnitWeight = 1000000;

/// Weights further apart than this are a slip in the table, and would fill the memory.
constexpr int MaxFoodCopies = 1000000;

constexpr size_t RememberedFoods = 2;

// Weights of zero or less are passed over, so the result is at least 1 and can be divided by.
// Without any positive weight it is MaxUnitWeight.
int SmallestWeight(const RES::PB_BattleElementExit& row)
{
    int smallest = MaxUnitWeight;
    for (const auto& entry : row.element_id_weights_array())
        if (entry.element_weight() > 0)
            smallest = std::min(smallest, entry.element_weight());
    return smallest;
}

int ParseCreatorId(std::string_view stationId)
{
    try
    {
        return CellText(stationId).Int();
    }
    catch (const std::invalid_argument&)
    {
        Debugger::LogError("场景出菜口Id配置错误");
        // The 0 is then compared with the rows like any other id.
        return 0;
    }
}

} // namespace

FoodCreatorConfig::FoodCreatorConfig(const RES::PB_BattleElementExit& row)
    : mFoodCreatorId(std::to_string(row.foodcreator_id())), mStartTime(row.first_element_time()),
      mIntervalTime(row.element_interval()), mRandomTimeOffset(row.random_time_offset()),
      mDefaultCreateFood(row.default_create_food()), mTriggerCreateTime(row.trigger_create_time())
{
    const int unit = SmallestWeight(row);
    for (const auto& entry : row.element_id_weights_array())
    {
        const int id = entry.element_id();
        // Whole division rounds down: weights 10, 25 and 0 have the unit 10 and give 1, 2 and 0
        // copies.
        const int copies = entry.element_weight() / unit;
        if (copies > MaxFoodCopies)
            Debugger::LogError("Food exit {0}: the weight of food {1} is out of range", row.id(), id);
        else if (copies > 0 && id != FoodListBoundary)
        {
            std::vector<int>& list = id < FoodListBoundary ? mElementIds : mElementModelIds;
            list.insert(list.end(), static_cast<size_t>(copies), id);
        }
    }

    // No draw allocates.
    mCandidates.reserve(mElementIds.size() + mElementModelIds.size());
    mPreviousIds.reserve(RememberedFoods);
}

int FoodCreatorConfig::GetRandomFoodId(Team team)
{
    mCandidates = mElementModelIds;
    mCandidates.insert(mCandidates.end(), mElementIds.begin(), mElementIds.end());
    if (mCandidates.empty())
        return 0;

    // Fewer remembered ids than candidates means that at least one candidate is left. From 5, 5, 7
    // after draws of 5 and 7, only one 5 remains; with two candidates and two remembered ids
    // nothing is removed.
    if (mPreviousIds.size() < mCandidates.size())
        for (const int previous : mPreviousIds)
            if (const auto copy = std::ranges::find(mCandidates, previous); copy != mCandidates.end())
                mCandidates.erase(copy);

    const int count = static_cast<int>(mCandidates.size());
    EvolutionManager::LogTrack(TraceId::FoodCreatorDraw, 0, count, team);
    const int id = mCandidates[RandomManager::Instance()->Range(0, count, team)];

    // The oldest goes first, which keeps the list at two and within its reserved space.
    if (mPreviousIds.size() == RememberedFoods)
        mPreviousIds.erase(mPreviousIds.begin());
    mPreviousIds.push_back(id);
    return id;
}

void FoodCreatorConfig::Dispose()
{
    // With both lists empty, later draws return 0. The id and the times stay.
    mElementIds.clear();
    mElementModelIds.clear();
    mPreviousIds.clear();
    mCandidates.clear();
}

std::optional<FoodCreatorConfig> FoodCreatorConfigData::GetFoodCreatorConfig(int battleInfoId,
                                                                             std::string_view stationId)
{
    DataManager* const tables = DataManager::Instance();
    const auto* stage = tables->Get<RES::PB_BattleInfo>(battleInfoId);
    if (!stage)
        return std::nullopt;

    const int creatorId = ParseCreatorId(stationId);
    // The first exit with this creator id wins, and exits without a row are passed over.
    for (const int exitId : stage->battle_element_exit_id_array())
        if (const auto* row = tables->Get<RES::PB_BattleElementExit>(exitId); row && row->foodcreator_id() == creatorId)
            return FoodCreatorConfig(*row);
    return std::nullopt;
}

} // namespace brigade
