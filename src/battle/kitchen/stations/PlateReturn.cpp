/*
 * Clears served plates and sends them back to their home station, or releases them where there is
 * none.
 */
#include "battle/kitchen/stations/PlateReturn.h"

#include "battle/entities/food/Food.h"
#include "battle/kitchen/Station.h"
#include "battle/kitchen/utensils/UtensilPlate.h"

namespace brigade
{

Food* PlateReturn::DishOn(AbstractMoveable* content)
{
    const auto* const container = As<AbstractContainer>(content);
    return container ? As<Food>(container->GetTopContent()) : nullptr;
}

void PlateReturn::Empty(UtensilPlate& plate)
{
    plate.ClearContent();
    plate.ChangePlateState(plate.NeedWash() ? PlateState::Dirty : PlateState::Clean);
}

void PlateReturn::Send(UtensilPlate& plate, Station& from, Station* home)
{
    if (!home)
    {
        plate.Release();
        return;
    }
    Empty(plate);
    // The qualified name calls the base version directly, so an override of TakeContent in the
    // station's class does not run.
    from.AbstractContainer::TakeContent(&plate, 0);
    home->PutContent(&plate, 0, false);
}

} // namespace brigade
