/*
 * Reads each hint time from a battle option row that stores it as a fraction, arg1 over arg2.
 */
#include "tutorial/hints/GuideTimes.h"

#include "config/DataManager.h"

#include <battleinfo.pb.h>
#include <keywords_client.pb.h>

namespace brigade
{

namespace
{

float GuideSeconds(RES::BattleOptionClientType option)
{
    constexpr float Default = 5;
    const auto* const row = DataManager::Instance()->Get<RES::PB_BattleOptionClient>(option, Missing::IsWarning);
    // Both parts are converted before dividing, so 7 and 2 give 3.5, not 3. An arg1 of 0 is kept
    // and gives 0 seconds.
    return row && row->arg2() != 0 ? static_cast<float>(row->arg1()) / static_cast<float>(row->arg2()) : Default;
}

} // namespace

float GuideTimes::WeakGuideTriggerTime()
{
    return GuideSeconds(RES::BATTLE_OPTION_CLIENT_TYPE_WEAK_GUIDE_TRIGGER_TIME);
}

float GuideTimes::WeakGuideLastTime()
{
    return GuideSeconds(RES::BATTLE_OPTION_CLIENT_TYPE_WEAK_GUIDE_LAST_TIME);
}

float GuideTimes::WeakGuideRemindTime()
{
    return GuideSeconds(RES::BATTLE_OPTION_CLIENT_TYPE_WEAK_GUIDE_REMIND_TIME);
}

} // namespace brigade
