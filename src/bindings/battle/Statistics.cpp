/*
 * Makes the battle's statistics available to scripts: the track of a food, the recorder of a match
 * and two small records read from it. BindStatistics is the entry point and binds the track first,
 * then the records, then the recorder. Members are bound directly where their signatures suit
 * scripts; free functions and lambdas adapt the others, turning null pointers and empty spans into
 * nil. A script's hold on a track runs through a food that carries it and is checked again at each
 * use, while reports leave as encoded strings.
 */
#include "battle/engine/room/GameRoom.h"
#include "battle/entities/MoveableManager.h"
#include "battle/entities/food/Food.h"
#include "battle/entities/player/Player.h"
#include "battle/kitchen/Station.h"
#include "battle/kitchen/utensils/UtensilPlate.h"
#include "battle/orders/Order.h"
#include "battle/stages/TeamController.h"
#include "battle/statistics/FoodTrack.h"
#include "battle/statistics/GameInfoRecorder.h"
#include "bindings/Records.h"
#include "bindings/battle/BattleType.h"
#include "protocol/BattleReport.h"

#include <algorithm>

#include "element.pb.h"

namespace brigade
{

/// As long as it belongs to the same food: the pool may hand it to another, and not to the same one on every client.
template <>
struct ScriptHolder<FoodTrack>
{
    // Keeps the bare track together with a handle to a food that led to it at construction. The
    // track alone could not tell whether it has changed hands, so the link to the food stands in
    // for its validity.
    class Type
    {
    public:
        Type() = default;

        // Walks all foods, so each construction costs a full pass. If several foods match, the
        // last one in the list is kept. If none does, the handle stays empty and operator-> gives
        // null even though mTrack is set.
        Type(FoodTrack* track) : mTrack(track)
        {
            for (Food* const food : MoveableManager::Instance()->GetAllFood())
                if (BelongsTo(*food))
                    mFood = ObjectHandle<Food>(food);
        }

        // The handle is tested before Get() is dereferenced, and the link is checked on each
        // access instead of being remembered. Users of the holder must therefore expect null at
        // any time, also after an earlier access succeeded.
        FoodTrack* operator->() const { return mFood && BelongsTo(*mFood.Get()) ? mTrack : nullptr; }

    private:
        // A track belongs to a food if it is the food's current track or is listed among the old
        // tracks of the current one. For example, if a food carries C, and C lists A and B as old,
        // holders of A, B and C all stay valid through that food. A food without a track matches
        // nothing.
        bool BelongsTo(const Food& food) const
        {
            const FoodTrack* const own = food.GetFoodTrack();
            return own && (own == mTrack || std::ranges::count(own->OldFoodTracks(), mTrack) > 0);
        }

