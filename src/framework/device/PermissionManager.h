#pragma once

#include "platform/device/AndroidHost.h"
#include "platform/device/AndroidObject.h"

#include <string>

namespace brigade
{

/// The permissions that Android lets the player grant while the application runs.
class PermissionManager
{
public:
    /// Whether the permission is granted. A device without Android asks for none.
    static bool HasUserAuthorizedPermission(const std::string& permission)
    {
        constexpr int Granted = 0;
        return AndroidHost::Instance().Activity()->Call<int>("checkSelfPermission", permission) == Granted;
    }

    /// Asks the player for the permission unless it is granted. The answer comes later, through Android.
    static void RequestUserPermission(const std::string& permission)
    {
        if (!HasUserAuthorizedPermission(permission))
            AndroidHost::Instance().Activity()->Call("requestPermissions", permission);
    }
};

} // namespace brigade
