#include "view/food/MonoUtensil.h"

#include "battle/kitchen/StationUtensilData.h"
#include "core/Debugger.h"
#include "view/base/DB_RES_CONST.h"
#include "view/flow/MonoSoundManager.h"

#include "battleinfo.pb.h"

namespace brigade
{

MonoUtensil::MonoUtensil(ContainerType type) : MonoContainer(type), PBUtensil(StationUtensilData::GetUtensil(type))
{
}

bool MonoUtensil::ChangeState(KitchenUtensilState state)
{
    if (!MonoContainer::ChangeState(state) || !PBUtensil)
        return false;

    switch (state)
    {
    case KitchenUtensilState::Idle:
        ChangeFx(PBUtensil->particle_idle());
        return true;
    case KitchenUtensilState::Working:
        ShowWork();
        return true;
    case KitchenUtensilState::Complete:
        ChangeFx(PBUtensil->particle_complete());
        return true;
    case KitchenUtensilState::Warning:
        ChangeFx(PBUtensil->particle_warning());
        return true;
    case KitchenUtensilState::OverCooked:
        ChangeFx(PBUtensil->particle_overcooked());
        return true;
    case KitchenUtensilState::Stop:
        break;
    }
    Debugger::LogError("ChangeState[state] is not support.");
    return true;
}

bool MonoUtensil::ChangeWorking(bool working)
{
    if (!MonoContainer::ChangeWorking(working))
        return false;
    if (PBUtensil && WorkingState == KitchenUtensilState::Working)
        ShowWork();
    return true;
}

void MonoUtensil::ShowWork()
{
    // Stopping also cancels a loop that is yet to start, and must work for a team that is no longer watched.
    if (Working)
        PlayStartLoopSound(WorkingState, PBUtensil->start_work_audio(), PBUtensil->working_audio());
    else
        StopAllSound();
    ChangeFx(Working ? PBUtensil->particle_working() : 0);
}

void MonoUtensil::PutContent(MonoMoveable& content, int handler, bool top)
{
    MonoContainer::PutContent(content, handler, top);
    MonoSoundManager::Instance()->PlaySound(DB_RES_CONST::PutIntoUtensil, PB_SoundVisibility::SELF, handler, false);
}

} // namespace brigade
