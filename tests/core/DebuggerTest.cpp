/*
 * Checks the lines that Debugger and DebugModel write, using a CapturedLog that keeps the level
 * and text of each. The fixture drives the clock by hand so that the frame in the prefix is known,
 * and restores the static switch and colour, which would otherwise carry over into later tests. A
 * separate test follows StringBuilderCache by the addresses of its buffers.
 */
#include "core/Debugger.h"
#include "core/Clock.h"
#include "core/DebugModel.h"
#include "support/CapturedLog.h"

#include <gmock/gmock.h>
#include <thread>

namespace brigade
{
namespace
{

using testing::ElementsAre;
using testing::EndsWith;

class DebuggerTest : public testing::Test
{
protected:
    void SetUp() override
    {
        Clock::DriveByHand();
        // Two frames give the 2 in the prefix "1-2-: ".
        Clock::NextFrame(0.1);
        Clock::NextFrame(0.1);
    }

    void TearDown() override
    {
        Debugger::isDebugLog = true;
        Debugger::color.clear();
    }

    std::string Last() const { return log.lines.empty() ? "" : log.lines.back().text; }

    CapturedLog log;
};

TEST_F(DebuggerTest, LinesCarryThreadAndFrame)
{
    // Without arguments the text is not read as a format, so its braces survive.
    Debugger::Log("abc {0}");
    Debugger::LogWarning("{1} of {0}", 12, "nine");
    Debugger::color = "red";
    Debugger::LogError("{0:02}", 7);
    EXPECT_THAT(log.lines, ElementsAre(CapturedLog::Line{LogLevel::Info, "1-2-: abc {0}"},
                                       CapturedLog::Line{LogLevel::Warning, "1-2-: nine of 12"},
                                       CapturedLog::Line{LogLevel::Error, "<color=red>1-2-: 07</color>"}));

    Debugger::Log(42);
    EXPECT_EQ(Last(), "<color=red>1-2-: 42</color>");

    // The colour belongs to the thread that set it.
    std::thread([] { Debugger::Log("elsewhere"); }).join();
    EXPECT_THAT(Last(), testing::MatchesRegex("[0-9]+-2-: elsewhere"));
    EXPECT_THAT(Last(), testing::Not(testing::StartsWith("1-")));
}

TEST_F(DebuggerTest, OnlyErrorsPassTheSwitch)
{
    Debugger::isDebugLog = false;
    Debugger::Log("a");
    Debugger::Log("a{0}", 1);
    Debugger::LogWarning("a");
    Debugger::LogError("b");
    EXPECT_THAT(log.lines, ElementsAre(CapturedLog::Line{LogLevel::Error, "1-2-: b"}));
}

TEST_F(DebuggerTest, ChannelHasItsOwnSwitch)
{
    DebugModel channel;
    channel.SetModel("Battle");
    channel.Log("x");
    EXPECT_TRUE(log.lines.empty());

    Debugger::isDebugLog = false;
    // The channel is silent until this call, and then logs even though the general switch is off.
    channel.SetDebug(true);
    channel.Log("x");
    EXPECT_THAT(Last(), EndsWith(": <color=white>[Battle]x</color>"));
    channel.SetColor("blue");
    channel.Log("{0}-{1}", 1, 2);
    EXPECT_THAT(Last(), EndsWith(": <color=blue>[Battle]1-2</color>"));
}

TEST(StringBuilderCache, HandsABuilderToOneHolderAndKeepsOnlySmallOnes)
{
    std::string first = StringBuilderCache::Acquire(256);
    std::string second = StringBuilderCache::Acquire(256);
    // The first is still held, so the second must have a buffer of its own.
    EXPECT_NE(first.data(), second.data());

    const char* const kept = first.data();
    // A short text fits the large buffer, so the address stays the same and can be compared below.
    first = "left over";
    StringBuilderCache::Release(std::move(first));
    std::string again = StringBuilderCache::Acquire(200);
    EXPECT_EQ(again.data(), kept);
    EXPECT_TRUE(again.empty());

    again.reserve(1024);
    StringBuilderCache::Release(std::move(again));
    // A buffer of 1024 is too large to be kept, so a new, smaller one comes out.
    EXPECT_LT(StringBuilderCache::Acquire(256).capacity(), 1024u);
}

} // namespace
} // namespace brigade
