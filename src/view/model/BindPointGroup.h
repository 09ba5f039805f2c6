#pragma once

#include "platform/scene/SceneObject.h"
#include "platform/scene/Transform.h"
#include <string>
#include <string_view>
#include <vector>

namespace brigade
{

/// A named transform of a model, on which views hang things.
struct BindPoint
{
    std::string name;
    Handle<Transform> transform; ///< null until it is found

    void Describe(Fields& fields);
};

/// The bind points of a model, on its root. Those that the blueprint does not set are found by name when it wakes.
class BindPointGroup : public Component
{
public:
    std::vector<BindPoint> BindPoints;

    /// Null when there is no such point.
    Transform* GetPoint(std::string_view name) const;
    /// Searches the model for all points again, as after a part of it was swapped.
    void RefreshBindPoint() { AutoFindMatchPoint(); }

protected:
    void Describe(Fields& fields) override;
    void Awake() override;
    void SetNames(std::initializer_list<std::string_view> names);

private:
    void AutoFindMatchPoint();
    void FindMatchName(Transform& node);
};

/// The points of a chef or an NPC.
class PlayerBindPoint : public BindPointGroup
{
public:
    PlayerBindPoint();
};

/// The points of a station.
class StationBindPoint : public BindPointGroup
{
public:
    StationBindPoint();
};

/// The one point of a utensil.
class UtensilBindPoint : public BindPointGroup
{
public:
    UtensilBindPoint();
};

} // namespace brigade
