#pragma once

#include "sdk/records/SdkValue.h"

namespace brigade
{

class XQUtils
{
public:
    /// Milliseconds since 1970, UTC.
    static int64_t Timestamp();

    /// The description of the device that goes with the launch event.
    static SdkMap DeviceExtAttrs();

    static std::string GZip(std::string_view data);

    /// Nothing for damaged data.
    static std::optional<std::string> DeGZip(std::string_view data);
};

class XQFileUtils
{
public:
    /// Deletes a file, or a folder with all that is in it; nothing happens when there is neither.
    static void Delete(const std::string& path);
};

} // namespace brigade
