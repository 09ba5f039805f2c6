#pragma once

#include "platform/scene/Component.h"
#include "platform/scene/VectorMath.h"

#include <vector>

namespace brigade
{

/// A dashed line on the floor from the local chef to a battle object. It rebuilds the mesh of its first child every
/// frame, in world coordinates.
class TutorialLine : public Component
{
public:
    float length = 0.5f; ///< the size and spacing of the dashes

    void SetTarget(int guid) { mTarget = guid; }
    /// Lays the dashes between two places.
    void Draw(Vector3 start, Vector3 end);

protected:
    void Describe(Fields& fields) override;
    void Update() override;

private:
    void AddToMesh(Vector3 pathPoint, Vector3 direction);
    void ApplyMesh();

    int mTarget = 0;
    std::vector<Vector3> mVertices;
    std::vector<Vector2> mUvs;
    std::vector<int> mIndices;
};

} // namespace brigade
