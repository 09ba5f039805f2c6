#pragma once

#include "support/TemporaryFolder.h"
#include "support/net/LoopbackClock.h"
#include "support/online/ClientProcess.h"
#include "support/standin/StandInServer.h"

#include <chrono>
#include <functional>
#include <list>
#include <string>

namespace brigade
{

/// The stand-in server in this process and real clients in their own, over real sockets. It drives this process's Clock
/// by hand. Whatever does not come about throws std::runtime_error.
class OnlineGame
{
public:
    enum class Time
    {
        /// Everybody's clock moves by one frame when all have run the last: the speed of the machine changes nothing.
        /// As in the program, a client that loads gets further frames in between.
        Virtual,
        /// Each client runs 60 frames a second of the wall clock, if it can, and nobody waits for it.
        Real
    };

    OnlineGame(Time time, StandInServer::Settings settings);

    StandInServer& Server() { return mServer; }

    /// The newest battle.
    ServedBattle& Battle();

    /// Starts a client on the device of that name, which keeps its account. It comes up at the login.
    ClientProcess& Start(const std::string& device);

    /// All that were started, killed ones too.
    std::list<ClientProcess>& Clients() { return mClients; }

    /// Gives a client an order of OnlineClient.cpp, and returns its answer.
    std::string Ask(ClientProcess& client, const std::string& order);

    /// Waits until the client shows a text on that control, and returns the text.
    std::string AwaitText(ClientProcess& client, const std::string& control);

    /// Waits until a control is there and nothing covers it, and clicks it.
    void Click(ClientProcess& client, const std::string& control);

    void Run(double seconds);

    /// `what` names the condition for the failure.
    void Await(const std::string& what, const std::function<bool()>& isDone, double seconds = 60);

    /// Called whenever time has moved on.
    std::function<void()> OnTick = [] {};

private:
    void Tick();
    void TickVirtual();
    void RunFrames(bool (*isDue)(const ClientProcess&));
    void TickReal(const ClientProcess* spared);

    const Time mTime;
    LoopbackClock mClock;
    TemporaryFolder mDevices;
    StandInServer mServer;
    std::list<ClientProcess> mClients;
    std::chrono::steady_clock::time_point mLastTick = std::chrono::steady_clock::now();
};

} // namespace brigade
