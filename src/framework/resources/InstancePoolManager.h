#pragma once

#include "core/ClassPoolManager.h"
#include "framework/resources/InstancePool.h"
#include "framework/scene/ComponentSingleton.h"

#include <functional>
#include <map>
#include <string>
#include <unordered_map>

namespace brigade
{

/// Pools scene objects that come and go often, such as foods and effects.
class InstancePoolManager : public PersistentComponentSingleton<InstancePoolManager>
{
public:
    /// An active instance of the template at that path, below `parent`; null when there is no such template.
    SceneObject* Get(const std::string& path, Transform* parent);

    /// The same with the template of a resource id.
    SceneObject* Get(int resId, Transform* parent);

    /// Does that in the next frame. Gives null when the parent is gone by then.
    void GetAsync(int resId, Transform* parent, std::function<void(SceneObject*)> onComplete);

    /// Takes an instance back. One that did not come from here, or came before the last Clear, is destroyed.
    void Put(SceneObject* instance);

    /// Asks for that many instances to be made in advance by StartPreLoad.
    void PreLoad(const std::string& path, int maxCount) { TryGetInstancePool(path).PreLoad(maxCount); }
    void PreLoad(int resId, int maxCount);
    void StartPreLoad();

    /// Destroys the idle instances, and forgets the templates of which none is out.
    void ReleaseAllUnused();

    /// Destroys the idle instances and forgets those that are out.
    void Clear() override;

    /// The pool of a template, created when it is first asked for.
    InstancePool& TryGetInstancePool(const std::string& path) { return *SharePool(path); }

    /// The template of each instance that is out, by the instance's id: to find leaks.
    const std::unordered_map<int, std::string>& PathsOfInstancesOut() const { return mPathsOfInstancesOut; }

protected:
    void OnDestroy() override { Clear(); }

private:
    /// Keeps the pool from being recycled while it runs an instance's callbacks, which may clear the manager.
    std::shared_ptr<InstancePool> SharePool(const std::string& path);

    std::map<std::string, std::shared_ptr<InstancePool>> mPools;
    std::unordered_map<int, std::string> mPathsOfInstancesOut; ///< by the instance's id
};

} // namespace brigade
