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
    static T* Instance()
    {
        T* const instance = sInstance.load(std::memory_order_acquire);
        return instance ? instance : Create();
    }

    /// Forgets the one T for good: Instance answers null from then on, and no new T is created.
    static void Destroy()
    {
        Create();
        sInstance = nullptr;
    }

    /// Set by the manager at the end of its initialisation, and reset in its Clear.
    bool IsInit = false;

private:
    /// Creates the T unless there was one already, and answers what there is now.
    static T* Create()
    {
        // Never freed: callers may still run inside a manager that is being forgotten, and others use managers until
        // the very end of the process.
        static T* const owned = []
        {
            T* const created = new T;
            sInstance = created;
            return created;
        }();
        static_cast<void>(owned);
        return sInstance;
    }

    static inline std::atomic<T*> sInstance = nullptr;
};

} // namespace brigade
