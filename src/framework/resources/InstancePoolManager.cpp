/*
 * Keeps one instance pool per resource path and remembers which path each instance that is out
 * came from. Get creates the pool on demand and records the instance's id; Put uses that record to
 * find the way back. Resource ids are first turned into paths, so both kinds of call share the
 * same pools.
 */
#include "framework/resources/InstancePoolManager.h"

#include "framework/resources/ResManager.h"

namespace brigade
{

namespace
{

Routine<> GetLater(InstancePoolManager& manager, int resId, Handle<Transform> parent, bool hasParent,
                   std::function<void(SceneObject*)> onComplete)
{
    co_await NextFrame();
    // The flag tells a caller who wanted no parent from one whose parent was destroyed during the
    // wait; in the second case the result is null and no instance is taken.
    SceneObject* const instance = hasParent && !parent ? nullptr : manager.Get(resId, parent.Get());
    if (onComplete)
        onComplete(instance);
}

} // namespace

std::shared_ptr<InstancePool> InstancePoolManager::SharePool(const std::string& path)
{
    auto& pool = mPools[path];
    if (!pool)
    {
        pool = ClassPoolManager::Take<InstancePool>();
        pool->Init(GetTransform(), path);
    }
    return pool;
}

SceneObject* InstancePoolManager::Get(const std::string& path, Transform* parent)
{
    SceneObject* const instance = SharePool(path)->Get(parent);
    if (instance)
        mPathsOfInstancesOut[instance->InstanceId()] = path;
    return instance;
}

SceneObject* InstancePoolManager::Get(int resId, Transform* parent)
{
    return Get(ResManager::GetResourcePath(resId), parent);
}

void InstancePoolManager::GetAsync(int resId, Transform* parent, std::function<void(SceneObject*)> onComplete)
{
    StartRoutine(GetLater(*this, resId, parent, parent != nullptr, std::move(onComplete)));
}

void InstancePoolManager::PreLoad(int resId, int maxCount)
{
    PreLoad(ResManager::GetResourcePath(resId), maxCount);
}

void InstancePoolManager::Put(SceneObject* instance)
{
    if (!instance || !instance->IsAlive())
        return;
    // Extracting also removes the record, so an id is listed only while its instance is out. An
    // instance without a record, such as one taken before Clear, is destroyed instead of parked.
    const auto path = mPathsOfInstancesOut.extract(instance->InstanceId());
    if (path)
        SharePool(path.mapped())->Put(*instance);
    else
        ResManager::Destroy(instance);
}

void InstancePoolManager::StartPreLoad()
{
    // A copy, since the instances' callbacks may clear the pools.
    for (const auto& [path, pool] : std::map(mPools))
        pool->StartPreLoad();
}

void InstancePoolManager::ReleaseAllUnused()
{
    for (const auto& [path, pool] : mPools)
        pool->ReleaseAllUnused();
    // Pools with instances still out stay, so that their counts remain right when those return.
    std::erase_if(mPools, [](const auto& entry) { return entry.second->ActiveCount() <= 0; });
}

void InstancePoolManager::Clear()
{
    mPools.clear();
    mPathsOfInstancesOut.clear();
}

} // namespace brigade
