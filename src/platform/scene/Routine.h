#pragma once

#include <coroutine>
#include <cstddef>
#include <exception>
#include <optional>
#include <type_traits>
#include <utility>

namespace brigade
{

class Component;

/// The moments of a frame at which waiting routines go on.
enum class FramePhase
{
    FixedStep,
    Update,
    EndOfFrame
};

/// What a routine can wait for: `co_await NextFrame()`. For anything else it looks once a frame:
/// `while (!request.IsDone()) co_await NextFrame();`
struct Wait
{
    FramePhase phase = FramePhase::Update;
    double seconds = 0;    ///< and at least so long
    bool realTime = false; ///< whether the seconds ignore the time scale
};

/// Until the next frame.
inline Wait NextFrame()
{
    return {};
}

/// Until everything else in this frame is done.
inline Wait EndOfFrame()
{
    return {FramePhase::EndOfFrame};
}

/// Until the next fixed step.
inline Wait FixedStep()
{
    return {FramePhase::FixedStep};
}

/// So many seconds of game time, and at least until the next frame.
inline Wait Seconds(double seconds)
{
    return {FramePhase::Update, seconds};
}

/// So many seconds, whatever the time scale.
inline Wait RealSeconds(double seconds)
{
    return {FramePhase::Update, seconds, true};
}

template <class T>
class Routine;

/// Runs the routines of the main thread: holds those that were started, and wakes those that wait.
class Routines
{
public:
    /// Keeps the routine until it is done, or until its owner (if any) is destroyed. The number stops it; it is 0 when
    /// the routine is done already.
    static int Start(Routine<void> routine, Component* owner = nullptr);

    /// Ends a started routine where it waits. A number that is no longer in use does nothing.
    static void Stop(int id);

    /// Ends every routine of this owner.
    static void StopAll(const Component& owner);

    /// Lets the routines that wait for this moment go on, in the order in which they began to wait. The frame loop
    /// calls it.
    static void Resume(FramePhase phase);

private:
    template <class T>
    friend class Routine;
    friend class Waiting;

    /// Frees a coroutine. One that may be running right now is freed as soon as it waits or ends.
    static void Discard(std::coroutine_handle<> coroutine);
    static void ReportUnseen(const std::exception_ptr& error);
};

/// One wait of one routine; it lives in the routine's frame and strikes itself off the list when that is freed.
class Waiting
{
public:
    explicit Waiting(const Wait& wait) : mWait(wait) {}
    ~Waiting();
    Waiting(const Waiting&) = delete;
    Waiting& operator=(const Waiting&) = delete;

    bool await_ready() const { return false; }
    void await_suspend(std::coroutine_handle<> routine);
    void await_resume() const {}

private:
    friend class Routines;

    static constexpr std::size_t NotListed = -1;

    bool IsOver(FramePhase phase) const;

    const Wait mWait;
    std::coroutine_handle<> mRoutine;
    int mSinceFrame = 0;
    double mUntil = 0;
    std::size_t mSlot = NotListed;
};

inline Waiting operator co_await(const Wait& wait)
{
    return Waiting(wait);
}

/// A flow of the main thread that can wait, with a T as its result. It runs at once up to its first wait. Whoever holds
/// the Routine owns the flow: dropping it ends the flow where it waits. Await it inside another routine, or hand it to
/// Component::StartRoutine or Routines::Start.
template <class T = void>
class [[nodiscard]] Routine
{
    struct WithResult
    {
        std::optional<T> value;
        void return_value(T result) { value.emplace(std::move(result)); }
    };

    struct WithoutResult
    {
        void return_void() {}
    };

public:
    struct promise_type : std::conditional_t<std::is_void_v<T>, WithoutResult, WithResult>
    {
        std::coroutine_handle<> awaitedBy = std::noop_coroutine();
        std::exception_ptr error;

        Routine get_return_object() { return Routine(Coroutine::from_promise(*this)); }
        std::suspend_never initial_suspend() const { return {}; }
        void unhandled_exception() { error = std::current_exception(); }

        struct Final
        {
            bool await_ready() const noexcept { return false; }
            std::coroutine_handle<> await_suspend(std::coroutine_handle<promise_type> self) const noexcept
            {
                return self.promise().awaitedBy;
            }
            void await_resume() const noexcept {}
        };
        Final final_suspend() const noexcept { return {}; }
    };

    Routine(Routine&& other) noexcept : mCoroutine(std::exchange(other.mCoroutine, nullptr)) {}
    Routine& operator=(Routine&& other) noexcept
    {
        std::swap(mCoroutine, other.mCoroutine);
        return *this;
    }

    ~Routine()
    {
        if (!mCoroutine)
            return;
        if (mCoroutine.done() && mCoroutine.promise().error)
            Routines::ReportUnseen(mCoroutine.promise().error);
        Routines::Discard(mCoroutine);
    }

    /// Whether the flow has ended, with a result or with an error.
    bool IsDone() const { return mCoroutine.done(); }

    /// The result of a flow that is done; throws what ended it, if that was an error.
    T Result()
    {
        if (const auto error = std::exchange(mCoroutine.promise().error, nullptr))
            std::rethrow_exception(error);
        if constexpr (!std::is_void_v<T>)
            return std::move(*mCoroutine.promise().value);
    }

    bool await_ready() const { return IsDone(); }
    void await_suspend(std::coroutine_handle<> outer) { mCoroutine.promise().awaitedBy = outer; }
    T await_resume() { return Result(); }

private:
    using Coroutine = std::coroutine_handle<promise_type>;

    explicit Routine(Coroutine coroutine) : mCoroutine(coroutine) {}

    Coroutine mCoroutine;
};

} // namespace brigade
