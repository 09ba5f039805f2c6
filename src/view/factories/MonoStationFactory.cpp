/*
 * Three ways to a station's view that meet in the last overload, which creates the view for the
 * type and binds it to a given object.
 */
#include "view/factories/MonoStationFactory.h"

#include "view/factories/ViewBinding.h"
#include "view/stations/MonoStation.h"
#include "view/stations/StationViews.h"

namespace brigade
{

std::unique_ptr<MonoStation> MonoStationFactory::Get(int guid, Team team, Transform& root, StationType type,
                                                     std::span<const int> path)
{
    SceneObject* const node = ViewBinding::NodeAt(root, path);
    return node ? Get(guid, team, type, *node) : nullptr;
}

std::unique_ptr<MonoStation> MonoStationFactory::Get(int guid, Team team, StationType type, int resId)
{
    PooledObject model(resId);
    // The inner Get binds without taking ownership; Own then releases the model to the view. If
    // the type has no view, the model stays in the local variable and returns to the pool.
    return model ? ViewBinding::Own(Get(guid, team, type, *model), model) : nullptr;
}

std::unique_ptr<MonoStation> MonoStationFactory::Get(int guid, Team team, StationType type, SceneObject& model)
{
    return ViewBinding::Bind(NewStationView(type), guid, team, model);
}

} // namespace brigade
