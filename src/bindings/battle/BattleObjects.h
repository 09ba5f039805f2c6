#pragma once

// How scripts hold the battle's objects. They may keep them: one that is gone raises an error when it is used.

#include "battle/engine/BattleGeneration.h"
#include "battle/engine/room/RoomPlayer.h"
#include "battle/entities/ObjectHandle.h"
#include "battle/map/AreaData.h"
#include "battle/properties/PropertyData.h"
#include "battle/properties/PropertyManager.h"
#include "core/OrderedMap.h"
#include "physics/dynamics/IPhysicsComponent.h"
#include "platform/script/ScriptConversion.h"

#include <span>

namespace brigade
{

class AbstractStageMode;
class DataBattleInfoEvent;
class DataFormula;
class Grid;
class ISkill;
class OrderBaseMode;
class OverObserver;

/// Pooled objects: until their release.
template <std::derived_from<AbstractGuidObject> T>
struct ScriptHolder<T>
{
    struct Type : ObjectHandle<T>
    {
        Type(T* object = nullptr) : ObjectHandle<T>(object) {}
        T* operator->() const { return this->Get(); }
    };
};

/// Property sets: until their owner's release.
template <std::derived_from<PropertyData> T>
struct ScriptHolder<T>
{
    struct Type
    {
        Type() = default;
        Type(T* data) : handle(PropertyManager::Instance()->HandleOf(*data)) {}
        T* operator->() const { return static_cast<T*>(PropertyManager::Instance()->Resolve(handle)); }

        PropertyDataHandle handle;
    };
};

/// One of a set's groups: as long as the set.
template <>
struct ScriptHolder<PropertyGroup>
{
    struct Type
    {
        Type() = default;
        Type(PropertyGroup* group) : set(&group->GetPropertyData()), group(group) {}
        PropertyGroup* operator->() const { return set.operator->() ? group : nullptr; }

        ScriptHolder<PropertyData>::Type set;
        PropertyGroup* group = nullptr;
    };
};

/// Bodies and room members are shared with the script; a destroyed body is gone all the same.
template <class T>
requires std::derived_from<T, IPhysicsComponent> || std::same_as<T, RoomPlayer>
struct ScriptHolder<T>
{
    struct Type
    {
        Type() = default;
        Type(T* object) : shared(std::static_pointer_cast<T>(object->weak_from_this().lock())) {}

        T* operator->() const
        {
            if constexpr (std::derived_from<T, IPhysicsComponent>)
                return shared && !shared->IsDestroyed() ? shared.get() : nullptr;
            else
                return shared.get();
        }

        std::shared_ptr<T> shared;
    };
};

/// What belongs to one battle and has no pool.
template <class T>
concept BattlePart = std::derived_from<T, AbstractStageMode> || std::derived_from<T, OrderBaseMode> ||
    std::derived_from<T, DataFormula> || std::same_as<T, OverObserver> || std::same_as<T, DataBattleInfoEvent> ||
    std::same_as<T, AreaData> || std::same_as<T, Grid>;

/// The stage mode outlasts its battle, until the next one replaces it.
bool IsCurrentStageMode(const AbstractStageMode* mode);

/// Until the battle is cleared.
template <BattlePart T>
struct ScriptHolder<T>
{
    struct Type
    {
        Type(T* part = nullptr) : object(part) {}

        T* operator->() const
        {
            if constexpr (std::derived_from<T, AbstractStageMode>)
            {
                if (!IsCurrentStageMode(object))
                    return nullptr;
            }
            return generation == BattleGeneration::Current ? object : nullptr;
        }

        T* object;
        uint64_t generation = BattleGeneration::Current;
    };
};

/// The same for event areas, which scripts may also make and then share.
template <>
struct ScriptHolder<AreaData>
{
    struct Type
    {
        Type() = default;
        Type(AreaData* area) : shared(area->shared_from_this()) {}
        AreaData* operator->() const { return generation == BattleGeneration::Current ? shared.get() : nullptr; }

        std::shared_ptr<AreaData> shared;
        uint64_t generation = BattleGeneration::Current;
    };
};

template <class T>
concept BattleObject =
    std::derived_from<T, AbstractGuidObject> || std::derived_from<T, PropertyData> || std::same_as<T, PropertyGroup> ||
    std::derived_from<T, IPhysicsComponent> || std::same_as<T, RoomPlayer> || BattlePart<T>;

/// The battle's functions rely on their arguments, so nil and objects that are gone are refused. A parameter that may
/// be nil is a std::optional.
template <BattleObject T>
struct ScriptConversion<T*>
{
    static const char* Name() { return ScriptClassOf<T>.Name(); }

    static void Push(lua_State* lua, const T* constant)
    {
        if (T* const object = const_cast<T*>(constant))
            ScriptLink<T, typename ScriptHolder<T>::Type>::Push(lua, object, object);
        else
            lua_pushnil(lua);
    }

    static bool Is(lua_State* lua, int index) { return Get(lua, index) != nullptr; }
    static T* Get(lua_State* lua, int index) { return ScriptBox::Find<T>(lua, index); }
};

/// Skills and buffs are the scripts' own tables.
template <>
struct ScriptConversion<ISkill*>
{
    static void Push(lua_State* lua, const ISkill* skill);
};

template <>
struct ScriptConversion<IState*>
{
    static void Push(lua_State* lua, const IState* state);
};

/// Spans are lists like vectors; as a parameter, the copy lasts for the call.
template <class T>
struct ScriptConversion<std::span<T>> : ScriptConversion<std::vector<std::remove_const_t<T>>>
{
    static void Push(lua_State* lua, std::span<T> values)
    {
        ScriptConversion<std::vector<std::remove_const_t<T>>>::Push(lua, {values.begin(), values.end()});
    }
};

template <class Key, class T>
struct ScriptConversion<OrderedMap<Key, T>>
{
    static void Push(lua_State* lua, const OrderedMap<Key, T>& values)
    {
        lua_newtable(lua);
        for (const auto& [key, value] : values)
        {
            ScriptConversion<Key>::Push(lua, key);
            ScriptConversion<T>::Push(lua, value);
            lua_rawset(lua, -3);
        }
    }
};

} // namespace brigade
