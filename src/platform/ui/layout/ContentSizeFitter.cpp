/*
 * Asks the components of an element for their preferred size and applies it along the axes that
 * are switched on. FittedSize only calculates, so it can tell the size before the fitter has run.
 */
#include "platform/ui/layout/ContentSizeFitter.h"

#include <algorithm>

namespace brigade
{

void ContentSizeFitter::Describe(Fields& fields)
{
    fields("horizontal", horizontal);
    fields("vertical", vertical);
    fields("maxWidth", maxWidth);
}

float ContentSizeFitter::FittedSize(const RectTransform& element, int axis)
{
    const auto* const fitter = element.GetComponent<ContentSizeFitter>();
    if (!fitter || !fitter->Fits(axis))
        return Along(axis, element.Size());

    // A layout group counts before the picture behind it.
    std::optional<float> size;
    // The first component with a preference sets the size, and after that only a layout controller
    // replaces it: a picture of 64 gives way to a group of 200 in either order.
    for (const auto& component : element.Object().Components())
        if (auto* const content = dynamic_cast<UiComponent*>(component.get());
            content && content->IsActiveAndEnabled() && (!size || dynamic_cast<LayoutController*>(content)))
            if (const std::optional<float> preferred = content->PreferredSize(axis))
                size = preferred;

    // Without any preference the element keeps its size.
    const float fitted = size.value_or(Along(axis, element.Size()));
    return axis == 0 && fitter->maxWidth > 0 ? std::min(fitted, fitter->maxWidth) : fitted;
}

void ContentSizeFitter::Arrange(int axis)
{
    if (Fits(axis))
        GetRectTransform().SetSizeAlong(axis, FittedSize(GetRectTransform(), axis));
}

} // namespace brigade
