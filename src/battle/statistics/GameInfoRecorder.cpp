/*
 * Writes the events of a battle into records kept by player id, by chef guid and by team, which
 * the queries read later. Methods that get a guid first look for a chef in the room and drop the
 * event if there is none. Work on a food also gathers in the food's own history, and serving the
 * dish adds that history to the effective counts. Where observers are shown a total, the record is
 * updated first and the event is sent after it, so that it carries the new value.
 */
#include "battle/statistics/GameInfoRecorder.h"

#include "battle/engine/EngineBattle.h"
#include "battle/engine/room/RoomPlayer.h"
#include "battle/entities/MoveableManager.h"
#include "battle/entities/food/Food.h"
#include "battle/entities/player/Player.h"
#include "battle/kitchen/Station.h"
#include "battle/kitchen/utensils/UtensilPlate.h"
#include "battle/orders/Order.h"
#include "battle/stages/LogicStageManager.h"
#include "battle/stages/TeamController.h"
#include "battle/types/KindTraits.h"
#include "events/EventToLogic.h"
#include "events/EventToView.h"

#include <algorithm>

#include <battleinfo.pb.h>
#include <element.pb.h>

namespace brigade
{

namespace
{

/// The chef of a guid, when it belongs to a member of the room.
Player* MemberChef(int guid)
{
    // The guid may belong to something that is no player, or to a player without a room member;
    // both give null, and the callers then record nothing.
    Player* chef = MoveableManager::Instance()->Get<Player>(guid);
    return chef && chef->GetRoomPlayer() ? chef : nullptr;
}

int StageTime()
{
    // Times noted with this grow through the battle, and the ten-second queries rely on that
    // order.
    return LogicStageManager::Instance()->ElapsedTime();
}

int SecondsLeft()
{
    const AbstractStageMode* mode = LogicStageManager::Instance()->RaceMode();
    // Rounds down to whole seconds, so 75999 still counts as 75 seconds left. Without a stage mode
    // the answer is 0.
    return mode ? mode->Seconds() / 1000 : 0;
}

/// Starts the record anew for another skill; whether it did.
bool SwitchSkill(SkillTimes& skill, int skillId)
{
    // The test for an empty list makes the first use count as a switch too, even if the id already
    // matches. The hit recorder depends on this to add the missing cast.
    if (skill.id == skillId && !skill.castTimes.empty())
        return false;

    skill.id = skillId;
    skill.castTimes.clear();
    skill.hitTimes.clear();
    return true;
}

} // namespace

// Init calls this as well, so a new field must be reset here or it carries counts over from before
// the battle.
void GameInfoRecorder::Clear()
{
    mPlayers.Clear();
    mChefs.Clear();
    mTeams.Clear();
    mEffTakeSourceFood.clear();
    mEffChopFood.clear();
    mEffMixFood.clear();
    mEffTakeCookFood.clear();
    mEffPassFood.clear();
    mDirtyPlates.clear();
    mLiveRaceLose.clear();
    mComeFromBehindTimes = 0;
    mComeFromBehindTimesLast1M = 0;
}

// Cooking

void GameInfoRecorder::RecordGetFoodFromFoodBox(int playerGuid, int elementId)
{
    if (const Player* chef = MemberChef(playerGuid); chef && chef->PlayerId() != 0)
        ++mPlayers[chef->PlayerId()].getFoodInBox[elementId];
}

void GameInfoRecorder::UseCookingUtensil(AbstractContainer* cooker, int guid, AbstractMoveable* content)
{
    const Player* chef = MemberChef(guid);
    const Utensil* utensil = As<Utensil>(cooker);
    if (!chef || !utensil)
        return;

    // Missing utensil data just leaves out the count by cooker id; the cooking credit below does
    // not depend on it.
    if (utensil->DbUtensil())
        ++mPlayers[chef->PlayerId()].useCooker[utensil->DbUtensil()->id()];
    // Putting something on a plate is a use but not cooking, so it earns no cooking credit.
    if (!utensil->Is<UtensilPlate>())
        CreditCooking(chef->PlayerId(), content);
}

void GameInfoRecorder::UseAutomaticStation(Station* station, int guid, AbstractMoveable* content)
{
    const Player* chef = MemberChef(guid);
    // Two traits decide: this one admits a station to the use count, and the one below adds
    // cooking credit for stations that cook by themselves.
    if (!chef || !station || !KindTraits::Has(station->GetContainerType(), KindTraits::CountsUses))
        return;

    if (station->PbStation())
        ++mPlayers[chef->PlayerId()].useStation[station->PbStation()->type()];
    if (KindTraits::Has(station->GetContainerType(), KindTraits::CooksItself))
        CreditCooking(chef->PlayerId(), content);
}

// The two lists serve different ends. The ids raise the chop counts by element, while the chefs
// get a finish time for the ten-second query. Either may be empty.
void GameInfoRecorder::FinishChopFood(int elementId, int type, std::span<const uint64_t> playerIds,
                                      std::span<Player* const> cutPlayers)
{
    for (const uint64_t playerId : playerIds)
    {
        OrderedMap<int, IdAndCount>& chops = mPlayers[playerId].chops;
        chops.Add(elementId, {.id = type});
        ++chops[elementId].count;
        ChopTimes(playerId);
    }

    // A chef that is listed twice has finished one chop.
    for (auto chef = cutPlayers.begin(); chef != cutPlayers.end(); ++chef)
    {
        // The search stops just before the current entry, so finding nothing means this is the
        // chef's first place. For A, B, A the last A is found at the start and gets no second
        // time.
        if (*chef && std::find(cutPlayers.begin(), chef, *chef) == chef)
            mPlayers[(*chef)->PlayerId()].chopFinishTimes.push_back(StageTime());
    }
}

void GameInfoRecorder::FinishChopFood(Food* food, uint64_t playerId)
{
    if (!food || !food->GetFoodTrack() || food->ElementDbs().empty())
        return;

    FoodTrack& track = *food->GetFoodTrack();
    const RES::PB_Element& element = *food->ElementDbs().front();
    // The player joins the cutters before the list is read, so the call below credits this player
    // along with those who cut the food earlier. No chefs are passed, because the finish time is
    // noted here by player id.
    track.AddCutter(playerId);
    FinishChopFood(element.food_source(), element.food_type(), track.CutterIds(), {});
    mPlayers[playerId].chopFinishTimes.push_back(StageTime());
}

void GameInfoRecorder::FinishChopFood(uint64_t playerId)
{
    ++mPlayers[playerId].cookingCredits;
    CookingTimes(playerId);
}

void GameInfoRecorder::PlayerPickUpContent(Player* player, AbstractMoveable* content)
{
    const AbstractContainer* container = As<AbstractContainer>(content);
    // A container is opened to reach its food, and anything else is tried as a food itself. If no
    // food comes out, no history is told.
    Food* food = As<Food>(container ? container->GetInsideContent() : content);
    if (food && food->GetFoodTrack())
        food->GetFoodTrack()->PlayerPickUpFood(food, player);
}

void GameInfoRecorder::ChopFood(Food*, uint64_t cutPlayerId)
{
    // Id 0 stands for no player, so it must not get a record.
    if (cutPlayerId != 0)
        ++mPlayers[cutPlayerId].chopFood;
}

void GameInfoRecorder::CreditCooking(uint64_t playerId, AbstractMoveable* content)
{
    const UtensilPlate* plate = As<UtensilPlate>(content);
    // For a plate, the first thing on it is what counts.
    const Food* food = As<Food>(plate ? plate->GetContent(0) : content);
    if (!food)
        return;

    // The credit grows with the food's materials, so putting in a mix of three earns 3.
    mPlayers[playerId].cookingCredits += food->GetFoodMaterialCount();
    // A source food also earns one credit for whoever took it first. With a material count of 1, a
    // taker and a different cook get 1 each; one player doing both gets 2.
    if (food->IsSourceFood() && food->GetFoodTrack())
        ++mPlayers[food->GetFoodTrack()->InitPlayerId()].cookingCredits;
    CookingTimes(playerId);
}

void GameInfoRecorder::CookingTimes(uint64_t playerId) const
{
    DispatchEvent(EventToView::EVT_OB_SHOW_RECORD, OBRecordType::COOK, playerId, mPlayers.Of(playerId).cookingCredits);
}

void GameInfoRecorder::ChopTimes(uint64_t playerId) const
{
    // Chops are stored by element, so the total for observers has to be added up here.
    int count = 0;
    for (const auto& [elementId, chops] : mPlayers.Of(playerId).chops)
        count += chops.count;
    DispatchEvent(EventToView::EVT_OB_SHOW_RECORD, OBRecordType::CUT, playerId, count);
}

// Stations

void GameInfoRecorder::PourGarbage(int guid, AbstractMoveable* content)
{
    PlayerRecord* record = RecordOfChef(guid);
    if (!record)
        return;

    // Whatever is poured counts towards the total, food or not; burnt food is counted in both
    // numbers.
    ++record->pour.totalCount;
    // The cast comes first because the content is used without a null check after it.
    if (As<Food>(content) && content->WorkingState() == KitchenUtensilState::OverCooked)
        ++record->pour.overCookFoodCount;
}

void GameInfoRecorder::RecorderWashPlate(int playerGuid)
{
    if (const Player* chef = MemberChef(playerGuid); chef && chef->PlayerId() != 0)
        mPlayers[chef->PlayerId()].washPlateTimes.push_back(StageTime());
}

void GameInfoRecorder::RecordPutDityPlateToAutoSinkCount(int guid, UtensilPlate* plate)
{
    if (!MemberChef(guid) || !plate || plate->GetPlateState() != PlateState::Dirty)
        return;
    // A plate on the list has been counted already, so putting it in again before it comes out
    // clean adds nothing.
    if (std::ranges::find(mDirtyPlates, plate->GetGuid()) != mDirtyPlates.end())
        return;

    mDirtyPlates.push_back(plate->GetGuid());
    ++mChefs[guid].putDirtyPlates;
}

void GameInfoRecorder::RecordTakePlateFromAutoSinkCount(int guid, AbstractMoveable* content)
{
    const UtensilPlate* plate = As<UtensilPlate>(content);
    // A plate taken out while still dirty stays on the list, so returning it is not a second put.
    if (!plate || plate->GetPlateState() != PlateState::Clean || !MemberChef(guid))
        return;

    // Erasing gives the number removed, which is 0 for a clean plate that never went in dirty. It
    // also frees the guid, so the same plate can count again once it is dirty.
    if (std::erase(mDirtyPlates, plate->GetGuid()) > 0)
        ++mChefs[guid].takeCleanPlates;
}

void GameInfoRecorder::RecordOperateStationFailed(int guid, Station* target)
{
    const Player* chef = MemberChef(guid);
    if (!chef || !target)
        return;

    // Full hands at an occupied station, or empty hands at one that has not finished, fit neither
    // case and are not counted.
    if (chef->HasContent() && target->CheckEmpty())
        ++mChefs[guid].failedToPut[target->GetContainerType()];
    else if (!chef->HasContent() && target->WorkingState() == KitchenUtensilState::Complete)
        ++mChefs[guid].failedToTake[target->GetContainerType()];
}

// Orders

void GameInfoRecorder::RecordPlayerFinishOrder(Player* player, Order* order, FP tipValue, FP score, Food* food)
{
    if (!player || !order)
        return;

    const uint64_t playerId = player->PlayerId();
    // An order without a formula is still listed, under key 0, so the number of served orders
    // stays right.
    mPlayers[playerId].finishedOrders.push_back({order->Formula() ? order->Formula()->id_key() : 0, tipValue, score});
    // Called for the event it sends, not for its result. It must follow the line above, or
    // observers would see a total that lacks this order.
    GetServeOrderTimes(playerId);
    mPlayers[playerId].finishOrderTimes.push_back(StageTime());

    const FoodTrack* track = food ? food->GetFoodTrack() : nullptr;
    // The order itself is recorded by now; without a history there is just nobody to credit for
    // the dish.
    if (!track)
        return;
    // The credits go to those who did the work, whoever serves. If the dish's histories hold two
    // chops by one player, that player's effective chops rise by 2.
    track->StatisticsTakeSourceFoods(mEffTakeSourceFood);
    track->StatisticsChopFoods(mEffChopFood);
    track->StatisticsMixFoods(mEffMixFood);
    track->StatisticsTakeCookFoods(mEffTakeCookFood);
    track->StatisticsPassCookFoods(mEffPassFood);
}

int GameInfoRecorder::GetServeOrderTimes(uint64_t playerId)
{
    const int count = GetFinishedOrderCount(playerId);
    DispatchEvent(EventToView::EVT_OB_SHOW_RECORD, OBRecordType::ORDER, playerId, count);
    return count;
}

void GameInfoRecorder::RecordRobToServe(Food* food, Player* player)
{
    if (player && food && food->GetFoodTrack())
        mPlayers[player->PlayerId()].robToServe += food->GetFoodTrack()->GetRobCount();
}

void GameInfoRecorder::RecordPlayerFinishOrderLast1M(uint64_t playerId, int score)
{
    PlayerRecord& record = mPlayers[playerId];
    ++record.ordersInLastMinute;
    record.scoreInLastMinute += score;
}

void GameInfoRecorder::RecordWinCustomer(uint64_t playerId, Team team, FP elapseTime, FP leftTime, int elementCount,
                                         int round)
{
    // Milliseconds become whole seconds, and the fraction is dropped: 12500 is stored as 12.
    mPlayers[playerId].winCustomers.push_back(
        {team, round, (elapseTime / 1000).AsInt(), (leftTime / 1000).AsInt(), elementCount});
}

void GameInfoRecorder::RecordOrderNeedPlate(Player* player)
{
    if (player && player->GetRoomPlayer())
        ++mPlayers[player->PlayerId()].orderNeedPlate;
}

void GameInfoRecorder::RecordErrorOrder(Player* player)
{
    if (player && player->GetRoomPlayer())
        ++mPlayers[player->PlayerId()].errorOrders;
}

void GameInfoRecorder::RecordOrderOverTime(Order* order)
{
    if (order)
        ++mTeams[order->GetTeam()].orderOverTime;
}

void GameInfoRecorder::OBShowTip(RoomPlayer* member, int formulaIcon, int score)
{
    if (EngineBattle::Instance()->GetLockStepMode() == LockStepMode::Observer)
        DispatchEvent(EventToView::EVT_OB_TIP_FINISH_ORDER, member, formulaIcon, score);
}

// Players and skills

void GameInfoRecorder::RecorderPlayerDeath(uint64_t playerId, DeathTriggerType deathTriggerType)
{
    ++mPlayers[playerId].deaths[deathTriggerType];
}

void GameInfoRecorder::RecordAITrusteeship(uint64_t playerId, int elapsed)
{
    // A zero or negative span is ignored, so the total can't shrink.
    if (elapsed > 0)
        mPlayers[playerId].aiTrusteeshipTime += elapsed;
}

void GameInfoRecorder::RecordNoOperationTime(uint64_t playerId, int elapsed)
{
    if (elapsed > 0)
        mPlayers[playerId].noOperationTime += elapsed;
}

void GameInfoRecorder::RecordUseSkill(uint64_t playerId, int skillId)
{
    SkillTimes& skill = mPlayers[playerId].skill;
    // The result is not needed here, since a cast is noted whether or not the record starts anew.
    SwitchSkill(skill, skillId);
    skill.castTimes.push_back(SecondsLeft());

    // Sent after the cast is stored, so that a listener asking for the count already finds this
    // one in it.
    if (const Player* chef = MoveableManager::Instance()->GetPlayerByPlayerId(playerId))
        LogicEventManager.DispatchEvent(EventToLogic::EVT_USE_SKILL, chef->GetTeam());
}

void GameInfoRecorder::RecordUseSkillHitTarget(uint64_t playerId, int skillId)
{
    SkillTimes& skill = mPlayers[playerId].skill;
    // A hit may be the first news of a skill. At 40 seconds left it then notes a cast and a hit at
    // 40; another hit at 38 adds just the hit. So a record with hits has at least one cast.
    if (SwitchSkill(skill, skillId))
        skill.castTimes.push_back(SecondsLeft());
    skill.hitTimes.push_back(SecondsLeft());
}

void GameInfoRecorder::RecordPlayerStepOnBananaPeel(int guid)
{
    if (PlayerRecord* record = RecordOfChef(guid))
        ++record->stepOnBananaPeel;
}

void GameInfoRecorder::RecordPlayerStepOnHoney(int guid)
{
    if (PlayerRecord* record = RecordOfChef(guid))
        ++record->stepOnHoney;
}

void GameInfoRecorder::RecordPlayerSkillChopChargeValue(int guid, FP value)
{
    if (PlayerRecord* record = RecordOfChef(guid))
        record->skillChopChargeValue += value.AsInt();
}

void GameInfoRecorder::RecordPlayerSkillSendChargeValue(int guid, FP value)
{
    if (PlayerRecord* record = RecordOfChef(guid))
        record->skillSendChargeValue += value.AsInt();
}

PlayerRecord* GameInfoRecorder::RecordOfChef(int guid)
{
    const Player* chef = MemberChef(guid);
    return chef ? &mPlayers[chef->PlayerId()] : nullptr;
}

// Teams

void GameInfoRecorder::RecordTeamAddScore(uint64_t playerId, Team team, FP score,
                                          const OrderedMap<Team, TeamController*>& teams)
{
    const Player* chef = MoveableManager::Instance()->GetPlayerByPlayerId(playerId);
    TeamController* const* own = teams.Find(team);
    // The scorer must be a chef of the team that gains, and that team must be among those
    // compared.
    if (!chef || chef->GetTeam() != team || !own)
        return;

    // This has to run before the gain is added to the controller, because the old score is read
    // from it.
    const FP before = (*own)->Score();
    const auto isOvertaken = [&](const auto& entry)
    { return before < entry.second->Score() && entry.second->Score() < before + score; };
    // Passing several teams with one gain counts once.
    if (std::ranges::any_of(teams, isOvertaken))
        ++mTeams[team].scoreCatchUp;
}

void GameInfoRecorder::RecordComeFromBehindTime(int preScore1, int preScore2, int score1, int score2, bool lastM)
{
    // Compared one by one: the product of two large leads would overflow.
    const bool leadChanges = (preScore1 < preScore2 && score1 > score2) || (preScore1 > preScore2 && score1 < score2);
    // A tie is no change of lead: 30 to 40 becoming 40 to 40, and then 50 to 40, counts at neither
    // step.
    if (!leadChanges || EngineBattle::Instance()->GetFightMode() != FightMode::ScoreRace)
        return;

    ++mComeFromBehindTimes;
    // These are also part of the total above, so the two numbers must not be added together.
    if (lastM)
        ++mComeFromBehindTimesLast1M;
}

void GameInfoRecorder::RecordLiveRaceLose(std::span<const Team> teams, int frame)
{
    // The reference stays valid because nothing else is appended to the list while the teams are
    // filled in.
    StageStatistics& step = mLiveRaceLose.emplace_back();
    step.reportSvrFrame = frame;
    for (const Team team : teams)
        step.loseTeamFlag.push_back(static_cast<int>(team));
}

} // namespace brigade
