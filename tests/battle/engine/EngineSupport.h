#pragma once

#include "battle/engine/EngineBattle.h"
#include "battle/engine/EvolutionManager.h"
#include "battle/engine/LockStepActionManager.h"
#include "battle/engine/room/GameRoom.h"
#include "battle/ports/BattleServer.h"
#include "events/EventBus.h"
#include "support/battle/Kitchen.h"
#include "support/battle/TracedBy.h"

#include <algorithm>
#include <gmock/gmock.h>

#include "PB_MapStationData.pb.h"

namespace brigade
{

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Pair;

inline constexpr std::string_view TwoChefs = R"(T t K V P T
                                                X . A . . G
                                                T . B . . T
                                                T T T T T T)";

inline EngineBattle& Engine()
{
    return *EngineBattle::Instance();
}

inline LockStepActionManager& Store()
{
    return *LockStepActionManager::Instance();
}

inline GameRoom& Room()
{
    return *GameRoom::Instance();
}

/// A battle in which no step has run yet.
struct FreshBattle : KitchenSurroundings, LocalBattle
{
    explicit FreshBattle(const RoomSetup& setup = {}, const TableRowTexts& rows = {})
        : KitchenSurroundings(rows), LocalBattle(Kitchen::MapOf(TwoChefs), setup)
    {
    }
};

/// Those of the wanted ids that the last step traced, in its order.
inline std::vector<TraceId> LastStepTraced(std::initializer_list<TraceId> wanted)
{
    const std::vector<const LogTrackFrame*> log = EvolutionManager::AllFrameLog();
    std::vector<TraceId> found = TracesOf(*log[log.size() - 2]);
    std::erase_if(found, [&](TraceId id) { return std::ranges::count(wanted, id) == 0; });
    return found;
}

/// Hands the store the steps from first to last, without commands.
inline void Receive(int first, int last)
{
    BattleFrame frame;
    for (frame.step = first; frame.step <= last; ++frame.step)
        Store().AddLockStepAction(frame);
}

/// Notes what the battle sends while it lives.
struct NotingServer : BattleServer
{
    void SendCommand(const SingleCommand& command) override { commands.push_back(command); }
    void SendStatusHash(int step, uint64_t hash) override { hashes.emplace_back(step, hash); }
    void ReportHistoryReq(int start, int count) override { requests.emplace_back(start, count); }
    void GetObserverBattleDataReq(uint64_t, int start, int count) override { requests.emplace_back(start, count); }

    std::vector<SingleCommand> commands;
    std::vector<std::pair<int, uint64_t>> hashes;
    std::vector<std::pair<int, int>> requests;
    ScopedPlug<BattleServer> plug{*this};
};

/// Counts an event without arguments on the view bus.
struct EventCounter
{
    explicit EventCounter(int key) : subscription(EventManager.Subscribe(key, Listen<&EventCounter::Count>(this))) {}
    void Count() { ++count; }

    int count = 0;
    Subscription subscription;
};

} // namespace brigade
