#pragma once

#include "platform/scene/SceneObject.h"
#include <string>
#include <utility>

namespace brigade
{

/// An instance from the instance pool, which goes back exactly once: when this is reset, assigned to or destroyed.
class PooledObject
{
public:
    PooledObject() = default;
    /// Takes an instance of a resource; empty, and logged, when there is no such resource.
    explicit PooledObject(int resId, Transform* parent = nullptr);
    /// Takes over an instance that came from the pool.
    explicit PooledObject(SceneObject* instance) : mInstance(instance) {}
    PooledObject(PooledObject&& other) noexcept : mInstance(std::exchange(other.mInstance, nullptr)) {}
    ~PooledObject() { Reset(); }

    PooledObject& operator=(PooledObject other) noexcept
    {
        std::swap(mInstance, other.mInstance);
        return *this;
    }

    /// Returns the instance now.
    void Reset();

    /// Gives the instance up without returning it.
    SceneObject* Release() { return std::exchange(mInstance, nullptr).Get(); }

    /// Null when it is empty, or the scene has destroyed the instance.
    SceneObject* Get() const { return mInstance.Get(); }
    SceneObject* operator->() const { return Get(); }
    SceneObject& operator*() const { return *Get(); }
    explicit operator bool() const { return Get() != nullptr; }

private:
    Handle<SceneObject> mInstance;
};

} // namespace brigade
