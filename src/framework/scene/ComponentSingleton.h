#pragma once

#include "core/Singleton.h"
#include "core/TypeName.h"
#include "platform/scene/Handle.h"
#include "platform/scene/SceneManager.h"

#include <string>

namespace brigade
{

/// Base of the managers that are components: `class Foo : public PersistentComponentSingleton<Foo>`.
template <class T, bool IsKeptAcrossScenes>
class ComponentSingleton : public Component, public IClear
{
public:
    /// The instance: the cached one, else the oldest in the loaded scenes, else a new one on an object named after the
    /// class. Never null.
    static T* Instance()
    {
        if (T* const known = sInstance.Get())
            return known;

        T* instance = SceneManager::FindComponent<T>();
        if (!instance)
        {
            SceneObject& object = SceneObject::Create(std::string(TypeName<T>()));
            if (IsKeptAcrossScenes)
                object.KeepAcrossScenes();
            instance = &object.AddComponent<T>();
        }
        sInstance = instance;
        return instance;
    }

    /// Set by the manager at the end of its initialisation, and reset in its Clear.
    bool IsInit = false;

private:
    static inline Handle<T> sInstance;
};

/// One whose object, when Instance creates it, stays when scenes are replaced.
template <class T>
using PersistentComponentSingleton = ComponentSingleton<T, true>;

/// One that ends with its scene.
template <class T>
class SceneComponentSingleton : public ComponentSingleton<T, false>
{
public:
    /// Ends the whole scene object of the component.
    void Destroy() { this->Object().Destroy(); }
};

} // namespace brigade
