/*
 * Keeps the flames of a fire in step with its power level. A reset reads the level from the logic
 * station, and a later change of state or level picks the effect for it from the station's table
 * row. The gauge is not drawn here: events create and refresh it, with the attach point to tell
 * which fire is meant.
 */
#include "view/stations/MonoBonfire.h"

#include "battle/kitchen/stations/StationBonfire.h"
#include "battleinfo.pb.h"
#include "events/EventViewToView.h"

#include <array>

namespace brigade
{

void MonoBonfire::MonoRebind(SceneObject& object)
{
    MonoStation::MonoRebind(object);
    DispatchEvent(EventViewToView::EVT_CREATE_FIRE_LEVEL, AttachPoint.Get());
}

void MonoBonfire::MonoReset(KitchenUtensilState state)
{
    MonoStation::MonoReset(state);
    const auto* const bonfire = dynamic_cast<const StationBonfire*>(LogicSelf());
    mLevel = bonfire ? bonfire->FirePowerLevel() : 0;
}

bool MonoBonfire::ChangeState(KitchenUtensilState state)
{
    MonoStation::ChangeState(state);
    ChangeWorkingState(mLevel);
    return true;
}

void MonoBonfire::ChangeWorkingState(int level)
{
    mLevel = level;
    if (!PBStation)
        return;

    const std::array flames{PBStation->particle_idle(), PBStation->particle_working(), PBStation->particle_working2(),
                            PBStation->particle_working3()};
    // The level is the index: 2 picks particle_working2. A level of 4 or -1 is still kept in
    // mLevel, but picks no effect.
    if (level >= 0 && level < std::ssize(flames))
        ChangeFx(flames[level]);
}

void MonoBonfire::ResetBonfireProgress(FP progress, bool isUp)
{
    DispatchEvent(EventViewToView::EVT_REFRESH_FIRE_LEVEL, AttachPoint.Get(), progress, isUp);
}

} // namespace brigade
