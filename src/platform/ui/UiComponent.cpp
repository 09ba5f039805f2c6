/*
 * Gives UI components their rectangle, their map to the screen and a search for named objects
 * below them.
 */
#include "platform/ui/UiComponent.h"

#include "platform/ui/Canvas.h"

#include <vector>

namespace brigade
{

RectTransform& UiComponent::GetRectTransform() const
{
    auto* const rect = dynamic_cast<RectTransform*>(&GetTransform());
    return rect ? *rect : Object().AddComponent<RectTransform>();
}

UiRect UiComponent::LocalRect() const
{
    const RectTransform& rect = GetRectTransform();
    return UiRect::Around(rect.pivot, rect.Size());
}

UiFrame UiComponent::ScreenFrame() const
{
    return Canvas::FrameOf(GetTransform());
}

SceneObject* UiComponent::FindBelow(std::string_view name) const
{
    // Goes level by level, so a child wins over a grandchild of the same name. The queue grows
    // during the walk, hence indices, which stay valid when it reallocates.
    std::vector<const Transform*> queue{&GetTransform()};
    for (std::size_t next = 0; next < queue.size(); ++next)
        for (int i = 0; i < queue[next]->ChildCount(); ++i)
        {
            const Transform* const child = queue.emplace_back(queue[next]->GetChild(i));
            if (child->IsAlive() && child->Object().Name() == name)
                return &child->Object();
        }
    return nullptr;
}

} // namespace brigade
