#pragma once

#include <atomic>

namespace brigade
{

/// What every manager can do: reset its own state.
class IClear
{
public:
    virtual ~IClear() = default;

    virtual void Clear() = 0;
};

/// Base of the managers that are plain objects: `class Foo : public Singleton<Foo>`.
template <class T>
class Singleton : public IClear
{
public:
    /// The one T, created on first use; null once it has been destroyed.
    static T* Instance() { return Store().instance.load(std::memory_order_acquire); }

    /// Forgets the one T for good: Instance answers null from then on, and no new T is created.
    static void Destroy() { Store().instance = nullptr; }

    /// The manager's own mark: set at the end of its initialisation, taken back in its Clear.
    bool IsInit = false;

private:
    struct Holder
    {
        // Never freed: callers may still run inside a manager that is being forgotten, and others use managers until
        // the very end of the process.
        T* const owned = new T;
        std::atomic<T*> instance = owned;
    };

    static Holder& Store()
    {
        static Holder& holder = *new Holder;
        return holder;
    }
};

} // namespace brigade
