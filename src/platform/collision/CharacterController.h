#pragma once

#include "platform/collision/Collider.h"
#include "platform/scene/ContactHandler.h"

#include <vector>

namespace brigade
{

/// An upright capsule that slides along other colliders; it neither turns nor scales with its object. Capsules are
/// what moves in this physics: at each fixed step, the ContactHandlers of both sides hear of what a capsule touches.
class CharacterController : public Collider
{
public:
    float radius = 0.5f;
    float height = 2;        ///< with both caps
    float skinWidth = 0.01f; ///< the distance that it keeps

    /// Moves the object as far as the solid colliders let it. A level move stays level, and a capsule that already
    /// overlaps something may leave it but gets no deeper.
    void Move(Vector3 motion);

    ColliderShape WorldShape() const override;

protected:
    void Describe(Fields& fields) override;
    void FixedUpdate() override;
    void OnDisable() override;

private:
    struct Touch
    {
        Collision collision;
        bool isTrigger;
    };

    enum class Phase
    {
        Enter,
        Stay,
        Exit
    };

    void Report(const Touch& touch, Phase phase);

    std::vector<ColliderShape> mObstacles; ///< of the current move; a member for the sake of its memory
    std::vector<Touch> mTouches;           ///< those that have been entered and not yet left
    std::vector<Touch> mFound;             ///< those of the current step
};

} // namespace brigade
