#pragma once

#include "authoring/AuthoringComponent.h"
#include "battle/map/AreaData.h"

namespace brigade
{

/// An event area, with the candidate points that the map is exported with.
class MapDataArea final : public AuthoringComponent
{
public:
    int id = 0;
    AreaType areaType = AreaType::Plane;
    Team team = Team::NoTeam;
    std::vector<Vector3> planeArea; ///< the vertices as they are edited, in the object's space
    std::vector<FPVector> generateEventFixPoint;

    // As of the last OnBeforeSerialize; the points are generated from these.
    std::vector<FPVector> fixPlaneArea;
    FPVector gameObjPos;
    FPVector gameObjEuler;

    /// Appends a vertex diagonally beyond the last.
    void AddPlaneAreaPoint();
    /// An index beyond the last removes the last.
    void RemovePlaneAreaPoint(int index);
    /// Ignores a vertex that does not exist.
    void SetPlaneAreaPoint(int index, Vector3 position);
    /// Computes the points around the scene's block areas, followed by those of the areas on the object's children.
    void GeneratePoint();

    /// Takes the vertices and the object's placement into fixed point.
    void OnBeforeSerialize();
    /// Takes the vertices back.
    void OnAfterDeserialize();
    void Reset() override { planeArea = {{1, 0, 1}, {2, 0, 1}, {2, 0, 2}, {1, 0, 2}}; }

private:
    void Describe(Fields& fields) override;
    EventPoints::Polygon WorldPolygon() const;
};

} // namespace brigade
