/*
 * Prepares the lobby by clearing what a battle left in the network and in the frame-end listeners.
 * Exit clears FirstGameMain, which the login sets again.
 */
#include "client/states/GameMain.h"

#include "client/net/NetManager.h"
#include "client/ports/DeveloperTools.h"
#include "client/states/GamePlay.h"
#include "client/states/GameStateManager.h"
#include "events/EventBus.h"
#include "telemetry/DataStatManager.h"

namespace brigade
{

void GameMain::Enter()
{
    NetManager& network = *NetManager::Instance();
    // The last state is the one before the loading, because GameStateManager does not record a
    // GameLoading as such.
    if (GameStateManager::Instance()->IsLastState<GamePlay>())
        network.Close(ESessionType::Battle);
    // The next battle's server must not get the unanswered requests of the last.
    network.ClearSequence(ESessionType::Battle);

    DataStatManager::Instance()->NewComerOver30min();
    EventManager.RemoveListenerOnFrameEnd();
    LogicEventManager.RemoveListenerOnFrameEnd();
    DeveloperTools::Instance().StartBatchTest();
}

void GameMain::Exit()
{
    FirstGameMain = false;
    DeveloperTools::Instance().CloseGameMain();
}

} // namespace brigade
