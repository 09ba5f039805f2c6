/*
 * Answers the plugin-tools calls from the machine itself. Each call is matched by name and handled
 * at once, and a name without a branch, like an action without a result, returns a default Value.
 */
#include "sdk/native/DesktopTools.h"

#include "platform/device/Device.h"
#include "platform/input/Clipboard.h"
#include "platform/io/Files.h"
#include "sdk/native/NativeNames.h"
#include "sdk/ports/MessageBox.h"

#include <filesystem>

namespace brigade
{

AndroidObject::Value DesktopTools::Invoke(std::string_view method, const std::vector<Value>& arguments)
{
    // The first argument is the activity.
    const auto text = [&](size_t index) { return std::get<std::string>(arguments.at(index)); };

    // The texts start at index 1, after the activity. A missing argument or one that is no string
    // throws.
    if (method == ToolsMethod::ShowMessageBox)
        MessageBox::Instance().Show(text(1), text(2));
    else if (method == ToolsMethod::CopyToClipboard)
        Clipboard::Instance().SetText(text(1));
    else if (method == ToolsMethod::PasteFromClipboard)
        return Clipboard::Instance().Text();
    else if (method == ToolsMethod::GetCpuInfo)
        return Device::Current().processorType;
    else if (method == ToolsMethod::GetFreeDiskSpace)
    {
        std::error_code error;
        const auto space = std::filesystem::space(Files::WritableFolder(), error);
        // This counts the bytes open to an ordinary user, which can be fewer than all free ones.
        // An error gives 0.
        return static_cast<int64_t>(error ? 0 : space.available);
    }
    return {};
}

} // namespace brigade
