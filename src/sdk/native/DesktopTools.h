#pragma once

#include "platform/device/AndroidObject.h"

namespace brigade
{

/// Stands in for the native plugin tools where there is no Android: the clipboard, the disk and the processor are the
/// machine's, and a message box is a warning in the log.
class DesktopTools : public AndroidObject
{
public:
    Value Invoke(std::string_view method, const std::vector<Value>& arguments) override;
};

} // namespace brigade
