#pragma once

#include "battle/engine/TraceOf.h"
#include "battle/types/Team.h"
#include "core/OrderedMap.h"
#include "core/Singleton.h"
#include "events/EventBus.h"
#include "fixedpoint/FPVector.h"

#include <cstdint>
#include <span>
#include <vector>

namespace brigade
{

class AreaData;
class DataBattleInfoEvent;
struct EventPosStruct;

/// Drops props into the map's event areas, at an interval and at fixed times. All draws are from TeamA's stream.
class RandomEventManager : public Singleton<RandomEventManager>
{
public:
    /// The least time between two events, in milliseconds.
    static constexpr FP EVENT_MIN_INTERVAL = 1000;

    /// Takes the map's areas and the stage's events.
    void Initialize();

    /// Triggers the events that are due in this step.
    void Update(FP deltaTime);

    /// Stretches the interval of the periodic events.
    void SetEventIntervalFactor(int factor) { mState.intervalFactor = factor; }

    /// Has every area find its event points anew.
    void ReGenerateEventPoint();

    /// Forgets the areas and the events.
    void Clear() override;

    /// The stage's events; null when it has none.
    const DataBattleInfoEvent* CurrStageEventData() const { return mState.events; }

    /// The number of the next event, from 1.
    int EventCount() const { return mState.eventCount; }

    /// The event areas in map order.
    std::span<AreaData* const> AllArea() const { return mState.areas; }

    /// The event areas by team.
    const OrderedMap<Team, std::vector<AreaData*>>& TeamAreaDict() const { return mState.teamAreas; }

    /// The areas in which no event point lies.
    std::span<AreaData* const> AllBlockArea() const { return mState.blockAreas; }

    /// The props from which the prop -1 is drawn.
    std::span<const int> PropIdPool() const { return mState.propIdPool; }

private:
    struct State
    {
        const DataBattleInfoEvent* events = nullptr;
        FP intervalTime; ///< since the last periodic event
        FP intervalFactor = 1;
        FP minInterval; ///< left until another event may happen
        int eventCount = 1;
        std::vector<AreaData*> areas;
        std::vector<AreaData*> blockAreas;
        OrderedMap<Team, std::vector<AreaData*>> teamAreas;
        std::vector<int> propIdPool;
        Subscription moversStopped;
    };

    bool InStopSlot(int time) const;
    void TriggerEvent();
    void DropAtFixedPoints(const EventPosStruct& kind);
    void DropInAllAreas(const EventPosStruct& kind);
    void DropInDrawnAreas(const EventPosStruct& kind);
    void DropAtDrawnPoints(const EventPosStruct& kind, const AreaData& area, TraceOf<> pointTrace, TraceOf<> poolTrace);
    void Drop(int propId, const AreaData& area, int pointIndex, TraceOf<> poolTrace);
    const AreaData* FindArea(int id) const;

    State mState;
    std::vector<int> mDrawnAreas;
    std::vector<int> mDrawnPoints;
};

} // namespace brigade
