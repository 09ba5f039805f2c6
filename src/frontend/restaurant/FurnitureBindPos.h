#pragma once

#include "platform/render/Renderer.h"
#include "platform/scene/Fields.h"
#include "platform/scene/Transform.h"

#include <optional>
#include <string>
#include <vector>

namespace brigade
{

/// The points of a furniture's model that the restaurant's scripts use.
class FurnitureBindPos : public Component
{
public:
    using Points = std::vector<Handle<Transform>>;

    Handle<Renderer> TargetRenderer;
    Handle<Transform> UIPoint, KitchenAnim;
    Points ReachPoints, WorkPoints, PlatePoints, OtherPoints;

    static int GetLength(const Points& points) { return static_cast<int>(points.size()); }

    /// The children named name0, name1 ..., up to the number of children; nothing when there is none.
    std::optional<Points> GetPointArray(const std::string& name) const
    {
        Points points;
        for (int i = 0; i < GetTransform().ChildCount(); ++i)
            if (Transform* const point = GetTransform().Find(name + std::to_string(i)))
                points.push_back(point);
        return points.empty() ? std::nullopt : std::optional(points);
    }

protected:
    void Describe(Fields& fields) override
    {
        fields("TargetRenderer", TargetRenderer);
        fields("UIPoint", UIPoint);
        fields("KitchenAnim", KitchenAnim);
        fields("ReachPoints", ReachPoints);
        fields("WorkPoints", WorkPoints);
        fields("PlatePoints", PlatePoints);
        fields("OtherPoints", OtherPoints);
    }
};

} // namespace brigade
