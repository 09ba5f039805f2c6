#pragma once

#include "platform/scene/SceneObject.h"
#include "platform/scene/Transform.h"

namespace brigade
{

/// The root of the views: a plain object bound to one scene object. The registry owns it; keep a Handle to it.
class MonoBase : public EngineObject
{
public:
    Handle<Transform> transform;
    Handle<SceneObject> sceneObject;
    bool Rebinded = false; ///< it has moved from one scene object to another

    ~MonoBase() override;

    /// Binds a scene object. It takes the place of the one before, which goes back to the instance pool.
    virtual void MonoRebind(SceneObject& object);
    virtual void MonoClear() { Rebinded = false; }

    /// Marks the model as a pooled instance, which the view returns when it ends. The factories do this.
    void SetPooled() { mIsPooled = true; }
    /// Returns a pooled model now, once; a node of the scene stays.
    void ReturnModel();

    /// A copy of a template that is not pooled.
    static SceneObject* Instantiate(SceneObject& original, Transform* parent);

private:
    bool mIsPooled = false;
};

} // namespace brigade
