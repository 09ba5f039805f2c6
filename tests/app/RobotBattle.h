#pragma once

#include "battle/engine/EngineBattle.h"
#include "battle/engine/LockStepActionManager.h"
#include "battle/engine/room/GameRoom.h"
#include "battle/ports/BattleServer.h"
#include "client/states/GameStateManager.h"
#include "client/states/LoadingScene.h"
#include "data/BattleFrame.h"
#include "data/BattleStatistics.h"
#include "support/Plugged.h"
#include "support/app/AppTest.h"
#include "support/battle/LocalBattle.h"

namespace brigade
{

/// A battle server whose steps are empty, since computer chefs play in every seat.
class EmptySteps : public Plugged<BattleServer>
{
public:
    /// The client asks for what came before.
    explicit EmptySteps(int first) : mSent(first - 1) {}

    int Sent() const { return mSent; }
    void SendNext() { Send(++mSent); }

    /// How often the game server was told how the player has done.
    int Outcomes() const { return mOutcomes; }

private:
    void ReportHistoryReq(int startFrame, int count) override
    {
        for (int step = startFrame; step < startFrame + count; ++step)
            Send(step);
        EngineBattle::Instance()->SetFlagHistoryRequesting(false);
    }

    void GetObserverBattleDataReq(uint64_t /*battleUid*/, int startFrame, int count) override
    {
        ReportHistoryReq(startFrame, count);
    }

    void SendMissionEnd(bool /*win*/, bool /*quit*/) override { ++mOutcomes; }

    std::string SendPveStageEnd(const BattleStatistics& /*statistics*/) override
    {
        ++mOutcomes;
        return {};
    }

    static void Send(int step)
    {
        BattleFrame frame;
        frame.step = step;
        LockStepActionManager::Instance()->AddLockStepAction(frame);
    }

    int mSent;
    int mOutcomes = 0;
};

/// The whole application in a battle that computer chefs play, the same each time.
class RobotBattle : public AppTest
{
protected:
    /// Enters the battle when it has got to that step. `prepare` may change the room.
    void Enter(int stage, int step, LockStepMode mode = LockStepMode::Server,
               const std::function<void(GameRoom&)>& prepare = {})
    {
        app->EnterLobby();
        GameRoom& room = *GameRoom::Instance();
        room.InitStandAloneRoom(stage, false);
        room.Seed = 1;
        for (int seat = 0; seat < std::ssize(room.GetPlayer()); ++seat)
        {
            auto& member = room.GetPlayer()[seat];
            member = std::make_shared<RoomPlayer>(seat, 1 + seat % 3, member->teamId);
        }
        room.SetSelfPlayer(room.GetPlayer()[1].get());
        // In the live race the player stands idle, so he is the first to be out.
        room.GetSelfPlayer()->IsRobot = Stages::ModeOf(stage) != FightMode::LiveRace;
        if (prepare)
            prepare(room);
        EngineBattle::Instance()->SetAutoBeginBattle(true);
        server.emplace(step);
        GameStateManager::Instance()->ChangeState2GamePlay(mode);
        ASSERT_TRUE(app->RunUntil([] { return EngineBattle::Instance()->GetEnginePeriod() > EnginePeriod::Init; }));
        const auto isShown = [&]
        {
            server->SendNext();
            return RunningApp::State() == "GamePlay" && !LoadingScene::Instance()->IsLoading();
        };
        ASSERT_TRUE(app->RunUntil(isShown));
    }

    std::optional<EmptySteps> server;
};

} // namespace brigade
