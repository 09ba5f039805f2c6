#pragma once

#include "platform/scene/SceneObject.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace brigade
{

class Blueprint;

/// Whether a loaded scene replaces the others or is added to them.
enum class LoadSceneMode
{
    Single,
    Additive
};

/// The progress of an asynchronous scene load.
class SceneLoading
{
public:
    /// From 0 to 1; 1 when the scene is there, or another that was asked for later.
    float Progress() const { return mProgress; }
    bool IsDone() const { return mProgress >= 1; }

private:
    friend class SceneManager;

    float mProgress = 0;
};

/// Owns all scene objects and runs their callbacks.
class SceneManager
{
public:
    /// Registers a scene under a name, by a weak reference.
    static void AddScene(std::string name, const std::shared_ptr<const Blueprint>& scene);

    /// Loads a registered scene synchronously; it becomes the active one. False, and logged, when there is no such
    /// scene.
    static bool LoadScene(std::string_view name, LoadSceneMode mode = LoadSceneMode::Single);

    /// Does the same in a later frame. Null, with a line in the log, when there is no such scene.
    static std::shared_ptr<const SceneLoading> LoadSceneAsync(std::string_view name,
                                                              LoadSceneMode mode = LoadSceneMode::Single);

    /// The name of the scene that was loaded last; new objects belong to it.
    static const std::string& ActiveScene();

    /// The oldest component that is a T, on active objects and others; null when there is none.
    template <class T>
    static T* FindComponent()
    {
        return FindComponent<T>([](const T&) { return true; });
    }

    /// The oldest of those that satisfy a predicate.
    template <class T, class Predicate>
    static T* FindComponent(const Predicate& isWanted)
    {
        for (Component* const component : Components())
            if (T* const match = component->IsAlive() ? dynamic_cast<T*>(component) : nullptr;
                match && isWanted(*match))
                return match;
        return nullptr;
    }

    /// The oldest active object of that name; null when there is none.
    static SceneObject* Find(std::string_view name);

    /// The living object of that instance id; null when there is none.
    static SceneObject* Find(int instanceId);

    /// How many objects there are, those that were destroyed in this frame too.
    static std::size_t ObjectCount();

    /// Destroys every object, the persistent ones too.
    static void Clear();

    // The steps of a frame, in this order. The frame loop calls them.

    static void FixedUpdate();
    static void Update();
    static void LateUpdate();

    /// Runs the final callbacks of what was destroyed in this frame and frees it.
    static void EndFrame();

private:
    friend class Component;
    friend class SceneObject;

    /// The scene id of objects that survive scene loads.
    static constexpr int Persistent = 0;

    /// Every component, in the order of their creation.
    static const std::vector<Component*>& Components();

    static SceneObject& AddObject(std::unique_ptr<SceneObject> object);
    static void Register(Component& component);
    static void QueueDestroyed(SceneObject& object);
    static void QueueDestroyed(Component& component);

    static std::shared_ptr<const Blueprint> FindScene(std::string_view name);
    static void Activate(const Blueprint& scene, std::string name, LoadSceneMode mode);

    /// Runs one callback of all active components; those that are added meanwhile wait for the next frame.
    static void CallRunning(Component::Callback callback);
};

} // namespace brigade
