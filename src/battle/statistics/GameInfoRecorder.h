#pragma once

#include "battle/entities/AbstractEventable.h"
#include "battle/statistics/BattleRecords.h"
#include "battle/statistics/FoodTrack.h"
#include "battle/statistics/RecordStore.h"
#include "core/Singleton.h"

#include <cstdint>
#include <span>
#include <vector>

namespace brigade
{

class AbstractContainer;
class AbstractMoveable;
class Food;
class Order;
class Player;
class RoomPlayer;
class Station;
class TeamController;
class UtensilPlate;

/// Counts what every chef and team does in a battle, and builds the report from it. It is part of the simulation: what
/// shows a total to observers is traced, so every client must make the same calls. A guid that is no chef's records
/// nothing; a query gives 0 where nothing was recorded.
class GameInfoRecorder : public AbstractEventable, public Singleton<GameInfoRecorder>
{
public:
    /// Drops what was recorded while the kitchen was built.
    void Init() { Clear(); }
    void Clear() override;

    // Recording: cooking

    /// A chef took an element out of a food box or basket.
    void RecordGetFoodFromFoodBox(int playerGuid, int elementId);

    /// A chef put something into a utensil; the content may be null. Traced when it is a food that will cook.
    void UseCookingUtensil(AbstractContainer* cooker, int guid, AbstractMoveable* content);

    /// A chef put something into a station. Traced when a fridge, steamer or oven got a food.
    void UseAutomaticStation(Station* station, int guid, AbstractMoveable* content);

    /// A source element of a food type was chopped: credits its cutters, and notes the time for the chefs at work.
    /// Traced.
    void FinishChopFood(int elementId, int type, std::span<const uint64_t> playerIds,
                        std::span<Player* const> cutPlayers);

    /// The same for a food that a player's skill has cut.
    void FinishChopFood(Food* food, uint64_t playerId);

    /// Work was finished on a food that this player took first. Traced.
    void FinishChopFood(uint64_t playerId);

    /// A chef received something: tells the history of the food in it.
    void PlayerPickUpContent(Player* player, AbstractMoveable* content);

    /// The credits that food histories give as the work happens.
    void TakeSourceFood(uint64_t playerId) { ++mPlayers[playerId].takeSourceFood; }
    void ChopFood(Food* food, uint64_t cutPlayerId);
    void MixFood(uint64_t playerId) { ++mPlayers[playerId].mixFood; }
    void TakeCookFood(uint64_t playerId) { ++mPlayers[playerId].takeCookFood; }

    // Recording: stations

    /// A chef put something into a bin.
    void PourGarbage(int guid, AbstractMoveable* content);

    /// A chef put a dirty plate into an automatic sink: the first notes when, the second counts each plate once.
    void RecorderWashPlate(int playerGuid);
    void RecordPutDityPlateToAutoSinkCount(int guid, UtensilPlate* plate);

    /// A chef took something out of an automatic sink; counts when it is a plate that was washed there.
    void RecordTakePlateFromAutoSinkCount(int guid, AbstractMoveable* content);

    /// A chef could not put on an empty station, or not take from a finished one.
    void RecordOperateStationFailed(int guid, Station* target);

    // Recording: orders

    /// A player served an order: credits all who worked on the dish, which may be null. Traced.
    void RecordPlayerFinishOrder(Player* player, Order* order, FP tipValue, FP score, Food* food);

    /// Counts the stolen ingredients of a served dish.
    void RecordRobToServe(Food* food, Player* player);

    /// What a serve gained a player; the report has no place for its time.
    void RecordWinScoreTime(uint64_t playerId, int /*time*/, int score) { mPlayers[playerId].score += score; }

    /// What a serve in the last minute gained a player.
    void RecordPlayerFinishOrderLast1M(uint64_t playerId, int score);

    /// Coins that a gold order took from the slot machine's pool.
    void RecordPlayerGetGoldenCoin(uint64_t playerId, int coin) { mPlayers[playerId].goldenCoins += coin; }

    /// A player served a lucky cat.
    void RecorderLuckyCat(uint64_t playerId) { ++mPlayers[playerId].luckyCatOrders; }

    /// A player won the customer of a round; the times are in milliseconds.
    void RecordWinCustomer(uint64_t playerId, Team team, FP elapseTime, FP leftTime, int elementCount, int round);

    /// A serve was refused for want of a plate, or for another reason. The player may be null.
    void RecordOrderNeedPlate(Player* player);
    void RecordErrorOrder(Player* player);

    /// An order ran out of time.
    void RecordOrderOverTime(Order* order);

    /// Tells an observer of a served order. Traced, in observer mode only.
    void OBShowTip(RoomPlayer* member, int formulaIcon, int score);

    // Recording: players and skills

    void RecorderPlayerDeath(uint64_t playerId, DeathTriggerType deathTriggerType);
    void RecordSendSignalCommandQuickChat(uint64_t playerId) { ++mPlayers[playerId].quickChats; }

    /// Seconds in which the computer played for a player, or in which the player did nothing.
    void RecordAITrusteeship(uint64_t playerId, int elapsed);
    void RecordNoOperationTime(uint64_t playerId, int elapsed);

