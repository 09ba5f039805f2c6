#pragma once

#include "frontend/preload/ResourceFinder.h"
#include "platform/scene/Routine.h"

#include <functional>

namespace brigade
{

/// Loads what its finder has collected, a few assets in each frame.
class PreloadHelper
{
public:
    /// Gets a fraction from 0 to 1; may be empty.
    using Progress = std::function<void(float)>;

    /// Assets for each frame; without a progress callback it is one.
    static constexpr int MAX_THREAD_NUM = 8;

    ResourceFinder Finder;

    /// Loads paths and sprites, and then fills the pools. What does not load counts as loaded.
    Routine<> CoPreLoadAssetAsync(Progress progress);

    /// Hands the stage's chart to the tutorial; an empty one where it has none.
    static void CoPreLoadTutorialGraph(int stageId);
};

} // namespace brigade
