/*
 * Gives the properties that clips move a channel each in a flat pose, and writes such poses onto
 * the scene objects. Bind comes first: it records an object's rest state and hands out the channel
 * numbers that index mProperties, mRestPose and every pose, so a pose must be as long as the rest
 * pose. Sample fills a pose from a clip, and Apply combines it with the recorded rest transform,
 * not the current one, so nothing adds up from frame to frame. Release empties the rig, after
 * which older bindings no longer count.
 */
#include "platform/animation/AnimationRig.h"

#include "platform/animation/AnimatedValue.h"
#include "platform/render/Camera.h"
#include "platform/scene/VectorMath.h"
#include "platform/ui/CanvasGroup.h"

#include <algorithm>
#include <optional>

namespace brigade
{
namespace
{

/// The number that a property stands for where it belongs to another component; null when the object lacks that.
float* ComponentField(SceneObject& object, AnimatedProperty property)
{
    if (auto* const group = property == AnimatedProperty::Alpha ? object.GetComponent<CanvasGroup>() : nullptr)
        return &group->alpha;
    if (auto* const camera = property == AnimatedProperty::FieldOfView ? object.GetComponent<Camera>() : nullptr)
        return &camera->fieldOfView;
    if (auto* const keyed = property == AnimatedProperty::Value ? object.GetComponent<AnimatedValue>() : nullptr)
        return &keyed->KeyedValue();
    return nullptr;
}

// Position and rotation rest at 0 and scale at 1, because they are relative to the rest transform.
// The other properties are absolute and start from what the object has now.
float RestValue(SceneObject& object, AnimatedProperty property)
{
    if (const float* const field = ComponentField(object, property))
        return *field;
    if (property == AnimatedProperty::Active)
        return object.ActiveSelf() ? 1 : 0;
    return property >= AnimatedProperty::ScaleX ? 1 : 0;
}

} // namespace

Transform* AnimationRig::Locate(Transform& root, std::string_view path)
{
    Transform* found = path.empty() ? &root : root.Find(path);
    // Searches depth first: a match deep inside the first child wins over one that begins at the
    // second.
    for (int i = 0; !found && i < root.ChildCount(); ++i)
        found = Locate(*root.GetChild(i), path);
    return found;
}

AnimationRig::Binding AnimationRig::Bind(Transform& root, const AnimationClip& clip)
{
    Binding binding;
    // Unbound tracks get an entry too, because Sample pairs channels and tracks by index.
    for (const AnimationClip::Track& track : clip.Tracks())
        binding.push_back(Bind(root, track.path, track.property));
    return binding;
}

int AnimationRig::Bind(Transform& root, std::string_view path, AnimatedProperty property)
{
    const Transform* const transform = Locate(root, path);
    if (!transform)
        return Unbound;

    SceneObject& object = transform->Object();
    // A known object keeps the rest state of its first binding, as it may be in the middle of a
    // movement now.
    auto bone = std::ranges::find(mBones, &object, [](const Bone& known) { return known.object.Get(); });
    if (bone == mBones.end())
    {
        bone = mBones.insert(bone, {object,
                                    transform->LocalPosition(),
                                    transform->LocalRotation(),
                                    transform->LocalScale(),
                                    object.ActiveSelf(),
                                    {}});
        bone->channels.fill(Unbound);
    }

    // Clips that move the same property of an object share its channel, which lets their values be
    // blended number by number.
    int& channel = bone->channels[static_cast<std::size_t>(property)];
    if (channel == Unbound)
    {
        channel = static_cast<int>(mProperties.size());
        mProperties.push_back(property);
        mRestPose.push_back(RestValue(object, property));
    }
    return channel;
}

bool AnimationRig::IsAngle(std::size_t channel) const
{
    return mProperties[channel] >= AnimatedProperty::RotationX && mProperties[channel] <= AnimatedProperty::RotationZ;
}

void AnimationRig::Sample(const AnimationClip& clip, const Binding& binding, float time, std::span<float> pose)
{
    // Channels without a track keep what the pose held before, so the caller must have filled it.
    for (std::size_t i = 0; i < binding.size(); ++i)
        if (binding[i] != Unbound)
            pose[binding[i]] = clip.Tracks()[i].curve.Evaluate(time);
}

void AnimationRig::Apply(std::span<const float> pose)
{
    for (Bone& bone : mBones)
        if (bone.object)
            Apply(bone, pose);

    // Last and by index, since whoever hears of a switch may release this rig.
    for (std::size_t i = 0; i < mBones.size(); ++i)
    {
        Bone& bone = mBones[i];
        const int channel = bone.channels[static_cast<std::size_t>(AnimatedProperty::Active)];
        if (channel == Unbound || !bone.object || (pose[channel] >= 0.5f) == bone.isShown)
            continue;
        // Noted before the call, so that a listener that applies the same pose again does not
        // switch twice.
        bone.isShown = !bone.isShown;
        bone.object->SetActive(bone.isShown);
    }
}

void AnimationRig::Apply(Bone& bone, std::span<const float> pose)
{
    const auto vectorFrom = [&](AnimatedProperty x, float rest) -> std::optional<Vector3>
    {
        // The y and z axes are read from the two slots after x, which relies on the order of
        // AnimatedProperty. Unbound is below every channel, so the maximum equals it just when no
        // axis is bound. With only position.y bound, to a channel that holds 0.1, the offset is
        // (0, 0.1, 0).
        const int* const axes = &bone.channels[static_cast<std::size_t>(x)];
        if (std::max({axes[0], axes[1], axes[2]}) == Unbound)
            return std::nullopt;
        const auto value = [&](int channel) { return channel == Unbound ? rest : pose[channel]; };
        return Vector3{value(axes[0]), value(axes[1]), value(axes[2])};
    };

    Transform& transform = bone.object->GetTransform();
    if (const auto offset = vectorFrom(AnimatedProperty::PositionX, 0))
        transform.SetLocalPosition(bone.restPosition + *offset);
    if (const auto degrees = vectorFrom(AnimatedProperty::RotationX, 0))
        transform.SetLocalRotation(bone.restRotation * FromEuler(*degrees));
    if (const auto scale = vectorFrom(AnimatedProperty::ScaleX, 1))
        transform.SetLocalScale(Scale(bone.restScale, *scale));

    for (const AnimatedProperty property :
         {AnimatedProperty::Alpha, AnimatedProperty::FieldOfView, AnimatedProperty::Value})
        if (const int channel = bone.channels[static_cast<std::size_t>(property)]; channel != Unbound)
            if (float* const field = ComponentField(*bone.object, property))
                *field = pose[channel];
}

void AnimationRig::Release()
{
    // Moved out first, so a listener that hears of a switch finds this rig empty already and
    // cannot disturb the bones being put back.
    AnimationRig released = std::exchange(*this, {});
    released.Apply(released.mRestPose);
}

} // namespace brigade
