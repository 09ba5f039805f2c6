#pragma once

#include "platform/net/Connection.h"
#include "support/net/LoopbackClock.h"
#include "support/net/WireServer.h"

#include <algorithm>
#include <cstring>
#include <utility>
#include <vector>

namespace brigade
{

/// The traffic of a lockstep battle, on a virtual clock: a client at 60 frames a second sends commands, and a server
/// returns them in its next frame, 30 times a second.
class FrameRelay : private ConnectionListener
{
public:
    /// The milliseconds from sending a command to receiving its frame, sorted.
    struct Delays
    {
        std::vector<int> sorted;
        int Percentile(int percent) const { return sorted.at((sorted.size() - 1) * percent / 100); }
    };

    explicit FrameRelay(Channel channel, uint32_t seed = 1) : server({.faults = {}, .seed = seed}), mChannel(channel)
    {
        server.OnMessage = [this](WireServer::PeerId, std::string_view command, Channel) { mCommands += command; };
        client.settings = {57, false, {0, 500, 1000, 1000}, 2000, 2000};
        client.Connect({{"127.0.0.1", server.Port()}}, 5000);
        Play(500, 0);
    }

    /// Sends a command in one of so many client frames, or none for 0. Returns the delays of the commands that came
    /// back.
    Delays Play(int ms, int framesPerCommand)
    {
        constexpr int TickMs = 2, ClientFrameMs = 16, FrameHeaderSize = 16;
        for (const int end = mClock.NowMs() + ms; mClock.NowMs() < end; mClock.Advance(TickMs))
        {
            const int now = mClock.NowMs();
            if (now % ClientFrameMs == 0)
            {
                client.Update();
                if (framesPerCommand > 0 && now / ClientFrameMs % framesPerCommand == 0)
                    SendCommand(now);
            }
            server.Update();
            if (now * 30 / 1000 > mFrame)
            {
                ++mFrame;
                server.Send(1, mChannel, std::exchange(mCommands, {}) + std::string(FrameHeaderSize, 0));
                server.Flush();
            }
        }
        std::ranges::sort(mDelays);
        return {std::exchange(mDelays, {})};
    }

    LinkFaults& Faults() { return server.Faults(1); }

    WireServer server;
    Connection client{*this};

private:
    /// As long as a stick command in its envelope.
    static constexpr size_t CommandSize = 28;

    void SendCommand(int now)
    {
        std::string command(CommandSize, 0);
        std::memcpy(command.data(), &now, sizeof now);
        client.Send(mChannel, command);
    }

    void OnMessage(std::string_view frame) override
    {
        for (; frame.size() >= CommandSize; frame.remove_prefix(CommandSize))
        {
            int sentAt;
            std::memcpy(&sentAt, frame.data(), sizeof sentAt);
            mDelays.push_back(mClock.NowMs() - sentAt);
        }
    }

    const Channel mChannel;
    LoopbackClock mClock;
    std::string mCommands;
    int mFrame = 0;
    std::vector<int> mDelays;
};

} // namespace brigade
