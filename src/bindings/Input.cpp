/*
 * Publishes input, time and device state to scripts as the types Touch, Input, Time and Device,
 * with constant tables for the enumerations that go with them. A property's getter is a function
 * or a captureless lambda, so it runs when a script reads the property and no value is fixed at
 * binding. Where the native form does not suit scripts, a lambda reshapes the value first.
 * BindInput has to run on a machine before its scripts use these names.
 */
#include "platform/input/Input.h"
#include "bindings/Bindings.h"
#include "core/Clock.h"
#include "core/Enumerators.h"
#include "platform/device/Device.h"
#include "platform/input/KeyboardLayout.h"
#include "platform/input/Lifecycle.h"
#include "platform/script/ScriptType.h"
#include "platform/ui/EventSystem.h"

namespace brigade
{

void BindInput(ScriptMachine& scripts)
{
    scripts.SetConstants("KeyCode", EnumeratorsUpTo<Key::RightAlt>());
    scripts.SetConstants("TouchPhase", EnumeratorsUpTo<TouchPhase::Canceled>());
    ScriptType<Touch>(scripts, "Touch")
        .Fields<&Touch::fingerId, &Touch::position, &Touch::deltaPosition, &Touch::phase>();
    ScriptType<Input>(scripts, "Input")
        .Functions<&Input::GetKey, &Input::GetKeyDown, &Input::GetKeyUp, &Input::GetMouseButton,
                   &Input::GetMouseButtonDown, &Input::GetMouseButtonUp>()
        .Function<[](Key key) { return KeyboardLayout::Instance().LetterOn(key); }>("LetterOn")
        .Property<[] { return Input::TouchSupported; }>("TouchSupported")
        .Property<&EventSystem::IsTyping>("isTyping")
        .Property<&Lifecycle::IsInBackground>("isInBackground")
        // As the functions that cast a ray take it.
        .Property<[]
                  {
                      // The two coordinates are widened with a depth of 0: a pointer at (120, 45)
                      // reads as (120, 45, 0).
                      const Vector2 position = Input::MousePosition();
                      return Vector3{position.x, position.y, 0};
                  }>("mousePosition")
        .Property<&Input::ScrollWheel>("scrollWheel")
        .Property<[] { return std::vector(Input::Touches().begin(), Input::Touches().end()); }>("touches");

    // Scripts know Clock as Time. timeScale has a setter; the other six properties can only be
    // read.
    ScriptType<Clock>(scripts, "Time")
        .Property<&Clock::Time>("time")
        .Property<&Clock::DeltaTime>("deltaTime")
        .Property<&Clock::UnscaledTime>("unscaledTime")
        .Property<&Clock::UnscaledDeltaTime>("unscaledDeltaTime")
        .Property<&Clock::RealTime>("realTime")
        .Property<&Clock::FrameCount>("frameCount")
        .Property<&Clock::TimeScale, &Clock::SetTimeScale>("timeScale");

    scripts.SetConstants("NetworkReachability", EnumeratorsUpTo<NetworkReachability::LocalArea>());
    // Both sizes ask Device::Current() at each read instead of keeping the numbers from binding
    // time.
    ScriptType<Device>(scripts, "Device")
        .Property<[] { return Device::Current().screenWidth; }>("screenWidth")
        .Property<[] { return Device::Current().screenHeight; }>("screenHeight")
        .Property<&Device::Reachability>("reachability");
}

} // namespace brigade
