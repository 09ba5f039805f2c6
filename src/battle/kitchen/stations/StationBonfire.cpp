/*
 * Keeps a fire whose power falls with time and rises with fuel, and turns that power into a
 * cooking rate. Update burns power away and PutContent adds it; both then call RefreshFirePower,
 * which caps the power, derives the level and tells the view and the utensil on the fire.
 * GetCookingSpeed goes by the level, so a change of mLife.power must be followed by
 * RefreshFirePower, or the rate goes stale.
 */
#include "battle/kitchen/stations/StationBonfire.h"

#include "battle/engine/EngineBattle.h"
#include "battle/engine/EvolutionManager.h"
#include "battle/entities/food/Food.h"
#include "config/DataManager.h"
#include "events/EventToView.h"

#include "battleinfo.pb.h"

namespace brigade
{

void StationBonfire::Reset(const MapRecord& record, int resId)
{
    EvolutionManager::LogTrack(TraceId::BonfireReset, resId);
    Station::Reset(record, resId);

    const auto option = [](RES::BattleOptionClientType key)
    { return DataManager::Instance()->GetBattleOptionValue(key); };
    // Both tables are indexed by level. Entry 0 is the fire that is out, and its factor of 0 makes
    // the cooking rate 0.
    mLife.ceilings = {0, option(RES::BATTLE_OPTION_CLIENT_TYPE_BONFIRE_LOW_FUEL),
                      option(RES::BATTLE_OPTION_CLIENT_TYPE_BONFIRE_MIDDLE_FUEL),
                      option(RES::BATTLE_OPTION_CLIENT_TYPE_BONFIRE_HIGH_FUEL)};
    mLife.coefficients = {0, option(RES::BATTLE_OPTION_CLIENT_TYPE_BONFIRE_LOW_INCREASE),
                          option(RES::BATTLE_OPTION_CLIENT_TYPE_BONFIRE_MIDDLE_INCREASE),
                          option(RES::BATTLE_OPTION_CLIENT_TYPE_BONFIRE_HIGH_INCREASE)};
    mLife.fuelPerElement = option(RES::BATTLE_OPTION_CLIENT_TYPE_BONFIRE_FUEL_INCREASE);
    mLife.consumption = option(RES::BATTLE_OPTION_CLIENT_TYPE_BONFIRE_FUEL_CONSUME) / 1000;
    mLife.power = EngineBattle::Instance()->DataStage()->bonfire_value();
}

void StationBonfire::Clear()
{
    EvolutionManager::LogTrack(TraceId::BonfireClear);
    mLife = {};
    Station::Clear();
}

void StationBonfire::Rebuild()
{
    Station::Rebuild();
    RefreshFirePower(false);
}

void StationBonfire::Update(FP deltaTime)
{
    Station::Update(deltaTime);
    // The step that reaches 0 still refreshes below, so the view learns that the fire went out;
    // later steps stop here.
    if (mLife.power <= 0)
        return;

    mLife.power = FPMath::Max(mLife.power - mLife.consumption * deltaTime, FP::Zero);
    RefreshFirePower(false);
}

void StationBonfire::RefreshFirePower(bool isUp)
{
    const bool wasWorking = Working();
    const int oldLevel = mLife.level;

    // Fuel beyond the highest ceiling is lost. The cap also keeps Gauge from passing 1.
    mLife.power = FPMath::Min(mLife.power, mLife.ceilings.back());
    mLife.level = LevelOfPower();
    SetWorking(mLife.level > 0);
    DispatchEvent(EventToView::EVT_UPDATE_BONFIRE_PROGRESS, GetGuid(), Gauge(), isUp);

    if (HasContent() && Working() != wasWorking)
        GetBottomContent()->ChangeWorking(Working());
    if (mLife.level != oldLevel)
        DispatchEvent(EventToView::EVT_BONFIRE_LEVEL_CHANGE, GetGuid(), mLife.level);
}

int StationBonfire::LevelOfPower() const
{
    // With ceilings 0, 10, 20 and 30, a power of 10 is already level 2 and 20 is level 3; the last
    // ceiling is only the cap.
    if (mLife.power >= mLife.ceilings[2])
        return 3;
    if (mLife.power >= mLife.ceilings[1])
        return 2;
    return mLife.power > 0 ? 1 : 0;
}

FP StationBonfire::Gauge() const
{
    if (mLife.level == 0)
        return 0;

    // With the ceilings 0, 10, 20 and 30 and a power of 15, the level is 2 and the result (1 + 5 /
    // 10) / 3 = 0.5.
    const int below = mLife.level - 1;
    const FP floor = mLife.ceilings[below];
    return (below + (mLife.power - floor) / (mLife.ceilings[mLife.level] - floor)) * FP::Ratio(1, 3);
}

bool StationBonfire::TryMix(AbstractMoveable* content, int handler, bool valid, bool /*self*/)
{
    if (!CheckBothTeams(content, handler))
        return false;

    if (auto* const container = As<AbstractContainer>(content))
    {
        // What is in a container is offered on its own first; if that fails, the container itself
        // may still be put on the fire.
        if (container->HasContent() ? TryMix(container->GetTopContent(), handler, valid, false)
                                    : container->TryGenContentTo(this, handler, valid))
            return true;
    }
    if (CanPut(content, handler))
        return content->TryPutTo(this, handler, valid);
    return HasContent() && GetTopContent()->TryMix(content, handler, valid, false);
}

bool StationBonfire::CanPut(AbstractMoveable* content, int handler)
{
    // A pot on the fire is no hindrance, since food is burnt and never becomes its content.
    return As<Food>(content) ? !Parent() : Station::CanPut(content, handler);
}

void StationBonfire::PutContent(AbstractMoveable* content, int handler, bool top)
{
    EvolutionManager::LogTrack(TraceId::BonfirePutContent, handler, top);
    auto* const fuel = As<Food>(content);
    if (!fuel)
    {
        Station::PutContent(content, handler, top);
        return;
    }

    // Fuel counts by elements: a food of three, at 5 each, adds 15.
    mLife.power += mLife.fuelPerElement * static_cast<int>(fuel->ElementDbs().size());
    fuel->Release();
    RefreshFirePower(true);
}

FP StationBonfire::GetCookingSpeed(ContainerType utensil) const
{
    return StationCooker::GetCookingSpeed(utensil) * mLife.coefficients[mLife.level];
}

} // namespace brigade
