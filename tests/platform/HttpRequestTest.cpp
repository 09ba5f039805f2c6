#include "platform/net/HttpRequest.h"
#include "support/HttpServer.h"
#include "support/SavedValue.h"
#include "support/TemporaryFolder.h"

#include <dlfcn.h>
#include <netdb.h>

#include <atomic>
#include <gmock/gmock.h>
#include <latch>
#include <semaphore>
#include <tuple>

namespace brigade
{
namespace
{

/// Knows this machine as "*.test", and answers only as often as a test has allowed.
namespace NameServer
{
std::counting_semaphore<> questions(0);
std::counting_semaphore<> answers(0);
std::atomic<bool> hasGivenUp = false;
} // namespace NameServer

} // namespace
} // namespace brigade

/// Takes the place of the system's in this whole program, for the HTTP library too.
extern "C" int getaddrinfo(const char* host, const char* service, const addrinfo* wanted, addrinfo** found)
{
    using namespace brigade;
    if (host && std::string_view(host).ends_with(".test"))
    {
        NameServer::questions.release();
        // A request that waits for this must fail its test, not block it.
        if (!NameServer::answers.try_acquire_for(std::chrono::seconds(20)))
        {
            NameServer::hasGivenUp = true;
            return EAI_AGAIN;
        }
        host = "127.0.0.1";
    }
    static const auto systems = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
    return systems(host, service, wanted, found);
}

