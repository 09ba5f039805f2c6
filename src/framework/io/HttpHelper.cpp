/*
 * Runs GET requests as routines that check once a frame whether the answer has come. Both public
 * calls share one helper, which turns a failed request into a logged error and an empty optional.
 */
#include "framework/io/HttpHelper.h"

#include "core/Console.h"
#include "platform/net/HttpRequest.h"

#include <fmt/core.h>

namespace brigade
{

namespace
{

Routine<std::optional<std::string>> Get(const char* operation, std::string url, int timeout)
{
    const HttpRequest request({.address = url, .timeoutSeconds = timeout});
    while (!request.IsDone())
        co_await NextFrame();
    // Success is judged by the error text alone, so an empty body still counts as an answer.
    if (request.Error().empty())
        co_return request.Body();

    Console::Write(LogLevel::Error, fmt::format("{} {} {}", operation, HttpRequest::Redact(url), request.Error()));
    co_return std::nullopt;
}

} // namespace

Routine<std::optional<std::string>> HttpHelper::GetString(std::string url, int timeout)
{
    Console::Write(LogLevel::Info, HttpRequest::Redact(url));
    return Get("GetString", std::move(url), timeout);
}

Routine<std::optional<std::string>> HttpHelper::GetBytes(std::string url)
{
    return Get("GetBytes", std::move(url), TIMEOUT);
}

} // namespace brigade
