#pragma once

#include "platform/animation/AnimationClip.h"
#include "platform/scene/SceneObject.h"
#include "platform/scene/Transform.h"

#include <array>
#include <span>
#include <string_view>
#include <vector>

namespace brigade
{

/// The objects of one model that clips move, with their rest pose. A pose is one number for each channel, and a channel
/// is one property of one of those objects.
class AnimationRig
{
public:
    /// For each track of a clip its channel, or Unbound where the model has no such object.
    using Binding = std::vector<int>;
    static constexpr int Unbound = -1;

    /// The object at a path, which may begin at any depth below `root`: "Head" finds "Body/Head". Null when none is.
    static Transform* Locate(Transform& root, std::string_view path);

    /// Finds the objects of a clip's tracks. One that is new to the rig is taken to be at rest.
    Binding Bind(Transform& root, const AnimationClip& clip);
    int Bind(Transform& root, std::string_view path, AnimatedProperty property);

    const std::vector<float>& RestPose() const { return mRestPose; }
    bool IsAngle(std::size_t channel) const;

    /// Writes a clip's values at a second into those channels of a pose that it has.
    static void Sample(const AnimationClip& clip, const Binding& binding, float time, std::span<float> pose);

    /// Puts the objects into a pose. What no track has is left to others, and so is a switch until the pose changes it.
    void Apply(std::span<const float> pose);

    /// Puts the objects back to rest and forgets them.
    void Release();

private:
    static constexpr std::size_t PropertyCount = static_cast<std::size_t>(AnimatedProperty::Value) + 1;

    struct Bone
    {
        Handle<SceneObject> object;
        Vector3 restPosition;
        Quaternion restRotation;
        Vector3 restScale;
        bool isShown; ///< what the last pose said
        std::array<int, PropertyCount> channels;
    };

    void Apply(Bone& bone, std::span<const float> pose);

    std::vector<Bone> mBones;
    std::vector<AnimatedProperty> mProperties; ///< by channel
    std::vector<float> mRestPose;
};

} // namespace brigade
