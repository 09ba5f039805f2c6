#pragma once

#include "battle/entities/AbstractGuidObject.h"

namespace brigade
{

/// A non-owning reference to one life of a pooled object, for whoever keeps it beyond a step or a battle.
template <class T>
class ObjectHandle
{
public:
    ObjectHandle() = default;
    explicit ObjectHandle(T* object) : mObject(object), mLife(object ? object->AbstractGuidObject::Life() : 0) {}

    /// The object; null once it has been released, also when its memory serves another one.
    T* Get() const
    {
        return mObject && mObject->IsAlive() && mObject->AbstractGuidObject::Life() == mLife ? mObject : nullptr;
    }
    explicit operator bool() const { return Get() != nullptr; }

    bool operator==(const ObjectHandle&) const = default;

private:
    T* mObject = nullptr;
    uint32_t mLife = 0;
};

} // namespace brigade
