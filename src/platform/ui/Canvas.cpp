/*
 * Fits canvases to the screen and turns the trees below them into a sorted list of graphics to
 * draw. UpdateAll sizes the root canvases and then rebuilds the layouts that depend on them.
 * Collect walks each tree from its root, handing frame, clip, alpha and press handling down from
 * parent to child, and DrawAll draws the result into a list. Glyphs lose their places when the
 * atlas starts again, so drawing may take several passes over the same items.
 */
#include "platform/ui/Canvas.h"

#include "platform/device/Device.h"
#include "platform/render/Camera.h"
#include "platform/text/GlyphAtlas.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/GraphicRaycaster.h"
#include "platform/ui/Mask.h"
#include "platform/ui/layout/LayoutController.h"

#include <algorithm>
#include <utility>
#include <vector>

namespace brigade
{
namespace
{

/// The frame of a child at that position. Depth is dropped, so a turn about x or y foreshortens.
UiFrame ChildFrame(const UiFrame& parent, Vector2 position, const Transform& child)
{
    const Vector3 scale = child.LocalScale();
    Vector3 right{scale.x, 0, 0}, up{0, scale.y, 0};
    // Scale comes before rotation. A turn of 60 degrees about y leaves half of the width once
    // depth is dropped.
    if (const Quaternion rotation = child.LocalRotation(); rotation != Quaternion{})
    {
        right = rotation * right;
        up = rotation * up;
    }
    return {parent.ToScreen(position), parent.Direction({right.x, right.y}), parent.Direction({up.x, up.y})};
}

/// Adds the graphics of an element and of all below it. `item` comes with what the element inherits, and its place.
void CollectGraphics(const Transform& element, Canvas::Item item, std::vector<Canvas::Item>& items)
{
    // The item is a copy, so what changes here reaches the elements below but not the caller's
    // other children.
    Placement& placement = item.placement;
    bool clips = false;
    item.graphic = nullptr;
    for (const auto& owned : element.Object().Components())
    {
        Component* const component = owned.get();
        if (component == &element || !component->IsAlive())
            continue;
        const bool isOn = component->IsActiveAndEnabled();
        // Of several enabled graphics on one element, the last one counts.
        if (auto* const graphic = dynamic_cast<Graphic*>(component))
            item.graphic = isOn ? graphic : item.graphic;
        else if (const auto* const canvas = dynamic_cast<Canvas*>(component))
        {
            // A canvas that is off hides its element and the whole tree below it.
            if (!isOn)
                return;
            if (canvas->sortingOrder != 0)
            {
                // A canvas with an order of its own leaves the clipping of the masks above it, and
                // hands its order down.
                item.sortingOrder = canvas->sortingOrder;
                placement.clip = UiRect::Everywhere();
            }
        }
        else if (const auto* const group = dynamic_cast<CanvasGroup*>(component); group && isOn)
        {
            // Groups multiply: 0.5 within 0.5 gives 0.25. Presses, once blocked, stay blocked
            // further down.
            placement.alpha *= group->alpha;
            item.catchesPresses &= group->blocksRaycasts;
        }
        else if (isOn)
            clips |= dynamic_cast<Mask*>(component) != nullptr;
        else if (dynamic_cast<GraphicRaycaster*>(component))
            item.catchesPresses = false;
    }

    if (item.graphic)
    {
        // The place in the walk, so a parent is drawn before its children when their sorting
        // orders are equal.
        item.sequence = static_cast<int>(items.size());
        items.push_back(item);
    }
    // Done after the element's own graphic was added, so a mask clips its children and not itself.
    if (clips)
        placement.clip = placement.clip.Intersection(placement.frame.Bounds(placement.rect));

    // Kept apart because the loop overwrites rect and frame for each child, while every child must
    // start from the parent's.
    const Placement parent = placement;
    for (int i = 0; i < element.ChildCount(); ++i)
    {
        const Transform& child = *element.GetChild(i);
        // ActiveSelf is enough, since the walk never enters an inactive parent.
        if (!child.IsAlive() || !child.Object().ActiveSelf())
            continue;

        // The same as the child's own Size and LocalPosition, which would climb the whole tree again.
        Vector2 position;
        placement.rect = {};
        if (const auto* const rect = dynamic_cast<const RectTransform*>(&child))
        {
            // The anchors are fractions of the parent's rectangle. In a parent 200 wide, anchors
            // at 0 and 1 with a sizeDelta of -20 give a width of 180; equal anchors leave
            // sizeDelta as the size.
            const UiRect anchor{parent.rect.At(rect->anchorMin), parent.rect.At(rect->anchorMax)};
            placement.rect = UiRect::Around(rect->pivot, anchor.Size() + rect->sizeDelta);
            position = anchor.At(rect->pivot) + rect->anchoredPosition;
        }
        else
            position = {child.LocalPosition().x, child.LocalPosition().y};
        placement.frame = ChildFrame(parent.frame, position, child);
        CollectGraphics(child, item, items);
    }
}

} // namespace

void Canvas::Describe(Fields& fields)
{
    fields("sortingOrder", sortingOrder);
    fields("referenceResolution", referenceResolution);
    fields("camera", camera);
    fields("planeDistance", planeDistance);
}

// A canvas above counts even when it is switched off, so the one below does not become a root in
// its place.
bool Canvas::IsRoot() const
{
    for (const Transform* above = GetTransform().Parent(); above; above = above->Parent())
        if (above->GetComponent<Canvas>())
            return false;
    return true;
}

Vector2 Canvas::ScreenSize() const
{
    const Device& device = Device::Current();
    // Without a screen the reference stands in for it, and the scale factor becomes 1.
    if (device.screenWidth <= 0 || device.screenHeight <= 0)
        return referenceResolution;
    return {static_cast<float>(device.screenWidth), static_cast<float>(device.screenHeight)};
}

float Canvas::ScaleFactor() const
{
    if (referenceResolution.x <= 0 || referenceResolution.y <= 0)
        return 1;
    // The smaller ratio lets the whole reference area fit. A screen of 1920 by 1200 with a
    // reference of 1280 by 720 gives 1.5, and Fit then makes the canvas 1280 by 800.
    return std::min(ScreenSize().x / referenceResolution.x, ScreenSize().y / referenceResolution.y);
}

void Canvas::Fit()
{
    const Vector2 middle = ScreenSize() * 0.5f;
    RectTransform& rect = GetRectTransform();
    rect.anchorMin = rect.anchorMax = rect.pivot = {0.5f, 0.5f};
    rect.sizeDelta = ScreenSize() * (1 / ScaleFactor());

    Vector3 position{middle.x, middle.y, 0};
    float scale = ScaleFactor();
    if (camera && middle.y > 0)
    {
        position = camera->ScreenToWorldPoint({middle.x, middle.y, planeDistance});
        // Turns pixels into world units at the distance of the plane: if the lower half of the
        // screen has 600 pixels and spans 6 units, a pixel is 0.01. The check above keeps the
        // divisor from being zero.
        scale *= Length(camera->ScreenToWorldPoint({middle.x, 0, planeDistance}) - position) / middle.y;
    }
    rect.SetPosition(position);
    rect.SetRotation(camera ? camera->GetTransform().Rotation() : Quaternion{});
    // The scale is meant for the world, so the parent's share is taken out first.
    rect.SetLocalScale(Unscale({scale, scale, scale}, rect.Parent() ? rect.Parent()->LossyScale() : Vector3{1, 1, 1}));
}

void Canvas::UpdateAll()
{
    for (Canvas* const canvas : All())
        if (canvas->IsAlive() && canvas->IsActiveAndEnabled() && canvas->IsRoot())
            canvas->Fit();
    // Comes last, because layouts work with the sizes that Fit has just set.
    LayoutController::Rebuild();
}

std::span<const Canvas::Item> Canvas::Collect()
{
    static std::vector<const Canvas*> roots;
    roots.clear();
    for (const Canvas* const canvas : All())
        if (canvas->IsAlive() && canvas->IsActiveAndEnabled() && canvas->IsRoot())
            roots.push_back(canvas);
    // Gives roots of equal sorting order the same sequence in each frame, whatever the order of
    // All.
    std::ranges::sort(roots, {}, &Canvas::InstanceId);

    // The span returned points into this list and holds only until the next call.
    static std::vector<Item> items;
    items.clear();
    for (const Canvas* const root : roots)
        CollectGraphics(root->GetTransform(), {nullptr, {root->RootFrame(), root->LocalRect()}, true, 0, 0}, items);

    // The sequence differs for each item, so an unstable sort still gives one definite order.
    const auto depth = [](const Item& item) { return std::pair(item.sortingOrder, item.sequence); };
    if (!std::ranges::is_sorted(items, {}, depth))
        std::ranges::sort(items, {}, depth);
    return items;
}

void Canvas::DrawAll(UiDrawList& list)
{
    const Device& device = Device::Current();
    const UiRect screen{{0, 0}, {static_cast<float>(device.screenWidth), static_cast<float>(device.screenHeight)}};
    const std::span<const Item> items = Collect();

    // False when the atlas filled up on the way, so that the glyphs before have lost their places.
    GlyphAtlas& atlas = GlyphAtlas::Instance();
    const auto draw = [&]
    {
        const int generation = atlas.Generation();
        list.Clear();
        for (const Item& item : items)
        {
            Placement placement = item.placement;
            // Without a screen its rectangle is empty and would clip everything away.
            if (!screen.IsEmpty())
                placement.clip = placement.clip.Intersection(screen);
            // A determinant of zero means that the frame is flattened to a line or a point.
            if (placement.alpha > 0 && placement.frame.Determinant() != 0)
                item.graphic->Draw(list, placement);
        }
        // When the atlas cannot grow after the second failure, the list of that pass is what
        // remains.
        return atlas.Generation() == generation;
    };

    // The first overflow drops the glyphs of earlier frames; after a second, this frame alone has too many.
    if (!draw() && !draw() && atlas.Grow())
        draw();
}

// Climbs to the root canvas and applies the same ChildFrame as CollectGraphics on the way back
// down. Without a canvas above, it starts from a default frame at the topmost element.
UiFrame Canvas::FrameOf(const Transform& element)
{
    if (const auto* const canvas = element.GetComponent<Canvas>(); canvas && canvas->IsRoot())
        return canvas->RootFrame();
    const Vector3 position = element.LocalPosition();
    return ChildFrame(element.Parent() ? FrameOf(*element.Parent()) : UiFrame{}, {position.x, position.y}, element);
}

} // namespace brigade
