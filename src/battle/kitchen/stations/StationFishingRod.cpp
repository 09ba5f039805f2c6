/*
 * Runs the rod as a cycle of START, WAITING and WORKING, in which OnChangeState makes each step
 * and tells the view. Update counts durationTime down: in START while the lure lies in a pond, in
 * WORKING without that condition. WAITING has no countdown and ends when a chef's grasp, begun in
 * TryBeginWork, runs out. A finished pull passes through WorkDone, which hands over the catch,
 * while StopWork starts the cycle again without one.
 */
#include "battle/kitchen/stations/StationFishingRod.h"

#include "battle/engine/EvolutionManager.h"
#include "battle/entities/MoveableManager.h"
#include "battle/entities/food/Food.h"
#include "battle/entities/food/FoodFactory.h"
#include "battle/entities/player/Player.h"
#include "battle/map/bodies/PhysicsComponent.h"
#include "battle/map/bodies/PhysicsHelper.h"
#include "battle/stages/items/FixedItems.h"
#include "config/DataManager.h"
#include "events/EventToView.h"

#include "battleinfo.pb.h"

namespace brigade
{

void StationFishingRod::Reset(const MapRecord& record, int resId)
{
    EvolutionManager::LogTrack(TraceId::FishingRodReset, resId);
    Station::Reset(record, resId);
    mLife.startTime = DataManager::Instance()->GetBattleOptionValue(RES::BATTLE_OPTION_CLIENT_TYPE_FISHING_START_TIME);
    mLife.workTime = DataManager::Instance()->GetBattleOptionValue(RES::BATTLE_OPTION_CLIENT_TYPE_FISHING_PULL_TIME);
    // Relies on the state being NONE, as it is in a new or cleared rod, and on startTime being
    // loaded already: the call then enters START with the full wait.
    OnChangeState();
}

void StationFishingRod::Clear()
{
    EvolutionManager::LogTrack(TraceId::FishingRodClear);
    mLife = {};
    mFishponds.clear();
    Station::Clear();
}

void StationFishingRod::AfterInit()
{
    // The ponds are collected here and nowhere else, so one that is created later is not noticed
    // until this runs again.
    mFishponds.clear();
    for (const AbstractMoveable* const moveable : MoveableManager::Instance()->GetAllMoveables())
    {
        if (moveable->Is<ItemFishpond>())
            mFishponds.push_back(moveable->GetGuid());
    }
}

void StationFishingRod::Rebuild2()
{
    Station::Rebuild2();
    DispatchEvent(EventToView::EVT_FISHING_CHANGE_STATE, GetGuid(), static_cast<int>(mLife.state), mLife.durationTime,
                  FisherGuid());
    DispatchEvent(EventToView::EVT_FISHING_ELEMENT_CHANGED, GetGuid(), mLife.elementId);
    // Chefs announce themselves before stations, so the rod that the catch hangs on is in the fisher's hands.
    if (mLife.state == FishingRodState::WORKING && FisherGuid() != 0)
        DispatchEvent(EventToView::EVT_SHOW_FISHING_ROD_IN_HANDLE, FisherGuid(), GetGuid());
}

void StationFishingRod::Update(FP deltaTime)
{
    Station::Update(deltaTime);
    // The pond check comes before the timer check because it also updates elementId. The element
    // thus follows the lure even in WAITING, where durationTime is 0. During a pull the check is
    // skipped, so the catch stays what it was when the pull began.
    if ((mLife.state != FishingRodState::WORKING && !CheckInFishpond()) || mLife.durationTime <= 0)
        return;

    // With a startTime of 5000 and steps of 50, a bite takes 100 steps in the water; steps outside
    // a pond cost nothing and lose nothing.
    mLife.durationTime -= deltaTime;
    if (mLife.durationTime <= 0)
        OnChangeState();
}

void StationFishingRod::OnChangeState()
{
    int luckyChef = 0;
    // WAITING is left with this 0, which keeps Update from advancing it.
    mLife.durationTime = 0;
    switch (mLife.state)
    {
    case FishingRodState::START:
        mLife.state = FishingRodState::WAITING;
        break;
    case FishingRodState::WAITING:
        mLife.state = FishingRodState::WORKING;
        mLife.durationTime = mLife.workTime;
        break;
    case FishingRodState::WORKING:
        // Read before WorkDone ends the work, so that the event below can still name the chef. In
        // the other transitions it stays 0.
        luckyChef = FisherGuid();
        WorkDone();
        [[fallthrough]];
    case FishingRodState::NONE:
        mLife.state = FishingRodState::START;
        mLife.durationTime = mLife.startTime;
        break;
    }
    EventManager.DispatchEvent(EventToView::EVT_FISHING_CHANGE_STATE, GetGuid(), static_cast<int>(mLife.state),
                               mLife.durationTime, luckyChef);
}

bool StationFishingRod::CheckInFishpond()
{
    const FPVector lure = GetFishingLuresPos();
    for (const int guid : mFishponds)
    {
        const auto* const pond = MoveableManager::Instance()->Get<ItemFishpond>(guid);
        if (!pond || !pond->GetPhysicsComponent() || !pond->GetPhysicsComponent()->ContainsPoint(lure))
            continue;

        // The first listed pond that contains the lure wins, and the view hears of it only when
        // the element differs. Outside all ponds the last element is kept.
        if (mLife.elementId != pond->GetElementId())
        {
            mLife.elementId = pond->GetElementId();
            DispatchEvent(EventToView::EVT_FISHING_ELEMENT_CHANGED, GetGuid(), mLife.elementId);
        }
        return true;
    }
    return false;
}

FPVector StationFishingRod::GetFishingLuresPos() const
{
    // Turns the unit X vector by the rod's angle: an unrotated rod at x = 3 has its lure at x = 4.
    return Position() + PhysicsHelper::Transform(FPVector::UnitX, Angle()).Normalized();
}

int StationFishingRod::FisherGuid() const
{
    return WorkingPlayers().empty() ? 0 : WorkingPlayers().front()->GetGuid();
}

bool StationFishingRod::TryBeginWork(Player* player, bool valid)
{
    constexpr int GraspTime = 100;

    if (!player->AbleTransitionState(PlayerStateType::Fishing) || !CheckSameTeam(player, player->GetGuid()) ||
        !AbleWork() || !WorkingPlayers().empty())
        return false;
    // A robot that holds a rod may come to face the next one.
    if (player->OperationStation())
        return false;
    // With valid false the call is a mere question and must change nothing.
    if (!valid)
        return true;

    // The state stays WAITING during the grasp, so it is the worker list that keeps a second chef
    // off until the timer fires.
    AddWorker(player);
    player->WorkStart(
        this, PlayerStateType::Fishing,
        PlayerStateData{.LookAtPos = GetFishingLuresPos(), .DurationTime = GraspTime, .TargetGuid = GetGuid()});
    // Also runs when the chef lets go in between, and then skips the wait for the next bite.
    AddTimer(GraspTime, [this] { OnChangeState(); });
    return true;
}

void StationFishingRod::StopWork(Player* player)
{
    Station::StopWork(player);
    player->StopWorkState(PlayerStateType::Fishing, PlayerStateData::StopWork);
    // Going through NONE avoids the WORKING case, which would hand out a catch for an unfinished
    // pull. The wait for a bite starts over in full.
    mLife.state = FishingRodState::NONE;
    OnChangeState();
}

void StationFishingRod::WorkDone()
{
    EvolutionManager::LogTrack(TraceId::FishingRodWorkDone);
    // Fetched before the work states end, since the fisher is still needed for the catch.
    Player* const fisher = WorkingPlayers().empty() ? nullptr : WorkingPlayers().front();
    EndWorkStates(PlayerStateType::Fishing);

    // A dead or absent fisher gets nothing, and no food is created for them; the rod still goes on
    // to its next cycle.
    if (fisher && !fisher->CheckInState(PlayerStateType::Death))
    {
        if (Food* const fish = FoodFactory::Get(mLife.elementId, GetVirtualType(), Team::NoTeam))
        {
            fish->PutTo(fisher, 0);
            fisher->Transition2State(PlayerStateType::Serve);
        }
    }
    Station::WorkDone();
}

bool StationFishingRod::ShowEmptyHandTips(AbstractContainer* other)
{
    return mLife.state == FishingRodState::START && ShowTip(other, "Interactive_Prompts_15");
}

bool StationFishingRod::ShowSpecialTips(AbstractContainer* other)
{
    return other->HasContent() && ShowTip(other, "Interactive_Prompts_14");
}

} // namespace brigade
