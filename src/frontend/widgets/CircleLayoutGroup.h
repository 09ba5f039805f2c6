#pragma once

#include "platform/scene/RectTransform.h"
#include "platform/ui/layout/LayoutGroup.h"

#include <vector>

namespace brigade
{

/// Places items on an ellipse, the largest in front at its bottom. Angles are in radians, clockwise from the top. It
/// lays out only when it is told to.
class CircleLayoutGroup : public LayoutGroup
{
public:
    using Items = std::vector<Handle<RectTransform>>;

    float RadiusX = 500, RadiusY = 500;
    float MinScale = 0.2f, MaxScale = 1;
    float OriginalRotation = 0; ///< the tilt of the ellipse

    Items mItemTransformList;        ///< in the order of their indexes
    Items mAssistmItemTransformList; ///< in the order in which they are drawn
    float mRotateAngle = 0;          ///< of the ring
    float mDeltaAngle = 0;           ///< between two items

    // Each of these four spaces the items anew and lays them out. A node that is no UI element is ignored.
    void AddItem(Transform* item) { InsertItem(GetItemCount(), item); }
    void InsertItem(int index, Transform* item);
    void BatchAddItem(const std::vector<Transform*>& list);
    void RemoveItem(Transform* item); ///< also destroys it

    /// Forgets the items and leaves them where they are.
    void ClearItem();

    int GetItemCount() const { return static_cast<int>(mItemTransformList.size()); }
    float GetAngleOffset() const { return mRotateAngle; }

    /// Turns the ring without laying it out, and answers its angle, from 0 up to a full turn.
    float AddToRotateAngle(float delt);

    /// Lays the items out.
    void SetPositionByDistance();

    /// The ring's angle that brings an item to the front, and the item that is nearest to the front at an angle.
    float IndexToAngle(int index) const;
    int AngleToIndex(float angle) const;

    /// 0 for a stranger.
    int ItemToIndex(const Transform* item) const;

    /// The item that is drawn on top; 0 when there is none.
    int CurrentIndex() const;

protected:
    void Describe(Fields& fields) override;

private:
    void Insert(int index, Transform* item);
    void Respace();
};

} // namespace brigade
