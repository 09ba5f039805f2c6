#pragma once

#include "core/Console.h"

#include <string>
#include <string_view>

namespace brigade
{

/// The SDK's lines in the engine's log.
class XQLog
{
public:
    static void Log(std::string_view message)
    {
        Console::Write(LogLevel::Info, "__[XQSDK]__  " + std::string(message));
    }

    /// What a line shows in place of a text that is secret or private.
    static std::string Redact(std::string_view text) { return "<" + std::to_string(text.size()) + " bytes>"; }

    /// A URL without its query, which may hold signatures and tokens.
    static std::string RedactUrl(std::string_view url) { return std::string(url.substr(0, url.find_first_of("?#"))); }
};

} // namespace brigade
