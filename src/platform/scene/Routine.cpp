#include "platform/scene/Routine.h"

#include "core/ClassName.h"
#include "core/Clock.h"
#include "core/Console.h"
#include "platform/scene/Component.h"

#include <algorithm>
#include <vector>

namespace brigade
{
namespace
{

struct Started
{
    int id;
    const Component* owner;
    Routine<> routine;
};

struct State
{
    std::vector<Started> started;
    int lastId = 0;
    std::vector<Awaiter*> waiting; ///< in the order of their waits; null where one is over
    std::vector<std::coroutine_handle<>> discarded;
    bool isResuming = false;
};

// Never freed: routines may be dropped until the very end of the process.
State& Get()
{
    static State& state = *new State;
    return state;
}

/// Takes the chosen routines off the list before any of them is freed, since that may start or stop others.
template <class Choice>
void Drop(Choice isChosen)
{
    if (std::none_of(Get().started.begin(), Get().started.end(), isChosen))
        return;
    std::vector<Started> kept;
    std::vector<Started> dropped;
    for (Started& started : Get().started)
        (isChosen(started) ? dropped : kept).push_back(std::move(started));
    Get().started = std::move(kept);
}

} // namespace

int Routines::Start(Routine<> routine, Component* owner)
{
    if (routine.IsDone() || (owner && !owner->IsAlive()))
        return 0;
    State& state = Get();
    state.started.push_back({++state.lastId, owner, std::move(routine)});
    return state.lastId;
}

void Routines::Stop(int id)
{
    Drop([&](const Started& started) { return started.id == id; });
}

void Routines::StopAll(const Component& owner)
{
    Drop([&](const Started& started) { return started.owner == &owner; });
}

void Routines::Resume(FramePhase phase)
{
    State& state = Get();

    // Routines that suspend during this pass wait for the next one.
    const std::size_t count = state.waiting.size();
    for (std::size_t i = 0; i < count; ++i)
    {
        Awaiter* const waiting = state.waiting[i];
        if (!waiting || !waiting->IsOver(phase))
            continue;
        state.waiting[i] = nullptr;
        waiting->mSlot = Awaiter::NotListed;

        state.isResuming = true;
        waiting->mRoutine.resume();
        state.isResuming = false;

        // Freeing one may drop others, which are then freed at once.
        while (!state.discarded.empty())
        {
            const auto coroutine = state.discarded.back();
            state.discarded.pop_back();
            coroutine.destroy();
        }
    }

    std::erase(state.waiting, nullptr);
    for (std::size_t i = 0; i < state.waiting.size(); ++i)
        state.waiting[i]->mSlot = i;
    Drop([](const Started& started) { return started.routine.IsDone(); });
}

void Routines::Discard(std::coroutine_handle<> coroutine)
{
    if (Get().isResuming)
        Get().discarded.push_back(coroutine);
    else
        coroutine.destroy();
}

void Routines::LogUnobserved(const std::exception_ptr& error)
{
    try
    {
        std::rethrow_exception(error);
    }
    catch (const std::exception& exception)
    {
        Console::Write(LogLevel::Error, FailureLine("A routine", exception));
    }
    catch (...)
    {
        Console::Write(LogLevel::Error, "A routine failed");
    }
}

Awaiter::~Awaiter()
{
    if (mSlot != NotListed)
        Get().waiting[mSlot] = nullptr;
}

void Awaiter::await_suspend(std::coroutine_handle<> routine)
{
    mRoutine = routine;
    mSinceFrame = Clock::FrameCount();
    mUntil = (mWait.realTime ? Clock::UnscaledTime() : Clock::Time()) + mWait.seconds;
    mSlot = Get().waiting.size();
    Get().waiting.push_back(this);
}

bool Awaiter::IsOver(FramePhase phase) const
{
    if (phase != mWait.phase)
        return false;
    if (phase == FramePhase::Update && Clock::FrameCount() == mSinceFrame)
        return false;
    return (mWait.realTime ? Clock::UnscaledTime() : Clock::Time()) >= mUntil;
}

} // namespace brigade
