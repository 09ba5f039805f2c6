/*
 * Generates a food of the station's element into the given container, and reports it to the view
 * and the statistics.
 */
#include "battle/kitchen/stations/StationFoodBox.h"

#include "battle/entities/food/Food.h"
#include "battle/statistics/GameInfoRecorder.h"
#include "events/EventToView.h"

namespace brigade
{

bool FoodSupply::TryGenContentTo(AbstractMoveable* content, int handler, bool valid)
{
    if (!Food::TryGenContentTo(content, ElementId(), handler, valid))
        return false;
    // A mere question, with valid false, must not be shown or counted.
    if (valid)
    {
        DispatchEvent(EventToView::EVT_CONTAINER_SPECIAL_TAKEOUT, handler, GetGuid(), ElementId());
        GameInfoRecorder::Instance()->RecordGetFoodFromFoodBox(handler, ElementId());
    }
    return true;
}

} // namespace brigade
