#pragma once

#include "sdk/services/XQLoggedException.h"

#include <utility>

namespace brigade
{

/// The one reporter: every error line of the log, and so every exception that a frame, a packet, the inbox or a script
/// call catches, becomes a non-fatal exception of the crash reporter. So does an exception that ends the process.
class XQExceptionHelper
{
public:
    /// Hooks into the log and into std::terminate, once. Call it on the main thread: the errors of other threads are
    /// reported there, in the next frame.
    static void RegistExceptionHandler();

    /// Takes the hooks out again.
    static void Shutdown();

    /// Reports an error line.
    static void HandleLog(std::string_view message, std::string_view stackTraceString = {});

    /// The name and the reason in "Name: reason"; any other message is the reason of an "Exception".
    static std::pair<std::string, std::string> GetMessageParts(std::string_view message);

    /// Reports at once. What is logged or thrown meanwhile is not reported in turn.
    static void LogException(const XQLoggedException& exception);

private:
    [[noreturn]] static void HandleException();
};

} // namespace brigade
