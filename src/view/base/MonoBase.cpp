/*
 * Binds a view to a scene object and hands pooled models back. A first bind just stores the
 * handles; a later one moves the placement to the new object before the old one goes to the pool.
 */
#include "view/base/MonoBase.h"

#include "framework/resources/ResManager.h"
#include "view/base/PooledObject.h"

namespace brigade
{

MonoBase::~MonoBase()
{
    ReturnModel();
}

void MonoBase::MonoRebind(SceneObject& object)
{
    Transform& next = object.GetTransform();
    if (transform && transform.Get() != &next)
    {
        Rebinded = true;
        // The parent comes first, so that the world position and rotation set next are not shifted
        // by the change of parent.
        next.SetParent(transform->Parent());
        next.SetPosition(transform->Position());
        next.SetRotation(transform->Rotation());
        next.SetLocalScale(transform->LocalScale());
        PooledObject(sceneObject.Get()).Reset();
        mIsPooled = true;
    }
    transform = next;
    sceneObject = object;
}

void MonoBase::ReturnModel()
{
    // The flag is cleared as it is read, so the destructor does nothing after an earlier call.
    if (std::exchange(mIsPooled, false))
        PooledObject(sceneObject.Get()).Reset();
}

SceneObject* MonoBase::Instantiate(SceneObject& original, Transform* parent)
{
    return ResManager::Instantiate(original, parent, false);
}

} // namespace brigade
