#pragma once

#include "core/TypeName.h"
#include "platform/scene/SceneObject.h"

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>

namespace brigade
{

/// Hears of the animation state that it is attached to. Each animator has its own.
class StateMachineBehaviour
{
public:
    virtual ~StateMachineBehaviour() = default;

    /// Lets controllers name T by the name of its class.
    template <class T>
    static void Register()
    {
        Factories()[std::string(TypeName<T>())] = [] { return std::unique_ptr<StateMachineBehaviour>(new T); };
    }

    /// Null when no such class is registered.
    static std::unique_ptr<StateMachineBehaviour> Create(std::string_view name)
    {
        const auto found = Factories().find(name);
        return found == Factories().end() ? nullptr : found->second();
    }

    /// Names the values that controllers hold for it.
    virtual void Describe(Fields& /*fields*/) {}

    virtual void OnStateEnter(SceneObject& /*animated*/) {}
    virtual void OnStateExit(SceneObject& /*animated*/) {}

private:
    using FactoryMap = std::map<std::string, std::unique_ptr<StateMachineBehaviour> (*)(), std::less<>>;

    static FactoryMap& Factories()
    {
        static FactoryMap factories;
        return factories;
    }
};

} // namespace brigade
