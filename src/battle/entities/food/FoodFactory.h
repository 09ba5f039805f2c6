#pragma once

#include "battle/types/ContainerType.h"
#include "battle/types/Team.h"

namespace RES
{
class PB_ElementsModel;
} // namespace RES

namespace brigade
{

class Food;

/// The one way in which foods enter and leave the battle.
class FoodFactory
{
public:
    /// A new food, registered and announced; null, and a log line, without a model.
    static Food* Get(const RES::PB_ElementsModel* db, Team team);

    /// The same for one element in the form that it takes in a kind of holder.
    static Food* Get(int elementId, ContainerType parentType, Team team);

    /// Unregisters a food; only its Release calls this.
    static void Put(Food* food);
};

} // namespace brigade
