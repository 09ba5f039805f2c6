#pragma once

#include "platform/scene/EngineObject.h"

#include <concepts>
#include <cstddef>
#include <memory>

namespace brigade
{

[[noreturn]] void RefuseDeadHandle();

/// A weak reference to a scene object or component: null once that has been destroyed.
template <class T>
class Handle
{
public:
    Handle() = default;
    Handle(std::nullptr_t) {}
    Handle(T* object) : mObject(object), mLife(object ? object->mLife : nullptr) {}
    Handle(T& object) : Handle(&object) {}

    template <std::derived_from<T> Derived>
    Handle(const Handle<Derived>& other) : Handle(static_cast<T*>(other.Get()))
    {
    }

    /// The object, or null when there is none or it has been destroyed.
    T* Get() const { return mLife && *mLife == EngineObject::Life::Alive ? mObject : nullptr; }

    /// The object until it is freed, which is after its final callbacks.
    T* GetUntilFreed() const { return mLife && *mLife != EngineObject::Life::Gone ? mObject : nullptr; }

    /// Both throw std::logic_error without an object: scripts can destroy what a caller relies on.
    T* operator->() const { return &**this; }
    T& operator*() const
    {
        if (!Get())
            RefuseDeadHandle();
        return *mObject;
    }

    explicit operator bool() const { return Get() != nullptr; }

    friend bool operator==(const Handle& left, const Handle& right) { return left.Get() == right.Get(); }

private:
    T* mObject = nullptr;
    std::shared_ptr<const EngineObject::Life> mLife;
};

} // namespace brigade
