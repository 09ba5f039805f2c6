#pragma once

#include "platform/ui/layout/LayoutController.h"

namespace brigade
{

/// Gives its element the size that its label, sprite or layout group prefers.
class ContentSizeFitter : public LayoutController
{
public:
    bool horizontal = false, vertical = false;
    float maxWidth = 0; ///< a longer text wraps; 0 for no limit

    /// The size that an element has along an axis once its own fitter, if any, has run.
    static float FittedSize(const RectTransform& element, int axis);

protected:
    void Describe(Fields& fields) override;
    void Arrange(int axis) override;
    bool SizesItself() const override { return true; }

private:
    bool Fits(int axis) const { return IsActiveAndEnabled() && (axis == 0 ? horizontal : vertical); }
};

} // namespace brigade
