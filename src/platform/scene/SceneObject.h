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

/// A named node of the scene graph, made of components. The scene owns it; hold a Handle to it.
class SceneObject final : public EngineObject
{
public:
    /// A new child of `parent`, or a new root of the active scene.
    static SceneObject& Create(std::string name, Transform* parent = nullptr);

    const std::string& Name() const { return mName; }
    void SetName(std::string name) { mName = std::move(name); }

    /// From 0 to 31; cameras and ray casts filter by it.
    int Layer() const { return mLayer; }
    void SetLayer(int layer) { mLayer = layer; }

    /// Its own flag. The object is active in the hierarchy when the flags of all its ancestors are set too.
    bool ActiveSelf() const { return mActiveSelf; }
    bool ActiveInHierarchy() const { return mActiveInHierarchy; }
    void SetActive(bool active);

    Transform& GetTransform() const { return *mTransform; }

    /// Adds a component, whose Awake runs before this returns. A transform replaces the existing one.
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

    /// All its components, the transform first; also those that were destroyed in this frame.
    const std::vector<std::unique_ptr<Component>>& Components() const { return mComponents; }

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

    /// Every T of this object and its descendants, depth first. Inactive objects count only when asked for.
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

    /// Destroys the object and its descendants. Handles to them are null at once; OnDisable and OnDestroy run at the
    /// end of the frame, and then they are freed.
    void Destroy();

    /// Like Destroy, but the final callbacks run before this returns.
    void DestroyImmediate();

    /// Lets the whole tree that the object belongs to survive scene loads.
    void KeepAcrossScenes();

private:
    friend class Blueprint;
    friend class SceneManager;
    friend class Transform;

    explicit SceneObject(std::string name) : mName(std::move(name)) {}

    /// Adds a component without calling its Awake.
    void Attach(std::unique_ptr<Component> component);

    void UpdateActive();
    void RunFinalCallbacks();

    /// A snapshot, for loops whose callbacks may reparent children.
    std::vector<SceneObject*> Children() const;

    /// The scene of its root.
    int SceneId() const;

    /// Every living component of this object and its descendants, depth first.
    std::vector<Component*> ComponentsInTree() const;

    std::string mName;
    int mLayer = 0;
    int mScene = 0; ///< valid for roots only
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
