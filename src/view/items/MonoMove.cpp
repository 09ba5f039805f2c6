/*
 * Switches the view's prediction on after the base class has reset its own, and off before the
 * base clears.
 */
#include "view/items/MonoMove.h"

#include "battle/engine/EngineBattle.h"

namespace brigade
{

void MonoMove::PredictionReset()
{
    if (!EngineBattle::Instance()->CheckPredictionEnable())
        return;
    MonoItem::PredictionReset();
    SetPredictionEnable(true);
}

void MonoMove::PredictionClear()
{
    SetPredictionEnable(false);
    MonoItem::PredictionClear();
}

} // namespace brigade
