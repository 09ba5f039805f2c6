#pragma once

#include "core/Console.h"

#include <exception>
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

    /// Runs a side effect: its failure is logged, and must not stop the caller.
    template <class Effect>
    static void Try(const Effect& effect)
    {
        try
        {
            effect();
        }
        catch (const std::exception& error)
        {
            Console::Write(LogLevel::Error, std::string("[XQSDK] ") + error.what());
        }
    }

    /// What a line shows in place of a text that is secret or private.
    static std::string Redact(std::string_view text) { return "<" + std::to_string(text.size()) + " bytes>"; }
};

} // namespace brigade
