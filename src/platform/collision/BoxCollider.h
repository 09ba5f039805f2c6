#pragma once

#include "platform/collision/Collider.h"

namespace brigade
{

/// A box that turns and scales with its object.
class BoxCollider : public Collider
{
public:
    Vector3 size{1, 1, 1};

    ColliderShape WorldShape() const override;

protected:
    void Describe(Fields& fields) override;
};

} // namespace brigade
