#pragma once

#include <array>

namespace brigade
{

// The single-precision types of the presentation: scene objects, cameras and effects use them, the simulation never
// does.

struct Vector2
{
    float x = 0, y = 0;

    bool operator==(const Vector2&) const = default;
};

struct Vector3
{
    float x = 0, y = 0, z = 0;

    bool operator==(const Vector3&) const = default;
};

struct Vector3Int
{
    int x = 0, y = 0, z = 0;

    bool operator==(const Vector3Int&) const = default;
};

struct Quaternion
{
    float x = 0, y = 0, z = 0, w = 1;

    bool operator==(const Quaternion&) const = default;
};

struct Matrix4x4
{
    std::array<std::array<float, 4>, 4> m{}; ///< row, then column

    bool operator==(const Matrix4x4&) const = default;
};

} // namespace brigade
