#pragma once

#include "authoring/AuthoringComponent.h"

namespace brigade
{

/// One polygon on the floor over which slime may spread.
struct SlimeArea
{
    std::vector<Vector3> planeArea;

    void Describe(Fields& fields) { fields("PlaneArea", planeArea); }
};

/// All of a kitchen's slime polygons. Editing one that does not exist does nothing.
class MapDataSlimeArea final : public AuthoringComponent
{
public:
    std::vector<SlimeArea> planeArea;

    /// Appends a unit square.
    void AddPlaneArea() { planeArea.push_back({{{1, 0, 1}, {1, 0, 2}, {2, 0, 2}, {2, 0, 1}}}); }
    void RemovePlaneArea(int index);
    /// Appends a point diagonally beyond the polygon's last.
    void AddPlaneAreaPoint(int index);
    /// An id beyond the last point removes the last.
    void RemovePlaneAreaPoint(int index, int id);
    void SetPlaneAreaPoint(int index, int id, Vector3 position);

private:
    void Describe(Fields& fields) override { fields("PlaneArea", planeArea); }
    bool Has(int index) const { return index >= 0 && index < std::ssize(planeArea); }
};

} // namespace brigade
