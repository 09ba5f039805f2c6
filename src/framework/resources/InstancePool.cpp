/*
 * Hands out instances of one template and parks them for reuse when they come back. Get prefers a
 * parked instance, which it resets, and otherwise makes one from the template, loaded on first
 * need. The total count covers instances both parked and out, so each path that drops an instance
 * from the free list for good must lower it too. Init has to come first, as it supplies the
 * template's name and the parking place.
 */
#include "framework/resources/InstancePool.h"

#include "core/Console.h"
#include "core/TypeName.h"
#include "framework/device/GraphicSettings.h"
#include "framework/resources/ResManager.h"
#include "platform/scene/RectTransform.h"

namespace brigade
{

void InstancePool::Init(Transform& instanceRoot, const std::string& resName)
{
    mInstanceRoot = instanceRoot;
    mResName = resName;
}

bool InstancePool::TryLoadResTemplate()
{
    // A failed load leaves the template null, so the next call tries again.
    if (!mResTemplate)
    {
        const auto loaded = ResManager::Load<Blueprint>(mResName, ResLoaderType::Add);
        if (loaded)
            GraphicSettings::CheckMotionBones(mResName, *loaded);
        mResTemplate = loaded;
        mHasParticleSystem = loaded && loaded->HasActive(TypeName<ParticleSystem>());
    }
    return mResTemplate != nullptr;
}

void InstancePool::StartPreLoad()
{
    if (mHasInit)
        return;
    // Parking goes through Put, so the count of active instances is unchanged: three made in
    // advance give a total of 3, 3 idle and 0 active.
    for (int i = 0; i < mMaxCount; ++i)
        if (SceneObject* const instance = Instantiate(nullptr))
            Put(*instance);
    mHasInit = true;
}

SceneObject* InstancePool::Instantiate(Transform* parent)
{
    if (!TryLoadResTemplate())
    {
        Console::Write(LogLevel::Error, "预设资源出错2：" + mResName);
        return nullptr;
    }
    SceneObject& instance = mResTemplate->Instantiate(parent);
    // The systems are collected once here, so that Reset need not search the instance on each
    // reuse.
    if (mHasParticleSystem)
        for (ParticleSystem* const system : instance.GetComponentsInChildren<ParticleSystem>(true))
            mParticleSystems[instance.InstanceId()].push_back(system);
    ++mTotalCount;
    return &instance;
}

SceneObject* InstancePool::Get(Transform* parent)
{
    SceneObject* instance = nullptr;
    while (!instance && !mFreeInstances.empty())
    {
        instance = mFreeInstances.back().Get();
        mFreeInstances.pop_back();
        if (!instance)
            --mTotalCount; // somebody destroyed it while it was parked
    }

    if (instance)
        Reset(*instance, parent);
    else
        instance = Instantiate(parent);
    if (instance)
        instance->SetActive(true);
    return instance;
}

void InstancePool::Reset(SceneObject& instance, Transform* parent)
{
    Transform& transform = instance.GetTransform();
    // Read before the template's placement is applied, so that it can be put back for a UI
    // element.
    const Quaternion rotation = transform.LocalRotation();
    if (TryLoadResTemplate())
        mResTemplate->Place(transform);
    if (dynamic_cast<RectTransform*>(&transform))
        transform.SetLocalRotation(rotation); // a UI element keeps its own
    transform.SetParent(parent, false);

    // Removes particles left over from the previous use; systems destroyed since then are skipped.
    if (const auto systems = mParticleSystems.find(instance.InstanceId()); systems != mParticleSystems.end())
        for (const auto& system : systems->second)
            if (system)
                system->Clear();
}

void InstancePool::Put(SceneObject& instance)
{
    instance.GetTransform().SetParent(mInstanceRoot.Get(), false);
    instance.SetActive(false);
    mFreeInstances.push_back(instance);
}

void InstancePool::ReleaseAllUnused()
{
    for (const auto& instance : mFreeInstances)
    {
        if (!instance)
            continue;
        mParticleSystems.erase(instance->InstanceId());
        ResManager::Destroy(instance);
    }
    // Handles of instances destroyed elsewhere are subtracted too, as the total still includes
    // them: with a total of 5 and 3 idle, one of them destroyed, 2 remain.
    mTotalCount -= static_cast<int>(mFreeInstances.size());
    mFreeInstances.clear();
}

void InstancePool::Clear()
{
    // Must precede the assignment, which would drop the handles without destroying the parked
    // objects.
    ReleaseAllUnused();
    *this = InstancePool();
}

} // namespace brigade
