#pragma once

#include "platform/animation/AnimationEventHandler.h"
#include "platform/scene/SceneObject.h"

#include <memory>
#include <vector>

namespace brigade
{

class Material;

/// Turns groups of scene objects to stone when a script or the animation event "EnableStoneGroup" asks.
class StoneEventUtil final : public Component, public AnimationEventHandler
{
public:
    struct StoneGroup
    {
        std::vector<Handle<SceneObject>> StoneObjects;

        void Describe(Fields& fields);
    };

    std::vector<StoneGroup> StoneGroups;
    std::shared_ptr<Material> StoneMaterial;

    /// Groups count from 1; any other index is ignored.
    void EnableStoneGroup(int index);
    void OnAnimationEvent(const AnimationEvent& event) override;

protected:
    void Describe(Fields& fields) override;
    void Start() override;
};

} // namespace brigade