    /// A period offline, or idle, that was long enough to count against the player; in seconds.
    void RecorderOffline(uint64_t playerId, int time) { mPlayers[playerId].offlinePeriods.push_back(time); }
    void RecorderHangUp(uint64_t playerId, int time) { mPlayers[playerId].hangUpPeriods.push_back(time); }

    /// A skill was cast, which end conditions hear, or it hit. Another skill starts the record anew, with a cast.
    void RecordUseSkill(uint64_t playerId, int skillId);
    void RecordUseSkillHitTarget(uint64_t playerId, int skillId);

    /// What the skill scripts report of a chef.
    void RecordPlayerStepOnBananaPeel(int guid);
    void RecordPlayerStepOnHoney(int guid);
    void RecordPlayerSkillChopChargeValue(int guid, FP value);
    void RecordPlayerSkillSendChargeValue(int guid, FP value);

    // Recording: teams

    /// A team's food has burnt.
    void RecorderOverCook(Team team) { ++mTeams[team].overCook; }

    /// A team took a food or a plate from another.
    void RecordRobBehaviour(Team team) { ++mTeams[team].robBehaviour; }

    /// A player is about to add to its team's score: counts when that overtakes another team.
    void RecordTeamAddScore(uint64_t playerId, Team team, FP score, const OrderedMap<Team, TeamController*>& teams);

    /// The scores of TeamA and TeamB before and after a gain: counts when the lead of a score race changes hands.
    void RecordComeFromBehindTime(int preScore1, int preScore2, int score1, int score2, bool lastM);

    /// Teams were eliminated from a live race in a step.
    void RecordLiveRaceLose(std::span<const Team> teams, int frame);

    // Queries: a player's work. What is effective has ended in a served dish.

    int GetTakeSourceFoodCount(uint64_t playerId) const { return mPlayers.Of(playerId).takeSourceFood; }
    int GetChopFoodCount(uint64_t playerId) const { return mPlayers.Of(playerId).chopFood; }
    int GetMixFoodCount(uint64_t playerId) const { return mPlayers.Of(playerId).mixFood; }
    int GetTakeCookFoodCount(uint64_t playerId) const { return mPlayers.Of(playerId).takeCookFood; }
    int GetEffTakeSourceFoodCount(uint64_t playerId) const { return CountOf(mEffTakeSourceFood, playerId); }
    int GetEffChopFoodCount(uint64_t playerId) const { return CountOf(mEffChopFood, playerId); }
    int GetEffMixFoodCount(uint64_t playerId) const { return CountOf(mEffMixFood, playerId); }
    int GetEffTakeCookFoodCount(uint64_t playerId) const { return CountOf(mEffTakeCookFood, playerId); }
    int GetEffPassFoodCount(uint64_t playerId) const { return CountOf(mEffPassFood, playerId); }

    /// What went into bins: all, the burnt food among it, and the rest.
    int GetPourTotal(uint64_t playerId) const { return mPlayers.Of(playerId).pour.totalCount; }
    int GetPourWaste(uint64_t playerId) const { return mPlayers.Of(playerId).pour.overCookFoodCount; }
    int GetPourNotWasteCount(uint64_t playerId) const { return GetPourTotal(playerId) - GetPourWaste(playerId); }

    /// The most plates washed, chops finished and orders served within ten seconds.
    int GetWashPlate10S(uint64_t playerId) const { return GetMaxIn10S(mPlayers.Of(playerId).washPlateTimes); }
    int GetFinishChop10S(uint64_t playerId) const { return GetMaxIn10S(mPlayers.Of(playerId).chopFinishTimes); }
    int GetServeOrder10S(uint64_t playerId) const { return GetMaxIn10S(mPlayers.Of(playerId).finishOrderTimes); }

    /// The most of some ascending times, in milliseconds, that lie within ten seconds, both ends included.
    static int GetMaxIn10S(std::span<const int> times);

    // Queries: a player's orders

    /// How many orders a player served; scripts know both names.
    int GetFinishedOrderCount(uint64_t playerId) const;
    int GetFinishOrderTimes(uint64_t playerId) const { return GetFinishedOrderCount(playerId); }

    /// The same, and shows it to observers. Traced.
    int GetServeOrderTimes(uint64_t playerId);

    /// The sum of the tips, each rounded down.
    int GetServeOrderTips(uint64_t playerId) const;

    int GetErrorOrderCount(uint64_t playerId) const { return mPlayers.Of(playerId).errorOrders; }
    int GetOrderNeedPlateCount(uint64_t playerId) const { return mPlayers.Of(playerId).orderNeedPlate; }

    // Queries: a player's skills, deaths and presence

    /// The record of the skill that was used last; null when none was.
    const SkillTimes* GetUseSkillInfo(uint64_t playerId) const;
    int GetUseSkillCount(uint64_t playerId) const;
    int GetUseSkillCountInLast75Seconds(uint64_t playerId) const;
    int GetPlayerSkillHit(uint64_t playerId) const;

    /// The hits of all members of the room.
    int GetAllSkillHit() const;

