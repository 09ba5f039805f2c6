#pragma once

namespace brigade
{

class BoxCollider;
class SceneObject;

/// Gives the node of a station or a wall a box that stops the predicted chef, or resizes the one that it has. The size
/// is that of its map record, in tenths.
BoxCollider& FitMapCollider(SceneObject& node, int x, int y, int z);

} // namespace brigade
