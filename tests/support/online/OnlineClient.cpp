// The real application in a process of its own, run frame by frame on the orders of a ClientProcess.

#include "app/Game.h"
#include "battle/engine/EngineBattle.h"
#include "battle/engine/EvolutionManager.h"
#include "battle/engine/LockStepActionManager.h"
#include "battle/engine/SimulationScope.h"
#include "battle/entities/MoveableManager.h"
#include "battle/entities/player/Player.h"
#include "battle/stages/TeamManager.h"
#include "client/player/PlayerInfoManager.h"
#include "client/states/LoadingScene.h"
#include "support/app/RunningApp.h"
#include "support/battle/SampleTables.h"
#include "support/online/ClientStatus.h"
#include "support/online/KeyboardCook.h"

#include <cstdlib>
#include <filesystem>
#include <fmt/format.h>
#include <optional>
#include <stdexcept>
#include <sys/socket.h>

using namespace brigade;

namespace
{

// Serve alternates strictly: one packet in, the order carried out, the status refreshed, one
// packet out. An order that throws gets no reply; the exception reaches the handler of main and
// the process ends with 1, which the other side notices as a closed socket.
class OnlineClient
{
public:
    OnlineClient(std::string name, const std::string& dataFolder, const std::string& gateway)
        : mName(std::move(name)), mApp({.localConfig = {{"gateway", gateway}, {"nickname", mName}},
                                        .dataFolder = dataFolder,
                                        .printsLog = std::getenv("BRIGADE_ONLINE_LOG") != nullptr,
                                        .offersEveryStage = true,
                                        .onError = [this](const std::string& line) { OnError(line); }})
    {
        // How the engine tells of a network that stalls.
        mApp.ExpectError("Network Disconnect");
        mApp.ExpectError("Notify Action Missing");
        // The first order is read only after this; one that is sent earlier waits in the socket.
        mApp.WaitForState("GameLogin");
    }

    /// Carries out orders until the other side closes.
    void Serve()
    {
        char packet[4096];
        // recv gives 0 once the other side has closed and -1 on a failure, and both end the loop.
        // An order must fit into the buffer, as the rest of a longer packet is dropped.
        for (ssize_t size; (size = recv(ClientStatus::Socket, packet, sizeof packet, 0)) > 0;)
        {
            const std::string order(packet, size);
            const size_t blank = order.find(' ');
            // Without a blank, find gives npos, and npos + 1 wraps to 0: for "cook" both the verb
            // and the argument are "cook", and that verb ignores its argument.
            const std::string answer = Obey(order.substr(0, blank), order.substr(blank + 1));
            UpdateStatus();
            const std::string reply = std::string(reinterpret_cast<const char*>(&mStatus), sizeof mStatus) + answer;
            send(ClientStatus::Socket, reply.data(), reply.size(), MSG_NOSIGNAL);
        }
    }

private:
    std::string Obey(const std::string& verb, const std::string& argument)
    {
        if (verb == "frame")
        {
            // The place is still that of the previous order, as the status is refreshed only after
            // this one. The keys must be posted before the frame that is to read them.
            if (mIsCooking && mStatus.place == ClientStatus::Place::Battle)
                mCook.Play();
            mApp.Frame(std::stod(argument));
        }
        else if (verb == "cook")
            mIsCooking = true;
        else if (verb == "walk")
        {
            // From now on no frame calls Play, so the key that Walk holds stays down.
            mIsCooking = false;
            mCook.Walk();
        }
        else if (verb == "test-tables")
            mTables.emplace(BRIGADE_SAMPLE_FILES).UseTestTables();
        else if (verb == "prolong-race")
            mTables.emplace(BRIGADE_SAMPLE_FILES).ProlongLiveRace();
        else if (verb == "forge")
        {
            const SimulationScope step;
            EvolutionManager::LogLuaTrack("what no other client has traced");
        }
        else if (verb == "click")
            mApp.Click(argument);
        else if (verb == "can-click")
        {
            // An empty answer means no; OnlineGame::Click then asks again after a tick, when the
            // scrolling may have helped.
            if (mApp.CanClick(argument))
                return "true";
            mApp.ScrollTo(argument); // for the next time it is asked
        }
        else if (verb == "draw")
            mApp.Draw(argument);
        else if (verb == "expect")
            mApp.ExpectError(argument);
        else if (verb == "lua")
            return mApp.Lua(argument);
        else if (verb == "text")
            return mApp.Find(argument) ? mApp.TextOf(argument) : "";
        else
            throw std::invalid_argument("no order " + verb);
        return {};
    }

    void UpdateStatus()
    {
        using Place = ClientStatus::Place;
        const std::string state = mApp.State();
        const bool isLoading = LoadingScene::Instance()->IsLoading();
        // A loading hides the state: GamePlay counts as Battle only once the loading is over.
        mStatus.place = !isLoading && state == "GameMain"   ? Place::Lobby
                        : !isLoading && state == "GamePlay" ? Place::Battle
                                                            : Place::Elsewhere;
        mStatus.hasPendingWork = Game::HasPendingWork();
        mStatus.uid = PlayerInfoManager::Instance()->SelfPlayerInfo.Id;

        const EngineBattle& engine = *EngineBattle::Instance();
        const MoveableManager& objects = *MoveableManager::Instance();
        const auto chefs = objects.GetAllPlayers();
        mStatus.step = engine.StepCountClient() - 1;
        mStatus.stickStep = LockStepActionManager::Instance()->CurrentAxes().PredictionFrame;
        mStatus.seat = chefs.empty() ? 0 : objects.GetPlayerSeatIndex();
        mStatus.canInput = mStatus.place == Place::Battle && engine.CheckCanInput();
        // The loop covers all four seats, so that those without a chef are reset to false after a
        // larger battle.
        for (size_t seat = 0; seat < mStatus.isRobotPlaying.size(); ++seat)
            mStatus.isRobotPlaying[seat] = seat < chefs.size() && chefs[seat]->Offline();

        // Until another battle is done, the last result stays as it is.
        if (!engine.EngineDoneSelf())
            return;
        const TeamManager& teams = *TeamManager::Instance();
        mStatus.result = {.step = mStatus.step, .winner = static_cast<int>(teams.GetWinnerTeam())};
        // Teams count from 1 and scores from 0: team 2 goes to scores[1]. Chefs of one team write
        // the same entry.
        for (const Player* chef : chefs)
            mStatus.result.scores.at(static_cast<int>(chef->GetTeam()) - 1) = teams.GetScore(chef->GetTeam());
    }

    void OnError(const std::string& line)
    {
        ++mStatus.errors;
        fmt::print(stderr, "{}: {}\n", mName, line);
    }

    const std::string mName;
    ClientStatus mStatus;
    KeyboardCook mCook;
    bool mIsCooking = false;
    // Declared after the name and the status: the app's arguments read mName, and OnError may
    // count into mStatus while the app is still being built.
    RunningApp mApp;
    std::optional<SampleTables> mTables;
};

} // namespace

/// Takes a name for its messages, its data folder, and the server's address.
int main(int argc, char** argv)
try
{
    if (argc != 4)
        return 2;
    // A killed client leaves its temporary folder: it lies beside the devices, and is deleted with them.
    setenv("TMPDIR", std::filesystem::path(argv[2]).parent_path().c_str(), true);
    // The client is a temporary that is destroyed at the end of this statement, so the application
    // closes before main returns 0, the one status that Quit accepts.
    OnlineClient(argv[1], argv[2], argv[3]).Serve();
}
catch (const std::exception& failure)
{
    fmt::print(stderr, "{}: {}\n", argv[1], failure.what());
    return 1;
}
