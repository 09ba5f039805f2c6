/*
 * Finds the manifold builder for two shape types in a table made at compile time. The templates
 * give builders for different shape classes one common signature, so that they fit into the same
 * table. A supported pair is entered in both orders, with a flag that tells whether the order is
 * the one the builder expects.
 */
#include "physics/collision/ContactRegister.h"

#include "physics/collision/CollisionUtils.h"
#include "physics/shapes/ChainShape.h"
#include "physics/shapes/CircleShape.h"
#include "physics/shapes/PolygonShape.h"

#include <array>
#include <stdexcept>
#include <string>

namespace brigade::physics
{

namespace
{

constexpr int KindCount = static_cast<int>(ShapeType::TypeCount);
// Indexed by the value of ShapeType, so the names must stay in the order of that enumeration.
constexpr const char* KindNames[KindCount] = {"Circle", "Edge", "Polygon", "Chain"};

/// Downcasts the shapes and calls a manifold builder.
template <typename A, typename B, void (*Collide)(Manifold&, const A&, const Transform&, const B&, const Transform&)>
void Build(Manifold& manifold, const Shape& a, int /*indexA*/, const Transform& transformA, const Shape& b,
           const Transform& transformB)
{
    // The cast is unchecked: the shapes must arrive in the builder's order, swapped if the entry's
    // flag is false.
    Collide(manifold, static_cast<const A&>(a), transformA, static_cast<const B&>(b), transformB);
}

/// The same for one edge of a chain.
template <typename B, void (*Collide)(Manifold&, const EdgeShape&, const Transform&, const B&, const Transform&)>
void BuildForChain(Manifold& manifold, const Shape& a, int indexA, const Transform& transformA, const Shape& b,
                   const Transform& transformB)
{
    // A chain borrows the edge builders, with indexA choosing the edge that takes part.
    Collide(manifold, static_cast<const ChainShape&>(a).GetChildEdge(indexA), transformA, static_cast<const B&>(b),
            transformB);
}

using Grid = std::array<std::array<ContactRegister, KindCount>, KindCount>;

constexpr Grid MakeGrid()
{
    Grid grid;
    const auto add = [&grid](ShapeType a, ShapeType b, ContactRegister::Builder builder)
    {
        // The order matters for two shapes of one type: both lines write the same cell, and the
        // flag must end up true.
        grid[static_cast<int>(b)][static_cast<int>(a)] = {builder, false};
        grid[static_cast<int>(a)][static_cast<int>(b)] = {builder, true};
    };
    add(ShapeType::Circle, ShapeType::Circle, Build<CircleShape, CircleShape, CollisionUtils::CollideCircles>);
    add(ShapeType::Polygon, ShapeType::Circle,
        Build<PolygonShape, CircleShape, CollisionUtils::CollidePolygonAndCircle>);
    add(ShapeType::Polygon, ShapeType::Polygon, Build<PolygonShape, PolygonShape, CollisionUtils::CollidePolygons>);
    add(ShapeType::Edge, ShapeType::Circle, Build<EdgeShape, CircleShape, CollisionUtils::CollideEdgeAndCircle>);
    add(ShapeType::Edge, ShapeType::Polygon, Build<EdgeShape, PolygonShape, CollisionUtils::CollideEdgeAndPolygon>);
    add(ShapeType::Chain, ShapeType::Circle, BuildForChain<CircleShape, CollisionUtils::CollideEdgeAndCircle>);
    add(ShapeType::Chain, ShapeType::Polygon, BuildForChain<PolygonShape, CollisionUtils::CollideEdgeAndPolygon>);
    return grid;
}

constexpr Grid Kinds = MakeGrid();

} // namespace

const ContactRegister& ContactRegister::Get(ShapeType a, ShapeType b)
{
    const ContactRegister& found = Kinds[static_cast<int>(a)][static_cast<int>(b)];
    // Pairs made only of edges and chains have no builder, so Edge with Chain ends here with an
    // exception.
    if (!found.Evaluate)
        throw std::invalid_argument(std::string(KindNames[static_cast<int>(a)]) + " can not contact to " +
                                    KindNames[static_cast<int>(b)]);
    return found;
}

} // namespace brigade::physics
