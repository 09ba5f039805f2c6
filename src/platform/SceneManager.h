#pragma once

#include "platform/SceneObject.h"

#include <memory>
#include <string_view>
#include <vector>

namespace brigade
{

/// Owns all scene objects and runs their callbacks.
class SceneManager
{
public:
    /// The oldest component that is a T, on active objects and others; null when there is none.
    template <class T>
    static T* FindComponent()
    {
        for (Component* const component : Components())
            if (T* const match = component->IsAlive() ? dynamic_cast<T*>(component) : nullptr)
                return match;
        return nullptr;
    }

    /// The oldest active object of that name; null when there is none.
    static SceneObject* Find(std::string_view name);

    /// Ends every object, those that are kept across scenes too.
    static void Clear();

    // The steps of a frame, in this order. The frame loop calls them.

    static void FixedUpdate();
    static void Update();
    static void LateUpdate();

    /// Runs the last callbacks of what was destroyed in this frame and frees it.
    static void EndFrame();

private:
    friend class Component;
    friend class SceneObject;

    /// The scene of what stays when scenes are replaced.
    static constexpr int Persistent = 0;

    /// Every component, in the order of their creation.
    static const std::vector<Component*>& Components();

    static SceneObject& Own(std::unique_ptr<SceneObject> object);
    static void Enlist(Component& component);
    static void Bury(SceneObject& object);
    static void Bury(Component& component);

    /// Calls one moment of all components that run; those that are added meanwhile wait for the next frame.
    static void CallRunning(Component::Moment moment);
};

} // namespace brigade
