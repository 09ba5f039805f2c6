/*
 * Brings foods into play from the pool and takes them off the manager's lists again. Food::Release
 * ends in Put, so callers release the food instead of calling Put themselves.
 */
#include "battle/entities/food/FoodFactory.h"

#include "battle/entities/BattlePool.h"
#include "battle/entities/MoveableManager.h"
#include "battle/entities/food/ElementData.h"
#include "battle/entities/food/Food.h"
#include "battle/statistics/FoodTrack.h"
#include "core/ClassPoolManager.h"
#include "core/Debugger.h"

namespace brigade
{

Food* FoodFactory::Get(const RES::PB_ElementsModel* db, Team team)
{
    if (!db)
    {
        Debugger::LogError("ElementsModel is null");
        return nullptr;
    }

    Food* const food = BattlePool::Get<Food>();
    // The form must be set before Rebuild, which reads the model to announce the food.
    food->Reset(*db, team);
    MoveableManager::Instance()->AddMoveable(food);
    MoveableManager::Instance()->AddFood(food);
    food->Rebuild();
    food->SetFoodTrack(ClassPoolManager::Get<FoodTrack>());
    return food;
}

Food* FoodFactory::Get(int elementId, ContainerType parentType, Team team)
{
    // An unknown element gives a null model, which the other overload logs and answers with null.
    return Get(ElementData::GetElementsModel(elementId, parentType), team);
}

void FoodFactory::Put(Food* food)
{
    MoveableManager::Instance()->RemoveMoveable(food);
    MoveableManager::Instance()->RemoveFood(food);
}

} // namespace brigade
