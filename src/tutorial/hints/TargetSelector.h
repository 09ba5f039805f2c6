#pragma once

#include "core/DebugModel.h"
#include "tutorial/hints/NormalGuide.h"

#include <optional>

namespace brigade
{

/// Picks one of its guide's candidates at random.
class TargetSelector
{
public:
    TargetSelector() { mDebug.SetDebug(true); }

    NormalGuide guide;

    /// A destination of the last call's candidates, if that is asked for and there is one. Otherwise it gathers them
    /// anew and prefers a target.
    std::optional<GuideTarget> GetGuideTarget(bool isDestination);

    void Clear();

private:
    GuideTarget Pick(const std::vector<GuideTarget>& candidates, std::string_view label) const;

    std::vector<GuideTarget> mTarget;
    std::vector<GuideTarget> mDestination;
    DebugModel mDebug{"green", "TargetSelector"};
};

} // namespace brigade
