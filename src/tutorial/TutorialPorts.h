#pragma once

#include "frontend/ports/TutorialCharts.h"
#include "view/ports/ViewGuides.h"

namespace brigade
{

/// Plugs the tutorial and the hints into the views and the preloader while this lives, and registers their components.
class TutorialPorts : TutorialCharts, ViewGuides
{
public:
    TutorialPorts();

private:
    void SetContent(const std::string& name, const std::string& text) override;
    void InitWeakGuide(bool enable) override;
    void ClearWeakGuide() override;
    void StartTutorial() override;
    void ClearTutorial() override;
    bool ShowPlayerArrow() override;

    ScopedPlug<TutorialCharts> mChartsPlug{*this};
    ScopedPlug<ViewGuides> mGuidesPlug{*this};
};

} // namespace brigade
