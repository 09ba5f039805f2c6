#pragma once

#include "platform/scene/Handle.h"
#include "platform/script/ScriptClass.h"

#include <concepts>
#include <memory>
#include <new>
#include <type_traits>
#include <utility>

namespace brigade
{

/// How a script holds an object that it was given by pointer, so that it never dangles. Only classes with a
/// ScriptHolder can be passed by pointer; others are passed as copies or in a std::shared_ptr.
template <class T>
struct ScriptHolder;

/// Scripts reach a scene object until the end of its last callbacks, in which they clean up after it.
template <std::derived_from<EngineObject> T>
struct ScriptHolder<T>
{
    struct Type : Handle<T>
    {
        using Handle<T>::Handle;
        T* operator->() const { return this->GetUntilFreed(); }
    };
};

template <class T>
concept ScriptManager = !std::derived_from<T, EngineObject> && std::same_as<decltype(T::Instance()), T*>;

/// Managers live as long as the process.
template <ScriptManager T>
struct ScriptHolder<T>
{
    using Type = T*;
};

template <class T>
concept ScriptHeld = std::default_initializable<typename ScriptHolder<T>::Type>;

/// Whether a T needs a __gc metamethod. Numbers and vectors are cheap because they do not.
template <class T>
inline constexpr bool ScriptMustRelease = ScriptHeld<T> || !std::is_trivially_destructible_v<T>;

/// The userdata of a C++ object: a copy of it, or a reference that knows whether it still lives.
class ScriptBox
{
public:
    virtual ~ScriptBox() = default;
    ScriptBox(const ScriptBox&) = delete;
    ScriptBox& operator=(const ScriptBox&) = delete;

    /// The box at a stack index; null for any other value.
    static ScriptBox* At(lua_State* lua, int index);

    /// The object as one of the given class; null when it is no such object, or is gone.
    void* As(const ScriptClass& wanted) const;

    /// The living T at a stack index; null when there is none.
    template <class T>
    static T* Find(lua_State* lua, int index)
    {
        const ScriptBox* const box = At(lua, index);
        return box ? static_cast<T*>(box->As(ScriptClassOf<T>)) : nullptr;
    }

    /// Shared ownership of the object; null when it is not held by a shared pointer.
    virtual std::shared_ptr<void> Share() const { return nullptr; }

    const ScriptClass& Class() const { return mClass; }

    /// The object as one of its class; null when it is gone.
    virtual void* Object() const = 0;

    /// Pushes a new box.
    template <class Box, class Content>
    static void Push(lua_State* lua, const ScriptClass& type, Content&& content)
    {
        static_assert(alignof(Box) <= alignof(void*), "scripts' memory is aligned for pointers only");
        type.PushMetatable(lua);
        new (lua_newuserdatauv(lua, sizeof(Box), 0)) Box(type, std::forward<Content>(content));
        lua_insert(lua, -2);
        lua_setmetatable(lua, -2);
    }

    /// Pushes the cached box of this object, if there is one: an object must keep its identity as a table key.
    static bool PushCached(lua_State* lua, const ScriptClass& type, const void* object);

    /// Adds the box on top of the stack to that cache.
    static void AddToCache(lua_State* lua, const void* object);

    /// Marks the metatable on top of the stack as one of boxes. `mustRelease`: their destructors must run.
    static void Mark(lua_State* lua, bool mustRelease);

protected:
    explicit ScriptBox(const ScriptClass& type) : mClass(type) {}

private:
    const ScriptClass& mClass;
};

/// A copy that belongs to the script.
template <class T>
class ScriptCopy final : public ScriptBox
{
public:
    ScriptCopy(const ScriptClass& type, T value) : ScriptBox(type), mValue(std::move(value)) {}

    void* Object() const override { return &mValue; }

private:
    mutable T mValue;
};

/// A non-owning or shared reference.
template <class T, class Holder>
class ScriptLink final : public ScriptBox
{
public:
    ScriptLink(const ScriptClass& type, Holder holder) : ScriptBox(type), mHolder(std::move(holder)) {}

    void* Object() const override
    {
        T* const object = std::to_address(mHolder);
        return object ? Class().Down(object, ScriptClassOf<T>) : nullptr;
    }

    std::shared_ptr<void> Share() const override
    {
        if constexpr (std::same_as<Holder, std::shared_ptr<T>>)
            return mHolder;
        else
            return nullptr;
    }

    /// Pushes a reference to an object, as its most derived class that scripts know.
    static void Push(lua_State* lua, T* object, Holder holder)
    {
        const ScriptClass* type = &ScriptClassOf<T>;
        if constexpr (std::is_polymorphic_v<T>)
            type = &type->Nearest(object, typeid(*object));

        void* const known = type->Down(object, ScriptClassOf<T>);
        if (PushCached(lua, *type, known))
            return;
        ScriptBox::Push<ScriptLink>(lua, *type, std::move(holder));
        AddToCache(lua, known);
    }

private:
    Holder mHolder;
};

} // namespace brigade