        FoodTrack* mTrack = nullptr;
        ObjectHandle<Food> mFood;
    };
};

/// A report and its parts reach scripts as the bytes of their messages.
template <class T>
requires requires(const T& report)
{
    // The conversion applies to whatever type Encode accepts, so a new overload is enough to let
    // scripts receive a new report type. Only the call is checked here, not its result, which Push
    // needs to be usable as a std::string.
    BattleReport::Encode(report);
}
struct ScriptConversion<T>
{
    // There is no counterpart that reads a report back, so this conversion serves results and not
    // arguments.
    static void Push(lua_State* lua, const T& report)
    {
        ScriptConversion<std::string>::Push(lua, BattleReport::Encode(report));
    }
};

namespace
{

void BindFoodTrack(ScriptMachine& scripts)
{
    using T = FoodTrack;
    // AllowingNil marks the calls in which a script may pass nil for the listed pointer types.
    // Rebind takes its model by reference and passes on the address, so the track gets a real
    // model and not a null pointer.
    BattleType<T>(scripts, "FoodTrack")
        .Values<&T::InitPlayerId, &T::RobberIds, &T::CutterIds, &T::OldFoodTracks>()
        .Queries<&T::CheckCookingDone, &T::GetRobCount>()
        .Lists<&T::StatisticsTakeSourceFoods, &T::StatisticsChopFoods, &T::StatisticsMixFoods,
               &T::StatisticsTakeCookFoods, &T::StatisticsPassCookFoods>()
        .Commands<&T::SetBindFood, &T::ChangeParent, &T::PutTo, &T::AddCutter, &T::RecorderChopFood>()
        .Command<AllowingNil<&T::SetCurrPlayer, Player*>()>("SetCurrPlayer")
        .Command<AllowingNil<&T::PlayerPickUpFood, Food*, Player*>()>("PlayerPickUpFood")
        .Command<[](T& track, Food* food, const RES::PB_ElementsModel& model, int handler)
                 { track.Rebind(food, &model, handler); }>("Rebind");
    ScriptType<Food>(scripts).Property<&Food::GetFoodTrack>("FoodTrack");
}

using Recorder = GameInfoRecorder;

/// By player, for those who have thrown something away.
std::map<uint64_t, PourContentInfo> PourCounts(const Recorder& recorder)
{
    // Built anew at each read, so a script that changes the result does not change the recorder. A
    // player with a total of 3 and a waste of 1 gets the entry {3, 1}; one with a total of 0 gets
    // no entry at all.
    std::map<uint64_t, PourContentInfo> counts;
    for (const auto& member : GameRoom::Instance()->GetPlayer())
        if (const int total = recorder.GetPourTotal(member->playerId))
            counts[member->playerId] = {total, recorder.GetPourWaste(member->playerId)};
    return counts;
}

// Bound in place of the recorder's own member, which wants an OrderedMap. The copy is filled in
// the key order of the std::map, so the order of the teams does not depend on how the script built
// its table.
void RecordTeamAddScore(Recorder& recorder, uint64_t playerId, Team team, FP score,
                        const std::map<Team, TeamController*>& teams)
{
    OrderedMap<Team, TeamController*> inOrder;
    for (const auto& [key, controller] : teams)
        inOrder.Add(key, controller);
    recorder.RecordTeamAddScore(playerId, team, score, inOrder);
}

/// A player's periods of absence; nil without any.
template <auto Get>
std::optional<std::span<const int>> Periods(const Recorder& recorder, uint64_t playerId)
{
    // The span is only a view, so the numbers it looks at must last until the result has reached
    // the script. The getter is a template argument, which lets one function serve both the
    // offline and the hang-up periods.
    const std::span<const int> periods = (recorder.*Get)(playerId);
    return periods.empty() ? std::nullopt : std::optional(periods);
}

} // namespace

void BindStatistics(ScriptMachine& scripts)
{
    BindFoodTrack(scripts);
    // Scripts get PourContentInfo from _pourCount and SkillTimes from GetUseSkillInfo, so the
    // fields of both are bound here.
    ScriptType<PourContentInfo>(scripts, "PourContentInfo")
        .Fields<&PourContentInfo::totalCount, &PourContentInfo::overCookFoodCount>();
    ScriptType<SkillTimes>(scripts, "SkillTimes")
        .Fields<&SkillTimes::id, &SkillTimes::castTimes, &SkillTimes::hitTimes>();

    using R = Recorder;
    // In this chain a name in quotes accompanies wrappers, lambdas, template instances and
    // overloads, and also _pourCount, which scripts know by a name other than its function's. The
    // three overloads of FinishChopFood share one script name; Pick selects each by its signature.
    BattleType<R>(scripts, "GameInfoRecorder")
        .Value<&PourCounts>("_pourCount")
        .Commands<&R::RecordUseSkill, &R::RecordUseSkillHitTarget, &R::RecordPlayerStepOnBananaPeel,
                  &R::RecordPlayerStepOnHoney, &R::RecordPlayerSkillChopChargeValue,
                  &R::RecordPlayerSkillSendChargeValue, &R::RecordPlayerGetGoldenCoin, &R::RecordRobBehaviour,
                  &R::RecorderOverCook, &R::RecorderPlayerDeath, &R::RecordWinScoreTime, &R::TakeSourceFood,
                  &R::MixFood, &R::TakeCookFood>()
        .Command<AllowingNil<&R::UseCookingUtensil, AbstractMoveable*>()>("UseCookingUtensil")
        .Command<AllowingNil<&R::UseAutomaticStation, Station*, AbstractMoveable*>()>("UseAutomaticStation")
        .Command<AllowingNil<&R::PlayerPickUpContent, Player*, AbstractMoveable*>()>("PlayerPickUpContent")
        .Commands<&R::RecordGetFoodFromFoodBox, &R::ChopFood, &R::PourGarbage, &R::RecorderWashPlate,
                  &R::RecordPutDityPlateToAutoSinkCount, &R::RecordTakePlateFromAutoSinkCount,
                  &R::RecordOperateStationFailed>()
        .Command<Pick<void(Food*, uint64_t)>(&R::FinishChopFood), Pick<void(uint64_t)>(&R::FinishChopFood),
                 Pick<void(int, int, std::span<const uint64_t>, std::span<Player* const>)>(&R::FinishChopFood)>(
            "FinishChopFood")
        .Command<AllowingNil<&R::RecordPlayerFinishOrder, Food*>()>("RecordPlayerFinishOrder")
        .Command<AllowingNil<&R::RecordOrderNeedPlate, Player*>()>("RecordOrderNeedPlate")
        .Command<AllowingNil<&R::RecordErrorOrder, Player*>()>("RecordErrorOrder")
        .Commands<&RecordTeamAddScore, &R::RecordRobToServe, &R::RecordPlayerFinishOrderLast1M, &R::RecorderLuckyCat,
                  &R::RecordWinCustomer, &R::RecordOrderOverTime, &R::RecordComeFromBehindTime,
                  &R::RecordLiveRaceLose>()
        .Commands<&R::RecordSendSignalCommandQuickChat, &R::RecordAITrusteeship, &R::RecordNoOperationTime,
                  &R::RecorderOffline, &R::RecorderHangUp>()

        // Building the report changes the end conditions of a story stage.
        .Commands<&R::GetSendMsg>()
        .Queries<&R::GetStatisticsData, &R::GetTeamStatisticsData, &R::GetStageStatisticsData>()
        .Queries<&R::OBShowTip, &R::SendBattleRecordToRUM, &R::CheckAIAction, &R::SetTestPA, &R::GetMaxIn10S>()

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
                   // The record is copied, so the script holds a snapshot that later casts do not
                   // alter. A null pointer becomes nil.
                   return times ? std::optional(*times) : std::nullopt;
               }>("GetUseSkillInfo")
        .Queries<&R::GetSendSignalCommandQuickChatCount, &R::GetNoOperationTime, &R::GetAITrusteeshipTime,
                 &R::GetPlayerMaxHangUp>()
        .Query<&Periods<&R::GetPlayerOffLine>>("GetPlayerOffLine")
        .Query<&Periods<&R::GetPlayerHangUp>>("GetPlayerHangUp")
        .Queries<&R::GetPutDirtyPlateCount, &R::GetTakeCleanPlateCount, &R::GetPutToStationFailedCount,
                 &R::GetTakeFromStationFailedCount>()
        .Queries<&R::GetTeamRobBehaviourCount, &R::GetTeamOverCookCount, &R::GetTeamOrderOverTimeCount,
                 &R::GetTeamScoreCatchUpCount, &R::WinInLast10s, &R::GetWonderfulPoints, &R::GetBattleBehaviorScorePA,
                 &R::GetBattleBehaviorScorePAC>();
}

} // namespace brigade
