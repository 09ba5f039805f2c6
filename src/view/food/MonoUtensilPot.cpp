#include "view/food/MonoUtensilPot.h"

#include "view/base/DB_RES_CONST.h"
#include "view/flow/MonoSoundManager.h"

namespace brigade
{

void MonoUtensilPot::PutContent(MonoMoveable& content, int handler, bool top)
{
    ListContent(content, top);
    if (IsConveyor)
        content.SetPredictionEnable(true);
    else
        content.ClearPredictionData();
    content.SetParent(AttachPoint.Get(), false);
    content.SetMonoParent(this, MonoRoot());
    content.SetHighLight(Lighting, false, nullptr);
    MonoSoundManager::Instance()->PlaySound(DB_RES_CONST::PutIntoPot, PB_SoundVisibility::SELF, handler, false);
}

} // namespace brigade
