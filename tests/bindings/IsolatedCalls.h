#pragma once

#include "platform/script/ScriptEntry.h"
#include "platform/script/ScriptFunction.h"
#include "support/app/RunningApp.h"

#include <csignal>
#include <cstdio>
#include <gtest/gtest.h>
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

namespace brigade
{

/// Runs functions of scripts in processes of their own, so that neither a crash nor a change reaches the next one.
class IsolatedCalls
{
public:
    /// Sets what is reported when the current call does not return.
    static void Note(const std::string& text) { std::snprintf(Shared(), Size, "%s", text.c_str()); }

    /// Makes the calls, and plays on after them. A crash, a hang and an error fail the test.
    static void Run(RunningApp& app, const ScriptFunction& calls)
    {
        int status = RunInChild(app, calls, 10);
        // A lock that another thread held during the fork, such as SDL's audio thread, stays locked in the child for
        // ever. Calls that hang by themselves do so again, and those that are only slow have time enough.
        if (WIFSIGNALED(status) && WTERMSIG(status) == SIGALRM)
            status = RunInChild(app, calls, 120);
        EXPECT_EQ(status, 0) << Shared();
    }

private:
    static constexpr size_t Size = 10000;

    /// How the child process ended, as waitpid tells it: by an alarm if it was not done within these seconds.
    static int RunInChild(RunningApp& app, const ScriptFunction& calls, unsigned seconds)
    {
        Note("nothing");
        if (const pid_t child = fork())
        {
            int status = 0;
            EXPECT_EQ(waitpid(child, &status, 0), child);
            return status;
        }

        alarm(seconds);
        try
        {
            calls.Call();
            Note(std::string("the frames after ") + Shared());
            app.Run(0.1);
        }
        catch (const std::exception& error)
        {
            Note(error.what());
            _exit(1);
        }
        _exit(0);
    }

    /// What the child process did last, in memory that it shares with the parent.
    static char* Shared()
    {
        static void* const shared = mmap(nullptr, Size, PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
        return static_cast<char*>(shared);
    }
};

} // namespace brigade
