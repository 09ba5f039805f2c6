/*
 * Asks UiPicking what lies under a screen position, within a distance of 1000, then logs its name
 * and passes it to the script; a miss does neither.
 */
#include "framework/script/LuaRaycast.h"

#include "core/Console.h"
#include "framework/ports/UiPicking.h"

namespace brigade
{

void LuaRaycast::CheckRaycast(Vector3 position)
{
    constexpr float Distance = 1000;
    SceneObject* const hit = UiPicking::Instance().HitFromUiCamera(position, Distance);
    if (!hit)
        return;
    Console::Write(LogLevel::Info, hit->Name());
    OnRaycastHit(hit);
}

} // namespace brigade
