#pragma once

#include "platform/scene/Affine.h"
#include "platform/scene/Component.h"

#include <string_view>
#include <vector>

namespace brigade
{

/// A scene object's position, rotation and scale, and its place in the hierarchy. Local values are relative to the
/// parent.
class Transform : public Component
{
public:
    /// Null for a root.
    Transform* Parent() const { return mParent; }

    /// Reparents the object; null makes it a root. It keeps its world or its local placement. A destroyed parent counts
    /// as null; a descendant is refused.
    void SetParent(Transform* parent, bool worldPositionStays = true);

    int ChildCount() const { return static_cast<int>(mChildren.size()); }

    /// The child at an index; null when out of range.
    Transform* GetChild(int index) const;

    /// Its index among its siblings; 0 for a root.
    int SiblingIndex() const;

    /// Moves it among its siblings; an index beyond them means the first or the last place.
    void SetSiblingIndex(int index);
    void SetAsLastSibling() { SetSiblingIndex(mParent ? mParent->ChildCount() : 0); }

    /// The descendant at a path of names such as "Body/Hand"; null when there is none.
    Transform* Find(std::string_view path) const;

    virtual Vector3 LocalPosition() const { return mLocalPosition; }
    virtual void SetLocalPosition(Vector3 position);
    Quaternion LocalRotation() const { return mLocalRotation; }
    void SetLocalRotation(Quaternion rotation);
    Vector3 LocalScale() const { return mLocalScale; }
    void SetLocalScale(Vector3 scale);

    /// Euler angles in degrees, applied about z, then x, then y, each in [0, 360).
    Vector3 LocalEulerAngles() const;
    void SetLocalEulerAngles(Vector3 degrees);

    Vector3 Position() const;
    void SetPosition(Vector3 position);
    Quaternion Rotation() const;
    void SetRotation(Quaternion rotation);
    Vector3 EulerAngles() const;
    void SetEulerAngles(Vector3 degrees);

    /// The world scale; exact unless a rotation lies between non-uniform scales.
    Vector3 LossyScale() const;

    /// From local space to world space, and back.
    Vector3 TransformPoint(Vector3 point) const;
    Vector3 InverseTransformPoint(Vector3 point) const;

    /// Its own space in the world. Worked out only after it, or something above it, has moved.
    const Affine& LocalToWorld() const { return mIsWorldStale ? UpdateWorld() : mLocalToWorld; }

    /// Its +Z in the world.
    Vector3 Forward() const;

    bool IsBelow(const Transform& other) const;

    /// Resets the local position, rotation and scale.
    virtual void ResetPlacement();

protected:
    void Describe(Fields& fields) override;
    void DescribeTurnAndScale(Fields& fields);

private:
    friend class SceneManager;
    friend class SceneObject;

    void Link(Transform* parent);
    void MarkMoved();
    const Affine& UpdateWorld() const;

    /// Takes another transform's place in the hierarchy, with its children.
    void TakePlaceOf(Transform& other);

    Transform* mParent = nullptr;
    std::vector<Transform*> mChildren;
    Vector3 mLocalPosition;
    Quaternion mLocalRotation;
    Vector3 mLocalScale{1, 1, 1};
    mutable bool mIsWorldStale = true; ///< and then so are all below it
    mutable Affine mLocalToWorld;
};

} // namespace brigade
