/*
 * Asks the player before a download over carrier data, and turns byte counts into the figures and
 * units shown.
 */
#include "client/boot/HotResource.h"

#include "client/config/SplashLogHelper.h"
#include "client/dialogs/ItemSplashDialog.h"
#include "core/Debugger.h"
#include "framework/io/GFUtils.h"
#include "frontend/settings/LocalizationManager.h"
#include "platform/device/Device.h"

#include <cmath>

namespace brigade
{

namespace
{

constexpr int64_t BytesPerMegabyte = 1 << 20;

} // namespace

void HotResource::ShowPanel(int64_t total, std::function<void()> callback)
{
    if (Device::Reachability() != NetworkReachability::Carrier)
    {
        SplashLogHelper::Log(LOG_POINT::ResourceWIFI);
        return callback();
    }

    const auto refuse = [total]
    {
        SplashLogHelper::Log(LOG_POINT::Resource3GQuit, {{"param_1", fmt::format("{}.00", total)}});
        GFUtils::Quit();
    };
    // The callback is moved into this closure, so from here on only the player's consent can start
    // the download.
    const auto accept = [callback = std::move(callback)]
    {
        SplashLogHelper::Log(LOG_POINT::Resource3G);
        callback();
    };
    const float amount = Amount(total, total);
    const std::string_view unit = Unit(total);
    const std::string question =
        Debugger::Format(LocalizationManager::GetString("Login_HotUpdate"), fmt::make_format_args(amount, unit));
    if (auto* const dialog =
            ItemSplashDialog::Open(question, "Login_FacebookCancel", "Login_ConfirmUpdate", refuse, accept))
        dialog->SetAutoClose(true);
}

std::string_view HotResource::Unit(int64_t total)
{
    // The limit itself counts as megabytes: 1048575 bytes give "KB", 1048576 give "MB".
    return total < BytesPerMegabyte ? "KB" : "MB";
}

float HotResource::Amount(int64_t bytes, int64_t total)
{
    // The whole download picks the divisor, so progress keeps one unit throughout. 524288 bytes of
    // 2097152 give 0.5, to be read as MB, and 1500000 bytes of it give 1.4305, cut to 1.43.
    const float amount = static_cast<float>(bytes) / (total < BytesPerMegabyte ? 1024 : BytesPerMegabyte);
    return std::floor(amount * 100) / 100;
}

} // namespace brigade
