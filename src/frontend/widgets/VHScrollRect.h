/*
 * Picks the taker of a drag when it begins, this list or parentScroll, and keeps the choice in
 * mIsSelf so that the later drag and end events reach the same one; without a parentScroll, a drag
 * across this list's direction goes nowhere.
 */
#pragma once

#include "platform/scene/Fields.h"
#include "platform/ui/controls/ScrollRect.h"

#include <cmath>

namespace brigade
{

/// A scroll list inside one that scrolls the other way: a drag goes to the one along which it begins.
class VHScrollRect : public ScrollRect
{
public:
    Handle<ScrollRect> parentScroll;
    bool isVertical = false;

    void OnBeginDrag(const PointerEvent& event) override
    {
        const float dx = std::abs(event.delta.x), dy = std::abs(event.delta.y);
        // A tie goes to the parent: with isVertical, a delta of (3, -5) is taken here, but (4, 4)
        // is not.
        mIsSelf = isVertical ? dx < dy : dx > dy;
        if (mIsSelf)
            ScrollRect::OnBeginDrag(event);
        else if (parentScroll)
            parentScroll->OnBeginDrag(event);
    }

    void OnDrag(const PointerEvent& event) override
    {
        if (mIsSelf)
            ScrollRect::OnDrag(event);
        else if (parentScroll)
            parentScroll->OnDrag(event);
    }

    void OnEndDrag(const PointerEvent& event) override
    {
        if (mIsSelf)
            ScrollRect::OnEndDrag(event);
        else if (parentScroll)
            parentScroll->OnEndDrag(event);
    }

protected:
    void Describe(Fields& fields) override
    {
        ScrollRect::Describe(fields);
        fields("parentScroll", parentScroll);
        fields("isVertical", isVertical);
    }

private:
    bool mIsSelf = false;
};

} // namespace brigade
