#pragma once

#include "platform/animation/AnimationEventHandler.h"
#include "platform/scene/SceneObject.h"
#include "platform/scene/Transform.h"
#include <array>
#include <functional>

namespace brigade
{

/// The body parts of a model.
enum class BodyPos : int
{
    Head,
    Spine,
    Chest,
    Body,
    LeftHand,
    RightHand,
    Foot,
    Weapon,
    FirePos,
    Pivot,
    Custom01,
    Custom02,
    Custom03,
    Custom04,
    Custom05,
    Custom06,
    Custom07,
    Custom08,
    Custom09,
    Custom10,
    None
};

/// Keeps references to a model's body parts, and passes on two events of its animations.
class CustomBindPos : public Component, public AnimationEventHandler
{
public:
    Handle<Transform> head, spine, chest, body, leftHand, rightHand, foot, weapon, firePos, pivot;
    std::array<Handle<Transform>, 10> custom; ///< "custom01" to "custom10" in a blueprint
    std::function<void()> onAnimShoot;        ///< called once, then forgotten
    std::function<void()> onAnimReload;

    /// The part's transform, else the model's own. The head resolves to the body.
    Transform& calc_pos(BodyPos position) const;
    void AttrShoot();
    void AttrReload();
    void OnAnimationEvent(const AnimationEvent& event) override;

protected:
    void Describe(Fields& fields) override;

private:
    Transform* Find(BodyPos position) const;
};

} // namespace brigade
