/*
 * Begins a loading by clearing the lost-connection flag, switching the event system off and
 * changing the scene before LoadingScene starts its work.
 */
#include "client/states/GameLoading.h"

#include "client/states/LoadingScene.h"
#include "framework/ui/EventSystemManager.h"

namespace brigade
{

void GameLoading::Enter()
{
    FlagLostConnect = false;
    EventSystemManager::Instance()->SetEventSystemEnable(false);
    SceneManager::LoadScene(SceneName);
    LoadingScene::Instance()->StartLoad();
}

} // namespace brigade
