#pragma once

#include "platform/scene/Affine.h"
#include "platform/scene/Component.h"

#include <string_view>
#include <vector>

namespace brigade
{

/// Where a scene object is, and what is above and below it. Local values are seen from the parent.
class Transform : public Component
{
public:
    /// Null at the top of a scene.
    Transform* Parent() const { return mParent; }

    /// Moves the object below another, or to the top. It stays where it is in the world, or keeps its local placement.
    /// An object that is destroyed, or that hangs below this one, is no parent.
    void SetParent(Transform* parent, bool worldPositionStays = true);

    int ChildCount() const { return static_cast<int>(mChildren.size()); }

    /// The child at that place; null beyond the last.
    Transform* GetChild(int index) const;

    /// Its own place among the children of its parent; 0 at the top.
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

    /// Degrees about z, then x, then y, each from 0 up to 360.
    Vector3 LocalEulerAngles() const;
    void SetLocalEulerAngles(Vector3 degrees);

    Vector3 Position() const;
    void SetPosition(Vector3 position);
    Quaternion Rotation() const;
    void SetRotation(Quaternion rotation);
    Vector3 EulerAngles() const;
    void SetEulerAngles(Vector3 degrees);

    /// The product of its own scale and those above; exact where no scale is turned against another.
    Vector3 LossyScale() const;

    /// A point of its own space in the world, and back.
    Vector3 TransformPoint(Vector3 point) const;
    Vector3 InverseTransformPoint(Vector3 point) const;

    /// Its own space in the world. Worked out only after it, or something above it, has moved.
    const Affine& LocalToWorld() const { return mIsWorldStale ? UpdateWorld() : mLocalToWorld; }

    /// Its +Z in the world.
    Vector3 Forward() const;

    bool IsBelow(const Transform& other) const;

    /// Gives it the placement of a new object, below the same parent.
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

    /// Takes over the place of another transform in the tree, with its children.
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
