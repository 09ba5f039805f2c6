#pragma once

#include <string>
#include <string_view>

namespace brigade
{

/// Where the native side, or its stand-in, leaves its answers.
class SdkInbox
{
public:
    /// Has XQSDKCallback receive a message in the next frame, in the order of posting. Any thread may post.
    static void Post(std::string_view method, std::string text);
};

} // namespace brigade
