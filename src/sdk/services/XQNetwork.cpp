/*
 * Runs HTTP posts and downloads as routines that poll their request once a frame and then hand one
 * result to the handler. A post's answer goes through ReadPostAnswer, a download's through
 * SaveDownload, and both take a server's code and message over with WithEnvelope. The reachability
 * observer is a routine too, but it repeats until it is stopped.
 */
#include "sdk/services/XQNetwork.h"

#include "platform/device/Device.h"
#include "platform/io/Files.h"
#include "platform/net/HttpRequest.h"
#include "sdk/XQLog.h"

#include <fmt/core.h>

namespace brigade
{

namespace
{

/// Logs how a request has ended; true when there is an answer to read.
bool LogOutcome(const std::string& url, const HttpRequest& request)
{
    Console::Write(LogLevel::Info,
                   fmt::format("\n响应链接 : {}\n状态码 : {}", HttpRequest::Redact(url), request.Status()));
    // The status is not tested here: DownloadTask asks for 200 itself, while PostTask reads the
    // body whatever the status is.
    if (request.Error().empty())
        XQLog::Log("[HTTP] response : " + XQLog::Redact(request.Body()));
    return request.Error().empty();
}

// A missing key and a null value both give nothing, so the caller keeps its default.
SdkText EnvelopeText(const SdkMap& envelope, const std::string& key)
{
    const SdkValue* const value = envelope.Find(key);
    return value && !value->IsNull() ? SdkText(value->ToText()) : std::nullopt;
}

/// The result with the code and the message that the envelope has.
XQResult WithEnvelope(XQResult result, const SdkMap& envelope)
{
    // Without a "code" the result keeps the one it came with; a code that is not a number becomes
    // Unknown.
    if (const SdkText code = EnvelopeText(envelope, "code"))
        result.Code = SdkValue(code).ToInt().value_or(XQCode::Unknown);
    if (const SdkText message = EnvelopeText(envelope, "msg"))
        result.Message = message;
    return result;
}

// Starts from a network error, so an empty body, one that is no JSON map, or one without "code"
// still counts as failed.
XQDataResult ReadPostAnswer(const std::string& body)
{
    const SdkMap envelope = SdkValue::ParseMap(body).value_or(SdkMap());
    XQDataResult result{WithEnvelope(XQResult::NetError(), envelope), EnvelopeText(envelope, "payload")};
    if (const SdkValue* const data = envelope.Find("data"); data && data->As<SdkMap>())
        result.Data = *data->As<SdkMap>();
    return result;
}

XQResult SaveDownload(const std::string& body, const std::string& path)
{
    // Returning before the write keeps an existing file from being replaced by an empty one.
    if (body.empty())
        return XQResult::Unknown();

    XQResult result = XQResult::Success();
    // A body in braces may be a file or an error envelope. Without a "code" it stays a success and
    // is written; if it cannot be parsed, it is refused.
    if (body.starts_with('{') && body.ends_with('}'))
    {
        const auto envelope = SdkValue::ParseMap(body);
        result = envelope ? WithEnvelope(result, *envelope) : XQResult::Unknown();
    }
    // The write is tried only after a success, so an error envelope leaves the old file alone.
    return result.Code != XQCode::Success || Files::Write(path, body) ? result : XQResult::Unknown();
}

// The options are taken by value because the routine outlives the call that started it.
Routine<> PostTask(HttpRequest::Options options, SdkHandler<XQDataResult> handler)
{
    const HttpRequest request(options);
    do
        co_await NextFrame();
    while (!request.IsDone());

    const XQDataResult result = ReadPostAnswer(LogOutcome(options.address, request) ? request.Body() : "");
    if (handler)
        handler(result);
}

Routine<> DownloadTask(std::string url, std::string path, SdkHandler<XQResult> handler)
{
    const HttpRequest request({.address = url, .timeoutSeconds = 10});
    do
        co_await NextFrame();
    while (!request.IsDone());

    const bool isServed = LogOutcome(url, request) && request.Status() == 200;
    const XQResult result = isServed ? SaveDownload(request.Body(), path) : XQResult::NetError();
    if (handler)
        handler(result);
}

// The first report comes after a second. An empty handler ends the routine at once.
Routine<> ObserveTask(SdkHandler<XQReachable> handler)
{
    while (handler)
    {
        co_await WaitSeconds(1);
        handler(XQNetwork::Reachable());
    }
}

} // namespace

XQReachable XQNetwork::Reachable()
{
    const NetworkReachability reachability = Device::Reachability();
    if (reachability == NetworkReachability::None)
        return XQReachable::None;
    return reachability == NetworkReachability::Carrier ? XQReachable::WWAN : XQReachable::Wifi;
}

void XQNetwork::POST(const std::string& url, const SdkMap& content, SdkHandler<XQDataResult> handler)
{
    if (Reachable() != XQReachable::None)
        StartRoutine(PostTask({.address = url,
                               .timeoutSeconds = 3,
                               .body = SdkValue(content).ToJson(),
                               .headers = {"Content-Type: application/json"}},
                              std::move(handler)));
    else if (handler)
        handler({XQResult::NetError()});
}

void XQNetwork::Download(const std::string& url, const std::string& path, SdkHandler<XQResult> handler)
{
    StartRoutine(DownloadTask(url, path, std::move(handler)));
}

void XQNetwork::ObserveReachable(SdkHandler<XQReachable> handler)
{
    StartRoutine(ObserveTask(std::move(handler)));
}

} // namespace brigade
