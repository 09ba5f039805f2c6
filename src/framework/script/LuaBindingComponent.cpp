/*
 * Saves a reference to a component as its object, its type and its place among that object's
 * components of the type, and finds the component again from these three on reading.
 */
#include "framework/script/LuaBindingComponent.h"

#include "platform/scene/ComponentTypes.h"

#include <algorithm>

namespace brigade
{
namespace
{

/// The components of that class on an object; none without one.
std::vector<Component*> ComponentsOf(SceneObject* object, std::string_view type)
{
    std::vector<Component*> components = object ? object->GetComponents<Component>() : std::vector<Component*>();
    std::erase_if(components, [&](const Component* each) { return !ComponentTypes::Is(*each, type); });
    return components;
}

} // namespace

void Binding::Describe(Fields& fields)
{
    Handle<SceneObject> object = component ? &component->Object() : nullptr;
    std::string type(component ? ComponentTypes::NameOf(*component) : "");
    std::vector<Component*> candidates = ComponentsOf(object.Get(), type);
    // An empty binding has an empty list, so its place is 0.
    size_t place = std::ranges::find(candidates, component.Get()) - candidates.begin();
    fields("object", object);
    fields("type", type);
    fields("place", place);
    fields("name", name);
    if (fields.IsWriting())
        return;

    // Searched again, because reading has replaced the object and the type.
    candidates = ComponentsOf(object.Get(), type);
    // A place beyond the list, as when the object has fewer such components now, leaves the
    // binding null.
    component = place < candidates.size() ? candidates[place] : nullptr;
}

} // namespace brigade
