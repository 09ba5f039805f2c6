#pragma once

#include "platform/scene/EngineObject.h"
#include "platform/scene/Routine.h"

#include <utility>

namespace brigade
{

class Fields;
class SceneObject;
class Transform;

/// Something that a scene object has or does. Derived classes override the moments they need. All moments run on the
/// main thread, and for all components in the order of their creation. (Include SceneObject.h to use GetComponent.)
class Component : public EngineObject
{
public:
    /// The scene object it belongs to; not yet known in the constructor.
    SceneObject& Object() const { return *mObject; }
    Transform& GetTransform() const;

    /// The first component of the same object that is a T; null when there is none.
    template <class T>
    T* GetComponent() const;

    /// Its own switch.
    bool Enabled() const { return mEnabled; }
    void SetEnabled(bool enabled);

    /// Enabled, on an object that is active together with all its parents.
    bool IsActiveAndEnabled() const { return mIsRunning; }

    /// Takes the component off its object. Handles to it are empty at once; its last callbacks run at the end of the
    /// frame.
    void Destroy();

    /// Keeps a routine running until it is done or this component is destroyed. The number stops it; 0 when it is done.
    int StartRoutine(Routine<> routine) { return Routines::Start(std::move(routine), this); }
    void StopRoutine(int id) { Routines::Stop(id); }

protected:
    Component() = default;

    /// Names the values that blueprints hold for it. They are read before Awake.
    virtual void Describe(Fields& /*fields*/) {}

    virtual void Awake() {}         ///< once, when it is created
    virtual void Start() {}         ///< once, before its first Update
    virtual void OnEnable() {}      ///< each time it begins to be active and enabled
    virtual void OnDisable() {}     ///< each time it ceases to be so
    virtual void FixedUpdate() {}   ///< every fixed step
    virtual void Update() {}        ///< every frame
    virtual void LateUpdate() {}    ///< every frame, after all updates
    virtual void OnSceneLoaded() {} ///< each time a scene has been put in place
    virtual void OnDestroy() {}     ///< once, at its end

private:
    friend class Blueprint;
    friend class SceneManager;
    friend class SceneObject;

    using Moment = void (Component::*)();

    /// Runs one of the moments; an exception ends only that one and is logged.
    void Call(Moment moment);

    void Wake();
    void UpdateRunning();
    void MarkDestroyed();
    void CallLast();

    SceneObject* mObject = nullptr;
    bool mEnabled = true;
    bool mIsAwake = false;
    bool mIsRunning = false;
    bool mHasStarted = false;
};

} // namespace brigade
