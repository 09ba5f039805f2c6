/*
 * Collects what computer chefs log and what sampled functions cost, and turns it into report
 * files. LogInternal, RegisterAiHeroId and the pair BeginSample and EndSample fill one shared
 * record, gInvestigation. SaveProfilerData reads that record without emptying it, so a later save
 * contains the earlier entries again until Clear resets it. SaveAiStupid does not use the record
 * and writes only the text it is given.
 */
#include "battle/ai/decisions/AiDebugger.h"

#include "battle/ai/decisions/AiExtension.h"
#include "battle/ai/decisions/PlayerAiComponent.h"
#include "battle/ai/trees/TreeAgent.h"
#include "battle/engine/room/GameRoom.h"
#include "battle/ports/BattleFiles.h"
#include "core/Clock.h"
#include "core/Debugger.h"
#include "core/OrderedMap.h"

#include <ctime>
#include <fstream>

#ifdef __GLIBC__
#include <malloc.h>
#endif

namespace brigade
{

namespace
{

// One reading of clock and heap. EndSample takes its closing reading in the same form.
struct SampleStart
{
    double time = 0;
    int64_t heapBytes = 0;
};

struct Investigation
{
    OrderedMap<int, bool> playerLogEnable;
    std::vector<AiDebugger::LogData> cachedLogData;
    OrderedMap<Team, std::vector<int>> battlePlayers;
    OrderedMap<std::string, AiDebugger::FuncCost> profilerData;
    OrderedMap<std::string, SampleStart> sampleStarts;
};

Investigation gInvestigation;

// Without glibc both ends of a sample read 0, so the memory column stays 0 while times and counts
// still work.
int64_t HeapBytesInUse()
{
#ifdef __GLIBC__
    return static_cast<int64_t>(mallinfo2().uordblks);
#else
    return 0;
#endif
}

std::string NameOf(std::span<const std::string_view> names, int value)
{
    // A negative value becomes huge as size_t, so it also falls through to the number: with five
    // names, 1 gives the second name, 7 gives "7" and -1 gives "-1".
    return static_cast<size_t>(value) < names.size() ? std::string(names[value]) : std::to_string(value);
}

std::string Timestamp()
{
    const std::time_t now = std::time(nullptr);
    // localtime returns a pointer to storage that later calls reuse, hence the copy. The fields
    // are not padded: nine o'clock appears as 9, not 09.
    const std::tm local = *std::localtime(&now);
    return fmt::format("{}_{}.{}.{}.{}.{}", local.tm_year + 1900, local.tm_mon + 1, local.tm_mday, local.tm_hour,
                       local.tm_min, local.tm_sec);
}

bool WriteReport(const std::filesystem::path& file, std::string_view text)
{
    std::error_code ignored; // shows when the file is opened
    std::filesystem::create_directories(file.parent_path(), ignored);
    std::ofstream stream(file);
    // The flush pushes buffered text out now, so that a failed write shows in the stream's state
    // before it is tested.
    if (!(stream << text << std::flush))
        Debugger::LogError("Cannot write {0}", file.string());
    return stream.good();
}

} // namespace

void AiDebugger::SetLogEnable(int player, bool enable)
{
    gInvestigation.playerLogEnable[player] = enable;
}

void AiDebugger::SetAiEnable(int player, bool enable)
{
    const AbstractMoveable* const object = AiExtension::GetMoveable(player);
    if (object && object->AIComponent())
        object->AIComponent()->SetAiEnable(enable);
}

void AiDebugger::SetIdleEnable(int player, bool enable)
{
    if (PlayerAiComponent* const robot = PlayerAiComponent::Of(AiExtension::GetMoveable(player)))
        robot->SetIdleEnable(enable);
}

void AiDebugger::LogInternal(int player, LogType type, std::string_view msg, std::string_view node)
{
    // Only an explicit false silences a chef, and then the message is neither kept nor printed.
    if (const bool* const enabled = gInvestigation.playerLogEnable.Find(player); enabled && !*enabled)
        return;

    const std::string nodeInfo = node.empty() ? "" : fmt::format("<color=#ffff00>node={}</color>", node);
    gInvestigation.cachedLogData.push_back({player, type, std::string(msg), nodeInfo, TreeAgent::FrameCounter()});

    const std::string line = fmt::format("{}: {}\n{}", player, msg, nodeInfo);
    if (type == LogType::Error)
        Debugger::LogError(line);
    else if (type == LogType::Warning)
        Debugger::LogWarning(line);
    else if (type == LogType::Log)
        Debugger::Log(line);
}

std::span<const AiDebugger::LogData> AiDebugger::CachedLogData()
{
    // The span looks into the live vector, so the next kept message or a Clear can invalidate it.
    return gInvestigation.cachedLogData;
}

void AiDebugger::RegisterAiHeroId(int player, Team team)
{
    gInvestigation.battlePlayers[team].push_back(player);
}

void AiDebugger::BeginSample(const std::string& func)
{
    // The entry is looked up before the readings are taken, so the map's own allocation stays out
    // of the sample.
    SampleStart& start = gInvestigation.sampleStarts[func];
    start = {Clock::RealTime(), HeapBytesInUse()};
}

void AiDebugger::EndSample(const std::string& func)
{
    // Read first, before the look-ups below can add time or memory to the sample.
    const SampleStart end{Clock::RealTime(), HeapBytesInUse()};
    const SampleStart* const start = gInvestigation.sampleStarts.Find(func);
    if (!start)
        return;

    FuncCost& cost = gInvestigation.profilerData[func];
    ++cost.callCount;
    // The subtraction is done in double and only the small difference is narrowed, which keeps
    // short times precise.
    cost.totalSeconds += static_cast<float>(end.time - start->time);
    // The sum can fall, because a function may release more than it allocates.
    cost.totalAllocatedMemory += end.heapBytes - start->heapBytes;
}

void AiDebugger::Clear()
{
    gInvestigation = {};
}

void AiDebugger::SaveAiStupid(std::string_view level, std::string_view msg)
{
    WriteReport(fmt::format("{}/stupid/{}.{}.txt", BattleFiles::Instance().DataFolder(), Timestamp(), level),
                fmt::format("{}\n", msg));
}

void AiDebugger::SaveProfilerData()
{
    static constexpr std::string_view teamNames[] = {"NoTeam", "TeamA", "TeamB", "TeamC", "TeamD"};
    static constexpr std::string_view typeNames[] = {"Log", "Warning", "Error"};

    // Both tables share this stem. Stage 3 with chef 7 in TeamA gives "(time).map[3]_TeamA_7_",
    // followed by ".csv" or "log.csv".
    std::string name = fmt::format("{}.map[{}]_", Timestamp(), GameRoom::Instance()->StageId);
    for (const auto& [team, players] : gInvestigation.battlePlayers)
    {
        name += NameOf(teamNames, static_cast<int>(team)) + "_";
        for (const int player : players)
            name += fmt::format("{}_", player);
    }

    std::string costs = "function,times,cost,alloc\n";
    for (const auto& [func, cost] : gInvestigation.profilerData)
        costs += fmt::format("{},{},{},{}\n", func, cost.callCount, cost.totalSeconds, cost.totalAllocatedMemory);
    // When the samples cannot be written, the messages are not attempted.
    if (!WriteReport(analysisFolder / (name + ".csv"), costs))
        return;

    std::string log = "player,logType,frame,node,message\n";
    for (const LogData& entry : gInvestigation.cachedLogData)
    {
        log += fmt::format("{},{},{},{},{}\n", entry.player, NameOf(typeNames, static_cast<int>(entry.type)),
                           entry.frame, entry.nodeInfo, entry.msg);
    }
    WriteReport(analysisFolder / (name + "log.csv"), log);
}

} // namespace brigade
