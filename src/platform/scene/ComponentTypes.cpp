/*
 * Keeps component classes in one shared map by name, and creates, tests and names components
 * through its entries. Create, Is and NameOf call Find first, because the first search registers
 * the built-in classes.
 */
#include "platform/scene/ComponentTypes.h"

#include "core/Console.h"

namespace brigade
{

ComponentTypes::Types& ComponentTypes::All()
{
    // Never freed, like the scene itself.
    static Types& types = *new Types;
    return types;
}

const ComponentTypes::Type* ComponentTypes::Find(std::string_view name)
{
    // The initialiser runs on the first call only. RegisterBuiltIns must not search by name
    // itself, since re-entering the initialisation of a static is undefined.
    [[maybe_unused]] static const bool sOwnTypesAreKnown = []
    {
        RegisterBuiltIns();
        return true;
    }();

    const auto found = All().find(name);
    return found == All().end() ? nullptr : &found->second;
}

std::unique_ptr<Component> ComponentTypes::Create(std::string_view name)
{
    const Type* const type = Find(name);
    if (type && type->create)
        return type->create();
    Console::Write(LogLevel::Error,
                   (type ? "A component cannot be of the base class " : "There is no component class ") +
                       std::string(name));
    return nullptr;
}

bool ComponentTypes::Is(const Component& component, std::string_view name)
{
    const Type* const type = Find(name);
    return type && type->matches(component);
}

std::string_view ComponentTypes::NameOf(const Component& component)
{
    Find({}); // the first search makes the built-in classes known
    // Only the exact class matches, not a base. With an alias, the name that sorts first is
    // returned.
    for (const auto& [name, type] : All())
        if (type.type == typeid(component))
            return name;
    return {};
}

} // namespace brigade
