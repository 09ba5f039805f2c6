#pragma once

#include "battle/types/ContainerType.h"
#include "battle/types/Team.h"
#include <memory>
#include <span>

namespace brigade
{

class MonoFood;

/// Makes the views of foods, whose model depends on their elements and on what holds them.
struct MonoFoodFactory
{
    /// Null for a mix without a model.
    static std::unique_ptr<MonoFood> Get(int guid, Team team, std::span<const int> elementIds, ContainerType type);
    /// Moves a view to the model of another mix; without one it stays as it is.
    static void Rebind(MonoFood& view, std::span<const int> elementIds, ContainerType type);
};

} // namespace brigade
