#pragma once

#include "battle/entities/AbstractEventable.h"

#include <cstdint>
#include <vector>

namespace brigade
{

/// What the registry, the physics, the views and the trace know by a guid: battle objects, orders and teams.
class AbstractGuidObject : public AbstractEventable
{
public:
    static constexpr int FirstGuid = 10000;

    /// The next guid to hand out; the engine sets it back when it clears a battle.
    static inline int NextGuid = FirstGuid;

    /// Draws a guid, also for a body that belongs to no battle object.
    static int GetNextGuid() { return NextGuid++; }

    /// 0 until the first ResetGuid; a released object keeps its last one.
    int GetGuid() const { return mGuid; }
    void ResetGuid() { mGuid = GetNextGuid(); }

    /// False from the object's release until its pool hands it out again.
    bool IsAlive() const { return mAlive; }
    /// Counts the object's lives. Guids repeat in the next battle; this number does not.
    uint32_t Life() const { return mLife; }

    /// Whether the object is a T. Costs a dynamic_cast the first time, a bit test from then on.
    template <class T>
    bool Is() const
    {
        static const uint64_t bit = NextClassBit();
        if (mClassesAsked & bit) [[likely]]
            return (mClassesMatched & bit) != 0;

        const bool matches = dynamic_cast<const T*>(this) != nullptr;
        mClassesAsked |= bit;
        mClassesMatched |= matches ? bit : 0;
        return matches;
    }

protected:
    /// The pool hands the object out: restores what Clear leaves alone.
    virtual void BeginLife();
    /// Handles answer null from now on.
    void EndLife() { mAlive = false; }

private:
    friend class BattlePool;

    /// A bit of its own for each of the first 64 classes that are asked for, then 0.
    static uint64_t NextClassBit();

    int mGuid = 0;
    uint32_t mLife = 0;
    bool mAlive = true;
    bool mPooled = false;
    std::vector<AbstractGuidObject*>* mIdleList = nullptr; ///< of its class; null when it came from no pool
    mutable uint64_t mClassesAsked = 0;
    mutable uint64_t mClassesMatched = 0;
};

/// The checked downcast of the battle: the object as a T, or null when it is null or no T.
template <class T>
T* As(AbstractGuidObject* object)
{
    return object && object->Is<T>() ? static_cast<T*>(object) : nullptr;
}

template <class T>
const T* As(const AbstractGuidObject* object)
{
    return object && object->Is<T>() ? static_cast<const T*>(object) : nullptr;
}

} // namespace brigade
