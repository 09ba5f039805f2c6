#include "tutorial/hints/GuideTimes.h"

#include "config/DataManager.h"

#include "keywords_client.pb.h"

namespace brigade
{

namespace
{

float GuideSeconds(RES::BattleOptionClientType option)
{
    constexpr float Default = 5;
    const float seconds = DataManager::Instance()->GetBattleOptionValue(option).AsFloat();
    return seconds > 0 ? seconds : Default;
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
