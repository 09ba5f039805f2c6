/*
 * Gives movable cookware its shared behaviour: one food inside, a place to be born and a way back
 * after a loss. UtensilFactory resets and rebuilds a utensil on its way in; Release reports the
 * loss to RebornManager and then leaves through the factory. The born station is stored as a guid
 * and looked up on demand, so it turns null once that station is gone.
 */
#include "battle/kitchen/utensils/Utensil.h"

#include "battle/engine/EvolutionManager.h"
#include "battle/entities/MoveableManager.h"
#include "battle/entities/food/Food.h"
#include "battle/kitchen/Station.h"
#include "battle/kitchen/StationUtensilData.h"
#include "battle/kitchen/utensils/RebornManager.h"
#include "battle/kitchen/utensils/UtensilFactory.h"
#include "battle/properties/PropertyDataFactory.h"
#include "battle/statistics/GameInfoRecorder.h"
#include "events/EventToView.h"

namespace brigade
{

void Utensil::Reset(Team team)
{
    EvolutionManager::LogTrack(TraceId::UtensilReset, team);
    mLife.row = StationUtensilData::GetUtensil(GetContainerType());
    AbstractContainer::Reset(team);
}

void Utensil::ResetPropertyData()
{
    SetData(PropertyDataFactory::Get(PropGroup::UtensilProp, GetTeam(), this));
}

void Utensil::Rebuild()
{
    DispatchEvent(EventToView::EVT_UTENSIL_NEW, GetGuid(), GetTeam(), GetContainerType());
    AbstractContainer::Rebuild();
}

void Utensil::Release()
{
    // A second call must not queue a second respawn for the same utensil.
    if (!IsAlive())
        return;

    EvolutionManager::LogTrack(TraceId::UtensilRelease);
    // Read before the utensil is torn down, as Clear wipes the guid. The station's team is passed
    // on because a plate itself has none.
    if (Station* const home = BornStation())
        RebornManager::Instance()->AddReleaseUtensil(GetContainerType(), home->GetTeam(), home);
    AbstractContainer::Release();
    UtensilFactory::Put(this);
}

void Utensil::Clear()
{
    EvolutionManager::LogTrack(TraceId::UtensilClear);
    mLife = {};
    AbstractContainer::Clear();
}

Station* Utensil::BornStation() const
{
    return MoveableManager::Instance()->Get<Station>(mLife.bornStation);
}

void Utensil::SetBornStation(Station* station)
{
    mLife.bornStation = station ? station->GetGuid() : 0;
}

bool Utensil::CanPut(AbstractMoveable* content, int /*handler*/)
{
    // Null content passes as long as the utensil is empty.
    return !HasContent() && (!content || content->Is<Food>());
}

bool Utensil::CanExchange(AbstractMoveable* content, int handler)
{
    return As<Food>(content) && AbstractContainer::CanExchange(content, handler);
}

void Utensil::PutContent(AbstractMoveable* content, int handler, bool top)
{
    EvolutionManager::LogTrack(TraceId::UtensilPutContent, handler, top);
    AbstractContainer::PutContent(content, handler, top);
    GameInfoRecorder::Instance()->UseCookingUtensil(this, handler, content);
}

bool Utensil::CanPutTo(AbstractContainer* /*container*/)
{
    return true;
}

bool Utensil::TryPutTo(AbstractContainer* container, int handler, bool valid)
{
    // Only asks whether it may be taken out; the move itself waits for valid.
    if (!CanTakeOut(nullptr, false))
        return false;
    if (valid)
        PutTo(container, handler);
    return true;
}

void Utensil::PutTo(AbstractContainer* container, int handler)
{
    EvolutionManager::LogTrack(TraceId::UtensilPutTo, handler);
    // The old holder lets go before the new one takes over, so that two containers never hold the
    // same utensil. Without a holder there is nothing to leave.
    if (Parent())
        Parent()->TakeContent(this, handler);
    container->PutContent(this, handler, true);
}

bool Utensil::ShowTips(AbstractContainer* other, Station* station)
{
    // The utensil supplies its own working state, and the station below gives the tip.
    return station->ShowWorkingTips(other, WorkingState());
}

} // namespace brigade
