/*
 * Hides the knife when something is put on the board and shows it again when something is taken
 * off, each time after the base class has dealt with the content. Binding finds the knife and
 * makes the puff that marks finished work, so it has to come before the other calls; clearing
 * drops the puff.
 */
#include "view/stations/MonoChoppingBoard.h"

#include "view/base/DB_RES_CONST.h"
#include "view/model/BindPointType.h"

namespace brigade
{

void MonoChoppingBoard::MonoRebind(SceneObject& object)
{
    MonoStation::MonoRebind(object);
    mPuff = ParticleEffect(DB_RES_CONST::FinishPuff, GetBindPoint(BindPointType::VFXPoint));
    mKnifeSceneObject = FindPart(BindPointType::Knife);
    Show(mKnifeSceneObject.Get(), true);
}

void MonoChoppingBoard::MonoReset(KitchenUtensilState state)
{
    MonoStation::MonoReset(state);
    CutAudioResId = DB_RES_CONST::KnifeChop;
}

void MonoChoppingBoard::MonoClear()
{
    mPuff = {};
    MonoStation::MonoClear();
}

void MonoChoppingBoard::PutContent(MonoMoveable& content, int handler, bool top)
{
    MonoStation::PutContent(content, handler, top);
    Show(mKnifeSceneObject.Get(), false);
}

void MonoChoppingBoard::TakeContent(MonoMoveable& content, int handler)
{
    MonoStation::TakeContent(content, handler);
    Show(mKnifeSceneObject.Get(), true);
}

void MonoChoppingBoard::ChangeBoardActive(bool active)
{
    // The board is looked up at each call, unlike the knife, which is kept from binding on.
    Show(FindPart(BindPointType::Board), active);
}

} // namespace brigade
