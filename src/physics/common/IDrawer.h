/*
 * Declares the calls through which a debug view gets outlines, filled shapes, points and labels,
 * together with a bit set of the kinds of things to show.
 */
#pragma once

#include "physics/common/Transform.h"

#include <cstdint>
#include <span>
#include <string_view>

namespace brigade::physics
{

/// Receives the world as lines, for a debug view.
class IDrawer
{
public:
    // Each value has a bit of its own, so kinds combine with |: shapes and joints give 1 | 2 = 3.
    enum DrawFlag : uint32_t
    {
        DrawShape = 1,
        DrawJoint = 2,
        DrawAABB = 4,
        DrawPair = 8,
        DrawCenterOfMass = 16,
        DrawContactPoint = 32
    };

    /// 0xAARRGGBB
    using Color = uint32_t;

    // Virtual, so that an implementation can be deleted through a pointer to this interface.
    virtual ~IDrawer() = default;

    uint32_t Flags = DrawShape | DrawJoint;

    // The span only refers to the caller's vertices: an implementation that draws later must copy
    // them.
    virtual void DrawPolygon(std::span<const FPVector2> vertices, Color color) = 0;
    virtual void DrawSolidPolygon(std::span<const FPVector2> vertices, Color color) = 0;
    virtual void DrawCircle(FPVector2 center, FP radius, Color color) = 0;
    /// The axis shows how the circle is turned.
    virtual void DrawSolidCircle(FPVector2 center, FP radius, FPVector2 axis, Color color) = 0;
    virtual void DrawSegment(FPVector2 p1, FPVector2 p2, Color color) = 0;
    virtual void DrawTransform(const Transform& transform) = 0;
    virtual void DrawPoint(FPVector2 point, FP size, Color color) = 0;
    // The text is borrowed like the vertices, and a string_view need not end with a zero.
    virtual void DrawLabel(FPVector2 point, std::string_view text) = 0;
};

} // namespace brigade::physics
