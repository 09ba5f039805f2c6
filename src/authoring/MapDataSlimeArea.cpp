/*
 * Checks the polygon index with Has, then leaves vertex edits to OutlineEditing, which checks the
 * vertex index itself.
 */
#include "authoring/MapDataSlimeArea.h"

#include "authoring/OutlineEditing.h"

namespace brigade
{

void MapDataSlimeArea::RemovePlaneArea(int index)
{
    // Later polygons move down by one, so indices held for them must be adjusted.
    if (Has(index))
        planeArea.erase(planeArea.begin() + index);
}

void MapDataSlimeArea::AddPlaneAreaPoint(int index)
{
    if (Has(index))
        OutlineEditing::Append(planeArea[index].planeArea);
}

void MapDataSlimeArea::RemovePlaneAreaPoint(int index, int id)
{
    if (Has(index))
        OutlineEditing::Remove(planeArea[index].planeArea, id);
}

void MapDataSlimeArea::SetPlaneAreaPoint(int index, int id, Vector3 position)
{
    if (Has(index))
        OutlineEditing::Set(planeArea[index].planeArea, id, position);
}

} // namespace brigade
