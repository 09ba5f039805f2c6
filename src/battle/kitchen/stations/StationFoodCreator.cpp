/*
 * Puts a random food on the station in front each time waitTime runs out while the window is
 * producing. A window with DefaultCreateFood goes on without end; another one waits for
 * SetCreateFood, which grants a number of foods, and stops when they are used up.
 */
#include "battle/kitchen/stations/StationFoodCreator.h"

#include "battle/engine/EvolutionManager.h"
#include "battle/kitchen/stations/Produce.h"

namespace brigade
{

void StationFoodCreator::Reset(const MapRecord& record, int resId)
{
    EvolutionManager::LogTrack(TraceId::FoodCreatorReset, resId);
    Station::Reset(record, resId);
    mLife.config = Produce::ListOf(*this);
    if (!mLife.config)
        return;

    mLife.waitTime = mLife.config->StartTime();
    mLife.producing = mLife.config->DefaultCreateFood();

    // A trigger time that is no multiple of the interval is worth one more food, once in a battle.
    const auto [whole, rest] = Produce::IntervalsIn(mLife.config->TriggerCreateTime(), *mLife.config);
    // A trigger time of 2500 with an interval of 1000 gives 2 per order and 1 in advance, so the
    // first order brings 3 foods and a later one 2.
    mLife.foodsPerOrder = whole;
    mLife.foodsGranted = rest >= 1 ? 1 : 0;
}

void StationFoodCreator::Clear()
{
    EvolutionManager::LogTrack(TraceId::FoodCreatorClear);
    mLife = {};
    Station::Clear();
}

void StationFoodCreator::Update(FP deltaTime)
{
    if (!mLife.config)
        return;

    Station::Update(deltaTime);
    // waitTime stands still while idle, so the first order waits for StartTime and later ones for
    // an interval.
    if (!mLife.producing)
        return;
    mLife.waitTime -= deltaTime;
    if (mLife.waitTime > 0)
        return;

    mLife.waitTime = mLife.config->IntervalTime();
    CreateFood();
    // A grant is spent even if CreateFood found no free station in front.
    if (!mLife.config->DefaultCreateFood() && --mLife.foodsGranted < 1)
    {
        mLife.foodsGranted = 0;
        mLife.producing = false;
    }
}

void StationFoodCreator::SetCreateFood(Team team)
{
    if (GetTeam() != Team::NoTeam && GetTeam() != team)
        return;
    mLife.producing = true;
    mLife.foodsGranted += mLife.foodsPerOrder;
}

void StationFoodCreator::CreateFood()
{
    Station* const target = StationInFront();
    if (target && !target->HasContent())
        Produce::PutOn(*target, mLife.config->GetRandomFoodId(GetTeam()));
}

} // namespace brigade
