/*
 * Adds to a utensil the clean or dirty state, the need for washing and the memory of who carried
 * it last. The state decides whether food may go on, and the view hears of its changes.
 */
#include "battle/kitchen/utensils/UtensilPlate.h"

#include "battle/engine/EvolutionManager.h"
#include "battle/entities/EntityUtil.h"
#include "battle/entities/MoveableManager.h"
#include "battle/kitchen/Station.h"
#include "battle/statistics/GameInfoRecorder.h"
#include "events/EventToView.h"

#include <utility>

namespace brigade
{

void UtensilPlate::ChangePlateState(PlateState state)
{
    if (state == mLife.state)
        return;
    mLife.state = state;
    DispatchEvent(EventToView::EVT_PLATE_STATE, GetGuid(), state);
}

void UtensilPlate::SetBornStation(Station* station)
{
    Utensil::SetBornStation(station);
    // Settled here once, so a sink that comes or goes later changes nothing until the next call.
    // Without a station it is false.
    mLife.needWash = station && MoveableManager::Instance()->GetFirstContainer(ContainerType::Sink, station->GetTeam());
}

void UtensilPlate::Rebuild2()
{
    // Sent even for a clean plate, because ChangePlateState stays silent when nothing changes.
    DispatchEvent(EventToView::EVT_PLATE_STATE, GetGuid(), mLife.state);
    Utensil::Rebuild2();
}

void UtensilPlate::Release()
{
    if (!IsAlive())
        return;

    EvolutionManager::LogTrack(TraceId::PlateRelease);
    Utensil::Release();
}

void UtensilPlate::Clear()
{
    EvolutionManager::LogTrack(TraceId::PlateClear);
    mLife = {};
    Utensil::Clear();
}

void UtensilPlate::ChangeParent(AbstractContainer* parent)
{
    EvolutionManager::LogTrack(TraceId::PlateChangeParent);
    Utensil::ChangeParent(parent);
    TrackOwner(parent);
}

void UtensilPlate::TrackOwner(AbstractContainer* parent)
{
    // On a station without a chef the last team is kept. If one team's chef sets the plate down
    // and another team's picks it up, that counts as a robbery by the second; a first pick-up does
    // not count.
    const Player* const chef = EntityUtil::GetOwnPlayer(parent);
    if (!chef)
        return;

    const Team before = std::exchange(mLife.ownTeam, chef->GetTeam());
    if (before != Team::NoTeam && before != mLife.ownTeam)
        GameInfoRecorder::Instance()->RecordRobBehaviour(mLife.ownTeam);
}

bool UtensilPlate::CanPut(AbstractMoveable* content, int handler)
{
    if (mLife.state == PlateState::Dirty)
        return false;
    // Climbs through all holders, so a customer table counts even when it is not the direct
    // parent.
    for (const AbstractContainer* holder = Parent(); holder; holder = holder->Parent())
        if (holder->GetContainerType() == ContainerType::CustomerTable)
            return false;
    return Utensil::CanPut(content, handler);
}

bool UtensilPlate::CanExchange(AbstractMoveable* content, int handler)
{
    return mLife.state != PlateState::Dirty && Utensil::CanExchange(content, handler);
}

} // namespace brigade
