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

/// The phases of a frame in which suspended routines resume.
enum class FramePhase
{
    FixedStep,
    Update,
    EndOfFrame
};

/// What a routine can await: `co_await NextFrame()`. Anything else is polled: `while (!request.IsDone()) co_await
/// NextFrame();`
struct Wait
{
    FramePhase phase = FramePhase::Update;
    double seconds = 0;    ///< the minimum duration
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
inline Wait WaitSeconds(double seconds)
{
    return {FramePhase::Update, seconds};
}

/// So many seconds, whatever the time scale.
inline Wait WaitRealSeconds(double seconds)
{
    return {FramePhase::Update, seconds, true};
}

template <class T>
class Routine;

/// The scheduler of the main thread's coroutines: owns the started ones and resumes the suspended ones.
class Routines
{
public:
    /// Owns the routine until it is done, or until its owner (if any) is destroyed. Returns the id for Stop; 0 when it
    /// is done already.
    static int Start(Routine<void> routine, Component* owner = nullptr);

    /// Cancels a started routine. An id that is no longer in use is ignored.
    static void Stop(int id);

    /// Cancels every routine of this owner.
    static void StopAll(const Component& owner);

    /// Resumes the routines that await this phase, in the order in which they suspended. The frame loop calls it.
    static void Resume(FramePhase phase);

private:
    template <class T>
    friend class Routine;
    friend class Awaiter;

    /// Destroys a coroutine; one that may be running right now, as soon as it suspends or ends.
    static void Discard(std::coroutine_handle<> coroutine);
    static void LogUnobserved(const std::exception_ptr& error);
};

/// The awaiter of a Wait. It lives in the coroutine frame and unregisters itself when that is destroyed.
class Awaiter
{
public:
    explicit Awaiter(const Wait& wait) : mWait(wait) {}
    ~Awaiter();
    Awaiter(const Awaiter&) = delete;
    Awaiter& operator=(const Awaiter&) = delete;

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

inline Awaiter operator co_await(const Wait& wait)
{
    return Awaiter(wait);
}

/// A coroutine of the main thread with a T as its result. It starts eagerly and runs up to its first suspension.
/// Destroying the Routine cancels it. Await it inside another routine, or hand it to Component::StartRoutine or
/// Routines::Start.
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
            Routines::LogUnobserved(mCoroutine.promise().error);
        Routines::Discard(mCoroutine);
    }

    /// Whether it has finished, with a result or with an exception.
    bool IsDone() const { return mCoroutine.done(); }

    /// The result of a finished routine; rethrows its exception.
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
