/*
 * Keeps the history of one food: who took it first, who holds it, and which work earned whom a
 * credit. Changes of holder, recipe and cooking state come in through separate calls, and each is
 * compared with the state stored last to find out whether something creditable happened. Credits
 * are kept here and also reported to the recorder, some with an event as well. When foods are
 * mixed, the surviving track takes over the other's track, so that totals and the return to the
 * pool cover both.
 */
#include "battle/statistics/FoodTrack.h"

#include "battle/engine/EvolutionManager.h"
#include "battle/engine/RandomManager.h"
#include "battle/entities/EntityUtil.h"
#include "battle/entities/MoveableManager.h"
#include "battle/entities/food/ElementData.h"
#include "battle/entities/food/Food.h"
#include "battle/entities/player/Player.h"
#include "battle/stages/LogicStageManager.h"
#include "battle/statistics/GameInfoRecorder.h"
#include "core/ClassPoolManager.h"
#include "events/EventBus.h"
#include "events/EventToLogic.h"

#include <algorithm>

#include <element.pb.h>

namespace brigade
{

namespace
{

Player* HandlingChef(int handler)
{
    return MoveableManager::Instance()->Get<Player>(handler);
}

// Looks at the first element only; a row without elements cannot be chopped.
bool IsCanChop(const RES::PB_ElementsModel& db)
{
    return db.element_ids_size() > 0 &&
           ElementData::GetElementsTransform(db.element_ids(0), ContainerType::ChoppingBoard);
}

void AddOnce(std::vector<uint64_t>& playerIds, uint64_t playerId)
{
    if (std::ranges::find(playerIds, playerId) == playerIds.end())
        playerIds.push_back(playerId);
}

} // namespace

FoodTrack::FoodTrack()
{
    // The pool hands any history to any food, so each has room for a long life from the start.
    mState.robberIds.reserve(8);
    mState.cutterIds.reserve(8);
    mState.credits.reserve(16);
    mState.oldFoodTracks.reserve(8);
}

void FoodTrack::SetBindFood(Food* food)
{
    // Without a food or its row the previous binding stays.
    if (!food || !food->DBElementModel())
        return;

    mState.foodId = food->GetGuid();
    mState.foodWorkingState = food->WorkingState();
}

void FoodTrack::Reset()
{
    // The merged tracks belong to this one, so they go back to the pool with it.
    for (auto merged = mState.oldFoodTracks.rbegin(); merged != mState.oldFoodTracks.rend(); ++merged)
        (*merged)->Reset();

    // A named constant forces a copy assignment. Assigning a temporary would move its empty
    // vectors in and lose the reserved room.
    const State fresh;
    mState = fresh; // copying keeps the capacity
    // Last, because the pool may hand the track out again from here on.
    ClassPoolManager::Put(this);
}

// Must run before the food takes on its new row, because the food's current row serves as the old
// state in the comparison.
void FoodTrack::Rebind(Food* food, const RES::PB_ElementsModel* db, int handler)
{
    if (!IsBindSameFood(food) || !db)
        return;
    const RES::PB_ElementsModel* current = food->DBElementModel();
    if (!current || current->id() == db->id())
        return;

    // Chopping shows as the step from a row that can be chopped to one that cannot.
    if (IsCanChop(*current) && !IsCanChop(*db))
        RecorderChopFood(food, handler);
    // More elements than before mean a mix, such as a row of one element becoming a row of two.
    if (current->element_ids_size() < db->element_ids_size())
        RecorderMixFood(handler);

    // The food in its new form starts a new period, in which one pass can be credited again.
    mState.bind = {};
    mState.foodWorkingState = food->WorkingState();
}

void FoodTrack::MixOtherFood(Food* otherFood, int handler)
{
    FoodTrack* other = otherFood ? otherFood->GetFoodTrack() : nullptr;
    if (!other || other == this)
        return;

    // Both tracks get a first holder before they merge, so that the taking of each source food is
    // credited.
    other->CheckPlayerInitId(handler);
    CheckPlayerInitId(handler);

    std::vector<FoodTrack*>& nested = other->mState.oldFoodTracks;
    // Keeps the list flat: a track that takes over B, which holds C, ends up with C and B side by
    // side. GetRobCount looks only one level deep and relies on this.
    mState.oldFoodTracks.insert(mState.oldFoodTracks.end(), nested.begin(), nested.end());
    mState.oldFoodTracks.push_back(other);
    // Left in both lists, these tracks would be counted twice and returned to the pool twice.
    nested.clear();
}

void FoodTrack::ChangeParent(AbstractContainer* parent)
{
    SetCurrPlayer(EntityUtil::GetOwnPlayer(parent));
}

void FoodTrack::PutTo(Food* food, AbstractContainer*, int handler)
{
    if (!food)
        return;

    // Compares with the stored working state, so it must come before the next line overwrites
    // that.
    CheckTakeCookFood(food, handler);
    mState.foodWorkingState = food->WorkingState();
}

void FoodTrack::SetCurrPlayer(Player* player)
{
    // Without a player the last holder stays on record, so a food that is put down can still be
    // passed or robbed.
    if (!player)
        return;

    const uint64_t playerId = player->PlayerId();
    // Zero means that nobody has held the food yet.
    if (mState.initPlayerId == 0)
        RecorderTakeSourceFood(playerId, player->GetTeam());
    CheckOwnPlayerId(playerId, player->GetTeam());
    CheckBindPlayerId(playerId, player->GetTeam());
}

void FoodTrack::PlayerPickUpFood(Food* food, Player* player)
{
    if (!player || !IsBindSameFood(food))
        return;

    CheckOwnPlayerId(player->PlayerId(), player->GetTeam());
    // Overcooked food earns no credit for a pass and keeps its former holder here, though a change
    // of team still counts as robbery.
    if (food->WorkingState() != KitchenUtensilState::OverCooked)
        CheckBindPlayerId(player->PlayerId(), player->GetTeam());
}

void FoodTrack::AddCutter(uint64_t playerId)
{
    AddOnce(mState.cutterIds, playerId);
}

void FoodTrack::RecorderChopFood(Food* food, int handler)
{
    if (!food)
        return;
    const Player* chef = HandlingChef(handler);
    // Without a handling chef the credit goes to one of the noted cutters by lot.
    const uint64_t playerId = chef ? chef->PlayerId() : DrawCutter(food->GetTeam());
    if (playerId == 0)
        return;

    mState.credits.push_back({playerId, Work::Chop});
    GameInfoRecorder::Instance()->ChopFood(food, playerId);
    LogicEventManager.DispatchEvent(EventToLogic::EVT_CUT_FOOD, playerId, LogicStageManager::Instance()->ElapsedTime());
}

bool FoodTrack::CheckCookingDone(Food* food) const
{
    // A stored state of Complete or beyond was done already. Going from an earlier state to
    // Warning counts as done, going from Complete to Warning does not.
    if (!IsBindSameFood(food) || mState.foodWorkingState >= KitchenUtensilState::Complete)
        return false;
    return food->WorkingState() == KitchenUtensilState::Complete ||
           food->WorkingState() == KitchenUtensilState::Warning;
}

int FoodTrack::GetRobCount() const
{
    const auto wasStolen = [](const FoodTrack* track) { return !track->mState.robberIds.empty(); };
    // Counts robbed foods, not robbers: one track with two robbers and one merged track with a
    // single robber give 2.
    return (wasStolen(this) ? 1 : 0) + static_cast<int>(std::ranges::count_if(mState.oldFoodTracks, wasStolen));
}

bool FoodTrack::IsBindSameFood(Food* food) const
{
    return food && food->GetGuid() == mState.foodId;
}

void FoodTrack::CheckPlayerInitId(int handler)
{
    if (mState.initPlayerId == 0)
        SetCurrPlayer(HandlingChef(handler));
}

void FoodTrack::CheckOwnPlayerId(uint64_t playerId, Team team)
{
    const Team previous = std::exchange(mState.ownTeam, team);
    // The first team to hold the food robs nobody.
    if (previous == team || previous == Team::NoTeam)
        return;

    // A robber is listed once, but the team's robbery is recorded at each change of team.
    AddOnce(mState.robberIds, playerId);
    GameInfoRecorder::Instance()->RecordRobBehaviour(team);
}

void FoodTrack::CheckBindPlayerId(uint64_t playerId, Team team)
{
    BindPeriod& bind = mState.bind;
    // The new holder is stored before the checks, so the next pass is measured from this player
    // even when no credit is due.
    const uint64_t passer = std::exchange(bind.playerId, playerId);
    const Team passerTeam = std::exchange(bind.team, team);
    // One pass is credited in each period, so handing a food back and forth between teammates
    // earns nothing more.
    if (bind.passCredited || passerTeam != team || passer == playerId)
        return;

    bind.passCredited = true;
    // The credit goes to the player who gave the food away, not to the one who received it.
    mState.credits.push_back({passer, Work::Pass});
    LogicEventManager.DispatchEvent(EventToLogic::EVT_PASS_FOOD, team);
}

void FoodTrack::CheckTakeCookFood(Food* food, int handler)
{
    const Player* chef = HandlingChef(handler);
    // CheckCookingDone also rejects a null food, so it must stand before the food is used.
    if (!chef || !CheckCookingDone(food) || !food->DBElementModel()->is_need_work())
        return;

    mState.credits.push_back({chef->PlayerId(), Work::TakeCooked});
    GameInfoRecorder::Instance()->TakeCookFood(chef->PlayerId());
}

void FoodTrack::RecorderTakeSourceFood(uint64_t playerId, Team team)
{
    // Setting the first holder keeps this from running again for the same food.
    mState.initPlayerId = playerId;
    mState.credits.push_back({playerId, Work::TakeSource});
    GameInfoRecorder::Instance()->TakeSourceFood(playerId);
    LogicEventManager.DispatchEvent(EventToLogic::EVT_GET_FOOD, team, mState.foodId,
                                    LogicStageManager::Instance()->ElapsedTime());
}

void FoodTrack::RecorderMixFood(int handler)
{
    const Player* chef = HandlingChef(handler);
    // Unlike chopping, mixing without a chef credits nobody.
    if (!chef)
        return;

    mState.credits.push_back({chef->PlayerId(), Work::Mix});
    GameInfoRecorder::Instance()->MixFood(chef->PlayerId());
}

uint64_t FoodTrack::DrawCutter(Team team) const
{
    // Zero stands for nobody, and the caller then records no chopping.
    if (mState.cutterIds.empty())
        return 0;

    // A single cutter is drawn as well: the stream must advance alike on every client.
    EvolutionManager::LogTrack(TraceId::FoodTrackDrawCutter);
    return mState.cutterIds[RandomManager::Instance()->Range(0, static_cast<int>(mState.cutterIds.size()), team)];
}

// Adds to the counts without clearing them. Two matching credits here and one in a merged track,
// all of one player, raise that player's count by 3.
void FoodTrack::AddCredits(Work work, PlayerCounts& counts) const
{
    for (const Credit& credit : mState.credits)
    {
        if (credit.work == work)
            ++counts[credit.playerId];
    }
    for (const FoodTrack* merged : mState.oldFoodTracks)
        merged->AddCredits(work, counts);
}

} // namespace brigade
