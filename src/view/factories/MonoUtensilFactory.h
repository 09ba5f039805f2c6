#pragma once

#include "battle/types/ContainerType.h"
#include "battle/types/Team.h"
#include <memory>

namespace brigade
{

class MonoUtensil;
class SceneObject;

/// Makes the views of utensils; null, and logged, for a type without a model or a view.
struct MonoUtensilFactory
{
    static std::unique_ptr<MonoUtensil> Get(int guid, Team team, ContainerType type);
    /// On a model of the caller's.
    static std::unique_ptr<MonoUtensil> GetComponent(int guid, Team team, SceneObject& model, ContainerType type);
};

} // namespace brigade
