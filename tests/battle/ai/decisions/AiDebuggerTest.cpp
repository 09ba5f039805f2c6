/*
 * Checks the files and log lines that the AI debugger writes for robot chefs. The fixture makes a
 * temporary folder, points the debugger's analysis folder into it and plugs itself in as the
 * battle's file port, so that stuck reports land there too. Tests call the static debugger and
 * read the results back as a map from file name to text.
 */
#include "battle/ai/decisions/AiDebugger.h"

#include "battle/ports/BattleFiles.h"
#include "support/CapturedLog.h"

#include <cstdlib>
#include <fstream>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <map>
#include <sstream>

namespace brigade
{
namespace
{

using testing::ElementsAre;
using testing::EndsWith;
using testing::MatchesRegex;
using testing::Pair;
using testing::StartsWith;

/// All reports go into a folder of their own.
class AiDebuggerTest : public testing::Test, public BattleFiles
{
protected:
    void SetUp() override
    {
        // mkdtemp replaces the six X in the string itself, so the folder has its real name only
        // after this line, and the analysis path must be built later.
        ASSERT_TRUE(mkdtemp(folder.data()));
        AiDebugger::analysisFolder = folder + "/analysis";
    }

    void TearDown() override
    {
        // The debugger is static, so chefs registered here would otherwise still be known in the
        // next test.
        AiDebugger::Clear();
        std::filesystem::remove_all(folder);
    }

    std::string DataFolder() override { return folder; }

    std::map<std::string, std::string> FilesIn(const std::string& name) const
    {
        // A map sorts the files by name; the directory iterator promises no order, and ElementsAre
        // needs one.
        std::map<std::string, std::string> files;
        for (const auto& file : std::filesystem::directory_iterator(folder + "/" + name))
        {
            std::ostringstream text;
            text << std::ifstream(file.path()).rdbuf();
            files[file.path().filename()] = text.str();
        }
        return files;
    }

    std::string folder = testing::TempDir() + "ai-debugger-XXXXXX";
    CapturedLog log;
    ScopedPlug<BattleFiles> plug{*this};
};

TEST_F(AiDebuggerTest, SavesItsSamplesAndTheMessagesOfChefsThatMayLog)
{
    AiDebugger::RegisterAiHeroId(7, Team::TeamB);
    // Chef 8 may not log, so its message reaches neither the log nor a file.
    AiDebugger::SetLogEnable(8, false);
    AiDebugger::LogInternal(7, AiDebugger::LogType::Error, "lost", "Walk");
    AiDebugger::LogInternal(8, AiDebugger::LogType::Error, "unheard");
    AiDebugger::BeginSample("Search");
    AiDebugger::EndSample("Search");
    // The second end without a begin is counted too, hence the 2 in the report.
    AiDebugger::EndSample("Search");
    AiDebugger::SaveProfilerData();

    EXPECT_EQ(log.lines.size(), 1u);
    EXPECT_THAT(
        FilesIn("analysis"),
        ElementsAre(Pair(EndsWith("]_TeamB_7_.csv"), StartsWith("function,times,cost,alloc\nSearch,2,")),
                    Pair(EndsWith("]_TeamB_7_log.csv"),
                         "player,logType,frame,node,message\n7,Error,-1,<color=#ffff00>node=Walk</color>,lost\n")));
}

TEST_F(AiDebuggerTest, WritesAStuckReportOrLogsThatItCannot)
{
    AiDebugger::SaveAiStupid("river", "no way");
    EXPECT_THAT(FilesIn("stupid"), ElementsAre(Pair(MatchesRegex("[0-9]{4}_([0-9]+\\.){5}river\\.txt"), "no way\n")));

    // A plain file under the folder's name keeps the folder from being created, so saving has to
    // fail, with a log line and no exception.
    std::ofstream(folder + "/analysis") << "a file in the folder's place";
    AiDebugger::SaveProfilerData();
    EXPECT_TRUE(log.Has(LogLevel::Error, "Cannot write"));
}

} // namespace
} // namespace brigade
