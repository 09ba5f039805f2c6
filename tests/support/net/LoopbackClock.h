#pragma once

#include "core/Clock.h"
#include "platform/net/wire/Sockets.h"

#include <thread>

namespace brigade
{

/// Drives the clock by hand for a test over real sockets. Virtual seconds pass in real microseconds, so before time
/// moves on it waits until the system has delivered what was sent on loopback: until a datagram of its own has come
/// through.
class LoopbackClock
{
public:
    LoopbackClock() { Clock::DriveByHand(); }

    void Advance(int ms)
    {
        char buffer[1];
        mSocket.SendTo({"127.0.0.1", mSocket.Port()}, "x");
        for (int tries = 0; tries < 100'000 && !mSocket.Receive(buffer); ++tries)
            std::this_thread::yield();
        Clock::NextFrame(ms / 1000.0);
        mNow += ms;
    }

    int NowMs() const { return mNow; }

private:
    UdpSocket mSocket = UdpSocket::Bind({"127.0.0.1", 0});
    int mNow = 0;
};

} // namespace brigade
