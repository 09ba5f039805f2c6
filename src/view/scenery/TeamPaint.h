#pragma once

#include "events/EventBus.h"
#include "events/EventViewToView.h"
#include "platform/scene/Fields.h"
#include "view/model/MaterialConfig.h"

namespace brigade
{

/// Paints a part of the scene that has no view, such as a floor, in the variant of a common material that its team's
/// stations take. Which one that is depends on the local player's team.
class TeamPaint final : public MaterialConfig
{
protected:
    void Describe(Fields& fields) override
    {
        fields("material", _normalMaterial);
        fields("team", mTeam);
    }

    void Awake() override
    {
        _themeType = StageThemeType::Common;
        mViewsBuilt =
            EventManager.Subscribe(EventViewToView::EVT_BATTLE_MONO_REBUILD_FINISH, Listen<&TeamPaint::Paint>(this));
    }

private:
    void Paint()
    {
        LoadTheme(nullptr, true, mTeam);
        mViewsBuilt.Cancel();
    }

    Team mTeam = Team::NoTeam;
    Subscription mViewsBuilt;
};

} // namespace brigade
