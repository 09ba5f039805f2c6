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

/// How a script holds an object that it was given by pointer, so that it may keep it for as long as it likes. Only
/// classes with a ScriptHolder can be given by pointer; others travel as copies or in a std::shared_ptr.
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

/// Whether there is something to clean up when a script drops a T. Numbers and vectors are cheap because there is not.
template <class T>
inline constexpr bool ScriptMustRelease = ScriptHeld<T> || !std::is_trivially_destructible_v<T>;

/// A C++ object in the hands of a script: itself, or something that leads to it and knows whether it still lives.
class ScriptBox
{
public:
    virtual ~ScriptBox() = default;
    ScriptBox(const ScriptBox&) = delete;
    ScriptBox& operator=(const ScriptBox&) = delete;

    /// The box at a place of the stack; null when something else is there.
    static ScriptBox* At(lua_State* lua, int index);

    /// The object as one of the given class; null when it is no such object, or is gone.
    void* As(const ScriptClass& wanted) const;

    /// The living T whose box is at a place of the stack; null when there is none.
    template <class T>
    static T* Find(lua_State* lua, int index)
    {
        const ScriptBox* const box = At(lua, index);
        return box ? static_cast<T*>(box->As(ScriptClassOf<T>)) : nullptr;
    }

    /// The object, for as long as the result is kept; null when nobody shares it.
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

    /// Pushes the box that already leads to this object, if there is one: the same object must be the same key of a
    /// table.
    static bool PushKnown(lua_State* lua, const ScriptClass& type, const void* object);

    /// Lets PushKnown find the box on top of the stack.
    static void Remember(lua_State* lua, const void* object);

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

/// A way to an object that belongs to others.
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

    /// Pushes the way to an object, as one of the closest class that scripts know.
    static void Push(lua_State* lua, T* object, Holder holder)
    {
        const ScriptClass* type = &ScriptClassOf<T>;
        if constexpr (std::is_polymorphic_v<T>)
            type = &type->Nearest(object, typeid(*object));

        void* const known = type->Down(object, ScriptClassOf<T>);
        if (PushKnown(lua, *type, known))
            return;
        ScriptBox::Push<ScriptLink>(lua, *type, std::move(holder));
        Remember(lua, known);
    }

private:
    Holder mHolder;
};

} // namespace brigade
