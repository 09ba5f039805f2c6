/*
 * Shows the forced-update notice in one of two forms: with a choice between quitting and the store
 * where an Android host is present, otherwise with quitting alone.
 */
#include "client/dialogs/Forceupdate.h"

#include "client/dialogs/ItemSplashDialog.h"
#include "framework/io/GFUtils.h"
#include "frontend/settings/LocalizationManager.h"
#include "platform/device/AndroidHost.h"
#include "platform/device/Device.h"

namespace brigade
{

void Forceupdate::ShowPanel()
{
    // A desktop has no store to open.
    if (!AndroidHost::IsPlugged())
    {
        ItemSplashDialog::OpenFatal("Login_ForcedUpdate");
        return;
    }

    // Captures nothing, so it can run long after ShowPanel has returned.
    const auto openStore = []
    { AndroidHost::Instance().OpenStorePage(Device::Current().applicationId, "com.android.vending"); };
    ItemSplashDialog::Open(LocalizationManager::GetString("Login_ForcedUpdate"), "Login_FacebookCancel",
                           "Login_ForcedUpdate_Goto", &GFUtils::Quit, openStore);
}

} // namespace brigade
