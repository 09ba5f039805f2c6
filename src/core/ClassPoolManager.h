#pragma once

#include "core/ClassPool.h"
#include "core/Singleton.h"

#include <memory>
#include <type_traits>
#include <typeindex>
#include <unordered_map>

namespace brigade
{

template <class T>
struct PutBack;

/// A move-only handle that returns its object to the pool.
template <class T>
using Pooled = std::unique_ptr<T, PutBack<T>>;

/// One pool for each type, so that code which runs all the time allocates nothing once it is warm. Main thread only.
class ClassPoolManager : public Singleton<ClassPoolManager>
{
public:
    /// Takes a T from its pool; a container comes back empty.
    template <class T>
    static T* Get()
    {
        return Pool<T>().Get();
    }

    /// Takes a T that goes back by itself.
    template <class T>
    static Pooled<T> Take()
    {
        return Pooled<T>(Get<T>());
    }

    /// Puts an object back into the pool of T, the type named in the call, not that of the object.
    template <class T>
    static void Put(T* object)
    {
        Pool<T>().Put(object);
    }

    /// Puts an object back into the pool of its own exact type; it is deleted when there is no such pool.
    template <class T>
    static void PutExact(T* object)
    {
        static_assert(std::has_virtual_destructor_v<T>, "the exact type is only known of polymorphic objects");
        if (!object)
            return;
        auto& pools = Instance()->mObjectPools;
        if (const auto found = pools.find(typeid(*object)); found != pools.end())
            found->second.pool->PutObject(dynamic_cast<void*>(object));
        else
            delete object;
    }

    /// The pool of T, created when it is first asked for.
    template <class T>
    static ClassPool<T>& Pool()
    {
        if (!sPool<T>) [[unlikely]]
        {
            auto pool = std::make_unique<ClassPool<T>>();
            sPool<T> = pool.get();
            Instance()->mObjectPools[typeid(T)] = {std::move(pool), [] { sPool<T> = nullptr; }};
        }
        return *sPool<T>;
    }

    /// Drops every pool with its idle objects. Objects that are out may still be put back, into new pools.
    void Clear() override
    {
        for (const auto& [type, entry] : mObjectPools)
            entry.forget();
        // Moved out first: a pooled object may put others back when it is deleted.
        const auto dropped = std::move(mObjectPools);
        mObjectPools.clear();
    }

private:
    struct Entry
    {
        std::unique_ptr<IClassPool> pool;
        void (*forget)();
    };

    /// Caches the map look-up for the hot path.
    template <class T>
    static inline ClassPool<T>* sPool = nullptr;

    std::unordered_map<std::type_index, Entry> mObjectPools;
};

template <class T>
struct PutBack
{
    void operator()(T* object) const { ClassPoolManager::Put(object); }
};

} // namespace brigade
