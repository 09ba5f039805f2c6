/*
 * Drives a component through its life with three flags: awake, enabled and running. Wake,
 * SetEnabled and CallLast change what running depends on or have it worked out anew, and
 * UpdateRunning turns a change into OnEnable or OnDisable. The callbacks go through Call, which
 * logs a standard exception instead of letting it out.
 */
#include "platform/Component.h"

#include "platform/Console.h"
#include "platform/SceneManager.h"
#include "platform/SceneObject.h"
#include "platform/Transform.h"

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
    // Marked first, so that a second Destroy finds the component no longer alive and returns.
    MarkDestroyed();
    SceneManager::Bury(*this);
}

void Component::Call(Moment moment)
{
    try
    {
        (this->*moment)();
    }
    catch (const std::exception& error)
    {
        Console::Write(LogLevel::Error, "A component of " + mObject->Name() + " failed: " + error.what());
    }
}

void Component::Wake()
{
    if (!IsAlive() || mIsAwake)
        return;
    // Set before Awake, so that a nested Wake returns at once. SetEnabled inside Awake can
    // therefore bring OnEnable before Awake has ended.
    mIsAwake = true;
    Call(&Component::Awake);
    UpdateRunning();
}

void Component::UpdateRunning()
{
    const bool isRunning = mIsAwake && mEnabled && IsAlive() && mObject->ActiveInHierarchy();
    if (isRunning == mIsRunning)
        return;
    // Stored before the callback, so that a callback which calls SetEnabled is compared with the
    // new state. It stays if the callback throws, so a failed OnEnable is still followed by
    // OnDisable.
    mIsRunning = isRunning;
    Call(isRunning ? &Component::OnEnable : &Component::OnDisable);
}

void Component::MarkDestroyed()
{
    MarkDead();
    Routines::StopAll(*this);
}

void Component::CallLast()
{
    // A component that still runs gets its OnDisable before OnDestroy, provided that it is no
    // longer alive or active by now. One that was not awakened gets no OnDestroy.
    UpdateRunning();
    if (!mIsAwake)
        return;
    mIsAwake = false;
    Call(&Component::OnDestroy);
}

} // namespace brigade
