#pragma once

#include "authoring/AuthoringComponent.h"

#include <memory>

namespace brigade
{

class PathPolygon;

/// A polygon to which computer chefs keep.
class MapDataWorkingArea final : public AuthoringComponent
{
public:
    std::vector<Vector2> vertices;
    int areaMask = 1;

    /// The labels of the mask's bits: "Area1_1", "Area2_2", "Area3_4" and so on.
    static std::vector<std::string> AreaMasksStr()
    {
        std::vector<std::string> labels;
        for (int bit = 0; bit < 14; ++bit)
            labels.push_back("Area" + std::to_string(bit + 1) + "_" + std::to_string(1 << bit));
        return labels;
    }

private:
    void Describe(Fields& fields) override
    {
        fields("m_objVertex", vertices);
        fields("AreaMask", areaMask);
    }
};

/// The polygons that make up one table over which chefs hand food.
struct ExchangeTable
{
    AuthoringComponent::SceneObjects exchanges;

    void Describe(Fields& fields) { fields("Exchanges", exchanges); }
};

/// Lists the objects from which the path records are exported.
class MapDataPolyPathFinding final : public AuthoringComponent
{
public:
    SceneObjects obstacles;
    SceneObjects tableAreas;
    SceneObjects nodeLinks;
    std::vector<ExchangeTable> exchangeTables;

private:
    void Describe(Fields& fields) override
    {
        fields("m_polyObjs", obstacles);
        fields("m_tableArea", tableAreas);
        fields("m_NodeLink", nodeLinks);
        fields("m_exchangeTable", exchangeTables);
    }
};

/// An obstacle that is a regular polygon.
class MapDataPolyPathCollider : public AuthoringComponent
{
public:
    std::vector<FPVector> generatedVertices;
    FP width = 2;
    int sides = 6;

    std::shared_ptr<PathPolygon> polygon; ///< what the editor made of it; not saved

protected:
    void Describe(Fields& fields) override
    {
        fields("m_genPolyData", generatedVertices);
        fields("m_width", width);
        fields("m_Sides", sides);
    }
};

/// The rectangle around a table.
class MapDataPolyPathTableCollider final : public MapDataPolyPathCollider
{
public:
    int x = 0;
    int z = 0;
    float offsetX = 0;
    float offsetZ = 0;

private:
    void Describe(Fields& fields) override
    {
        MapDataPolyPathCollider::Describe(fields);
        fields("X", x);
        fields("Z", z);
        fields("offsetX", offsetX);
        fields("offsetZ", offsetZ);
    }
};

/// An obstacle that is drawn by hand.
class MapDataPolyPathStaticCollider final : public AuthoringComponent
{
public:
    std::vector<Vector2> vertices;

private:
    void Describe(Fields& fields) override { fields("m_objVertex", vertices); }
};

/// A platform that links regions: the edges at which it docks, its stations and the links that it meets.
class MapDataNodeLink final : public AuthoringComponent
{
public:
    std::vector<Handle<MapDataNodeLink>> links;
    SceneObjects stations;
    std::vector<Vector2> polyLinesStarts;
    std::vector<Vector2> polyLinesEnds;

private:
    void Describe(Fields& fields) override
    {
        fields("Links", links);
        fields("Stations", stations);
        fields("PolyLinesStarts", polyLinesStarts);
        fields("PolyLinesEnds", polyLinesEnds);
    }
};

/// One edge at which a link docks.
class LinkPolyLines final : public AuthoringComponent
{
public:
    Vector2 startPoint;
    Vector2 endPoint;

private:
    void Describe(Fields& fields) override
    {
        fields("StartPoint", startPoint);
        fields("EndPoint", endPoint);
    }
};

} // namespace brigade