    int GetStepOnBananaPeelCount(uint64_t playerId) const { return mPlayers.Of(playerId).stepOnBananaPeel; }
    int GetStepOnHoneyCount(uint64_t playerId) const { return mPlayers.Of(playerId).stepOnHoney; }
    int GetSkillChopChargeValue(uint64_t playerId) const { return mPlayers.Of(playerId).skillChopChargeValue; }
    int GetSkillSendChargeValue(uint64_t playerId) const { return mPlayers.Of(playerId).skillSendChargeValue; }
    int GetDeathCountTotal(uint64_t playerId) const;
    int GetDeathCountByDeathType(uint64_t playerId, DeathTriggerType deathType) const;
    int GetSendSignalCommandQuickChatCount(uint64_t playerId) const { return mPlayers.Of(playerId).quickChats; }

    /// These are in seconds.
    int GetNoOperationTime(uint64_t playerId) const { return mPlayers.Of(playerId).noOperationTime; }
    int GetAITrusteeshipTime(uint64_t playerId) const { return mPlayers.Of(playerId).aiTrusteeshipTime; }
    std::span<const int> GetPlayerOffLine(uint64_t playerId) const { return mPlayers.Of(playerId).offlinePeriods; }
    std::span<const int> GetPlayerHangUp(uint64_t playerId) const { return mPlayers.Of(playerId).hangUpPeriods; }
    int GetPlayerMaxHangUp(uint64_t playerId) const;

    // Queries: by a chef's guid

    int GetPutDirtyPlateCount(int guid) const { return mChefs.Of(guid).putDirtyPlates; }
    int GetTakeCleanPlateCount(int guid) const { return mChefs.Of(guid).takeCleanPlates; }
    int GetPutToStationFailedCount(int guid, ContainerType containerType) const;
    int GetTakeFromStationFailedCount(int guid, ContainerType containerType) const;

    // Queries: by team

    int GetTeamRobBehaviourCount(Team team) const { return mTeams.Of(team).robBehaviour; }
    int GetTeamOverCookCount(Team team) const { return mTeams.Of(team).overCook; }
    int GetTeamOrderOverTimeCount(Team team) const { return mTeams.Of(team).orderOverTime; }
    int GetTeamScoreCatchUpCount(Team team) const { return mTeams.Of(team).scoreCatchUp; }

    /// Whether a team was behind ten seconds before the end of a score race, and is ahead now.
    static bool WinInLast10s(Team team);

    // The report

    /// The report on the battle as it stands. On a story stage it first turns the end conditions' times into seconds.
    BattleStatistics GetSendMsg(bool isEnd) const;

    /// Its parts: the eliminations of a live race, the teams, and one member of the room.
    std::vector<StageStatistics> GetStageStatisticsData() const { return mLiveRaceLose; }
    std::vector<TeamStatistics> GetTeamStatisticsData() const;
    FighterStatistics GetStatisticsData(const RoomPlayer* member) const;

    /// How worth watching a battle of two teams was; 0 for any other.
    FP GetWonderfulPoints() const;

    /// A player's behaviour score: its weighted actions per second of battle.
    FP GetBattleBehaviorScorePA(uint64_t playerId) const;

    /// A behaviour score as the settlement of the fight mode takes it.
    static FP GetBattleBehaviorScorePAC(uint64_t playerId, int pa);

    /// Whether no player has won customers for another team.
    bool OnlyWinnerOfCustomers(Team team) const;

    /// Sends the local player's counts to the monitoring and analytics services.
    void SendBattleRecordToRUM() const;

    /// In a batch run, logs each computer chef that seems to have been stuck.
    static void CheckAIAction();

    /// The debug console's hook; it does nothing.
    static void SetTestPA(int /*pa*/) {}

private:
    template <class Key>
    static int CountOf(const OrderedMap<Key, int>& counts, Key key)
    {
        const int* count = counts.Find(key);
        return count ? *count : 0;
    }

    /// The record of the player whose chef has a guid, or null.
    PlayerRecord* RecordOfChef(int guid);
    void CreditCooking(uint64_t playerId, AbstractMoveable* content);

    /// Show observers a total; traced.
    void CookingTimes(uint64_t playerId) const;
    void ChopTimes(uint64_t playerId) const;

    int GetTeamOrderCount(Team team) const;
    FighterTask GetFighterTask(uint64_t playerId, Team team) const;

    RecordStore<uint64_t, PlayerRecord> mPlayers;
    RecordStore<int, ChefRecord> mChefs;
    RecordStore<Team, TeamRecord> mTeams;
    PlayerCounts mEffTakeSourceFood;
    PlayerCounts mEffChopFood;
    PlayerCounts mEffMixFood;
    PlayerCounts mEffTakeCookFood;
    PlayerCounts mEffPassFood;
    std::vector<int> mDirtyPlates; ///< the guids of the plates that went into a sink dirty and are still there
    std::vector<StageStatistics> mLiveRaceLose;
    int mComeFromBehindTimes = 0;
    int mComeFromBehindTimesLast1M = 0;
};

} // namespace brigade
