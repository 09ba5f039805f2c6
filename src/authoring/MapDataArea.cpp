/*
 * Turns a polygon edited in floating point into fixed-point event points. The edits touch only
 * planeArea, while GeneratePoint works from the fixed-point copies that OnBeforeSerialize takes,
 * so that must run after an edit or a move before new points can reflect it. Describe ties both
 * forms to saving and loading.
 */
#include "authoring/MapDataArea.h"

#include "authoring/OutlineEditing.h"
#include "platform/scene/SceneManager.h"

namespace brigade
{
namespace
{

/// The areas on an object's direct children.
std::vector<MapDataArea*> AreasBelow(const Transform* parent)
{
    std::vector<MapDataArea*> areas;
    // A null parent ends the loop at once, so callers may pass on a failed lookup and get an empty
    // list.
    for (int i = 0; parent && i < parent->ChildCount(); ++i)
        if (MapDataArea* const area = parent->GetChild(i)->GetComponent<MapDataArea>())
            areas.push_back(area);
    return areas;
}

} // namespace

void MapDataArea::AddPlaneAreaPoint()
{
    OutlineEditing::Append(planeArea);
}

void MapDataArea::RemovePlaneAreaPoint(int index)
{
    OutlineEditing::Remove(planeArea, index);
}

void MapDataArea::SetPlaneAreaPoint(int index, Vector3 position)
{
    OutlineEditing::Set(planeArea, index, position);
}

EventPoints::Polygon MapDataArea::WorldPolygon() const
{
    EventPoints::Polygon polygon;
    // Of the object's placement only the position and the Y angle count; tilt and scale do not
    // reach the polygon.
    EventPoints::Place(fixPlaneArea, FPTrans3::MakeRotationY(gameObjEuler.Y).Translate(gameObjPos), polygon);
    return polygon;
}

void MapDataArea::GeneratePoint()
{
    const SceneObject* const root = SceneManager::Find("SceneRoot");
    std::vector<EventPoints::Polygon> blocks;
    for (const MapDataArea* block : AreasBelow(root ? root->GetTransform().Find("AreaRoot/BlockArea") : nullptr))
        blocks.push_back(block->WorldPolygon());

    // Emptied first, so that generating twice does not pile up points.
    generateEventFixPoint.clear();
    EventPoints::Append(WorldPolygon(), blocks, generateEventFixPoint);
    for (MapDataArea* child : AreasBelow(&GetTransform()))
    {
        // The child refreshes its own list, its children's points included, before it is copied;
        // the result therefore holds the whole subtree, parents ahead of children.
        child->GeneratePoint();
        generateEventFixPoint.insert(generateEventFixPoint.end(), child->generateEventFixPoint.begin(),
                                     child->generateEventFixPoint.end());
    }
}

void MapDataArea::OnBeforeSerialize()
{
    fixPlaneArea = std::vector<FPVector>(planeArea.begin(), planeArea.end());
    gameObjPos = FPVector(GetTransform().Position());
    gameObjEuler = FPVector(GetTransform().EulerAngles());
}

void MapDataArea::OnAfterDeserialize()
{
    planeArea.clear();
    for (const FPVector vertex : fixPlaneArea)
        planeArea.push_back(vertex.GetVector());
}

void MapDataArea::Describe(Fields& fields)
{
    // The fixed-point copies are what is stored, planeArea is not, so they are refreshed before
    // the fields are written and planeArea is rebuilt after they are read.
    if (fields.IsWriting())
        OnBeforeSerialize();
    fields("Id", id);
    fields("AreaType", areaType);
    fields("Team", team);
    fields("FixPlaneArea", fixPlaneArea);
    fields("GenerateEventFixPoint", generateEventFixPoint);
    fields("GameObjPos", gameObjPos);
    fields("GameObjEuler", gameObjEuler);
    if (!fields.IsWriting())
        OnAfterDeserialize();
}

} // namespace brigade
