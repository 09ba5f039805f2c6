/*
 * Fetches a pooled instance and puts it back; Release empties the handle first, so a second Reset
 * returns nothing.
 */
#include "view/base/PooledObject.h"

#include "framework/resources/InstancePoolManager.h"

namespace brigade
{

PooledObject::PooledObject(int resId, Transform* parent)
    : mInstance(InstancePoolManager::Instance()->Get(resId, parent))
{
}

void PooledObject::Reset()
{
    if (SceneObject* const instance = Release())
        InstancePoolManager::Instance()->Put(instance);
}

} // namespace brigade
