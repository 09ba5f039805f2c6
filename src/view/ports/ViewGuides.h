#pragma once

#include "core/Port.h"

namespace brigade
{

/// The tutorial and the hints, which live and end with the views.
class ViewGuides : public Port<ViewGuides>
{
public:
    virtual void InitWeakGuide(bool /*enable*/) {}
    virtual void ClearWeakGuide() {}
    virtual void StartTutorial() {}
    virtual void ClearTutorial() {}

    /// Whether the tutorial wants the arrow over the chef's head at the start.
    virtual bool ShowPlayerArrow() { return false; }
};

} // namespace brigade
