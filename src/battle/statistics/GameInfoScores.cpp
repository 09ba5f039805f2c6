/*
 * Turns recorded counts into scores, weighted by table rows and computed in FP until a caller
 * converts them. GetWonderfulPoints rates the battle as a whole and applies only when exactly two
 * teams play. GetBattleBehaviorScorePA rates one player's work per second, adding skill terms to
 * count terms, and GetBattleBehaviorScorePAC adjusts that result for modes without teammates.
 * Missing rows do not raise errors here: they drop a term, use a neutral weight or leave the score
 * unadjusted.
 */
#include "battle/statistics/GameInfoRecorder.h"

#include "battle/engine/room/GameRoom.h"
#include "battle/entities/MoveableManager.h"
#include "battle/entities/player/Player.h"
#include "battle/stages/FightModeParts.h"
#include "battle/stages/LogicStageManager.h"
#include "battle/stages/TeamManager.h"
#include "battle/stages/modes/LiveRaceMode.h"
#include "config/DataManager.h"

#include <algorithm>

#include <battleinfo.pb.h>
#include <observer.pb.h>
#include <settlement.pb.h>

namespace brigade
{

namespace
{

using BehaviorCoefficients = RES::PB_SettlementBehaviorCoefficientProp;

// A missing row weighs 0, which removes its term from the sum.
int WonderfulWeight(RES::ObserverOptionType option)
{
    const auto* row = DataManager::Instance()->Get<RES::PB_ObserverOption>(option);
    return row ? static_cast<int>(row->value()) : 0;
}

// Splits the quotient into a whole part and a fraction so that integer division loses nothing: 7
// by 2 becomes 3 and 1/2. The divisor must not be 0; the callers here pass 2 or a gap of at least
// 1.
FP ExactQuotient(int dividend, int divisor)
{
    return FP::Mix(dividend / divisor, dividend % divisor, divisor);
}

FP SkillTerms(const GameInfoRecorder& recorder, uint64_t playerId, const BehaviorCoefficients& row)
{
    const SkillTimes* skill = recorder.GetUseSkillInfo(playerId);
    // Without a skill even the offsets s1 and s2 add nothing.
    if (!skill)
        return 0;

    const auto* skillRow = DataManager::Instance()->Get<RES::PB_Skill>(skill->id);
    // A behavior_score of 120 is the neutral weight and 60 counts each use as half; a skill
    // without a row is neutral too. With 4 uses at half weight, s1 = 1 and c1 = 2, the first term
    // below is (2 + 1) * 2 = 6.
    const FP weight = skillRow ? FP::Ratio(skillRow->behavior_score(), 120) : FP::One;
    return (recorder.GetUseSkillCount(playerId) * weight + row.s1()) * row.c1() +
           (recorder.GetUseSkillCountInLast75Seconds(playerId) * weight + row.s2()) * row.c2();
}

FP CountTerms(const GameInfoRecorder& recorder, const Player& chef, const BehaviorCoefficients& row)
{
    // The two differ only when nothing was counted. With offset 2 and weight 3, a count of 4 gives
    // 18 either way, but a count of 0 gives 6 here and 0 from ifAny.
    const auto always = [](int count, int offset, int weight) { return FP(weight * (count + offset)); };
    const auto ifAny = [&](int count, int offset, int weight) { return count > 0 ? always(count, offset, weight) : 0; };

    const uint64_t id = chef.PlayerId();
    // Plate counts are keyed by the chef's guid, the other counts by player id; mixing up the two
    // keys would look up the wrong records.
    const int plates = recorder.GetTakeCleanPlateCount(chef.GetGuid()) + recorder.GetPutDirtyPlateCount(chef.GetGuid());
    FP sum = ifAny(recorder.GetTakeSourceFoodCount(id), row.s3(), row.c3());
    sum += ifAny(recorder.GetEffTakeSourceFoodCount(id), row.s4(), row.c4());
    sum += ifAny(recorder.GetChopFoodCount(id), row.s5(), row.c5());
    sum += ifAny(recorder.GetEffChopFoodCount(id), row.s6(), row.c6());
    sum += ifAny(recorder.GetMixFoodCount(id), row.s7(), row.c7());
    sum += ifAny(recorder.GetEffMixFoodCount(id), row.s8(), row.c8());
    sum += ifAny(recorder.GetTakeCookFoodCount(id), row.s9(), row.c9());
    sum += ifAny(recorder.GetEffTakeCookFoodCount(id), row.s10(), row.c10());
    sum += ifAny(recorder.GetFinishedOrderCount(id), row.s11(), row.c11());
    sum += always(plates, row.s12(), row.c12());
    sum += ifAny(recorder.GetEffPassFoodCount(id), row.s13(), row.c13());
    sum += always(recorder.GetPourWaste(id), row.s15(), row.c15());
    sum += ifAny(recorder.GetDeathCountTotal(id), row.s16(), row.c16());
    sum += always(recorder.GetPourNotWasteCount(id), row.s17(), row.c17());
    return sum;
}

/// How long a team took part, in milliseconds.
int TimePlayed(Team team)
{
    const LogicStageManager& stage = *LogicStageManager::Instance();
    const auto* race = dynamic_cast<const LiveRaceMode*>(stage.RaceMode());
    const int liveTime = race ? race->GetTeamLiveTime(team) : 0;
    // A live time of 0, as in modes other than a live race, falls back to the time of the whole
    // stage.
    return liveTime != 0 ? liveTime : stage.ElapsedTime();
}

} // namespace

FP GameInfoRecorder::GetWonderfulPoints() const
{
    std::vector<int> scores;
    for (const auto& [team, controller] : TeamManager::Instance()->TeamDataDict())
    {
        if (team != Team::NoTeam)
            scores.push_back(controller->Score());
    }
    if (scores.size() != 2)
        return 0;

    // High scores, a close finish, skills that hit, changes of the lead, and strong players.
    GameRoom& room = *GameRoom::Instance();
    const auto* stage = DataManager::Instance()->Get<RES::PB_BattleInfo>(room.StageId);
    // Scores of 120 and 91 against an average_score of 100 give 5.5. The next line raises a
    // negative result to 0, so a low-scoring battle loses no points.
    const FP aboveAverage = ExactQuotient(scores[0] + scores[1], 2) - (stage ? stage->average_score() : 0);
    FP points = std::max(FP::Zero, aboveAverage) * WonderfulWeight(RES::OBSERVER_OPTION_TYPE_WONDERFUL_PARAM_A);

    // A draw counts as a gap of 1, which also keeps the divisor from being 0. A weight of 100 adds
    // 12.5 points at a gap of 8 and the full 100 at a gap of 1 or 0.
    const int gap = std::max(1, std::abs(scores[0] - scores[1]));
    points += ExactQuotient(WonderfulWeight(RES::OBSERVER_OPTION_TYPE_WONDERFUL_PARAM_B), gap);
    points += WonderfulWeight(RES::OBSERVER_OPTION_TYPE_WONDERFUL_PARAM_C) * GetAllSkillHit();

    // The ratio below divides by this count. It makes the late changes count once more: 4 changes,
    // 1 of them late, give 4 * 1.25 = 5 times the weight.
    if (mComeFromBehindTimes != 0)
    {
        points += mComeFromBehindTimes * (1 + FP::Ratio(mComeFromBehindTimesLast1M, mComeFromBehindTimes)) *
                  WonderfulWeight(RES::OBSERVER_OPTION_TYPE_WONDERFUL_PARAM_D);
    }

    for (const std::shared_ptr<RoomPlayer>& member : room.GetPlayer())
        points += member->rankGradeId;
    return points;
}

FP GameInfoRecorder::GetBattleBehaviorScorePA(uint64_t playerId) const
{
    const auto* row =
        DataManager::Instance()->Get<BehaviorCoefficients>(GameRoom::Instance()->StageId, Missing::IsWarning);
    const Player* chef = MoveableManager::Instance()->GetPlayerByPlayerId(playerId);
    if (!row || !chef)
        return 0;

    const FP work = SkillTerms(*this, playerId, *row) + CountTerms(*this, *chef, *row);
    // Dividing by seconds makes battles of different length comparable: 181 points of work in
    // 90500 ms give 181 / 90.5 = 2.
    return work / FP::Ratio(TimePlayed(chef->GetTeam()), 1000);
}

FP GameInfoRecorder::GetBattleBehaviorScorePAC(uint64_t, int pa)
{
    const FightModeParts* const mode = FightModeParts::Find(LogicStageManager::Instance()->BattleMode());
    // Only modes with a team size of at most 1 are adjusted; an unknown mode also returns pa
    // unchanged.
    if (!mode || mode->teamSize > 1)
        return pa;

    DataManager& tables = *DataManager::Instance();
    const auto* addend = tables.Get<RES::PB_SettlementOption>(RES::SETTLEMENT_OPTION_TYPE_COEFFICIENT_F1);
    const auto* factor = tables.Get<RES::PB_SettlementOption>(RES::SETTLEMENT_OPTION_TYPE_COEFFICIENT_F2);
    // The addend goes in before the factor: pa 30, addend 10 and factor 2 give 80. Both rows are
    // needed, as one alone changes nothing.
    return addend && factor ? factor->value() * (pa + addend->value()) : pa;
}

} // namespace brigade
