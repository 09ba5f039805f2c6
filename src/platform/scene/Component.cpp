/*
 * Takes a component through its life: Wake runs Awake once, UpdateRunning turns changes of state
 * into OnEnable or OnDisable, and RunFinalCallbacks ends with OnDestroy. The callbacks run here
 * pass through Call, so an exception from one does not stop the steps after it.
 */
#include "platform/scene/Component.h"

#include "core/ClassName.h"
#include "core/Console.h"
#include "platform/scene/SceneManager.h"
#include "platform/scene/SceneObject.h"
#include "platform/scene/Transform.h"

#include <exception>

namespace brigade
{

Transform& Component::GetTransform() const
{
    return mObject->GetTransform();
}

void Component::SetEnabled(bool enabled)
{
    mEnabled = enabled;
    UpdateRunning();
}

void Component::Destroy()
{
    // A transform goes with its object only.
    if (!IsAlive() || this == &GetTransform())
        return;
    MarkDestroyed();
    SceneManager::QueueDestroyed(*this);
}

void Component::Call(Callback callback)
{
    try
    {
        (this->*callback)();
    }
    catch (const std::exception& error)
    {
        Console::Write(LogLevel::Error, FailureLine("A component of " + mObject->Name(), error));
    }
}

void Component::Wake()
{
    if (!IsAlive() || mIsAwake)
        return;
    mIsAwake = true;
    Call(&Component::Awake);
    UpdateRunning();
}

void Component::UpdateRunning()
{
    const bool isRunning = mIsAwake && mEnabled && IsAlive() && mObject->ActiveInHierarchy();
    if (isRunning == mIsRunning)
        return;
    // Stored before the call, so that a callback which leads back here, say through SetEnabled, is
    // compared with the new state.
    mIsRunning = isRunning;
    Call(isRunning ? &Component::OnEnable : &Component::OnDisable);
}

void Component::MarkDestroyed()
{
    MarkDead();
    Routines::StopAll(*this);
}

void Component::RunFinalCallbacks()
{
    // After MarkDestroyed IsAlive is false, so a component that was running gets its OnDisable
    // here, before OnDestroy.
    UpdateRunning();
    if (!mIsAwake)
        return;
    mIsAwake = false;
    Call(&Component::OnDestroy);
}

} // namespace brigade
