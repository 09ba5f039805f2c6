/*
 * Builds scene nodes out of components, switches them on and off, and takes them down in two
 * stages. The tree itself is held by the transforms, so activity, scene lookup and destruction
 * pass from an object to its transform and on to the next object. Attach takes in every component
 * and sets mTransform, which the other methods dereference unchecked. Destroy marks and queues a
 * whole subtree; RunFinalCallbacks walks the dead part of it afterwards, at once in the case of
 * DestroyImmediate.
 */
#include "platform/scene/SceneObject.h"

#include "platform/scene/ComponentTypes.h"
#include "platform/scene/SceneManager.h"
#include "platform/scene/Transform.h"

namespace brigade
{

SceneObject& SceneObject::Create(std::string name, Transform* parent)
{
    SceneObject& object = SceneManager::AddObject(std::unique_ptr<SceneObject>(new SceneObject(std::move(name))));
    auto& transform = object.AddComponent<Transform>();
    if (parent)
        transform.SetParent(parent, false);
    return object;
}

Component* SceneObject::AddComponent(std::string_view type)
{
    auto component = ComponentTypes::Create(type);
    Component* const added = component.get();
    if (added)
    {
        Attach(std::move(component));
        added->Wake();
    }
    return added;
}

Component* SceneObject::GetComponent(std::string_view type) const
{
    // A living object passes over its destroyed components. Destroy marks all components of a dead
    // one, so there they still match, and a final callback can reach its siblings.
    for (const auto& component : mComponents)
        if ((component->IsAlive() || !IsAlive()) && ComponentTypes::Is(*component, type))
            return component.get();
    return nullptr;
}

void SceneObject::Attach(std::unique_ptr<Component> component)
{
    component->mObject = this;
    SceneManager::Register(*component);
    if (!IsAlive())
        component->MarkDestroyed();

    auto* const transform = dynamic_cast<Transform*>(component.get());
    if (!transform)
    {
        mComponents.push_back(std::move(component));
        return;
    }
    if (mTransform)
    {
        transform->TakePlaceOf(*mTransform);
        mTransform->MarkDestroyed();
        SceneManager::QueueDestroyed(*mTransform);
    }
    mTransform = transform;
    // The front place keeps the current transform first. A replaced one moves to index 1 and stays
    // in the list, marked destroyed.
    mComponents.insert(mComponents.begin(), std::move(component));
}

void SceneObject::SetActive(bool active)
{
    mActiveSelf = active;
    UpdateActive();
}

void SceneObject::UpdateActive()
{
    const Transform* const parent = mTransform->Parent();
    const bool active = mActiveSelf && (!parent || parent->Object().mActiveInHierarchy);
    // Children depend only on this value and their own flags, so an unchanged value ends the walk.
    // Clearing the flag of an object under an inactive parent, for example, touches nothing below
    // it.
    if (active == mActiveInHierarchy)
        return;
    mActiveInHierarchy = active;

    // By index, since the callbacks may add components.
    for (std::size_t i = 0; i < mComponents.size(); ++i)
        mComponents[i]->UpdateRunning();
    for (SceneObject* const child : Children())
        child->UpdateActive();
}

std::vector<SceneObject*> SceneObject::Children() const
{
    std::vector<SceneObject*> children;
    children.reserve(mTransform->mChildren.size());
    for (const Transform* const child : mTransform->mChildren)
        children.push_back(&child->Object());
    return children;
}

std::vector<Component*> SceneObject::ComponentsInTree() const
{
    std::vector<Component*> found;
    for (const auto& component : mComponents)
        if (component->IsAlive())
            found.push_back(component.get());
    for (const Transform* const child : mTransform->mChildren)
    {
        const auto below = child->Object().ComponentsInTree();
        found.insert(found.end(), below.begin(), below.end());
    }
    return found;
}

void SceneObject::Destroy()
{
    if (!IsAlive())
        return;

    // Each object is queued by itself: it may have left its parent by the end of the frame.
    MarkDead();
    SceneManager::QueueDestroyed(*this);
    for (const auto& component : mComponents)
        component->MarkDestroyed();
    for (SceneObject* const child : Children())
        child->Destroy();
}

void SceneObject::DestroyImmediate()
{
    // Destroy does nothing for an object that is already dead, but the callbacks are still passed
    // on here. The object stays in the queue.
    Destroy();
    RunFinalCallbacks();
}

void SceneObject::RunFinalCallbacks()
{
    for (std::size_t i = 0; i < mComponents.size(); ++i)
        mComponents[i]->RunFinalCallbacks();
    for (SceneObject* const child : Children())
        if (!child->IsAlive())
            child->RunFinalCallbacks();
}

int SceneObject::SceneId() const
{
    const Transform* const parent = mTransform->Parent();
    return parent ? parent->Object().SceneId() : mScene;
}

void SceneObject::KeepAcrossScenes()
{
    // SceneId reads mScene at the root only, so the mark has to be set there to hold for the tree.
    if (const Transform* const parent = mTransform->Parent())
        parent->Object().KeepAcrossScenes();
    else
        mScene = SceneManager::Persistent;
}

} // namespace brigade
