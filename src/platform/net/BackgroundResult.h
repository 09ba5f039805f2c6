#pragma once

#include <future>
#include <optional>
#include <thread>

namespace brigade
{

/// The result of a blocking system call that runs on a thread of its own. The owner polls it, and may drop it at any
/// time without waiting.
template <class Result>
class BackgroundResult
{
public:
    template <class Work>
    explicit BackgroundResult(Work work)
    {
        std::packaged_task<Result()> task(std::move(work));
        mFuture = task.get_future();
        std::thread(std::move(task)).detach();
    }

    /// Gives the result once, when it is there.
    std::optional<Result> Take()
    {
        if (!mFuture.valid() || mFuture.wait_for(std::chrono::seconds(0)) != std::future_status::ready)
            return std::nullopt;
        return mFuture.get();
    }

private:
    std::future<Result> mFuture;
};

} // namespace brigade
