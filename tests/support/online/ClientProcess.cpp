/*
 * Starts a client as a child process and trades packets with it over a socket pair. Order sends
 * one and marks the client busy; Collect waits for the reply, copies it into the status and the
 * answer, and clears the mark. Quit and Kill both end in Reap, which resets socket and pid, so
 * that a second call of either returns at once.
 */
#include "support/online/ClientProcess.h"

#include <csignal>
#include <cstring>
#include <poll.h>
#include <spawn.h>
#include <stdexcept>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>
#include <utility>

namespace brigade
{

ClientProcess::ClientProcess(std::string name, const std::string& dataFolder, int port) : mName(std::move(name))
{
    int ends[2];
    if (socketpair(AF_UNIX, SOCK_SEQPACKET | SOCK_CLOEXEC, 0, ends) != 0)
        throw std::runtime_error("no socket for " + mName);
    mSocket = ends[0];

    // It inherits no other descriptor: a copy of one of the server's sockets would keep that connection open.
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_adddup2(&actions, ends[1], ClientStatus::Socket);
    posix_spawn_file_actions_addclosefrom_np(&actions, ClientStatus::Socket + 1);
    std::string words[] = {BRIGADE_ONLINE_CLIENT, mName, dataFolder, "127.0.0.1:" + std::to_string(port)};
    char* const arguments[] = {words[0].data(), words[1].data(), words[2].data(), words[3].data(), nullptr};
    const int error = posix_spawn(&mPid, arguments[0], &actions, nullptr, arguments, environ);
    posix_spawn_file_actions_destroy(&actions);
    // With this copy left open, recv would never report that the child's end has closed.
    close(ends[1]);
    if (error != 0)
    {
        close(mSocket);
        throw std::runtime_error("cannot start " + words[0] + ": " + std::strerror(error));
    }
}

void ClientProcess::Order(const std::string& order)
{
    if (send(mSocket, order.data(), order.size(), MSG_NOSIGNAL) < 0)
        throw std::runtime_error(mName + " takes no orders");
    mIsBusy = true;
}

bool ClientProcess::Collect(int milliseconds)
{
    pollfd readable{.fd = mSocket, .events = POLLIN, .revents = 0};
    // An idle client has nothing to wait for and counts as collected.
    if (!mIsBusy || poll(&readable, 1, milliseconds) < 1)
        return !mIsBusy;

    char reply[sizeof mStatus + 4096];
    const ssize_t size = recv(mSocket, reply, sizeof reply, 0);
    // A closed socket gives 0 and a failure -1, both shorter than a status; the cast keeps -1 from
    // turning into a huge unsigned number.
    if (size < static_cast<ssize_t>(sizeof mStatus))
        throw std::runtime_error(mName + " has ended with status " + std::to_string(Reap()));
    std::memcpy(&mStatus, reply, sizeof mStatus);
    mAnswer.assign(reply + sizeof mStatus, reply + size);
    mIsBusy = false;
    return true;
}

void ClientProcess::Quit()
{
    if (!IsAlive())
        return;
    Collect(-1);
    if (const int status = Reap(); status != 0)
        throw std::runtime_error(mName + " has closed with status " + std::to_string(status));
}

void ClientProcess::Kill()
{
    if (!IsAlive())
        return;
    kill(mPid, SIGKILL);
    Reap();
}

int ClientProcess::Reap()
{
    // The close must come first: it ends the client's loop of orders, and waitpid would otherwise
    // wait forever for a client that waits for orders.
    close(std::exchange(mSocket, -1));
    mIsBusy = false;
    int status = 0;
    waitpid(std::exchange(mPid, 0), &status, 0);
    return status;
}

} // namespace brigade
