/*
 * Runs the server and its client processes together, in one of two kinds of time. Each Tick
 * advances the clock, updates the server and orders frames from the clients; Run and Await repeat
 * it until a deadline, and Ask slips a single order between a client's frames. In virtual time the
 * replies to all frames are awaited; in real time the server goes on while clients are busy.
 */
#include "support/online/OnlineGame.h"

#include "core/Clock.h"

#include <algorithm>
#include <fmt/format.h>
#include <stdexcept>
#include <thread>
#include <utility>

namespace brigade
{

namespace
{

constexpr int VirtualFrameMs = 33;
constexpr int ServerUpdateMs = 3;
constexpr double RealFrame = 1.0 / 60;
constexpr double LoadingFrame = 0.002;
constexpr double LongestTick = 0.25;

void OrderFrame(ClientProcess& client)
{
    const double now = Clock::RealTime();
    if (!client.IsAlive() || client.isSuspended)
        return;
    // A suspended client returned above without touching lastFrameAt, so its first frame
    // afterwards spans the whole pause: 20 s in the background give one frame of 20 s.
    const double seconds = now - std::exchange(client.lastFrameAt, now);
    if (seconds > 1 && client.Status().place == ClientStatus::Place::Battle)
        fmt::print("{} had no frame for {:.2f} s after step {}\n", client.Name(), seconds, client.Status().step);
    client.Order(fmt::format("frame {}", seconds));
}

} // namespace

OnlineGame::OnlineGame(Time time, StandInServer::Settings settings) : mTime(time), mServer(std::move(settings))
{
}

ServedBattle& OnlineGame::Battle()
{
    if (mServer.Battles().empty())
        throw std::runtime_error("no match was made");
    return mServer.Battles().back();
}

ClientProcess& OnlineGame::Start(const std::string& device)
{
    ClientProcess& client = mClients.emplace_back(device, mDevices / device, mServer.Port());
    client.lastFrameAt = Clock::RealTime();
    return client;
}

std::string OnlineGame::Ask(ClientProcess& client, const std::string& order)
{
    const auto collect = [&]
    {
        // In real time the others go on meanwhile; this client is spared, or the tick could take
        // its reply and order a frame in between.
        while (!client.Collect(mTime == Time::Real ? 0 : -1))
            TickReal(&client);
    };
    // A frame may still be under way, and its reply must not be taken for the answer.
    collect();
    client.Order(order);
    collect();
    return client.Answer();
}

std::string OnlineGame::AwaitText(ClientProcess& client, const std::string& control)
{
    std::string text;
    Await(client.Name() + " shows " + control, [&] { return !(text = Ask(client, "text " + control)).empty(); });
    return text;
}

void OnlineGame::Click(ClientProcess& client, const std::string& control)
{
    Await(client.Name() + " can click " + control, [&] { return !Ask(client, "can-click " + control).empty(); });
    Ask(client, "click " + control);
}

void OnlineGame::Run(double seconds)
{
    for (const double end = Clock::RealTime() + seconds; Clock::RealTime() < end;)
        Tick();
}

void OnlineGame::Await(const std::string& what, const std::function<bool()>& isDone, double seconds)
{
    // The condition is asked before the deadline is checked, so that what the last tick achieved
    // still counts.
    for (const double end = Clock::RealTime() + seconds; !isDone(); Tick())
        if (Clock::RealTime() > end)
            throw std::runtime_error(fmt::format("not within {} s: {}", seconds, what));
}

void OnlineGame::Tick()
{
    if (mTime == Time::Real)
        TickReal(nullptr);
    else
        TickVirtual();
}

void OnlineGame::TickVirtual()
{
    // 33 / 3 gives 11 updates of 3 ms. After each of the first 10 only clients with pending work
    // get a frame; after the last, the others do too.
    for (int updates = VirtualFrameMs / ServerUpdateMs; updates > 0; --updates)
    {
        mClock.Advance(ServerUpdateMs);
        mServer.Update();
        if (updates > 1)
            RunFrames([](const ClientProcess& client) { return client.Status().hasPendingWork; });
    }
    mClock.Advance(0);
    RunFrames([](const ClientProcess&) { return true; });
    OnTick();
}

void OnlineGame::RunFrames(bool (*isDue)(const ClientProcess&))
{
    for (ClientProcess& client : mClients)
        if (isDue(client))
            OrderFrame(client);
    // Collected only after the orders are out, so that the clients work side by side.
    for (ClientProcess& client : mClients)
        client.Collect(-1);
}

void OnlineGame::TickReal(const ClientProcess* spared)
{
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
    const auto now = std::chrono::steady_clock::now();
    const double elapsed = std::chrono::duration<double>(now - std::exchange(mLastTick, now)).count();

    // While this process stands still no client gets a frame: the server must not take that for their silence.
    if (elapsed > LongestTick)
        fmt::print("the machine stood still for {:.2f} s\n", elapsed);
    Clock::NextFrame(std::min(elapsed, LongestTick));
    mServer.Update();

    for (ClientProcess& client : mClients)
    {
        const double frame = client.Status().hasPendingWork ? LoadingFrame : RealFrame;
        // Collect is also true for an idle client; one that is still busy gets no second order.
        if (&client != spared && client.Collect(0) && Clock::RealTime() >= client.lastFrameAt + frame)
            OrderFrame(client);
    }
    OnTick();
}

} // namespace brigade
