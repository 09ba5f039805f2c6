/*
 * Turns error lines of the log and uncaught exceptions into records of the crash reporter. Lines
 * arrive through a listener on the console, and those of other threads are queued to the main
 * thread; the terminate handler reports at once on the thread that failed. Both paths meet in
 * LogException, which writes the frames as JSON. One flag makes sure the hooks go in and come out
 * once, and another, kept per thread, stops a report from causing further ones.
 */
#include "sdk/services/XQExceptionHelper.h"

#include "core/Console.h"
#include "core/TrimSpace.h"
#include "platform/device/Device.h"
#include "platform/scene/MainThread.h"
#include "sdk/XQInternal.h"
#include "sdk/XQLog.h"

#include <cstdlib>
#include <thread>

namespace brigade
{

namespace
{

bool sIsHooked = false;
std::terminate_handler sNextTerminate = nullptr;
// Per thread, so that a report on one thread does not swallow the errors of another.
thread_local bool sIsReporting = false;

/// A line of Debugger without its "thread-frame-: ", which would else be the name of every report.
std::string_view WithoutLogPrefix(std::string_view line)
{
    const size_t end = line.find_first_not_of("0123456789-");
    // In "1-57-: Foo: bar" the first other character is the colon at 5; "-: " starts at 4, and
    // what follows from 7 on is "Foo: bar".
    const bool hasPrefix = end != line.npos && end > 0 && line.substr(end - 1).starts_with("-: ");
    return hasPrefix ? line.substr(end + 2) : line;
}

} // namespace

void XQExceptionHelper::RegistExceptionHandler()
{
    if (std::exchange(sIsHooked, true))
        return;

    sNextTerminate = std::set_terminate(HandleException);
    // The thread that registers is taken for the main one, and its lines are reported without a
    // detour.
    Console::SetErrorListener(
        [mainThread = std::this_thread::get_id()](std::string_view line)
        {
            // Tested on the thread that logs, before anything is queued: an error line written by
            // a report would otherwise start the next report.
            if (sIsReporting)
                return;
            if (std::this_thread::get_id() == mainThread)
                return HandleLog(line);
            // The line is copied because the view may not last until the next frame.
            MainThread::Post(
                [queued = std::string(line)]
                {
                    // Shutdown may have run since the line was queued.
                    if (sIsHooked)
                        HandleLog(queued);
                });
        });
    XQLog::Log("Exception handlers registered with Brigade " + Device::Current().applicationVersion);
}

void XQExceptionHelper::Shutdown()
{
    if (!std::exchange(sIsHooked, false))
        return;
    Console::SetErrorListener({});
    std::set_terminate(sNextTerminate);
}

void XQExceptionHelper::HandleLog(std::string_view message, std::string_view stackTraceString)
{
    const auto [name, reason] = GetMessageParts(WithoutLogPrefix(message));
    LogException({name, reason, std::string(stackTraceString)});
}

std::pair<std::string, std::string> XQExceptionHelper::GetMessageParts(std::string_view message)
{
    const size_t colon = message.find(':');
    const std::string_view name = TrimSpace(message.substr(0, colon));
    // A name with a blank inside is ordinary prose: "Cannot open file: a.txt" becomes an
    // "Exception" with the whole line as its reason, while "IOError: disk full" is split in two.
    if (colon == message.npos || name.find(' ') != name.npos)
        return {"Exception", std::string(message)};
    return {std::string(name), std::string(TrimSpace(message.substr(colon + 1)))};
}

void XQExceptionHelper::LogException(const XQLoggedException& exception)
{
    if (std::exchange(sIsReporting, true))
        return;
    try
    {
        SdkList frames;
        for (const StackFrame& frame : exception.ParsedStackTrace)
            frames.push_back(MakeSdkMap({{"class", frame.className},
                                         {"method", frame.method},
                                         {"file", frame.file},
                                         {"line", frame.line},
                                         {"symbol", frame.symbol}}));
        XQInternal::RecordException(exception.Name, exception.what(), SdkValue(std::move(frames)).ToJson());
    }
    catch (const std::exception& error)
    {
        // The flag is still set here, so the listener skips this error line; otherwise a failing
        // reporter would feed itself without end.
        Console::Write(LogLevel::Error, std::string("[XQSDK] an exception was not recorded: ") + error.what());
    }
    // Reached after a failure as well, since it was caught above. Left set, the flag would silence
    // this thread's later reports.
    sIsReporting = false;
}

void XQExceptionHelper::HandleException()
{
    // There is no next frame to wait for, whichever thread this is.
    try
    {
        // std::terminate can also be called with no exception in flight; then nothing is recorded
        // and the next handler runs straight away.
        if (const auto exception = std::current_exception())
            std::rethrow_exception(exception);
    }
    catch (const std::exception& exception)
    {
        LogException(XQLoggedException::FromException(exception));
    }
    catch (...)
    {
        LogException({"Exception", "an unknown exception"});
    }
    sNextTerminate();
    // A terminate handler must not return, so this ends the process if the earlier one does.
    std::abort();
}

} // namespace brigade
