/*
 * Builds one request per server and reports its start, then hands them all to a coroutine that
 * looks at them once per frame. Each request is judged once, as good or failed, and that outcome
 * is reported and counted. Good answers go to the callback with their index. The loop ends when
 * all requests are judged.
 */
#include "framework/io/FastServerFetch.h"

#include "core/Clock.h"
#include "core/Console.h"
#include "framework/device/Platform.h"
#include "framework/ports/AppTelemetry.h"
#include "framework/ports/ConfigValues.h"
#include "platform/net/HttpRequest.h"
#include "platform/scene/Routine.h"

#include <fmt/format.h>

namespace brigade
{

namespace
{

constexpr int ConfigServerError1 = 3201;
constexpr int ConfigServerStartEach = 3206;
constexpr int ConfigServerSucccessEach = 3207;

struct RequestData
{
    std::string uri;
    HttpRequest request;
    bool hasCheck = false; ///< its outcome has been handled
};

using Requests = std::vector<RequestData>;

void Report(int point, const RequestData& data, std::map<std::string, std::string> parameters)
{
    parameters["param_1"] = data.uri;
    parameters["param_2"] = Platform::GetNetwokType();
    AppTelemetry::Instance().LogPoint(point, parameters);
}

/// Why a request counts as failed.
struct Failure
{
    std::string data;
    const char* code;
};

/// What is wrong with a request that has ended or waited too long.
std::optional<Failure> FindFailure(const HttpRequest& request, double time)
{
    // Time is tested first, so a request that has ended but is first looked at after the limit
    // still counts as a timeout.
    if (time > FastServerFetch::TIME_OUT)
        return Failure{"timeout", "1"};
    if (!request.Error().empty())
        return Failure{request.Error(), "2"};
    // A request without an error may still have brought some other page, so the body must contain
    // this marker.
    if (request.Body().find("[CONFIG]") == std::string::npos)
        return Failure{request.Body(), "3"};
    return std::nullopt;
}

// Takes its arguments by value: the coroutine runs on after Init has returned, when references to
// Init's locals would dangle.
Routine<> Watch(Requests requests, FastServerFetch::Callback callback)
{
    const double start = Clock::UnscaledTime();
    size_t checked = 0;
    size_t failed = 0;
    while (checked < requests.size())
    {
        co_await NextFrame();
        const double time = Clock::UnscaledTime() - start;
        for (size_t i = 0; i < requests.size(); i++)
        {
            RequestData& data = requests[i];
            if (data.hasCheck || (!data.request.IsDone() && time <= FastServerFetch::TIME_OUT))
                continue;
            data.hasCheck = true;
            checked++;

            if (const auto failure = FindFailure(data.request, time))
            {
                Report(ConfigServerError1, data, {{"param_3", failure->data}, {"param_4", failure->code}});
                // With three servers the third failure brings the count to 3 and sends the one
                // empty answer; after a single success the count can reach only 2, so it is not
                // sent.
                if (++failed == requests.size())
                    callback(std::nullopt, -1);
                continue;
            }
            Report(ConfigServerSucccessEach, data, {{"param_3", fmt::format("{:.2f}", time)}});
            callback(data.request.Body(), static_cast<int>(i));
        }
    }
}

} // namespace

void FastServerFetch::Init(const std::vector<std::string>& servers, const std::string& name, Callback callback)
{
    if (servers.empty())
    {
        // Without requests the loop in Watch would not run once and the callback would never be
        // called, so the answer is given here, before Init returns.
        callback(std::nullopt, -1);
        return;
    }

    Requests requests;
    for (const std::string& server : servers)
    {
        Console::Write(LogLevel::Info, server);
        const std::string uri = ConfigValues::Instance().ConfigUrl(server) + "/" + name;
        // The login page of a public network may have answered the last try, and would go on doing so.
        requests.push_back({uri, HttpRequest({.address = uri, .timeoutSeconds = 10, .forgetsHost = true})});
        Report(ConfigServerStartEach, requests.back(), {});
    }
    Routines::Start(Watch(std::move(requests), std::move(callback)));
}

} // namespace brigade
