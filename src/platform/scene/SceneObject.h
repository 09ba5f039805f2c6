#pragma once

#include "platform/scene/Component.h"
#include "platform/scene/Handle.h"

#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace brigade
{

/// A named thing in a scene, made of components. The scene owns it; hold a Handle to it.
class SceneObject final : public EngineObject
{
public:
    /// A new object below `parent`, or at the top of the active scene.
    static SceneObject& Create(std::string name, Transform* parent = nullptr);

    const std::string& Name() const { return mName; }
    void SetName(std::string name) { mName = std::move(name); }

    /// A number from 0 to 31 by which cameras and rays choose.
    int Layer() const { return mLayer; }
    void SetLayer(int layer) { mLayer = layer; }

    /// Its own switch. The object is active in the hierarchy when the switches of all its parents are on too.
    bool ActiveSelf() const { return mActiveSelf; }
    bool ActiveInHierarchy() const { return mActiveInHierarchy; }
    void SetActive(bool active);

    Transform& GetTransform() const { return *mTransform; }

    /// Adds a component, which wakes before this returns. A transform takes the place of the one before.
    template <class T>
    T& AddComponent()
    {
        auto component = std::make_unique<T>();
        T& added = *component;
        Attach(std::move(component));
        added.Component::Wake();
        return added;
    }

    /// Adds a component by the registered name of its class; null when there is no such class.
    Component* AddComponent(std::string_view type);

    /// The first component of a registered class, or of one derived from it; null when there is none.
    Component* GetComponent(std::string_view type) const;

    /// The first component that is a T; null when there is none.
    template <class T>
    T* GetComponent() const
    {
        for (const auto& component : mComponents)
            if (T* const match = component->IsAlive() || !IsAlive() ? dynamic_cast<T*>(component.get()) : nullptr)
                return match;
        return nullptr;
    }

    /// Every component of this object that is a T.
    template <class T>
    std::vector<T*> GetComponents() const
    {
        std::vector<T*> found;
        for (const auto& component : mComponents)
            if (T* const match = component->IsAlive() ? dynamic_cast<T*>(component.get()) : nullptr)
                found.push_back(match);
        return found;
    }

    /// Every component that is a T, here and below, parents first. Those of inactive objects count only when asked for.
    template <class T>
    std::vector<T*> GetComponentsInChildren(bool includeInactive = false) const
    {
        std::vector<T*> found;
        for (Component* const component : ComponentsInTree())
            if (includeInactive || component->Object().ActiveInHierarchy())
                if (T* const match = dynamic_cast<T*>(component))
                    found.push_back(match);
        return found;
    }

    /// Ends the object with all that is below it. Handles to them are empty at once; their last callbacks run at the
    /// end of the frame, and until then the memory stays.
    void Destroy();

    /// Like Destroy, but the last callbacks run before this returns.
    void DestroyImmediate();

    /// Keeps the object, with the whole tree it belongs to, when scenes are replaced.
    void KeepAcrossScenes();

private:
    friend class Blueprint;
    friend class SceneManager;
    friend class Transform;

    explicit SceneObject(std::string name) : mName(std::move(name)) {}

    /// Adds a component that does not wake yet.
    void Attach(std::unique_ptr<Component> component);

    void UpdateActive();
    void MarkDestroyed();
    void CallLast();

    /// The scene of the object at the top of its tree.
    int SceneId() const;

    /// Every living component here and below, parents first.
    std::vector<Component*> ComponentsInTree() const;

    std::string mName;
    int mLayer = 0;
    int mScene = 0; ///< counts only at the top of a tree
    bool mActiveSelf = true;
    bool mActiveInHierarchy = true;
    Transform* mTransform = nullptr;
    std::vector<std::unique_ptr<Component>> mComponents;
};

template <class T>
T* Component::GetComponent() const
{
    return mObject->GetComponent<T>();
}

} // namespace brigade
