#pragma once

#include "view/guide/HighlightArrow.h"

#include <memory>
#include <string_view>

namespace brigade
{

/// Makes arrows that already point at something.
struct HighlightArrowFactory
{
    /// An empty `joystickPos` means no tip.
    static std::unique_ptr<HighlightArrow> CreateInstance(int guid, int arrowId, std::string_view joystickPos,
                                                          std::string_view tipsKey, bool showLine)
    {
        auto arrow = CreateInstance(guid, arrowId, showLine);
        if (!joystickPos.empty())
            arrow->SetJoystickTips(joystickPos, tipsKey);
        return arrow;
    }

    static std::unique_ptr<HighlightArrow> CreateInstance(int guid, int arrowId, bool showLine)
    {
        auto arrow = std::make_unique<HighlightArrow>();
        arrow->SetTarget(guid, arrowId, showLine);
        return arrow;
    }

    static void ReleaseInstance(std::unique_ptr<HighlightArrow>& arrow) { arrow.reset(); }
};

} // namespace brigade
