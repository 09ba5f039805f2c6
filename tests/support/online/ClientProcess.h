#pragma once

#include "support/online/ClientStatus.h"

#include <string>
#include <sys/types.h>

namespace brigade
{

/// A running `online_client`, which does nothing but what it is ordered, one order at a time. Whatever fails throws
/// std::runtime_error.
class ClientProcess
{
public:
    ClientProcess(std::string name, const std::string& dataFolder, int port);
    ~ClientProcess() { Kill(); }
    ClientProcess(const ClientProcess&) = delete;
    ClientProcess& operator=(const ClientProcess&) = delete;

    void Order(const std::string& order);

    /// Takes the reply to the last order; false when it is not there within the time, which -1 leaves open.
    bool Collect(int milliseconds);

    /// Lets the application close, and checks that it did so cleanly.
    void Quit();

    /// As when a phone's battery dies: nothing is said or saved.
    void Kill();

    bool IsAlive() const { return mPid != 0; }
    bool IsBusy() const { return mIsBusy; }
    const std::string& Name() const { return mName; }

    /// As of the last reply.
    const ClientStatus& Status() const { return mStatus; }
    const std::string& Answer() const { return mAnswer; }

    // For whoever orders the frames.
    double lastFrameAt = 0;
    bool isSuspended = false; ///< as in a phone's background: it gets no frames, and afterwards one long one

private:
    int Reap();

    const std::string mName;
    pid_t mPid = 0;
    int mSocket = -1;
    bool mIsBusy = false;
    ClientStatus mStatus;
    std::string mAnswer;
};

} // namespace brigade
