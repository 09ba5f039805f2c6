#pragma once

#include <algorithm>
#include <cassert>
#include <concepts>
#include <string>
#include <vector>

namespace brigade
{

/// A type-erased object pool.
class IClassPool
{
public:
    virtual ~IClassPool() = default;

    /// Takes an object back whose exact type is the pool's.
    virtual void PutObject(void* object) = 0;

    /// How many objects the pool has created.
    virtual int GetCountAll() const = 0;

    /// The counts as a text; empty when no object is out.
    virtual std::string ToString() const = 0;
};

/// What a pooled class derives from when it must reset itself on its way back to the pool.
class IClassPoolImpl
{
public:
    virtual ~IClassPoolImpl() = default;

    virtual void Clear() = 0;
};

/// An object pool of one type. Whoever takes an object owns it until it is put back, exactly once.
template <class T>
class ClassPool final : public IClassPool
{
public:
    ClassPool() = default;
    ClassPool(const ClassPool&) = delete;
    ClassPool& operator=(const ClassPool&) = delete;

    ~ClassPool() override
    {
        for (T* const object : mStack)
            delete object;
    }

    /// The object put back last, or a new one when none is idle.
    T* Get()
    {
        if (!mStack.empty())
        {
            T* const object = mStack.back();
            mStack.pop_back();
            return object;
        }
        ++mCountAll;
        return new T();
    }

    /// Resets the object (its own Clear, or the emptying of a container) and keeps it; null is ignored. Anything else
    /// comes back as it was left: its taker resets it first.
    void Put(T* object)
    {
        if (!object)
            return;
        assert(std::find(mStack.begin(), mStack.end(), object) == mStack.end() && "put back twice");

        if constexpr (std::derived_from<T, IClassPoolImpl>)
            object->Clear();
        else if constexpr (requires { object->clear(); })
            object->clear();
        mStack.push_back(object);
    }

    void PutObject(void* object) override { Put(static_cast<T*>(object)); }
    int GetCountAll() const override { return mCountAll; }

    /// How many objects lie idle in the pool.
    int CountInactive() const { return static_cast<int>(mStack.size()); }

    /// How many objects are out; less than 0 when objects from elsewhere were put in.
    int CountActive() const { return mCountAll - CountInactive(); }

    std::string ToString() const override
    {
        if (CountActive() == 0)
            return {};
        return "countActive:" + std::to_string(CountActive()) + "   countInactive:" + std::to_string(CountInactive());
    }

private:
    std::vector<T*> mStack; ///< the idle objects, which belong to the pool
    int mCountAll = 0;
};

} // namespace brigade
