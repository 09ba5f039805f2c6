/*
 * Plays the sound of the box and puts a model of its ingredient inside. The model is made at the
 * first opening, kept for later ones and given back on clearing.
 */
#include "view/stations/MonoFoodBox.h"

#include "view/base/DB_RES_CONST.h"
#include "view/flow/MonoMoveableManager.h"
#include "view/flow/MonoSoundManager.h"
#include "view/model/BindPointType.h"

namespace brigade
{

void MonoFoodBox::MonoClear()
{
    _foodSceneObject.Reset();
    MonoStation::MonoClear();
}

void MonoFoodBox::SpecialTakeOut(int handler, int param)
{
    // Who opens the box decides only about the sound; the model appears whoever it was.
    if (MonoMoveableManager::Instance()->CheckLookPlayer(handler))
        MonoSoundManager::Instance()->PlaySound(DB_RES_CONST::OpenBox, false);
    if (!_foodSceneObject)
        _foodSceneObject = TakeFoodModel("MonoFoodBox", param, GetBindPoint(BindPointType::InnerPoint));
}

} // namespace brigade
