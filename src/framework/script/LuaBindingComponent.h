#pragma once

#include "platform/scene/Fields.h"

#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace brigade
{

/// A component of a screen, and the name by which scripts find it.
struct Binding
{
    Handle<Component> component;
    std::string name;

    /// Blueprints name the object, the component's type and its place among the object's components of that type.
    void Describe(Fields& fields);
};

/// Lists components of a screen for its script.
class LuaBindingComponent : public Component
{
public:
    std::vector<Binding> bindings;

    void AddComponet(Component* component, std::string name) { bindings.push_back({component, std::move(name)}); }

    /// The element at a one-based index; nothing when out of range.
    std::optional<Binding> At(size_t index) const
    {
        return index >= 1 && index <= bindings.size() ? std::optional(bindings[index - 1]) : std::nullopt;
    }

    /// Empties the list.
    void Init() { bindings.clear(); }

protected:
    void Describe(Fields& fields) override { fields("bindings", bindings); }
};

} // namespace brigade
