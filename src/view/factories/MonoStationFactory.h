#pragma once

#include "battle/kitchen/StationType.h"
#include "battle/types/Team.h"
#include <memory>
#include <span>

namespace brigade
{

class MonoStation;
class SceneObject;
class Transform;

/// Makes the views of stations; null for a type without a view, and when the model is missing.
struct MonoStationFactory
{
    /// On the scene node at a path of child indexes.
    static std::unique_ptr<MonoStation> Get(int guid, Team team, Transform& root, StationType type,
                                            std::span<const int> path);
    /// On a pooled model.
    static std::unique_ptr<MonoStation> Get(int guid, Team team, StationType type, int resId);
    static std::unique_ptr<MonoStation> Get(int guid, Team team, StationType type, SceneObject& model);
};

} // namespace brigade