namespace brigade
{

TEST(HttpRequest, SendsWhatItIsGivenAndKeepsTheWholeAnswer)
{
    const std::string large(3'000'000, 'x');
    const HttpServer server(
        [&](const HttpServer::Request& request) -> HttpServer::Answer
        {
            if (request.head.starts_with("POST /echo "))
                return {request.head.substr(request.head.find("X-Test:")) + "|" + request.body};
            return {large};
        });

    HttpRequest get({.address = server.Url()});
    const HttpRequest post({.address = server.Url() + "/echo", .body = "{}", .headers = {"X-Test: yes"}});
    get.Wait();
    post.Wait();

    EXPECT_EQ(get.Error(), "");
    EXPECT_TRUE(get.Body() == large);
    EXPECT_EQ(get.ReceivedBytes(), large.size());
    EXPECT_THAT(post.Body(), testing::AllOf(testing::StartsWith("X-Test: yes"), testing::EndsWith("|{}")));
}

TEST(HttpRequest, TellsWhatWentWrong)
{
    std::latch testEnds(1);
    const HttpServer server(
        [&](const HttpServer::Request& request) -> HttpServer::Answer
        {
            if (request.head.starts_with("GET /slow"))
                testEnds.wait();
            return {"", "404 Not Found"};
        });

    HttpRequest missing({.address = server.Url()});
    HttpRequest late({.address = server.Url() + "/slow", .timeoutSeconds = 1});
    HttpRequest aborted({.address = server.Url() + "/slow"});
    HttpRequest forbidden({.address = "ftp://127.0.0.1/"});
    HttpRequest replaced({.address = server.Url() + "/slow"});
    replaced = HttpRequest({.address = "http://127.0.0.1:1/"});

    aborted.Abort();
    for (const HttpRequest* request : {&missing, &late, &aborted, &forbidden, &replaced})
    {
        request->Wait();
        EXPECT_NE(request->Error(), "");
        EXPECT_EQ(request->Body(), "");
    }
    EXPECT_THAT(missing.Error(), testing::HasSubstr("404"));
    testEnds.count_down();
}

TEST(HttpRequest, WaitsForNoNameLookupOfAnEndedOne)
{
    const HttpServer server([](const HttpServer::Request&) -> HttpServer::Answer { return {"here"}; });
    HttpRequest ended({.address = "http://silent.test"});
    NameServer::questions.acquire();
    ended.Abort();
    const HttpRequest next({.address = server.Url()});
    next.Wait();
    EXPECT_EQ(next.Body(), "here");
    EXPECT_FALSE(NameServer::hasGivenUp);
    NameServer::answers.release();
}

TEST(HttpRequest, LooksAHostUpAnewThatItIsToForget)
{
    const HttpServer server([](const HttpServer::Request&) -> HttpServer::Answer { return {"here"}; });
    const std::string address = "http://moving.test" + server.Url().substr(server.Url().rfind(':'));
    for (int i = 0; i < 2; ++i)
    {
        NameServer::answers.release();
        const HttpRequest request({.address = address, .forgetsHost = true});
        request.Wait();
        EXPECT_EQ(request.Body(), "here");
        EXPECT_TRUE(NameServer::questions.try_acquire());
    }
    const HttpRequest next({.address = address});
    next.Wait();
    EXPECT_EQ(next.Body(), "here") << "although nobody answers a third question";
}

TEST(HttpRequest, ALogShowsNoSecretsOfAnAddress)
{
    for (const auto& [address, shown] : {std::pair{"https://user:pass@host:1/a@b?token=1#x", "https://host:1/a@b"},
                                         {"ftp://host/path", "ftp://host/path"},
                                         {"user:p@ss@host?q", "host"},
                                         {"", ""}})
        EXPECT_EQ(HttpRequest::Redact(address), shown);
}

TEST(HttpRequest, FollowsRedirectionsButNotForEverNorToAFile)
{
    std::atomic<int> circles = 0;
    const HttpServer server(
        [&](const HttpServer::Request& request) -> HttpServer::Answer
        {
            const auto to = [](const std::string& place) { return "302 Found\r\nLocation: " + place; };
            if (request.head.starts_with("GET /moved"))
                return {"", to("/")};
            if (request.head.starts_with("GET /file"))
                return {"", to("file:///proc/self/status")};
            if (request.head.starts_with("GET /circle") && ++circles < 100)
                return {"", to("/circle")};
            return {"here"};
        });

    for (const auto& [path, body] : {std::pair{"/moved", "here"}, {"/file", ""}, {"/circle", ""}})
    {
        const HttpRequest request({.address = server.Url() + path});
        request.Wait();
        EXPECT_EQ(request.Body(), body) << path;
        EXPECT_EQ(request.Error().empty(), !request.Body().empty()) << path;
    }
}

TEST(HttpRequest, IsNotRedirectedFromHttpsToHttp)
{
    const TemporaryFolder folder;
    const SavedValue trusted(HttpRequest::trustedCertificates);
    HttpRequest::trustedCertificates = folder / "server.pem";
    const TestCertificate certificate(HttpRequest::trustedCertificates);

    std::string target;
    const auto answer = [&](const HttpServer::Request& request) -> HttpServer::Answer
    {
        const bool isMoved = request.head.starts_with("GET /moved");
        return isMoved ? HttpServer::Answer{"", "302 Found\r\nLocation: " + target} : HttpServer::Answer{"here"};
    };
    const HttpServer plain(answer), encrypted(answer, &certificate);
    for (const auto& [from, to, body] :
         {std::tuple{&encrypted, &plain, ""}, {&encrypted, &encrypted, "here"}, {&plain, &encrypted, "here"}})
    {
        target = to->Url();
        const HttpRequest request({.address = from->Url() + "/moved"});
        request.Wait();
        EXPECT_EQ(request.Body(), body) << from->Url() << " to " << target;
    }
}

TEST(HttpRequest, FindsTheFilesOfThePackageWhereverItLies)
{
    const TemporaryFolder folder;
    Files::SetFolders(folder / "", folder / "100% mine #1");
    Files::Write(Files::PackagedFolder() + "/content/a.txt", "here");
    const HttpRequest request({.address = "file://./content/a.txt"});
    request.Wait();
    EXPECT_EQ(request.Body(), "here") << request.Error();
}

TEST(HttpRequest, RefusesToReadAFileThatIsNoOrdinaryOne)
{
    for (const char* const address : {"file:///dev/null", "FILE://localhost/dev/nul%6C", "file:/dev/../dev/null"})
    {
        const HttpRequest request({.address = address});
        request.Wait();
        EXPECT_THAT(request.Error(), testing::HasSubstr("ordinary file")) << address;
    }
}

TEST(HttpRequest, GivesUpOnABodyAboveItsLimit)
{
    const TemporaryFolder folder;
    Files::Write(folder / "long", std::string(100'000, 'x'));
    const HttpRequest request({.address = "file://" + folder / "long", .maxBytes = 50'000});
    request.Wait();
    EXPECT_THAT(request.Error(), testing::HasSubstr("too large"));
    EXPECT_TRUE(request.Body().empty());
}

} // namespace brigade
