/*
 * Builds meshes as vertices with normals, then lets those normals decide which way each triangle
 * faces, so the builders need not care about winding. Round shapes write a profile, often with
 * AddArc, and hand it to Lathe; the others add their vertices directly. JoinGrid takes whatever
 * was added last, so it must follow its own rows at once.
 */
#include "platform/render/Shapes.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <vector>

namespace brigade
{

namespace
{

constexpr float FullTurn = 2 * std::numbers::pi_v<float>;

/// Adds the triangle with its front where its normals point, unless it has no area.
void AddFacingTriangle(Mesh& mesh, int a, int b, int c)
{
    const std::vector<Vertex>& at = mesh.Vertices();
    const Vector3 face = Cross(at[b].position - at[a].position, at[c].position - at[a].position);
    // No area is common here: a doubled profile point or a pole makes triangles collapse. The
    // cross product is twice the area, so this drops what is below 5e-9.
    if (Dot(face, face) < 1e-16f)
        return;
    if (Dot(face, at[a].normal + at[b].normal + at[c].normal) < 0)
        std::swap(b, c);
    mesh.AddTriangle(a, b, c);
}

/// Joins the vertices that were added last, row by row.
void JoinGrid(Mesh& mesh, int rows, int columns)
{
    const int first = static_cast<int>(mesh.Vertices().size()) - rows * columns;
    for (int row = 0; row + 1 < rows; ++row)
    {
        for (int column = 0; column + 1 < columns; ++column)
        {
            const int corner = first + row * columns + column;
            AddFacingTriangle(mesh, corner, corner + 1, corner + columns);
            AddFacingTriangle(mesh, corner + 1, corner + columns + 1, corner + columns);
        }
    }
}

/// Adds an arc to a profile; its ends are given in turns.
void AddArc(std::vector<Vector2>& profile, Vector2 centre, float radius, float from, float to, int steps)
{
    for (int step = 0; step <= steps; ++step)
    {
        // In turns, 0 points outwards and 0.25 up. Both ends are included, so 6 steps give 7
        // points.
        const float angle = FullTurn * Lerp(from, to, static_cast<float>(step) / steps);
        profile.push_back(centre + Vector2{std::cos(angle), std::sin(angle)} * radius);
    }
}

/// A box with a flat strip along each edge. The normals turn from face to face, so that it looks round.
Mesh ChamferedBox(Vector3 core, float radius)
{
    Mesh mesh;
    for (int corner = 0; corner < 8; ++corner)
    {
        // Bit 0 of the number is the side in x, bit 1 in y and bit 2 in z: corner 5 is (1, -1, 1).
        // Each corner gets three vertices, one for each face it touches.
        const auto sign = [corner](int axis) { return (corner >> axis & 1) != 0 ? 1.0f : -1.0f; };
        const Vector3 side{sign(0), sign(1), sign(2)};
        const Vector3 normals[] = {{side.x, 0, 0}, {0, side.y, 0}, {0, 0, side.z}};
        const Vector2 uvs[] = {{side.x * side.z, side.y}, {side.x, side.y * side.z}, {-side.x * side.z, side.y}};
        for (int axis = 0; axis < 3; ++axis)
            mesh.AddVertex(
                {Scale(side, core) + normals[axis] * radius, normals[axis], uvs[axis] * 0.5f + Vector2{0.5f, 0.5f}});
    }

    const auto at = [](int corner, int axis) { return 3 * corner + axis; };
    const auto addQuad = [&mesh](int a, int b, int c, int d)
    {
        AddFacingTriangle(mesh, a, b, c);
        AddFacingTriangle(mesh, b, d, c);
    };
    for (int corner = 0; corner < 8; ++corner)
    {
        AddFacingTriangle(mesh, at(corner, 0), at(corner, 1), at(corner, 2));
        for (int axis = 0; axis < 3; ++axis)
        {
            const int u = (axis + 1) % 3;
            const int v = (axis + 2) % 3;
            const int alongU = corner | 1 << u;
            const int alongV = corner | 1 << v;
            // The strip along u between the faces of axis and v. Starting only where the bit is
            // clear gives each of the 12 edges once.
            if (alongU != corner)
                addQuad(at(corner, axis), at(alongU, axis), at(corner, v), at(alongU, v));
            // The flat face itself, from its one corner where both bits are clear. A radius of 0
            // leaves just these, as strips and corners then have no area.
            if (alongU != corner && alongV != corner)
                addQuad(at(corner, axis), at(alongU, axis), at(alongV, axis), at(alongU | alongV, axis));
        }
    }
    return mesh;
}

} // namespace

Mesh Shapes::Box(Vector3 size, float radius)
{
    // No more than half the thinnest side, or the core would turn negative: a size of (1, 1, 0.1)
    // cuts 0.08 to 0.05.
    radius = std::max(0.0f, std::min({radius, size.x / 2, size.y / 2, size.z / 2}));
    const Vector3 core = size * 0.5f - Vector3{radius, radius, radius};
    if (radius < 0.045f)
        return ChamferedBox(core, radius);

    // Each face is a grid of directions; the tiny steps mark the edges of its flat middle.
    constexpr float Flat = 1e-6f;
    // Between -Flat and Flat the direction hardly changes but its sign does, which moves the
    // vertex from one end of the core to the other. At 1 it is 45 degrees off, where the next face
    // begins.
    std::vector<float> steps{-1, -Flat, Flat, 1};
    // Beside 1, 0.414 points 22.5 degrees off, so a wide edge gets one more row halfway.
    if (radius > 0.12f)
        steps = {-1, -0.414f, -Flat, Flat, 0.414f, 1};

    const auto sign = [](float value) { return std::copysign(1.0f, value); };
    Mesh mesh;
    for (int axis = 0; axis < 3; ++axis)
    {
        for (const float side : {-1.0f, 1.0f})
        {
            for (const float v : steps)
            {
                for (const float u : steps)
                {
                    // The factor side turns the grid round on opposite faces, so that none shows
                    // the texture mirrored against the others.
                    const Vector3 way = axis == 0   ? Vector3{side, v, u * side}
                                        : axis == 1 ? Vector3{u, side, v * side}
                                                    : Vector3{-u * side, v, side};
                    const Vector3 normal = Normalized(way);
                    mesh.AddVertex({Scale({sign(way.x), sign(way.y), sign(way.z)}, core) + normal * radius,
                                    normal,
                                    {u > 0 ? 1.0f : 0.0f, v > 0 ? 1.0f : 0.0f}});
                }
            }
            JoinGrid(mesh, std::ssize(steps), std::ssize(steps));
        }
    }
    return mesh;
}

Mesh Shapes::Lathe(std::span<const Vector2> profile, int sides)
{
    Mesh mesh;
    const int count = static_cast<int>(profile.size());
    for (int i = 0; i < count; ++i)
    {
        const Vector2 point = profile[i];
        // The slope between the neighbours. Of a doubled point, the first copy sees only the
        // segment before it and the second only the one after, hence the sharp edge.
        Vector2 tangent = profile[std::min(i + 1, count - 1)] - profile[std::max(i - 1, 0)];
        // On the axis the normal must be straight down or up: down where the profile sets out, up
        // where it comes back.
        if (point.x < 1e-4f)
            tangent = {tangent.x > 0 ? 1.0f : -1.0f, 0};
        for (int side = 0; side <= sides; ++side)
        {
            const float part = static_cast<float>(side) / sides;
            const float x = std::cos(FullTurn * part);
            const float z = std::sin(FullTurn * part);
            mesh.AddVertex({{point.x * x, point.y, point.x * z},
                            Normalized(Vector3{tangent.y * x, -tangent.x, tangent.y * z}),
                            {part, static_cast<float>(i) / std::max(count - 1, 1)}});
        }
    }
    JoinGrid(mesh, count, sides + 1);
    return mesh;
}

Mesh Shapes::Ball(int sides)
{
    std::vector<Vector2> profile;
    // Half a circle from the lower pole to the upper: 20 sides make 10 steps.
    AddArc(profile, {}, 1, -0.25f, 0.25f, std::max(sides / 2, 2));
    return Lathe(profile, sides);
}

Mesh Shapes::Disc(float radius, float height, int sides)
{
    // A point that is given twice makes a sharp edge.
    const float bevel = std::min(radius * 0.08f, height * 0.4f);
    const Vector2 profile[] = {{0, 0},     {radius, 0}, {radius, 0}, {radius, height - bevel}, {radius - bevel, height},
                               {0, height}};
    return Lathe(profile, sides);
}

Mesh Shapes::Ring(float radius, float thickness, int sides)
{
    std::vector<Vector2> profile;
    // A whole turn that starts and ends on the inside. The thickness is the tube's radius: 1 and
    // 0.2 reach from 0.8 to 1.2.
    AddArc(profile, {radius, 0}, thickness, -0.5f, 0.5f, 6);
    return Lathe(profile, sides);
}

Mesh Shapes::Capsule(float radius, float length, int sides)
{
    std::vector<Vector2> profile;
    const int steps = std::max(sides / 4, 2);
    // The two quarter arcs leave a gap of the length between them, which Lathe joins as the
    // straight side.
    AddArc(profile, {}, radius, -0.25f, 0, steps);
    AddArc(profile, {0, length}, radius, 0, 0.25f, steps);
    return Lathe(profile, sides);
}

Mesh Shapes::Quad(Vector2 size)
{
    Mesh mesh;
    for (const Vector2 uv : {Vector2{0, 0}, Vector2{1, 0}, Vector2{0, 1}, Vector2{1, 1}})
        mesh.AddVertex({{(uv.x - 0.5f) * size.x, (uv.y - 0.5f) * size.y, 0}, {0, 0, -1}, uv});
    JoinGrid(mesh, 2, 2);
    return mesh;
}

Mesh Shapes::Prism(std::span<const Vector2> corners, float depth)
{
    const std::size_t count = corners.size();
    Vector2 centre;
    for (const Vector2 corner : corners)
        centre = centre + corner * (1.0f / count);

    Mesh mesh;
    const auto add = [&](Vector2 at, float side, Vector3 normal) {
        return mesh.AddVertex({{at.x, at.y, side * depth / 2}, normal});
    };
    for (std::size_t i = 0; i < count; ++i)
    {
        const Vector2 from = corners[i];
        const Vector2 to = corners[(i + 1) % count];
        for (const float side : {-1.0f, 1.0f})
        {
            const int first = add(centre, side, {0, 0, side});
            add(from, side, {0, 0, side});
            add(to, side, {0, 0, side});
            AddFacingTriangle(mesh, first, first + 1, first + 2);
        }

        Vector3 outwards = Normalized(Vector3{to.y - from.y, from.x - to.x, 0});
        // Turned away from the centre, so the corners may run in either direction.
        if (Dot(outwards, {from.x - centre.x, from.y - centre.y, 0}) < 0)
            outwards = outwards * -1;
        for (const float side : {-1.0f, 1.0f})
            for (const Vector2 end : {from, to})
                add(end, side, outwards);
        JoinGrid(mesh, 2, 2);
    }
    return mesh;
}

} // namespace brigade
