/*
 * Makes a utensil's view from its container type. Get takes the model that the utensil's table row
 * names, has GetComponent bind a view to it, and then makes the view its owner. GetComponent alone
 * leaves the model with the caller.
 */
#include "view/factories/MonoUtensilFactory.h"

#include "battle/kitchen/StationUtensilData.h"
#include "core/Debugger.h"
#include "view/factories/ViewBinding.h"
#include "view/food/MonoUtensilPlate.h"
#include "view/food/MonoUtensilPot.h"
#include <battleinfo.pb.h>

namespace brigade
{

namespace
{

std::unique_ptr<MonoUtensil> NewUtensilView(ContainerType type)
{
    switch (type)
    {
    case ContainerType::Plate:
        return std::make_unique<MonoUtensilPlate>();
    case ContainerType::Pot:
        return std::make_unique<MonoUtensilPot>();
    // These four share one class, so the view is told its type; the plate and pot classes are
    // built without it.
    case ContainerType::MixingBowl:
    case ContainerType::RiceCookerInner:
    case ContainerType::Pan:
    case ContainerType::FryingBasket:
        return std::make_unique<MonoUtensil>(type);
    default:
        Debugger::LogError("MonoUtensil[type] is not support.");
        return nullptr;
    }
}

} // namespace

std::unique_ptr<MonoUtensil> MonoUtensilFactory::Get(int guid, Team team, ContainerType type)
{
    const RES::PB_KitchenUtensil* const row = StationUtensilData::GetUtensil(type);
    PooledObject model = row ? PooledObject(row->mode_path()) : PooledObject();
    // A type without a row and a row without a model both end here.
    if (!model)
    {
        Debugger::LogError("MonoUtensil Res:[type] is exist.");
        return nullptr;
    }
    // For a type without a view, GetComponent returns null and Own leaves the model in place, so
    // it goes back to the pool on return.
    return ViewBinding::Own(GetComponent(guid, team, *model, type), model);
}

std::unique_ptr<MonoUtensil> MonoUtensilFactory::GetComponent(int guid, Team team, SceneObject& model,
                                                              ContainerType type)
{
    return ViewBinding::Bind(NewUtensilView(type), guid, team, model);
}

} // namespace brigade
