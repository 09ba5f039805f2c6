#pragma once

#include "platform/device/AndroidObject.h"

namespace brigade
{

/// Stands in for the native plugin tools where there is no Android: the clipboard, the disk, the processor and the
/// message box are the machine's.
class DesktopTools : public AndroidObject
{
public:
    Value Invoke(std::string_view method, const std::vector<Value>& arguments) override;
};

} // namespace brigade
