#pragma once

#include "platform/animation/Tween.h"

#include <functional>
#include <memory>
#include <vector>

namespace brigade
{

/// All tweens that run by themselves.
class Tweens
{
public:
    /// Makes room for so many tweens.
    static void Reserve(std::size_t count);

    /// Lets time go by for all of them, in the order of their creation. The frame loop calls it.
    static void Update();

    /// Kills every tween that is not spared; `complete` completes those first that have an end.
    static void KillAll(bool complete, const std::function<bool(const Tween&)>& isSpared = {});

private:
    friend class Tween;

    static std::vector<std::shared_ptr<Tween>>& All();
};

} // namespace brigade
