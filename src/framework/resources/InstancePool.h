#pragma once

#include "core/ClassPool.h"
#include "platform/render/ParticleSystem.h"
#include "platform/scene/Blueprint.h"
#include "platform/scene/Transform.h"

#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

namespace brigade
{

/// The object pool of one template: reuses idle instances before it instantiates new ones.
class InstancePool : public IClassPoolImpl
{
public:
    /// Idle instances are parked below `instanceRoot`.
    void Init(Transform& instanceRoot, const std::string& resName);

    /// How many instances StartPreLoad makes in advance.
    void PreLoad(int maxCount) { mMaxCount = maxCount; }

    /// Makes them, once in the life of the pool.
    void StartPreLoad();

    /// An active instance below `parent`; null when the template does not load.
    SceneObject* Get(Transform* parent);

    /// Takes an instance back and parks it.
    void Put(SceneObject& instance);

    /// Destroys the idle instances.
    void ReleaseAllUnused();

    /// Destroys the idle instances and forgets the template.
    void Clear() override;

    /// How many instances are out.
    int ActiveCount() const { return mTotalCount - static_cast<int>(mFreeInstances.size()); }
    int TotalCount() const { return mTotalCount; }

private:
    bool TryLoadResTemplate();
    SceneObject* Instantiate(Transform* parent);

    /// Makes an instance that comes out of the pool like a new one.
    void Reset(SceneObject& instance, Transform* parent);

    std::vector<Handle<SceneObject>> mFreeInstances;
    std::unordered_map<int, std::vector<Handle<ParticleSystem>>> mParticleSystems; ///< by the instance's id
    bool mHasParticleSystem = false;
    Handle<Transform> mInstanceRoot;
    std::string mResName;
    std::shared_ptr<const Blueprint> mResTemplate;
    int mMaxCount = 0;
    bool mHasInit = false;
    int mTotalCount = 0; ///< made by this pool, and neither released nor found destroyed
};

} // namespace brigade
