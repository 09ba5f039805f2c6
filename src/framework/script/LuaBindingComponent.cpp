#include "framework/script/LuaBindingComponent.h"

#include "platform/scene/ComponentTypes.h"

namespace brigade
{

void Binding::Describe(Fields& fields)
{
    Handle<SceneObject> object = component ? &component->Object() : nullptr;
    std::string type(component ? ComponentTypes::NameOf(*component) : "");
    fields("object", object);
    fields("type", type);
    fields("name", name);

    component = nullptr;
    if (object)
        for (Component* const candidate : object->GetComponents<Component>())
            if (!component && ComponentTypes::Is(*candidate, type))
                component = candidate;
}

} // namespace brigade
