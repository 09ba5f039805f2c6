/*
 * Sets up an endless stage from its table row: the start count, the star conditions and one timer
 * per period, with a time limit from the options. Each timer calls BeginPeriod, which swaps the
 * team's buff and scales the interval of random events. SetDone turns the star count into a win or
 * a loss before it logs the finish.
 */
#include "battle/stages/modes/EndlessRaceMode.h"

#include "battle/engine/EngineBattle.h"
#include "battle/engine/EvolutionManager.h"
#include "battle/engine/RandomEventManager.h"
#include "battle/ports/ILuaSkillManager.h"
#include "battle/properties/TeamData.h"
#include "battle/stages/TeamManager.h"
#include "battle/tables/DataFormula.h"
#include "config/DataManager.h"

#include <battle_mode_info.pb.h>
#include <endless.pb.h>

namespace brigade
{

void EndlessRaceMode::Initialize(const DataFormula* data)
{
    StarStageMode::Initialize(data);
    const RES::PB_BMEndless& row = static_cast<const DataEndless*>(data)->PBEndless();
    SetStartCount(row.init_start_count());

    // Without the option the clock keeps the time of the order row.
    if (const auto* limit =
            DataManager::Instance()->Get<RES::EndlessOption>(RES::ENDLESS_OPTION_TYPE_MAX_SETTLEMENT_TIME))
        SetSeconds(static_cast<int>(limit->value()) * 1000);

    // The lambda refers to the element inside the table row, and mPeriodBuff later views the key
    // stored there, so the row must outlive the timers and the buff. Looping over copies would
    // leave both dangling.
    for (const RES::SingleEndlessTimeConfig& period : row.time_config_group().single_endless_time_config_array())
        EngineBattle::Instance()->AddTimer(period.begin_time(), [this, &period] { BeginPeriod(period); });

    if (!EngineBattle::Instance()->IsWatched())
        LogStageEvent("Challenge_Enter");
    AddConditions(row);
}

bool EndlessRaceMode::SetDone()
{
    if (!StarStageMode::SetDone())
        return false;

    SetStageWon(GetStarCount() > 0);
    if (!EngineBattle::Instance()->CheckNeedServer())
        return true;

    LogStageEvent("Challenge_Finish", ElapsedTime() / 1000);
    if (LocalTeamWon())
        LogStageEvent("Challenge_Win", ElapsedTime() / 1000);
    return true;
}

void EndlessRaceMode::Clear()
{
    EvolutionManager::LogTrack(TraceId::EndlessRaceModeClear);
    StarStageMode::Clear();
    SetStartCount(0); // scripts hear it a second time
    mPeriodBuff = {};
}

void EndlessRaceMode::BeginPeriod(const RES::SingleEndlessTimeConfig& period)
{
    if (const TeamController* team = TeamManager::Instance()->GetTeamController(Team::TeamA))
    {
        // The old buff goes before the new key overwrites mPeriodBuff, the only note here of what
        // to delete. A period without a key just ends the previous buff.
        if (!mPeriodBuff.empty())
            team->Data()->DeleteState(mPeriodBuff);
        mPeriodBuff = period.buff_key();
        if (!mPeriodBuff.empty())
            ILuaSkillManager::Instance().CreateStageState(mPeriodBuff, team->Data());
    }
    RandomEventManager::Instance()->SetEventIntervalFactor(period.random_event_ratio());
}

} // namespace brigade
