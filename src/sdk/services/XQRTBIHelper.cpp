/*
 * Signs, packs and posts a single event per call. TraceEvent builds the address and the body, then
 * UploadTask polls the request each frame and reports to the handler. A missing endpoint travels
 * as an empty address, which UploadTask answers with a network error.
 */
#include "sdk/services/XQRTBIHelper.h"

#include "platform/net/HttpRequest.h"
#include "sdk/XQInternal.h"
#include "sdk/XQLog.h"
#include "sdk/XQSDKConfig.h"
#include "sdk/XQUtils.h"
#include "sdk/native/NativePluginTools.h"

#include <fmt/core.h>

namespace brigade
{

namespace
{

/// Empty when no endpoint is configured.
std::string SignedUrl(const std::string& tag, const std::string& time)
{
    const std::string endpoint = XQSDKConfig::BIUrl().value_or("");
    if (endpoint.empty())
        return {};
    // The hash covers the raw tag, while the URL carries the encoded one: for "a b" it takes "a
    // b", not "a%20b". The 0 in front is the same value as pid in the URL.
    const std::string signature =
        NativePluginTools::MD5(fmt::format("0:{}:{}:{}", tag, XQSDKConfig::BIKey().value_or(""), time));
    return fmt::format("https://{}/log?pid=0&tag={}&timestamp={}&signature={}", endpoint,
                       HttpRequest::PercentEncode(tag), time, signature);
}

Routine<> UploadTask(HttpRequest::Options options, SdkHandler<XQResult> handler)
{
    // Waiting before the address is looked at keeps the handler from running inside TraceEvent,
    // even when there is nothing to send.
    co_await NextFrame();

    bool isAccepted = false;
    if (!options.address.empty())
    {
        const HttpRequest request(options);
        while (!request.IsDone())
            co_await NextFrame();
        Console::Write(LogLevel::Info, fmt::format("响应链接 : {0} 状态码 : {1} [HTTP] response : {2}",
                                                   HttpRequest::Redact(options.address), request.Status(),
                                                   XQLog::Redact(request.Body())));
        isAccepted = request.Error().empty() && request.Status() == 200;
    }
    if (handler)
        handler(isAccepted ? XQResult::Success() : XQResult::NetError());
}

} // namespace

void XQRTBIHelper::TraceEvent(const std::string& tag, bool gzip, const SdkMap& payload, SdkHandler<XQResult> handler)
{
    // One reading serves the signature, the URL and the event's "ts", so the three agree.
    const std::string time = std::to_string(XQUtils::Timestamp());
    SdkMap attributes = MakeSdkMap({{"msg_type", "payload"}});
    XQInternal::AddIdentity(attributes);
    const SdkValue event = MakeSdkMap({{"ev", "custom"}, {"ts", time}, {"attrs", attributes}, {"payload", payload}});

    // An empty "Expect" turns the 100-continue handshake off.
    HttpRequest::Options options{.address = SignedUrl(tag, time),
                                 .timeoutSeconds = 3,
                                 .body = event.ToJson(),
                                 .headers = {"Content-Type: application/json", "Expect:"}};
    if (gzip)
    {
        // The endpoint expects this header with a compressed body, and no "Content-Encoding".
        options.headers.push_back("Accept-Encoding: deflate");
        options.body = XQUtils::GZip(*options.body);
    }
    // The routine is started all the same, because the handler still has to get its answer.
    if (options.address.empty())
        XQLog::Log("No BI url is configured: " + tag);
    StartRoutine(UploadTask(std::move(options), std::move(handler)));
}

} // namespace brigade
