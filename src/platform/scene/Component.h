#pragma once

#include "platform/scene/EngineObject.h"
#include "platform/scene/Routine.h"

#include <utility>

namespace brigade
{

class Fields;
class SceneObject;
class Transform;

/// A part of a scene object's data or behaviour. Derived classes override the callbacks they need. Callbacks run on the
/// main thread, for all components in creation order. (Include SceneObject.h to use GetComponent.)
class Component : public EngineObject
{
public:
    /// The scene object it belongs to; not yet known in the constructor.
    SceneObject& Object() const { return *mObject; }
    Transform& GetTransform() const;

    /// The first component of the same object that is a T; null when there is none.
    template <class T>
    T* GetComponent() const;

    /// Its own flag, whatever the state of its object.
    bool Enabled() const { return mEnabled; }
    void SetEnabled(bool enabled);

    /// Enabled, on an object that is active together with all its parents.
    bool IsActiveAndEnabled() const { return mIsRunning; }

    /// Removes the component. Handles to it are null at once; OnDisable and OnDestroy run at the end of the frame.
    void Destroy();

    /// Keeps a coroutine running until it is done or this component is destroyed. Returns the id for StopRoutine; 0
    /// when it is done already.
    int StartRoutine(Routine<> routine) { return Routines::Start(std::move(routine), this); }
    void StopRoutine(int id) { Routines::Stop(id); }

protected:
    Component() = default;

    /// Declares its serialised fields. Blueprints fill them before Awake.
    virtual void Describe(Fields& /*fields*/) {}

    virtual void Awake() {}         ///< once, when it is created
    virtual void Start() {}         ///< once, before its first Update
    virtual void OnEnable() {}      ///< each time it becomes active and enabled
    virtual void OnDisable() {}     ///< each time it ceases to be so
    virtual void FixedUpdate() {}   ///< every fixed step
    virtual void Update() {}        ///< every frame
    virtual void LateUpdate() {}    ///< every frame, after all updates
    virtual void OnSceneLoaded() {} ///< after each scene load
    virtual void OnDestroy() {}     ///< once, when it is destroyed

private:
    friend class Blueprint;
    friend class SceneManager;
    friend class SceneObject;

    using Callback = void (Component::*)();

    /// Runs one callback; an exception is logged and goes no further.
    void Call(Callback callback);

    void Wake();
    void UpdateRunning();
    void MarkDestroyed();
    void RunFinalCallbacks();

    SceneObject* mObject = nullptr;
    bool mEnabled = true;
    bool mIsAwake = false;
    bool mIsRunning = false;
    bool mHasStarted = false;
};

} // namespace brigade
