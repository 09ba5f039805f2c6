/*
 * Sorts the guide's candidates into targets and destinations and draws one at random. The two
 * lists stay filled between calls, so a destination can be drawn later from the same gathering as
 * its target.
 */
#include "tutorial/hints/TargetSelector.h"

#include "platform/scene/EngineRandom.h"

namespace brigade
{

std::optional<GuideTarget> TargetSelector::GetGuideTarget(bool isDestination)
{
    if (isDestination && !mDestination.empty())
        return Pick(mDestination, "");
    // This does not end the call: the candidates are gathered again, and the answer may then be a
    // target.
    if (isDestination)
        Debugger::LogError("No Destination");

    Clear();
    for (const GuideTarget& candidate : guide.PlayerGuide())
    {
        // Indexed by the value of GuideActionType, so the names must keep the order of that enum.
        constexpr const char* TypeNames[] = {"None", "Cut", "Wash", "Get", "Serve", "Cook", "Put", "Max"};
        mDebug.Log("id: {0}, target:{1}, type:{2}, isDestination:{3}", candidate.GetTargetGuid(), candidate.IsTarget(),
                   TypeNames[static_cast<int>(candidate.GuideType())], isDestination);
        (candidate.IsTarget() ? mTarget : mDestination).push_back(candidate);
    }
    if (!mTarget.empty())
        return Pick(mTarget, "mTarget := ");
    if (!mDestination.empty())
        return Pick(mDestination, "mDestination := ");
    mDebug.Log("No Guide Target!");
    return std::nullopt;
}

void TargetSelector::Clear()
{
    mTarget.clear();
    mDestination.clear();
}

GuideTarget TargetSelector::Pick(const std::vector<GuideTarget>& candidates, std::string_view label) const
{
    // Callers check that the list is not empty, as there would be nothing to index.
    const int index = EngineRandom::Range(0, static_cast<int>(candidates.size()));
    mDebug.Log("{2}max:{0}, rand:{1}", candidates.size(), index, label);
    return candidates[index];
}

} // namespace brigade
