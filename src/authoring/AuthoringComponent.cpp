/*
 * Registers the map editor's component classes with ComponentTypes, so that scenes can hold them.
 * The one public function goes through the classes in groups, in the order of the includes above,
 * and hands each group to a template that registers its members one by one. A new authoring class
 * has to be added to a group, or scenes won't know it.
 */
#include "authoring/AuthoringComponent.h"

#include "authoring/BezierCurve.h"
#include "authoring/GridEditorHelper.h"
#include "authoring/MapDataArea.h"
#include "authoring/MapDataBezierSpline.h"
#include "authoring/MapDataColliders.h"
#include "authoring/MapDataItems.h"
#include "authoring/MapDataManager.h"
#include "authoring/MapDataMovers.h"
#include "authoring/MapDataNavigation.h"
#include "authoring/MapDataSlimeArea.h"
#include "authoring/MapDataStations.h"
#include "platform/scene/ComponentTypes.h"

namespace brigade
{
namespace
{

// The fold over the comma operator makes one Register call for each type, from left to right:
// BezierCurve and Line become two calls in that order.
template <class... Components>
void RegisterAll()
{
    (ComponentTypes::Register<Components>(), ...);
}

} // namespace

void RegisterAuthoringComponents()
{
    // Line has no header of its own; it is declared beside BezierCurve.
    RegisterAll<BezierCurve, Line>();
    RegisterAll<GridEditorHelper>();
    RegisterAll<MapDataArea>();
    RegisterAll<MapDataBezierSpline>();
    RegisterAll<MapDataDtmCollider, MapDataDtmBoxCollider, MapDataDtmCapsuleCollider, MapDataDtmPlaneCollider,
                MapDataDtmSphereCollider>();
    RegisterAll<MapDataItem, MapDataItemEnergy, MapDataItemFishpond, MapDataDeathTrigger, MapDataNpc, MapDataTrain,
                MapDataSlime>();
    RegisterAll<MapDataManager>();
    RegisterAll<MapDataMoveStationBase, MapDataMoveSplineConfig, MapDataMoveTriggerConfig, MapDataMovePosConfig>();
    RegisterAll<MapDataWorkingArea, MapDataPolyPathFinding, MapDataPolyPathCollider, MapDataPolyPathTableCollider,
                MapDataPolyPathStaticCollider, MapDataNodeLink, LinkPolyLines>();
    RegisterAll<MapDataSlimeArea>();
    RegisterAll<MapDataStation, MapDataConvey, MapDataFoodBox, MapDataFishingRod, MapDataHugeFood, MapDataPortal,
                MapDataLuckyCat, MapDataSpray>();
}

} // namespace brigade
