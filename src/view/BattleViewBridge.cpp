/*
 * Passes the battle's calls on to the camera and to the local chef's view. That view is looked up
 * again for each call that needs it, so no pointer to it is kept between calls; while there is
 * none, the button calls do nothing.
 */
#include "view/BattleViewBridge.h"

#include "view/camera/CameraControl.h"
#include "view/characters/MonoPlayer.h"
#include "view/flow/MonoMoveableManager.h"

namespace brigade
{
namespace
{

MonoPlayer* LocalChefView()
{
    const MonoMoveableManager& views = *MonoMoveableManager::Instance();
    return views.Find<MonoPlayer>(views.SelfGuid);
}

} // namespace

Vector3 BattleViewBridge::CalcuCameraSpaceVector(Vector3 direction)
{
    return CameraControl::Instance()->CalcuCameraSpaceVector(direction);
}

void BattleViewBridge::OnPredictionButtonADown()
{
    if (MonoPlayer* const chef = LocalChefView())
        chef->OnPredictionButtonADown();
}

void BattleViewBridge::OnPredictionButtonBDown()
{
    if (MonoPlayer* const chef = LocalChefView())
        chef->OnPredictionButtonBDown();
}

int BattleViewBridge::GetSelectedStation()
{
    const MonoPlayer* const chef = LocalChefView();
    const MonoMoveable* const station = chef ? chef->GetSelectedStation() : nullptr;
    // 0 stands both for a missing chef view and for a chef with no station selected.
    return station ? station->BindGuid : 0;
}

} // namespace brigade
