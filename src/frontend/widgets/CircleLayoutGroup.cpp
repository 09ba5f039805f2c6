/*
 * Keeps the same items in two lists: one by index, which decides each item's angle, and one sorted
 * by scale, which decides what is drawn on top. An item stands at the ring's angle plus its index
 * times the spacing. Adding or removing items renews the spacing and the layout, whereas
 * AddToRotateAngle changes only the angle and needs SetPositionByDistance after it. CurrentIndex
 * reads the drawing order, so it reflects the last layout.
 */
#include "frontend/widgets/CircleLayoutGroup.h"

#include "platform/scene/Fields.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <stdexcept>

namespace brigade
{

namespace
{

constexpr float HalfTurn = std::numbers::pi_v<float>;
constexpr float FullTurn = 2 * HalfTurn;

// The floor handles negative angles too: -90 degrees lies in turn -1 and becomes 270.
float WrapAngle(float angle)
{
    return angle - FullTurn * std::floor(angle / FullTurn);
}

} // namespace

void CircleLayoutGroup::Describe(Fields& fields)
{
    fields("RadiusX", RadiusX);
    fields("RadiusY", RadiusY);
    fields("MinScale", MinScale);
    fields("MaxScale", MaxScale);
    fields("OriginalRotation", OriginalRotation);
}

// An index equal to the count appends. The drawing list takes the item at its end, since the next
// layout sorts it anyway.
void CircleLayoutGroup::Insert(int index, Transform* item)
{
    if (index < 0 || index > GetItemCount())
        throw std::out_of_range("the ring has no such index");
    auto* const rect = dynamic_cast<RectTransform*>(item);
    if (!rect)
        return;
    rect->SetParent(&GetTransform());
    mItemTransformList.insert(mItemTransformList.begin() + index, rect);
    mAssistmItemTransformList.push_back(rect);
}

void CircleLayoutGroup::InsertItem(int index, Transform* item)
{
    Insert(index, item);
    Respace();
}

void CircleLayoutGroup::BatchAddItem(const std::vector<Transform*>& list)
{
    for (Transform* const item : list)
        Insert(GetItemCount(), item);
    Respace();
}

// The item leaves both lists before it is destroyed, so the layout that follows does not touch it.
void CircleLayoutGroup::RemoveItem(Transform* item)
{
    if (!item)
        return;
    const auto isIt = [item](const auto& each) { return each.Get() == item; };
    std::erase_if(mItemTransformList, isIt);
    std::erase_if(mAssistmItemTransformList, isIt);
    item->Object().Destroy();
    Respace();
}

void CircleLayoutGroup::ClearItem()
{
    mItemTransformList.clear();
    mAssistmItemTransformList.clear();
}

void CircleLayoutGroup::Respace()
{
    // An empty ring keeps its old spacing, as there is nothing to divide the turn by.
    if (!mItemTransformList.empty())
        mDeltaAngle = FullTurn / static_cast<float>(mItemTransformList.size());
    SetPositionByDistance();
}

float CircleLayoutGroup::AddToRotateAngle(float delt)
{
    return mRotateAngle = WrapAngle(mRotateAngle + delt);
}

void CircleLayoutGroup::SetPositionByDistance()
{
    const float cosTilt = std::cos(OriginalRotation), sinTilt = std::sin(OriginalRotation);
    for (int i = 0; i < GetItemCount(); ++i)
    {
        RectTransform* const item = mItemTransformList[i].Get();
        if (!item)
            continue;
        float angle = mRotateAngle + mDeltaAngle * static_cast<float>(i);
        if (angle > FullTurn)
            angle -= FullTurn;
        const float x = std::sin(angle) * RadiusX, y = std::cos(angle) * RadiusY;
        item->anchoredPosition = {x * cosTilt + y * sinTilt, y * cosTilt - x * sinTilt};
        // The scale grows with the distance from the top, on either side. With the default scales,
        // an item a quarter turn away gets 0.2 + 0.8 / 2 = 0.6.
        const float scale = MinScale + std::min(angle, FullTurn - angle) * (MaxScale - MinScale) / HalfTurn;
        item->SetLocalScale({scale, scale, scale});
    }

    // Empty handles must go first, because the sort reads the scale through each one.
    std::erase(mAssistmItemTransformList, nullptr);
    std::ranges::stable_sort(mAssistmItemTransformList, {}, [](const auto& item) { return item->LocalScale().x; });
    for (const auto& item : mAssistmItemTransformList)
        item->SetAsLastSibling();
}

// With four items, index 1 gives 180 - 90 = 90 degrees. Index 3 gives -90, which is not wrapped.
float CircleLayoutGroup::IndexToAngle(int index) const
{
    return HalfTurn - mDeltaAngle * static_cast<float>(index);
}

// Can answer the item count itself: with four items, 190 degrees wraps to 350, and 350 / 90 rounds
// to 4. A spacing of zero gives no finite index, hence 0.
int CircleLayoutGroup::AngleToIndex(float angle) const
{
    const float index = std::nearbyint(WrapAngle(HalfTurn - angle) / mDeltaAngle);
    return std::isfinite(index) ? static_cast<int>(index) : 0;
}

int CircleLayoutGroup::ItemToIndex(const Transform* item) const
{
    const auto found =
        std::ranges::find_if(mItemTransformList, [item](const auto& each) { return each.Get() == item; });
    return found == mItemTransformList.end() ? 0 : static_cast<int>(found - mItemTransformList.begin());
}

int CircleLayoutGroup::CurrentIndex() const
{
    return mAssistmItemTransformList.empty() ? 0 : ItemToIndex(mAssistmItemTransformList.back().Get());
}

} // namespace brigade
