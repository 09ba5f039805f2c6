#pragma once

#include "platform/animation/AnimatedValue.h"
#include "platform/scene/Fields.h"
#include "platform/scene/Transform.h"
#include "platform/scene/VectorMath.h"

namespace brigade
{

/// Turns its object as another one is turned in the world, after each frame's animations.
class RotationConstraint : public Component, public AnimatedValue
{
public:
    Handle<Transform> source;
    float weight = 1; ///< from 0, unturned, to 1

    float& KeyedValue() override { return weight; }

protected:
    void Describe(Fields& fields) override
    {
        fields("source", source);
        fields("weight", weight);
    }

    void LateUpdate() override
    {
        if (source)
            GetTransform().SetRotation(Lerp(Quaternion(), source->Rotation(), weight));
    }
};

} // namespace brigade
