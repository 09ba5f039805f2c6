#pragma once

#include "battle/types/Team.h"
#include "fixedpoint/FP.h"

#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace RES
{
class PB_BattleElementExit;
} // namespace RES

namespace brigade
{

/// What a serving window, a lucky cat or a flowerpot produces, and when. Times are milliseconds.
class FoodCreatorConfig
{
public:
    explicit FoodCreatorConfig(const RES::PB_BattleElementExit& row);

    const std::string& FoodCreatorId() const { return mFoodCreatorId; }

    /// The ids to draw from, each repeated by its weight relative to the smallest weight.
    std::span<const int> ElementIds() const { return mElementIds; }
    std::span<const int> ElementModelIds() const { return mElementModelIds; }

    FP StartTime() const { return mStartTime; }
    FP IntervalTime() const { return mIntervalTime; }
    FP RandomTimeOffset() const { return mRandomTimeOffset; }
    bool DefaultCreateFood() const { return mDefaultCreateFood; }
    int TriggerCreateTime() const { return mTriggerCreateTime; }

    /// Draws the next id; each of the last two loses one unit of weight. 0 when there is nothing to draw from.
    int GetRandomFoodId(Team team);

    /// Empties the lists and forgets the last ids.
    void Dispose();

private:
    std::string mFoodCreatorId;
    std::vector<int> mElementIds;
    std::vector<int> mElementModelIds;
    FP mStartTime;
    FP mIntervalTime;
    FP mRandomTimeOffset;
    bool mDefaultCreateFood;
    int mTriggerCreateTime;
    std::vector<int> mPreviousIds; ///< oldest first
    std::vector<int> mCandidates;  ///< reused by every draw
};

/// Finds the food lists of a stage's stations.
class FoodCreatorConfigData
{
public:
    /// The list of the station with that map id; nothing when the stage has no row for it.
    static std::optional<FoodCreatorConfig> GetFoodCreatorConfig(int battleInfoId, std::string_view stationId);
};

} // namespace brigade
