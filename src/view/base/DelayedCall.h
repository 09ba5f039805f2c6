#pragma once

#include "platform/scene/Routine.h"
#include <functional>
#include <optional>

namespace brigade
{

/// A one-shot timer in seconds of scaled game time, cancelled when it is destroyed or started again.
class DelayedCall
{
public:
    void Start(float seconds, std::function<void()> action);
    void Cancel() { mRoutine.reset(); }
    bool IsPending() const { return mRoutine && !mRoutine->IsDone(); }

private:
    std::optional<Routine<>> mRoutine;
};

} // namespace brigade
