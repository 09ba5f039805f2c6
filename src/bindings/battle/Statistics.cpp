#include "battle/statistics/GameInfoRecorder.h"
#include "bindings/battle/BattleType.h"

namespace brigade
{

void BindStatistics(ScriptMachine& scripts)
{
    ScriptType<SkillTimes>(scripts, "SkillTimes")
        .Fields<&SkillTimes::id, &SkillTimes::castTimes, &SkillTimes::hitTimes>();

    using R = GameInfoRecorder;
    BattleType<R>(scripts, "GameInfoRecorder")
        .Commands<&R::RecordUseSkill, &R::RecordUseSkillHitTarget, &R::RecordPlayerStepOnBananaPeel,
                  &R::RecordPlayerStepOnHoney, &R::RecordPlayerSkillChopChargeValue,
                  &R::RecordPlayerSkillSendChargeValue, &R::RecordPlayerGetGoldenCoin, &R::RecordRobBehaviour,
                  &R::RecorderOverCook, &R::RecorderPlayerDeath, &R::RecordWinScoreTime, &R::TakeSourceFood,
                  &R::MixFood, &R::TakeCookFood>()

        .Queries<&R::GetTakeSourceFoodCount, &R::GetChopFoodCount, &R::GetMixFoodCount, &R::GetTakeCookFoodCount,
                 &R::GetEffTakeSourceFoodCount, &R::GetEffChopFoodCount, &R::GetEffMixFoodCount,
                 &R::GetEffTakeCookFoodCount, &R::GetEffPassFoodCount, &R::GetPourTotal, &R::GetPourWaste,
                 &R::GetPourNotWasteCount, &R::GetWashPlate10S, &R::GetFinishChop10S, &R::GetServeOrder10S>()
        .Queries<&R::GetFinishedOrderCount, &R::GetFinishOrderTimes, &R::GetServeOrderTimes, &R::GetServeOrderTips,
                 &R::GetErrorOrderCount, &R::GetOrderNeedPlateCount>()
        .Queries<&R::GetUseSkillCount, &R::GetUseSkillCountInLast75Seconds, &R::GetPlayerSkillHit, &R::GetAllSkillHit,
                 &R::GetStepOnBananaPeelCount, &R::GetStepOnHoneyCount, &R::GetSkillChopChargeValue,
                 &R::GetSkillSendChargeValue, &R::GetDeathCountTotal, &R::GetDeathCountByDeathType>()
        .Query<[](const R& recorder, uint64_t playerId)
               {
                   const SkillTimes* const times = recorder.GetUseSkillInfo(playerId);
                   return times ? std::optional(*times) : std::nullopt;
               }>("GetUseSkillInfo")
        .Queries<&R::GetSendSignalCommandQuickChatCount, &R::GetNoOperationTime, &R::GetAITrusteeshipTime,
                 &R::GetPlayerOffLine, &R::GetPlayerHangUp, &R::GetPlayerMaxHangUp>()
        .Queries<&R::GetPutDirtyPlateCount, &R::GetTakeCleanPlateCount, &R::GetPutToStationFailedCount,
                 &R::GetTakeFromStationFailedCount>()
        .Queries<&R::GetTeamRobBehaviourCount, &R::GetTeamOverCookCount, &R::GetTeamOrderOverTimeCount,
                 &R::GetTeamScoreCatchUpCount, &R::WinInLast10s, &R::GetWonderfulPoints, &R::GetBattleBehaviorScorePA,
                 &R::GetBattleBehaviorScorePAC>();
}

} // namespace brigade
