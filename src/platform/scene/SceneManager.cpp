/*
 * Keeps the scene objects and their components in lists by order of creation, and drives them
 * through scene loads and the steps of a frame. Destroyed entries stay in the lists until EndFrame
 * runs their final callbacks and frees them, so loops here go by index and skip what is no longer
 * alive. Loading a scene destroys the old objects if asked to, raises the scene id and then
 * instantiates the blueprint, whose objects take that id in AddObject. All state is in one World,
 * which has no lock.
 */
#include "platform/scene/SceneManager.h"

#include "core/Console.h"
#include "platform/scene/Blueprint.h"
#include "platform/scene/Routine.h"
#include "platform/scene/Transform.h"

#include <algorithm>
#include <map>

namespace brigade
{
namespace
{

struct World
{
    std::vector<std::unique_ptr<SceneObject>> objects; ///< in the order of their creation
    std::vector<Component*> components;                ///< likewise
    std::vector<SceneObject*> destroyedObjects;        ///< destroyed in this frame
    std::vector<Component*> destroyedComponents;       ///< likewise, except those of destroyed objects
    std::map<std::string, std::weak_ptr<const Blueprint>, std::less<>> scenes;
    std::string activeScene;
    int activeSceneId = 1; ///< SceneManager::Persistent is none of them
    int replacements = 0;  ///< how often LoadScene has replaced the scenes
};

// Never freed: singletons may refer to scene objects until the very end of the process.
World& TheWorld()
{
    static World& world = *new World;
    return world;
}

} // namespace

void SceneManager::AddScene(std::string name, const std::shared_ptr<const Blueprint>& scene)
{
    TheWorld().scenes.insert_or_assign(std::move(name), scene);
}

std::shared_ptr<const Blueprint> SceneManager::FindScene(std::string_view name)
{
    const auto found = TheWorld().scenes.find(name);
    // A blueprint that nobody holds any more counts as missing, just like an unknown name.
    auto scene = found == TheWorld().scenes.end() ? nullptr : found->second.lock();
    if (!scene)
        Console::Write(LogLevel::Error, "There is no scene " + std::string(name));
    return scene;
}

bool SceneManager::LoadScene(std::string_view name, LoadSceneMode mode)
{
    const auto scene = FindScene(name);
    if (!scene)
        return false;
    // Adds 1 for Single and 0 for Additive, which tells pending asynchronous loads that they are
    // outdated.
    TheWorld().replacements += mode == LoadSceneMode::Single;
    Activate(*scene, std::string(name), mode);
    return true;
}

std::shared_ptr<const SceneLoading> SceneManager::LoadSceneAsync(std::string_view name, LoadSceneMode mode)
{
    const auto scene = FindScene(name);
    if (!scene)
        return nullptr;

    const auto loading = std::make_shared<SceneLoading>();
    // The lambda captures nothing and takes its values as parameters: those are copied into the
    // coroutine frame, whereas captures would die with the lambda before the routine resumes.
    Routines::Start(
        [](auto heldScene, auto heldLoading, std::string heldName, LoadSceneMode heldMode) -> Routine<>
        {
            // A scene that was asked for later, and came at once, wins.
            const int replacements = TheWorld().replacements;
            co_await NextFrame();
            // The number was remembered during the call itself, since a routine runs at once up to
            // its first wait. If it was 4 and a Single LoadScene made it 5, this scene is skipped;
            // an Additive one leaves it at 4 and both scenes come.
            if (TheWorld().replacements == replacements)
                Activate(*heldScene, heldName, heldMode);
            heldLoading->mProgress = 1;
        }(scene, loading, std::string(name), mode));
    return loading;
}

void SceneManager::Activate(const Blueprint& scene, std::string name, LoadSceneMode mode)
{
    World& world = TheWorld();
    if (mode == LoadSceneMode::Single)
        for (std::size_t i = 0; i < world.objects.size(); ++i)
            if (world.objects[i]->SceneId() != Persistent)
                world.objects[i]->Destroy();
    world.activeScene = std::move(name);
    // Must precede the instantiation, or the new objects would carry the id of the scene before.
    ++world.activeSceneId;
    scene.InstantiateScene();
    // Components that have not had their Start yet are passed over.
    CallRunning(&Component::OnSceneLoaded);
}

const std::string& SceneManager::ActiveScene()
{
    return TheWorld().activeScene;
}

SceneObject* SceneManager::Find(int instanceId)
{
    for (const auto& object : TheWorld().objects)
        if (object->IsAlive() && object->InstanceId() == instanceId)
            return object.get();
    return nullptr;
}

SceneObject* SceneManager::Find(std::string_view name)
{
    // Unlike the search by id, this one skips inactive objects.
    for (const auto& object : TheWorld().objects)
        if (object->IsAlive() && object->ActiveInHierarchy() && object->Name() == name)
            return object.get();
    return nullptr;
}

std::size_t SceneManager::ObjectCount()
{
    return TheWorld().objects.size();
}

void SceneManager::Clear()
{
    // By index, since the last callbacks may still create objects.
    auto& objects = TheWorld().objects;
    for (std::size_t i = 0; i < objects.size(); ++i)
        objects[i]->Destroy();
    // Frees the objects now instead of at the end of the frame.
    EndFrame();
}

void SceneManager::FixedUpdate()
{
    CallRunning(&Component::FixedUpdate);
}

void SceneManager::Update()
{
    // Every Start runs before the first Update, so that no Update meets a component that has not started.
    auto& components = TheWorld().components;
    // Components that a Start adds lie beyond this count and get theirs in the next Update. Adding
    // may move the vector's storage, but the reference below is to the component itself and stays
    // valid.
    const std::size_t count = components.size();
    for (std::size_t i = 0; i < count; ++i)
    {
        Component& component = *components[i];
        if (component.mHasStarted || !component.mIsRunning || !component.IsAlive())
            continue;
        // Set before the call, so that a scene loaded from within Start already finds this
        // component started and can notify it.
        component.mHasStarted = true;
        component.Call(&Component::Start);
    }
    CallRunning(&Component::Update);
}

void SceneManager::LateUpdate()
{
    CallRunning(&Component::LateUpdate);
}

void SceneManager::CallRunning(Component::Callback callback)
{
    auto& components = TheWorld().components;
    const std::size_t count = components.size();
    for (std::size_t i = 0; i < count; ++i)
        if (Component& component = *components[i]; component.mHasStarted && component.mIsRunning && component.IsAlive())
            component.Call(callback);
}

void SceneManager::EndFrame()
{
    World& world = TheWorld();
    if (world.destroyedObjects.empty() && world.destroyedComponents.empty())
        return;

    // The last callbacks may destroy more, whose own are then called too.
    std::size_t components = 0;
    std::size_t objects = 0;
    // Both lists may grow during a callback, hence the indices and the sizes read anew. Waiting
    // components go first, even those queued by an object's callback just now.
    while (components < world.destroyedComponents.size() || objects < world.destroyedObjects.size())
    {
        if (components < world.destroyedComponents.size())
            world.destroyedComponents[components++]->RunFinalCallbacks();
        else
            world.destroyedObjects[objects++]->RunFinalCallbacks();
    }

    // Everything leaves the lists before the first destructor runs, since that may use the scene.
    const auto isDead = [](const auto& entry) { return !entry->IsAlive(); };
    // Has to happen while the components still exist, since isDead looks into them.
    std::erase_if(world.components, isDead);
    std::vector<std::unique_ptr<Component>> deadComponents;
    for (Component* const component : std::exchange(world.destroyedComponents, {}))
    {
        // The owner may be dead too, but it is still there because the objects are sorted out only
        // further down.
        auto& siblings = component->Object().mComponents;
        const auto own = std::find_if(siblings.begin(), siblings.end(),
                                      [&](const auto& sibling) { return sibling.get() == component; });
        // Relies on the component being queued once and still belonging to its object. Moving it
        // out delays its destructor to the end of this function.
        deadComponents.push_back(std::move(*own));
        siblings.erase(own);
    }
    world.destroyedObjects.clear();
    // Stable, so that the living keep the order of creation by which Find returns the oldest.
    const auto firstDead = std::stable_partition(world.objects.begin(), world.objects.end(),
                                                 [](const auto& object) { return object->IsAlive(); });
    std::vector<std::unique_ptr<SceneObject>> deadObjects(std::make_move_iterator(firstDead),
                                                          std::make_move_iterator(world.objects.end()));
    world.objects.erase(firstDead, world.objects.end());
    // Unlinks all dead transforms while every one of them still exists; the objects are freed when
    // deadObjects goes out of scope.
    for (const auto& object : deadObjects)
        object->GetTransform().Link(nullptr);
}

const std::vector<Component*>& SceneManager::Components()
{
    return TheWorld().components;
}

SceneObject& SceneManager::AddObject(std::unique_ptr<SceneObject> object)
{
    object->mScene = TheWorld().activeSceneId;
    TheWorld().objects.push_back(std::move(object));
    // The reference is to the object on the heap, so it survives later growth of the list.
    return *TheWorld().objects.back();
}

void SceneManager::Register(Component& component)
{
    TheWorld().components.push_back(&component);
}
void SceneManager::QueueDestroyed(SceneObject& object)
{
    TheWorld().destroyedObjects.push_back(&object);
}
void SceneManager::QueueDestroyed(Component& component)
{
    // Only a pointer is queued; the component stays owned by its object until EndFrame takes it
    // out.
    TheWorld().destroyedComponents.push_back(&component);
}

} // namespace brigade
