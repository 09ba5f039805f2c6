#pragma once

#include "battle/engine/FrameStatus.h"
#include "battle/engine/LogTrackFrame.h"
#include "battle/engine/TraceOf.h"

#include <concepts>
#include <cstddef>
#include <cstdint>
#include <span>
#include <string_view>
#include <type_traits>
#include <vector>

namespace brigade
{

/// What can be traced. Texts and floats cannot: they may differ between devices.
template <class T>
concept Traceable = std::integral<T> || std::is_enum_v<T> || std::same_as<T, FP> || std::same_as<T, FPVector>;

/// The frame trace. Whatever changes the battle logs an id with arguments; their running sum is the state hash that the
/// clients compare, and the records of the latest steps tell where two of them parted (docs/desync.md).
class EvolutionManager
{
public:
    static constexpr int CACHE_FRAME_COUNT = 300;     ///< records kept
    static constexpr int CACHE_FRAME_MAX = 18000;     ///< records kept by a full trace, and the last step it records
    static constexpr int HASH_SYNC_INTERVAL10 = 30;   ///< steps between two hash reports
    static constexpr int HASH_SYNC_INTERVAL100 = 120; ///< the same while history is replayed
    static constexpr uint16_t ScriptTextId = 9999;    ///< stands in a record for each text of LogLuaTrack

    /// Traces an id with its arguments: an FP as its raw value, a vector as its components.
    template <Traceable... Arguments>
    static void LogTrack(std::type_identity_t<TraceOf<Arguments...>> id, Arguments... arguments)
    {
        if (!sTracing)
            return;
        constexpr size_t count = (Width<Arguments> + ... + 0);
        int64_t values[count + 1] = {};
        [[maybe_unused]] int64_t* next = values;
        (Flatten(next, arguments), ...);
        Add(id, {values, count});
    }

    /// Traces an id of the scripts' own with its arguments, flattened in the same way.
    static void LogScriptTrack(uint16_t id, std::span<const int64_t> values)
    {
        if (sTracing)
            Add(TraceId{id}, values);
    }

    /// Traces a script's text, which adds its length in UTF-16 code units to the sum.
    static void LogLuaTrack(std::string_view luaLog);

    /// Attaches serialized battle statistics to the open record. They are not summed.
    static void LogResult(std::string_view result);

    /// Lets a script mark a place as deliberately untraced.
    static void IgnoreTrack() {}

    /// Suspends the trace or resumes it. Calls nest.
    static void SetLogEnable(bool enable);

    /// Whether an entry would be taken now.
    static bool Check() { return sTracing; }

    /// Scripts ask this before they trace.
    static bool CheckEvolution() { return true; }

    /// Starts the trace of a battle with the hash 1 and opens record 0.
    static void Init();

    /// Closes the open record and opens the next one.
    static void NextFrame();

    /// Stops the trace and drops its records. The hash stays until the next Init.
    static void Clear();

    /// The state hash: the absolute value of the sum of all that was traced since Init.
    static uint64_t GetCurrentFrameHash() { return static_cast<uint64_t>(sSum < 0 ? -sSum : sSum); }

    /// Reports the hash to the battle server when the current step is due.
    static void TrySendHash();

    /// The last report.
    static const FrameStatus& LastFrameStatus() { return sLastFrameStatus; }

    /// Switches the full trace, which keeps ten minutes and reports no hashes. Only `overlap` can switch it off.
    static void SetAllEvolution(bool allEvolution, bool overlap);

    /// Whether the full trace is on.
    static bool GetAllEvolutionStatus();

    /// Has the records written to a file when the full trace is on.
    static void LogAllEvolution();

    /// How many records were closed since Init.
    static int FrameCount();

    /// The open record; null before the first Init.
    static const LogTrackFrame* CurrLogTrackFrame();

    /// The records that are kept, oldest first; the last one is open.
    static std::vector<const LogTrackFrame*> AllFrameLog();

private:
    template <class T>
    static constexpr size_t Width = std::same_as<T, FPVector> ? 3 : 1;

    template <class T>
    static void Flatten(int64_t*& next, T value)
    {
        *next++ = static_cast<int64_t>(value);
    }
    static void Flatten(int64_t*& next, FP value) { *next++ = value.RawValue(); }
    static void Flatten(int64_t*& next, FPVector value)
    {
        for (const FP part : {value.X, value.Y, value.Z})
            Flatten(next, part);
    }

    static void Add(TraceId id, std::span<const int64_t> values)
    {
        int64_t sum = static_cast<uint16_t>(id);
        for (const int64_t value : values)
            sum += value;
        sSum += sum;
        Record(id, values);
    }

    static void Record(TraceId id, std::span<const int64_t> values);

    static inline bool sTracing = false; ///< started and not suspended
    static inline int64_t sSum = 1;
    static inline FrameStatus sLastFrameStatus;
};

/// Suspends the trace while it lives.
class UntracedScope
{
public:
    UntracedScope() { EvolutionManager::SetLogEnable(false); }
    ~UntracedScope() { EvolutionManager::SetLogEnable(true); }
    UntracedScope(const UntracedScope&) = delete;
    UntracedScope& operator=(const UntracedScope&) = delete;
};

} // namespace brigade
