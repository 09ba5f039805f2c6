#pragma once

#include "platform/scene/Instances.h"
#include "platform/ui/UiComponent.h"

namespace brigade
{

/// A component that sets the size of its element or the places of its children. All run at the end of every frame,
/// widths before heights and parents before children, so nothing needs to be marked as changed.
class LayoutController : public UiComponent, public Instances<LayoutController>
{
public:
    /// Lays out at once what is at or below an element, or everything.
    static void Rebuild(const Transform* top = nullptr);

protected:
    LayoutController() : Instances(this) {}

    /// Does its work along one axis: 0 is x, 1 is y.
    virtual void Arrange(int axis) = 0;

    /// Those that size their own element run before those that fill it.
    virtual bool SizesItself() const { return false; }
};

} // namespace brigade
