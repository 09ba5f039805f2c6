#pragma once

#include "platform/scene/VectorMath.h"

#include <algorithm>
#include <vector>

namespace brigade
{

/// How the editor changes the vertices of a polygon on the floor.
class OutlineEditing
{
public:
    /// One unit along X and Z beyond the last vertex.
    static void Append(std::vector<Vector3>& outline)
    {
        outline.push_back((outline.empty() ? Vector3() : outline.back()) + Vector3{1, 0, 1});
    }

    /// An index beyond the last vertex removes the last.
    static void Remove(std::vector<Vector3>& outline, int index)
    {
        if (index >= 0 && !outline.empty())
            outline.erase(outline.begin() + std::min<ptrdiff_t>(index, std::ssize(outline) - 1));
    }

    /// Ignores a vertex that does not exist.
    static void Set(std::vector<Vector3>& outline, int index, Vector3 position)
    {
        if (index >= 0 && index < std::ssize(outline))
            outline[index] = position;
    }
};

} // namespace brigade
