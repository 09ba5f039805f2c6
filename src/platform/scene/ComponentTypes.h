#pragma once

#include "core/TypeName.h"
#include "platform/scene/SceneObject.h"

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <typeindex>

namespace brigade
{

/// The registry of component classes by name, for blueprints and scripts. The platform's are built in; every other
/// library registers its own.
class ComponentTypes
{
public:
    /// Registers T under its class name, or under an alias.
    template <class T>
    static void Register(std::string_view name = TypeName<T>())
    {
        const Type type{typeid(T), [] { return std::unique_ptr<Component>(std::make_unique<T>()); }, &Matches<T>};
        All().insert_or_assign(std::string(name), type);
    }

    /// Registers a class that others derive from: objects can be searched for it, but none is created.
    template <class T>
    static void RegisterBase()
    {
        All().insert_or_assign(std::string(TypeName<T>()), Type{typeid(T), nullptr, &Matches<T>});
    }

    /// A new component of that name, not yet on any object; null, with a line in the log, when there is no such class
    /// or it is a base class.
    static std::unique_ptr<Component> Create(std::string_view name);

    /// Whether the component is of the named class or of one derived from it.
    static bool Is(const Component& component, std::string_view name);

    /// A name of the component's own class; empty when that is not registered.
    static std::string_view NameOf(const Component& component);

private:
    struct Type
    {
        std::type_index type;
        std::unique_ptr<Component> (*create)(); ///< null for a base class
        bool (*matches)(const Component&);
    };

    template <class T>
    static bool Matches(const Component& component)
    {
        return dynamic_cast<const T*>(&component) != nullptr;
    }

    using Types = std::map<std::string, Type, std::less<>>;

    /// Defined in platform/BuiltInComponents.cpp, which stands above every room.
    static void RegisterBuiltIns();

    static Types& All();
    static const Type* Find(std::string_view name);
};

} // namespace brigade
