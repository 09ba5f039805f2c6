#pragma once

#include "platform/scene/Fields.h"
#include "view/scenery/BaseLiveRaceUtil.h"

namespace brigade
{

/// On the scene's root: names the scene's live-race utility.
class LiveRaceSceneConfig final : public Component
{
public:
    Handle<BaseLiveRaceUtil> LiveRaceUtil;

protected:
    void Describe(Fields& fields) override { fields("LiveRaceUtil", LiveRaceUtil); }
};

} // namespace brigade
