#include "view/ViewComponents.h"

#include "platform/scene/ComponentTypes.h"
#include "view/model/BindPointGroup.h"
#include "view/model/MaterialConfig.h"

namespace brigade
{

void RegisterViewComponents()
{
    // Any model
    ComponentTypes::Register<BindPointGroup>();
    ComponentTypes::Register<PlayerBindPoint>();
    ComponentTypes::Register<StationBindPoint>();
    ComponentTypes::Register<UtensilBindPoint>();
    ComponentTypes::Register<MaterialConfig>();

    // Chefs, camera and stage scenes

    // Stations, utensils and foods
}

} // namespace brigade
