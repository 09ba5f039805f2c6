#include "frontend/ui/BaseItem.h"

#include "framework/resources/InstancePoolManager.h"
#include "framework/resources/PackagedResources.h"
#include "framework/resources/ResManager.h"
#include "frontend/ui/UIManager.h"

namespace brigade
{

SceneObject* BaseItem::Instantiate(int path)
{
    return ResManager::InstantiateForPathId(path);
}

SceneObject* BaseItem::Instantiate(const std::string& path)
{
    return ResManager::Instantiate(PackagedResources::Load<Asset>(path + ".model"));
}

SceneObject* BaseItem::TakeFromPool(int path)
{
    return InstancePoolManager::Instance()->Get(path, nullptr);
}

void BaseItem::Place(SceneObject& instance, Transform* parent)
{
    if (parent)
        instance.GetTransform().SetParent(parent, false);
    else
        UIManager::Instance()->AddPopUp(&instance.GetTransform());
}

Transform& BaseItem::Root()
{
    if (!mRoot)
        mRoot = FindRoot();
    return mRoot ? *mRoot : GetTransform();
}

void BaseItem::DoClose()
{
    if (!IsAlive())
        return;
    if (!mFromPool)
        return ResManager::Destroy(Handle<SceneObject>(Object()));

    // Now, and not at the end of the frame: by then the object may have a new item with listeners of its own.
    ClearEvents();
    Destroy();
    InstancePoolManager::Instance()->Put(&Object());
}

} // namespace brigade
