#include "view/food/MonoUtensilPot.h"

#include "view/base/DB_RES_CONST.h"
#include "view/flow/MonoSoundManager.h"

namespace brigade
{

void MonoUtensilPot::PutContent(MonoMoveable& content, int handler, bool top)
{
    if (IsConveyor)
        content.SetPredictionEnable(true);
    else
        content.ClearPredictionData();
    content.SetParent(AttachPoint.Get(), false);
    content.SetMonoParent(this, MonoRoot());
    _contents.insert(top ? _contents.end() : _contents.begin(), &content);
    content.SetHighLight(Lighting, false, nullptr);
    MonoSoundManager::Instance()->PlaySound(DB_RES_CONST::PutIntoPot, PB_SoundVisibility::SELF, handler, false);
}

} // namespace brigade
