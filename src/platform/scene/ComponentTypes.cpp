#include "platform/scene/ComponentTypes.h"

#include "core/Console.h"
#include "platform/animation/Animation.h"
#include "platform/animation/MotionBone.h"
#include "platform/audio/AudioListener.h"
#include "platform/audio/AudioSource.h"
#include "platform/render/Camera.h"
#include "platform/render/ParticleSystem.h"
#include "platform/scene/RectTransform.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Image.h"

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
    [[maybe_unused]] static const bool sOwnTypesAreKnown = []
    {
        Register<Animation>();
        Register<AudioListener>();
        Register<AudioSource>();
        Register<Camera>();
        Register<CanvasGroup>();
        Register<Image>();
        Register<MotionBone>();
        Register<MotionBoneCollider>();
        Register<ParticleSystem>();
        Register<RectTransform>();
        Register<Transform>();
        return true;
    }();

    const auto found = All().find(name);
    return found == All().end() ? nullptr : &found->second;
}

std::unique_ptr<Component> ComponentTypes::Create(std::string_view name)
{
    if (const Type* const type = Find(name))
        return type->create();
    Console::Write(LogLevel::Error, "There is no component class " + std::string(name));
    return nullptr;
}

bool ComponentTypes::Is(const Component& component, std::string_view name)
{
    const Type* const type = Find(name);
    return type && type->matches(component);
}

std::string_view ComponentTypes::NameOf(const Component& component)
{
    Find({}); // the first search makes the classes of this folder known
    for (const auto& [name, type] : All())
        if (type.type == typeid(component))
            return name;
    return {};
}

} // namespace brigade
