/*
 * Keeps the parent and child links of the scene tree and converts placements between local and
 * world space. Points, rotations and scales are worked out by recursion up the parents on each
 * call, while the matrix of LocalToWorld is cached behind a stale flag. Changes to a link or a
 * local value end in MarkMoved, which spreads that flag downwards; UpdateWorld clears it from the
 * top down. Links are plain pointers kept in pairs: a child's mParent and its entry in that
 * parent's mChildren must change together.
 */
#include "platform/scene/Transform.h"

#include "platform/scene/Fields.h"
#include "platform/scene/SceneObject.h"
#include "platform/scene/VectorMath.h"

#include <algorithm>
#include <typeinfo>

namespace brigade
{

void Transform::SetParent(Transform* parent, bool worldPositionStays)
{
    // Scripts reach a transform that a RectTransform has replaced until the end of the frame.
    if (Transform& current = Object().GetTransform(); &current != this)
        return current.SetParent(parent, worldPositionStays);

    if (parent && !parent->IsAlive())
        parent = nullptr;
    // A parent from its own subtree would close a loop, and the recursions up and down the tree
    // would never end.
    if (parent == mParent || (parent && (parent == this || parent->IsBelow(*this))))
        return;

    // The world placement has to be read before Link, since it is worked out through the old
    // parent.
    const Vector3 position = Position();
    const Quaternion rotation = Rotation();
    const Vector3 scale = LossyScale();

    // Stores the scene of the old root while the old link still stands. An object that becomes a
    // root then stays in that scene; under a parent the value is not read.
    Object().mScene = Object().SceneId();
    Link(parent);

    if (worldPositionStays)
    {
        SetPosition(position);
        SetRotation(rotation);
        // A world scale of 2 under a parent scaled by 4 becomes a local scale of 0.5.
        SetLocalScale(parent ? Unscale(scale, parent->LossyScale()) : scale);
    }
    Object().UpdateActive();
}

void Transform::Link(Transform* parent)
{
    if (mParent)
        std::erase(mParent->mChildren, this);
    mParent = parent;
    if (parent)
        parent->mChildren.push_back(this);
    MarkMoved();
}

void Transform::MarkMoved()
{
    // A stale transform has only stale ones below it, so the walk can stop here. Repeated moves
    // between two reads of the matrix therefore cost one walk.
    if (std::exchange(mIsWorldStale, true))
        return;
    for (Transform* const child : mChildren)
        child->MarkMoved();
}

const Affine& Transform::UpdateWorld() const
{
    const Affine local = Affine::Of(LocalPosition(), mLocalRotation, mLocalScale);
    // LocalToWorld refreshes the parent first, so the flag below is cleared only under a fresh
    // parent. A derived transform stays stale, and so does all below it; their matrices are worked
    // out on each read.
    mLocalToWorld = mParent ? mParent->LocalToWorld() * local : local;
    // The place of a derived transform may change without its knowing.
    mIsWorldStale = typeid(*this) != typeid(Transform) || (mParent && mParent->mIsWorldStale);
    return mLocalToWorld;
}

void Transform::SetLocalPosition(Vector3 position)
{
    mLocalPosition = position;
    MarkMoved();
}

void Transform::SetLocalRotation(Quaternion rotation)
{
    mLocalRotation = rotation;
    MarkMoved();
}

void Transform::SetLocalScale(Vector3 scale)
{
    mLocalScale = scale;
    MarkMoved();
}

void Transform::TakePlaceOf(Transform& other)
{
    // Must come while the other still has its children. A new transform starts out stale, so its
    // own MarkMoved would stop before reaching them.
    other.MarkMoved();
    // Replacing the entry, rather than erasing and appending, keeps the sibling index.
    if (other.mParent)
        std::replace(other.mParent->mChildren.begin(), other.mParent->mChildren.end(), &other, this);
    mParent = std::exchange(other.mParent, nullptr);
    mChildren = std::exchange(other.mChildren, {});
    for (Transform* const child : mChildren)
        child->mParent = this;
    mLocalRotation = other.mLocalRotation;
    mLocalScale = other.mLocalScale;
    SetLocalPosition(other.mLocalPosition);
}

Transform* Transform::GetChild(int index) const
{
    return index >= 0 && index < ChildCount() ? mChildren[index] : nullptr;
}

int Transform::SiblingIndex() const
{
    if (!mParent)
        return 0;
    const auto& siblings = mParent->mChildren;
    return static_cast<int>(std::find(siblings.begin(), siblings.end(), this) - siblings.begin());
}

void Transform::SetSiblingIndex(int index)
{
    if (!mParent)
        return;
    auto& siblings = mParent->mChildren;
    std::erase(siblings, this);
    // The count is already one lower after the erase, so the upper bound is the end of the list.
    // With three siblings and index 9, two remain and the transform goes in at 2, the last place.
    siblings.insert(siblings.begin() + std::clamp(index, 0, mParent->ChildCount()), this);
}

Transform* Transform::Find(std::string_view path) const
{
    const auto slash = path.find('/');
    const std::string_view name = path.substr(0, slash);
    for (Transform* const child : mChildren)
    {
        if (child->Object().Name() != name)
            continue;
        if (slash == path.npos)
            return child;
        // Siblings may share a name: if the first "Body" has no "Hand", the search for "Body/Hand"
        // goes on to the next "Body".
        if (Transform* const found = child->Find(path.substr(slash + 1)))
            return found;
    }
    return nullptr;
}

Vector3 Transform::LocalEulerAngles() const
{
    return ToEuler(mLocalRotation);
}
void Transform::SetLocalEulerAngles(Vector3 degrees)
{
    SetLocalRotation(FromEuler(degrees));
}

Vector3 Transform::Position() const
{
    return mParent ? mParent->TransformPoint(LocalPosition()) : LocalPosition();
}

void Transform::SetPosition(Vector3 position)
{
    SetLocalPosition(mParent ? mParent->InverseTransformPoint(position) : position);
}

Quaternion Transform::Rotation() const
{
    return mParent ? mParent->Rotation() * mLocalRotation : mLocalRotation;
}

void Transform::SetRotation(Quaternion rotation)
{
    // Cancels the parent's rotation, so that Rotation gives the requested one back. Normalizing
    // matters because Inverse holds for unit quaternions only.
    SetLocalRotation(Normalized(mParent ? Inverse(mParent->Rotation()) * rotation : rotation));
}

Vector3 Transform::EulerAngles() const
{
    return ToEuler(Rotation());
}
void Transform::SetEulerAngles(Vector3 degrees)
{
    SetRotation(FromEuler(degrees));
}

Vector3 Transform::LossyScale() const
{
    return mParent ? Scale(mParent->LossyScale(), mLocalScale) : mLocalScale;
}

Vector3 Transform::TransformPoint(Vector3 point) const
{
    // Scale, then rotation, then offset. With scale 2, a yaw of 90 and position (5, 0, 0), the
    // point (1, 0, 0) becomes (2, 0, 0), then (0, 0, -2), then (5, 0, -2).
    const Vector3 outer = LocalPosition() + mLocalRotation * Scale(mLocalScale, point);
    return mParent ? mParent->TransformPoint(outer) : outer;
}

Vector3 Transform::InverseTransformPoint(Vector3 point) const
{
    const Vector3 outer = mParent ? mParent->InverseTransformPoint(point) : point;
    // Undoes the steps of TransformPoint in reverse order, after the ancestors' steps. An axis
    // scaled by 0 cannot be recovered and gives 0.
    return Unscale(Inverse(mLocalRotation) * (outer - LocalPosition()), mLocalScale);
}

Vector3 Transform::Forward() const
{
    return Rotation() * Vector3{0, 0, 1};
}

bool Transform::IsBelow(const Transform& other) const
{
    for (const Transform* above = mParent; above; above = above->mParent)
        if (above == &other)
            return true;
    return false;
}

void Transform::ResetPlacement()
{
    mLocalPosition = {};
    mLocalRotation = {};
    SetLocalScale({1, 1, 1});
}

void Transform::Describe(Fields& fields)
{
    fields("position", mLocalPosition);
    DescribeTurnAndScale(fields);
}

void Transform::DescribeTurnAndScale(Fields& fields)
{
    Vector3 degrees = LocalEulerAngles();
    fields("rotation", degrees);
    SetLocalEulerAngles(degrees);
    fields("scale", mLocalScale);
}

} // namespace brigade
