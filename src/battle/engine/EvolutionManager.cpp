#include "battle/engine/EvolutionManager.h"

#include "battle/engine/EngineBattle.h"
#include "battle/engine/SimulationScope.h"
#include "battle/ports/BattleFiles.h"
#include "battle/ports/BattleServer.h"
#include "core/Debugger.h"

#include <algorithm>
#include <deque>

namespace brigade
{

namespace
{

/// The records of the latest steps. They keep their memory from lap to lap and from battle to battle.
struct TraceRing
{
    std::deque<LogTrackFrame> records; ///< record n lies at n % capacity
    LogTrackFrame* open = nullptr;
    int capacity = EvolutionManager::CACHE_FRAME_COUNT;
    int frameCount = 0;
    int suspensions = 0;
    bool started = false;
    bool recording = false; ///< false once a full trace is full
    bool fullTrace = false;
};

TraceRing traceRing;

void OpenRecord()
{
    constexpr size_t UsualIds = 128;
    constexpr size_t UsualArgs = 256;

    const auto slot = static_cast<size_t>(traceRing.frameCount % traceRing.capacity);
    if (slot == traceRing.records.size())
    {
        LogTrackFrame& added = traceRing.records.emplace_back();
        added.ids.reserve(UsualIds);
        added.args.reserve(UsualArgs);
    }

    LogTrackFrame& record = traceRing.records[slot];
    record.frameIndex = traceRing.frameCount;
    record.hash = 0;
    record.ids.clear();
    record.args.clear();
    record.luaLogs.clear();
    record.result.clear();
    traceRing.open = &record;
    traceRing.recording = !traceRing.fullTrace || traceRing.frameCount <= EvolutionManager::CACHE_FRAME_MAX;
}

/// The length of a UTF-8 text in UTF-16 code units.
int64_t Utf16Length(std::string_view text)
{
    int64_t length = 0;
    for (const unsigned char byte : text)
    {
        const bool continuation = (byte & 0xC0) == 0x80;
        if (!continuation)
            length += byte >= 0xF0 ? 2 : 1;
    }
    return length;
}

} // namespace

void EvolutionManager::Record(TraceId id, std::span<const int64_t> values)
{
    if (!SimulationScope::MayChangeBattle()) [[unlikely]]
        Debugger::LogError("{0} ({1}) is traced outside the step, on this client only", NameOf(id),
                           static_cast<int>(id));
    if (!traceRing.recording)
        return;
    LogTrackFrame& record = *traceRing.open;
    record.ids.push_back(static_cast<uint16_t>(id));
    record.args.insert(record.args.end(), values.begin(), values.end());
}

void EvolutionManager::LogLuaTrack(std::string_view luaLog)
{
    if (!sTracing)
        return;
    if (!SimulationScope::MayChangeBattle()) [[unlikely]]
        Debugger::LogError("'{0}' is traced outside the step, on this client only", luaLog);
    sSum += Utf16Length(luaLog);
    if (!traceRing.recording)
        return;
    traceRing.open->ids.push_back(ScriptTextId);
    traceRing.open->luaLogs.emplace_back(luaLog);
}

void EvolutionManager::LogResult(std::string_view result)
{
    if (traceRing.open)
        traceRing.open->result = result;
}

void EvolutionManager::SetLogEnable(bool enable)
{
    traceRing.suspensions += enable ? -1 : 1;
    sTracing = traceRing.started && traceRing.suspensions <= 0;
}

void EvolutionManager::Init()
{
    traceRing.fullTrace = traceRing.fullTrace || BattleFiles::Instance().WantsFullTrace();
    traceRing.capacity = traceRing.fullTrace ? CACHE_FRAME_MAX : CACHE_FRAME_COUNT;
    traceRing.records.resize(std::min<size_t>(traceRing.records.size(), traceRing.capacity));
    traceRing.frameCount = 0;
    traceRing.suspensions = 0; // a script of the last battle may have left the trace suspended
    traceRing.started = true;
    sTracing = true;
    sSum = 1;
    OpenRecord();
}

void EvolutionManager::NextFrame()
{
    if (!sTracing || !traceRing.recording)
        return;
    traceRing.open->hash = GetCurrentFrameHash();
    ++traceRing.frameCount;
    OpenRecord();
}

void EvolutionManager::Clear()
{
    traceRing.started = false;
    traceRing.frameCount = 0;
    sTracing = false;
}

void EvolutionManager::TrySendHash()
{
    const EngineBattle& engine = *EngineBattle::Instance();
    if (!sTracing || traceRing.fullTrace || engine.GetLockStepMode() != LockStepMode::Server)
        return;

    const int period = engine.GetHistoryFrameCount() >= 1 ? HASH_SYNC_INTERVAL100 : HASH_SYNC_INTERVAL10;
    if (engine.StepCountClient() % period != 0)
        return;
    sLastFrameStatus = {engine.StepCountClient(), GetCurrentFrameHash()};
    BattleServer::Instance().SendStatusHash(sLastFrameStatus.frame, sLastFrameStatus.status_hash);
}

void EvolutionManager::SetAllEvolution(bool allEvolution, bool overlap)
{
    if (!traceRing.fullTrace || overlap)
        traceRing.fullTrace = allEvolution;
}

bool EvolutionManager::GetAllEvolutionStatus()
{
    return traceRing.fullTrace;
}

void EvolutionManager::LogAllEvolution()
{
    if (traceRing.fullTrace && traceRing.started)
        BattleFiles::Instance().SaveFullTrace();
}

int EvolutionManager::FrameCount()
{
    return traceRing.frameCount;
}

const LogTrackFrame* EvolutionManager::CurrLogTrackFrame()
{
    return traceRing.open;
}

std::vector<const LogTrackFrame*> EvolutionManager::AllFrameLog()
{
    std::vector<const LogTrackFrame*> log;
    if (!traceRing.started)
        return log;
    for (int frame = std::max(0, traceRing.frameCount - traceRing.capacity + 1); frame <= traceRing.frameCount; ++frame)
        log.push_back(&traceRing.records[frame % traceRing.capacity]);
    return log;
}

} // namespace brigade
