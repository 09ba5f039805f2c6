/*
 * Tests downloads from several servers at once and from a list of hosts in turn, against one local
 * server that plays good, broken, empty and slow hosts by the start of the path. The fixture takes
 * the place of the client's telemetry, configuration and loading indicator, and writes down what
 * the downloads tell them. Callbacks arrive while frames run, so tests run frames until the
 * expected number has come in. The latch holds back the slow host, which fixes the order of events
 * without sleeping.
 */
#include "framework/io/FastServerFetch.h"
#include "framework/io/NoticeDownload.h"
#include "framework/ports/AppTelemetry.h"
#include "framework/ports/ConfigValues.h"
#include "framework/ports/LoadingIndicator.h"
#include "support/CapturedLog.h"
#include "support/HttpServer.h"
#include "support/Plugged.h"
#include "support/RunFrames.h"

#include <gmock/gmock.h>
#include <latch>

namespace brigade
{

namespace
{

using testing::ElementsAre;
using testing::Pair;

/// Two ways to reach one server that answers by path, and notes of what the downloads told the client.
class Downloads : public testing::Test, public Plugged<AppTelemetry, ConfigValues, LoadingIndicator>
{
protected:
    Downloads() { Clock::DriveByHand(); }
    // Clears what NoticeDownload keeps between calls, so that one test does not affect the next.
    ~Downloads() override { NoticeDownload::Clear(); }

    void LogPoint(int point, const std::map<std::string, std::string>& parameters) override
    {
        // Only param_4 is noted; a point without it is stored with an empty text.
        const auto code = parameters.find("param_4");
        points.emplace_back(point, code == parameters.end() ? "" : code->second);
    }

    // A key that was not set reads as an empty text, because operator[] adds it.
    std::string ServerConfig(std::string_view key) override { return config[std::string(key)]; }
    void OpenCmdLoading(float /*delay*/) override { blocks++; }
    void CloseCmdLoading() override { blocks--; }

    HttpServer::Answer Answer(const HttpServer::Request& request)
    {
        // Blocks this request until the test counts the latch down, while the server has to go on
        // answering others. The latch never closes again, so later requests pass straight through.
        if (request.head.starts_with("GET /slow"))
            release.wait();
        if (request.head.starts_with("GET /broken"))
            return {"", "500 Internal Server Error"};
        if (request.head.starts_with("GET /empty"))
            return {""};
        // Cuts the path out of the request line: in "GET /fast/file HTTP/1.1", " HTTP" is at 14,
        // so 10 characters from position 4 give "/fast/file".
        return {"[CONFIG] of " + request.head.substr(4, request.head.find(" HTTP") - 4)};
    }

    CapturedLog log;
    // Declared before the server and so destroyed after it, as requests may still be using the
    // latch while the server shuts down.
    std::latch release{1};
    HttpServer server{[this](const HttpServer::Request& request) { return Answer(request); }};
    std::map<std::string, std::string> config;
    std::vector<std::pair<int, std::string>> points;
    // Loading indicators opened minus those closed; 0 means the screen is free.
    int blocks = 0;
};

} // namespace

TEST_F(Downloads, EveryGoodServerIsHeard)
{
    std::vector<std::pair<std::string, int>> answers;
    FastServerFetch::Init({server.Url() + "/slow", server.Url() + "/broken", server.Url() + "/fast"}, "file",
                          [&](const auto& text, int index) { answers.emplace_back(text.value_or("none"), index); });

    // At this point only the slow server is outstanding: one answer and five of the six points are
    // in. Releasing it earlier could swap the two answers.
    EXPECT_TRUE(RunFramesUntil([&] { return answers.size() == 1 && points.size() == 5; }));
    release.count_down();
    EXPECT_TRUE(RunFramesUntil([&] { return answers.size() == 2; }));

    // The number is the server's position in the list, not the order of arrival, so the slow first
    // server still reports 0.
    EXPECT_THAT(answers, ElementsAre(Pair("[CONFIG] of /fast/file", 2), Pair("[CONFIG] of /slow/file", 0)));
    EXPECT_THAT(points, testing::UnorderedElementsAre(Pair(3206, ""), Pair(3206, ""), Pair(3206, ""), Pair(3207, ""),
                                                      Pair(3201, "2"), Pair(3207, "")));
}

TEST_F(Downloads, OnlyWhenAllServersFailIsThereAnAnswerOfNothing)
{
    std::vector<int> answers;
    const auto callback = [&](const auto& text, int index)
    {
        EXPECT_EQ(text, std::nullopt);
        answers.push_back(index);
    };
    // An empty list calls back before Init returns, so callers must be ready for that.
    FastServerFetch::Init({}, "file", callback);
    EXPECT_THAT(answers, ElementsAre(-1)) << "without servers it answers at once";

    FastServerFetch::Init({server.Url() + "/slow", server.Url() + "/empty"}, "file", callback);
    EXPECT_TRUE(RunFramesUntil([&] { return points.size() == 3; }));
    // The slow server is still blocked, so it has to be given up during this run. Only that last
    // failure brings the second -1; the empty answer before it brought none.
    FrameLoop::Run(16);
    EXPECT_THAT(answers, ElementsAre(-1, -1));
    EXPECT_THAT(points, ElementsAre(Pair(3206, ""), Pair(3206, ""), Pair(3201, "3"), Pair(3201, "1")));
    // Lets the blocked request finish, or its handler would go on waiting while the server is
    // taken down.
    release.count_down();
}

TEST_F(Downloads, NoticesComeFromTheFirstHostThatHasThem)
{
    // Hosts are separated by | and tried from the left. For a string, both the error and the empty
    // body count as failures, and the third host answers.
    config["notice_domain"] = server.Url() + "/broken|" + server.Url() + "/empty|" + server.Url() + "/good";
    config["notice_path"] = "notices";
    std::vector<std::optional<std::string>> notices;
    const auto callback = [&](auto notice) { notices.push_back(std::move(notice)); };

    NoticeDownload::DownloadString("today", true, callback);
    EXPECT_EQ(blocks, 1);
    EXPECT_TRUE(RunFramesUntil([&] { return notices.size() == 1; }));
    EXPECT_EQ(blocks, 0);
    // For bytes an empty body is a valid answer, so the search ends at the second host with "".
    NoticeDownload::DownloadBytes("today", false, callback);
    EXPECT_TRUE(RunFramesUntil([&] { return notices.size() == 2; }));

    EXPECT_THAT(notices, ElementsAre("[CONFIG] of /good/notices/today", ""));
}

TEST_F(Downloads, NoticesNeedAConfiguration)
{
    int calls = 0;
    // An answer would add 100 and an empty result adds 1, so the sum 2 proves two empty results.
    // Both come at once, without a frame, but the error is logged only the first time.
    const auto callback = [&](const auto& notice) { calls += notice ? 100 : 1; };
    NoticeDownload::DownloadString("today", true, callback);
    NoticeDownload::DownloadString("today", true, callback);
    EXPECT_EQ(calls, 2);
    ASSERT_EQ(log.lines.size(), 1);
    EXPECT_THAT(log.lines[0].text, testing::HasSubstr("Notice Config Error!! Domain Count:1, Path:"));
}

} // namespace brigade
