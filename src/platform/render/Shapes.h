#pragma once

#include "platform/render/Mesh.h"

#include <span>

namespace brigade
{

/// The generated meshes that models are made of.
class Shapes
{
public:
    /// A box around the origin, its edges rounded by that radius.
    static Mesh Box(Vector3 size, float radius);

    /// A profile of (radius, height) turned about the y axis. It runs from the bottom outwards and up.
    static Mesh Lathe(std::span<const Vector2> profile, int sides);

    /// A sphere of radius 1 around the origin.
    static Mesh Ball(int sides);

    /// A cylinder that stands on the origin, its upper edge bevelled.
    static Mesh Disc(float radius, float height, int sides);

    /// A torus that lies around the origin.
    static Mesh Ring(float radius, float thickness, int sides);

    /// A capsule from the origin along +Y; the length is that between the centres of its ends.
    static Mesh Capsule(float radius, float length, int sides);

    /// A rectangle around the origin that faces -Z and shows the whole texture.
    static Mesh Quad(Vector2 size);

    /// A polygon in x and y, as thick as `depth` in z. Every corner must be in sight of the polygon's centre.
    static Mesh Prism(std::span<const Vector2> corners, float depth);
};

} // namespace brigade
