/*
 * Base of the tests for the developer tools. It starts the application with "gm" switched on and
 * afterwards resets what the tools changed in objects that outlive a single test. A test calls
 * StartInLobby first, and then EnterRunningBattle if it needs a battle.
 */
#pragma once

#include "battle/engine/EngineBattle.h"
#include "battle/engine/EvolutionManager.h"
#include "battle/engine/room/GameRoom.h"
#include "client/net/LocalNetwork.h"
#include "client/records/ObserverRecording.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/controls/InputField.h"
#include "support/app/AppTest.h"

namespace brigade
{

/// A test of the application under the switch "gm".
class DeveloperTest : public AppTest
{
protected:
    ~DeveloperTest() override
    {
        // Closed before the resets, so that the application no longer runs while they happen.
        Close();

        // What the tools leave switched on for the rest of a run.
        EvolutionManager::SetAllEvolution(false, true);
        LocalNetwork::Enable = false;
        engine.SetPredictionEnable(true);
        room.LocalStageId = 0;
        room.ObserverPlayerId = room.BattleUUID = 0;
        recording.RecordMatchInfo = recording.RecordFrame = false;
        recording.Clear();
    }

    void StartInLobby(AppOptions options = {})
    {
        // Set last, so it wins over a "gm" in the caller's options.
        options.localConfig["gm"] = "true";
        StartWithTestTables(std::move(options));
    }

    void EnterRunningBattle(int stage)
    {
        app->EnterBattle(stage);
        // A failed ASSERT leaves only this method; the calling test goes on.
        ASSERT_TRUE(app->RunUntil([&] { return engine.CheckCanInput(); }));
    }

    void ClickOverlay(const std::string& button) { app->Click("TestOverlay/" + button); }

    static void Type(const std::string& field, const std::string& text)
    {
        RunningApp::Find(field)->GetComponent<InputField>()->SetText(text);
    }

    EngineBattle& engine = *EngineBattle::Instance();
    GameRoom& room = *GameRoom::Instance();
    ObserverRecording& recording = *ObserverRecording::Instance();
};

} // namespace brigade
