/*
 * Opens a startup dialog with a localized message and two choices: one quits the client, the other
 * opens this application's store page.
 */
#include "frontend/ui/Forceupdate.h"

#include "framework/io/GFUtils.h"
#include "frontend/ports/StartupDialog.h"
#include "frontend/settings/LocalizationManager.h"
#include "platform/device/AndroidHost.h"
#include "platform/device/Device.h"

namespace brigade
{

void Forceupdate::ShowPanel()
{
    // Captures nothing and reads the application id when it runs, so it can outlive this call.
    const auto openStore = []
    { AndroidHost::Instance().OpenStorePage(Device::Current().applicationId, "com.android.vending"); };
    StartupDialog::Instance().Open(LocalizationManager::GetString("Login_ForcedUpdate"),
                                   {"Login_FacebookCancel", &GFUtils::Quit}, {"Login_ForcedUpdate_Goto", openStore});
}

} // namespace brigade
