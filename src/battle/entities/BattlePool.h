#pragma once

#include "battle/entities/AbstractGuidObject.h"

#include <concepts>
#include <memory>

namespace brigade
{

/// Owns the memory of all guid objects, with a list of idle ones for each class. An object is never freed, and never
/// handed out again in the step that released it: a stale pointer finds a cleared object of the same class.
class BattlePool
{
public:
    /// An idle T, or a new one. Its factory resets it next.
    template <std::derived_from<AbstractGuidObject> T>
    static T* Get()
    {
        static IdleList& idle = NewIdleList();
        if (idle.empty())
            Adopt(std::make_unique<T>(), idle);
        return static_cast<T*>(Take(idle));
    }

    /// Ends the object's life and clears it, which is traced. Null and an object that is back already are ignored.
    /// The registry does this for the objects that it lists.
    static void Put(AbstractGuidObject* object);

    /// Makes the objects that were put back available again. Only between steps.
    static void Recycle();

private:
    using IdleList = std::vector<AbstractGuidObject*>;

    static IdleList& NewIdleList();
    static void Adopt(std::unique_ptr<AbstractGuidObject> object, IdleList& idle);
    static AbstractGuidObject* Take(IdleList& idle);
};

} // namespace brigade
