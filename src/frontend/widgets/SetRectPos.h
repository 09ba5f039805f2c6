#pragma once

#include "platform/scene/Fields.h"
#include "platform/scene/RectTransform.h"

namespace brigade
{

/// Sets the pivots of an element and its parent, and the element's place, each time it is enabled.
class SetRectPos : public Component
{
public:
    Handle<RectTransform> _parentRect, _rect; ///< by default the parent's and its own
    Vector2 _parentRectPivot{0.5f, 0.5f};
    Vector2 _rectPivot; ///< (0, 0) stands for the middle of the left edge with SetX, else for that of the top
    bool SetX = false, SetY = false;
    Vector3 localPosition;

protected:
    void Describe(Fields& fields) override
    {
        fields("_parentRect", _parentRect);
        fields("_rect", _rect);
        fields("_parentRectPivot", _parentRectPivot);
        fields("_rectPivot", _rectPivot);
        fields("SetX", SetX);
        fields("SetY", SetY);
        fields("localPosition", localPosition);
    }

    void OnEnable() override
    {
        if (!SetX && !SetY)
            return;
        if (_rectPivot == Vector2())
            _rectPivot = SetX ? Vector2{0, 0.5f} : Vector2{0.5f, 1};
        if (!_parentRect)
            _parentRect = dynamic_cast<RectTransform*>(GetTransform().Parent());
        if (_parentRect)
            _parentRect->pivot = _parentRectPivot;
        if (!_rect)
            _rect = GetComponent<RectTransform>();
        if (!_rect)
            return;
        _rect->pivot = _rectPivot;
        _rect->SetLocalPosition(localPosition);
    }
};

} // namespace brigade
