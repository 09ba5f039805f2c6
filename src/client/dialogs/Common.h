#pragma once

#include <cstdint>
#include <functional>
#include <string_view>

namespace brigade
{

/// Tips and server errors, which the scripts show.
class Common
{
public:
    /// With `key`, the text is looked up in the current language.
    static void OpenTip(std::string_view text, bool key);
    static void OpenTipWithError(std::string_view text, bool key) { OpenTip(text, key); }

    /// A notice with one button; both texts are keys.
    static void OpenTipOkLoading(std::string_view key, std::string_view btnKey, std::function<void()> callBack);

    /// Ends the wait for a reply, and shows the text of a result code.
    static void OpenServerError(uint32_t errorCode);
};

} // namespace brigade
