#pragma once

#include "platform/scene/Fields.h"
#include "platform/scene/RectTransform.h"
#include "platform/ui/UiFrame.h"

#include <optional>
#include <string_view>

namespace brigade
{

/// A component of a UI element. Its object gets a RectTransform when it has none.
class UiComponent : public Component
{
public:
    RectTransform& GetRectTransform() const;

    /// The element's rectangle, seen from its pivot.
    UiRect LocalRect() const;

    /// The map from the element's space to the screen.
    UiFrame ScreenFrame() const;

    bool ContainsScreenPoint(Vector2 point) const { return LocalRect().Contains(ScreenFrame().ToLocal(point)); }

    /// The width (axis 0) or height (axis 1) that would just hold what it shows; nothing when it has no wish.
    virtual std::optional<float> PreferredSize(int /*axis*/) { return std::nullopt; }

protected:
    /// An override calls it first.
    void Awake() override { GetRectTransform(); }

    /// The nearest object of that name below this one, active or not; null when there is none. Controls find their
    /// parts so.
    SceneObject* FindBelow(std::string_view name) const;

    template <class T>
    T* FindBelow(std::string_view name) const
    {
        SceneObject* const object = FindBelow(name);
        return object ? object->GetComponent<T>() : nullptr;
    }
};

/// The nearest active T on an object or above it; null when there is none.
template <class T>
T* FindActiveAbove(const Transform* start)
{
    for (; start; start = start->Parent())
        if (T* const found = start->GetComponent<T>(); found && found->IsActiveAndEnabled())
            return found;
    return nullptr;
}

} // namespace brigade
