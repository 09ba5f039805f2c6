/*
 * Adds thirst to the base pot's growth. Update lets the base grow first, then counts dryTime
 * towards a wilt; while the pot is watered, dryTime is held at 0 and a wilted pot gathers
 * wateringTime until it can grow again. Both outcomes go through ChangeFlowerState, which draws
 * new random limits at each wilt.
 */
#include "battle/kitchen/stations/StationDeciduousFlowerpot.h"

#include "battle/engine/EvolutionManager.h"
#include "battle/engine/RandomManager.h"
#include "config/DataManager.h"

#include "battleinfo.pb.h"

namespace brigade
{

void StationDeciduousFlowerpot::Reset(const MapRecord& record, int resId)
{
    EvolutionManager::LogTrack(TraceId::DeciduousFlowerpotReset, resId);
    StationFlowerpot::Reset(record, resId);
    mIsWatering = false;
    DrawThirst();
}

void StationDeciduousFlowerpot::Update(FP deltaTime)
{
    StationFlowerpot::Update(deltaTime);
    if (!IsAlive())
        return;

    if (State() != FlowerpotState::DROPPED)
    {
        mThirst.dryTime += deltaTime;
        if (mThirst.dryTime >= mThirst.needDryTime)
            ChangeFlowerState(FlowerpotState::DROPPED);
    }
    if (!mIsWatering)
        return;

    // Watering a pot that has not wilted just restarts the dry count; wateringTime stays as it is.
    mThirst.dryTime = 0;
    if (State() == FlowerpotState::DROPPED)
    {
        mThirst.wateringTime += deltaTime;
        if (mThirst.wateringTime >= mThirst.needWateringTime)
            ChangeFlowerState(FlowerpotState::GROWTH);
    }
}

void StationDeciduousFlowerpot::ChangeFlowerState(FlowerpotState state)
{
    if (state == FlowerpotState::DROPPED)
    {
        // This needs the old state, so it must run before the base call overwrites it. A pot that
        // wilts during growth has no ingredient to lose.
        if (State() == FlowerpotState::MATURE)
            ClearContent();
        DrawThirst();
    }
    StationFlowerpot::ChangeFlowerState(state);
}

void StationDeciduousFlowerpot::DrawThirst()
{
    const auto drawBetween = [this](RES::BattleOptionClientType least, RES::BattleOptionClientType bound)
    {
        DataManager& tables = *DataManager::Instance();
        return RandomManager::Instance()->Range(tables.GetBattleOptionNumerator(least),
                                                tables.GetBattleOptionNumerator(bound), GetTeam());
    };

    // Zeroes both counters too, so water given before this wilt does not count towards the
    // recovery.
    mThirst = {};
    mThirst.needDryTime = drawBetween(RES::BATTLE_OPTION_CLIENT_TYPE_MIN_RANDOM_DROPPED_TIME,
                                      RES::BATTLE_OPTION_CLIENT_TYPE_MAX_RANDOM_DROPPED_TIME);
    mThirst.needWateringTime = drawBetween(RES::BATTLE_OPTION_CLIENT_TYPE_MIN_RANDOM_WATERING_TIME,
                                           RES::BATTLE_OPTION_CLIENT_TYPE_MAX_RANDOM_WATERING_TIME);
}

} // namespace brigade
