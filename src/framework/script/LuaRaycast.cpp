#include "framework/script/LuaRaycast.h"

#include "core/Console.h"
#include "framework/ClientServices.h"

namespace brigade
{

void LuaRaycast::CheckRaycast(Vector3 position)
{
    constexpr float Distance = 1000;
    SceneObject* const hit = ClientServices::Instance().HitFromUiCamera(position, Distance);
    if (!hit)
        return;
    Console::Write(LogLevel::Info, hit->Name());
    OnRaycastHit(hit);
}

} // namespace brigade
