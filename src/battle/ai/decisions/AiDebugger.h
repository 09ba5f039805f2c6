#pragma once

#include "battle/types/Team.h"

#include <cstdint>
#include <filesystem>
#include <span>
#include <string>
#include <string_view>

namespace brigade
{

/// Tools for a developer who investigates the computer chefs. No battle code calls them. `player` is a chef's guid.
class AiDebugger
{
public:
    enum class LogType : int
    {
        Log = 0,
        Warning = 1,
        Error = 2
    };

    struct LogData
    {
        int player;
        LogType type;
        std::string msg;
        std::string nodeInfo;
        int frame;
    };

    /// What all samples of one function add up to.
    struct FuncCost
    {
        int callCount = 0;
        float totalSeconds = 0;
        int64_t totalAllocatedMemory = 0;
    };

    /// Where SaveProfilerData writes.
    static inline std::filesystem::path analysisFolder = "ai-analysis";

    /// Every chef logs until it is switched off.
    static void SetLogEnable(int player, bool enable);

    /// Switch a chef's thinking, or its wandering. Both change the battle on this client only.
    static void SetAiEnable(int player, bool enable);
    static void SetIdleEnable(int player, bool enable);

    /// Silent, so that calls can stay in the code; forward them to LogInternal for an investigation.
    static void Log(int /*player*/, std::string_view /*msg*/) {}
    static void LogWarning(int /*player*/, std::string_view /*msg*/) {}
    static void LogError(int /*player*/, std::string_view /*msg*/) {}

    /// Logs a message and keeps it; `node` names the node of a tree that it is about.
    static void LogInternal(int player, LogType type, std::string_view msg, std::string_view node = {});

    /// All messages that were kept.
    static std::span<const LogData> CachedLogData();

    /// Names a chef in the file names of SaveProfilerData.
    static void RegisterAiHeroId(int player, Team team);

    /// Measure the real time and the heap bytes between two points; each end counts from the last beginning.
    static void BeginSample(const std::string& func);
    static void EndSample(const std::string& func);

    /// Forgets all switches of the log, messages, chefs and samples.
    static void Clear();

    /// Writes a report about a stuck robot into "stupid/" of the device's writable folder. A failure is logged.
    static void SaveAiStupid(std::string_view level, std::string_view msg);

    /// Writes the samples and the messages as two tables. A failure is logged.
    static void SaveProfilerData();
};

} // namespace brigade
