/*
 * Sends SDK events, posts and downloads to an HTTPS server inside the test process and checks both
 * the bytes that arrive and the code handed back. A test sets `answer`, makes a request and runs
 * frames until the handler is called. Meanwhile the server's thread stores the request in
 * `received` and replies with `answer`. So `answer` must be set before the request, and `received`
 * read after its result has come.
 */
#include "platform/io/Files.h"
#include "platform/net/HttpRequest.h"
#include "sdk/XQUtils.h"
#include "sdk/services/XQNetwork.h"
#include "support/HttpServer.h"
#include "support/RecordingSdk.h"
#include "support/RunFrames.h"

namespace brigade
{

namespace
{

class Uploads : public RecordingSdkTest
{
protected:
    // Runs after the members below are made, so `trusted` holds the earlier setting and the PEM
    // file is already written.
    Uploads() { HttpRequest::trustedCertificates = folder / "server.pem"; }

    /// Makes a request and waits for its answer.
    template <class Result = XQResult, class Ask>
    static Result Await(const Ask& ask)
    {
        // Stays empty if the handler is never called; `value()` then throws, which ends this test
        // instead of returning a made-up result.
        std::optional<Result> answer;
        ask([&](const Result& result) { answer = result; });
        EXPECT_TRUE(RunFramesUntil([&] { return answer.has_value(); }));
        return answer.value();
    }

    int Upload(const std::string& tag, bool gzip)
    {
        Configure(R"({"Talvek":{"gameId":7},"BI":{"key":"K","url":")" + server.Url().substr(8) + R"(/bi"}})");
        return Await([&](auto handler) { XQManager::TraceRTBIEvent(tag, gzip, MakeSdkMap({{"a", 1}}), handler); }).Code;
    }

    // The order matters: `server` uses the three members above it, so it is made last and
    // destroyed first, joining its threads while those still exist.
    const SavedValue<std::string> trusted{HttpRequest::trustedCertificates};
    const TestCertificate certificate{folder / "server.pem"};
    HttpServer::Request received;
    HttpServer::Answer answer{"PRIVATE"};
    const HttpServer server{[this](const HttpServer::Request& request)
                            {
                                received = request;
                                return answer;
                            },
                            &certificate};
};

TEST_F(Uploads, AnEventArrivesSignedOverHttps)
{
    for (const bool gzip : {false, true})
    {
        ASSERT_EQ(Upload("a&b c", gzip), 0);
        const std::string body = gzip ? XQUtils::DeGZip(received.body).value() : received.body;
        // The time can't be known beforehand, so it is taken from the body and must then match in
        // the address and the signature.
        const std::string time = SdkValue::ParseMap(body).value().Find("ts")->ToText();
        // The signature covers the tag as written, "a&b c", while the address carries it escaped
        // as "a%26b%20c".
        const std::string signature = NativePluginTools::MD5("0:a&b c:K:" + time);
        EXPECT_EQ(
            body,
            R"({"ev":"custom","ts":")" + time +
                R"(","attrs":{"msg_type":"payload","app_id":"7","sdk_version":"","device_id":"","client_uuid":"","qvid":""},"payload":{"a":1}})");
        EXPECT_THAT(received.head, testing::StartsWith("POST /bi/log?pid=0&tag=a%26b%20c&timestamp=" + time +
                                                       "&signature=" + signature + " "));
        // A compressed body is announced by this header, not by Content-Encoding.
        EXPECT_EQ(received.head.find("Accept-Encoding: deflate") != std::string::npos, gzip);
        EXPECT_EQ(received.head.find("Content-Encoding"), std::string::npos);
        EXPECT_FALSE(Logged(signature) || Logged("PRIVATE"));
    }
    // An empty 204 counts as a failure, although its status is a 2xx.
    answer = {"", "204 No Content"};
    EXPECT_EQ(Upload("tag", false), 10000);
}

TEST_F(Uploads, NoEventGoesToAServerThatIsNotTrusted)
{
    HttpRequest::trustedCertificates.clear();
    EXPECT_EQ(Upload("tag", false), 10000);
    // The connection fails before any HTTP is sent, so the server's handler never ran.
    EXPECT_EQ(received.head, "");
}

TEST_F(Uploads, APostReadsTheEnvelope)
{
    if (XQNetwork::Reachable() == XQReachable::None)
        GTEST_SKIP() << "without a network interface a POST answers at once";
    // A code given as the text "7" is read as a number, and data that is a list is dropped. A 500
    // yields 10000 even when its body says 0.
    const std::pair<HttpServer::Answer, const char*> cases[] = {
        {{R"({"code":0,"msg":"ok","payload":"p","data":{"a":1}})"},
         R"({"payload":"p","data":{"a":1},"code":0,"message":"ok"})"},
        {{R"({"code":"7","data":[1]})"}, R"({"code":7,"message":"Net error"})"},
        {{"[]"}, R"({"code":10000,"message":"Net error"})"},
        {{R"({"code":0})", "500 Broken"}, R"({"code":10000,"message":"Net error"})"}};
    for (const auto& [served, expected] : cases)
    {
        answer = served;
        EXPECT_EQ(XQKVObject::ToJSON(Await<XQDataResult>(
                      [&](auto handler) {
                          XQNetwork::Instance()->POST(server.Url(), MakeSdkMap({{"q", 1}}), handler);
                      })),
                  expected);
        EXPECT_EQ(received.body, R"({"q":1})");
    }
}

TEST_F(Uploads, ADownloadSucceedsOnlyWhenItsFileIsWritten)
{
    const std::string path = folder / "file";
    const auto download = [&](const std::string& target)
    { return Await([&](auto handler) { XQNetwork::Instance()->Download(server.Url(), target, handler); }).Code; };
    // The cases share one path and build on each other: the three failures must leave "plain" from
    // the first in place, and only the last replaces it. A JSON body with a code other than 0 is
    // an error, not content.
    const std::tuple<HttpServer::Answer, int, const char*> cases[] = {{{"plain"}, 0, "plain"},
                                                                      {{R"({"code":3})"}, 3, "plain"},
                                                                      {{""}, 10005, "plain"},
                                                                      {{"", "204 No Content"}, 10000, "plain"},
                                                                      {{R"({"code":0})"}, 0, R"({"code":0})"}};
    for (const auto& [served, code, content] : cases)
    {
        answer = served;
        EXPECT_EQ(download(path), code);
        EXPECT_EQ(Files::Read(path), content);
    }
    // The path runs through a regular file, so it can't be created; the server still answers with
    // code 0, which leaves writing as the cause.
    EXPECT_NE(download(path + "/below a file"), 0);
}

} // namespace

} // namespace brigade
