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

void CircleLayoutGroup::SetItemTransformList(Items items)
{
    mItems = std::move(items);
}

void CircleLayoutGroup::Insert(int index, Transform* item)
{
    if (index < 0 || index > GetItemCount())
        throw std::out_of_range("the ring has no such index");
    auto* const rect = dynamic_cast<RectTransform*>(item);
    if (!rect)
        return;
    rect->SetParent(&GetTransform());
    mItems.insert(mItems.begin() + index, rect);
    mDrawOrder.push_back(rect);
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

void CircleLayoutGroup::RemoveItem(Transform* item)
{
    if (!item)
        return;
    const auto isIt = [item](const auto& each) { return each.Get() == item; };
    std::erase_if(mItems, isIt);
    std::erase_if(mDrawOrder, isIt);
    item->Object().Destroy();
    Respace();
}

void CircleLayoutGroup::ClearItem()
{
    mItems.clear();
    mDrawOrder.clear();
}

void CircleLayoutGroup::Respace()
{
    if (!mItems.empty())
        mDeltaAngle = FullTurn / static_cast<float>(mItems.size());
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
        RectTransform* const item = mItems[i].Get();
        if (!item)
            continue;
        float angle = mRotateAngle + mDeltaAngle * static_cast<float>(i);
        if (angle > FullTurn)
            angle -= FullTurn;
        const float x = std::sin(angle) * RadiusX, y = std::cos(angle) * RadiusY;
        item->anchoredPosition = {x * cosTilt + y * sinTilt, y * cosTilt - x * sinTilt};
        const float scale = MinScale + std::min(angle, FullTurn - angle) * (MaxScale - MinScale) / HalfTurn;
        item->SetLocalScale({scale, scale, scale});
    }

    std::erase(mDrawOrder, nullptr);
    std::ranges::stable_sort(mDrawOrder, {}, [](const auto& item) { return item->LocalScale().x; });
    for (const auto& item : mDrawOrder)
        item->SetAsLastSibling();
}

float CircleLayoutGroup::IndexToAngle(int index) const
{
    return HalfTurn - mDeltaAngle * static_cast<float>(index);
}

int CircleLayoutGroup::AngleToIndex(float angle) const
{
    const float index = std::nearbyint(WrapAngle(HalfTurn - angle) / mDeltaAngle);
    return std::isfinite(index) ? static_cast<int>(index) : 0;
}

int CircleLayoutGroup::ItemToIndex(const Transform* item) const
{
    const auto found = std::ranges::find_if(mItems, [item](const auto& each) { return each.Get() == item; });
    return found == mItems.end() ? 0 : static_cast<int>(found - mItems.begin());
}

} // namespace brigade
