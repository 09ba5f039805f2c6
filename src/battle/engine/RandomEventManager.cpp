/*
 * Decides in each step whether an event is due, draws what kind it is and sends its props down as
 * missiles onto event points. The periodic timer and the fixed times both end in TriggerEvent,
 * which enforces the least gap and picks one of three ways to choose areas and points; all three
 * meet in Drop. The draws advance one shared random stream, so their number and order are part of
 * the battle's result: an added, removed or moved draw changes the ones after it.
 */
#include "battle/engine/RandomEventManager.h"

#include "battle/engine/BattleDef.h"
#include "battle/engine/EngineBattle.h"
#include "battle/engine/EvolutionManager.h"
#include "battle/engine/RandomManager.h"
#include "battle/engine/StepListener.h"
#include "battle/engine/room/GameRoom.h"
#include "battle/entities/MoveableManager.h"
#include "battle/map/AreaManager.h"
#include "battle/ports/ILuaSkillManager.h"
#include "battle/stages/LogicStageManager.h"
#include "battle/tables/DataBattleInfoEvent.h"
#include "config/DataManager.h"
#include "core/Debugger.h"
#include "events/EventToLogic.h"
#include "events/EventToView.h"

#include <algorithm>

#include "battleinfo.pb.h"

namespace brigade
{

namespace
{

// In a list that is drawn from, this id works as a blank: the point and the item are still drawn,
// but nothing falls.
constexpr int NoProp = 0;
constexpr int PropFromPool = -1;
constexpr int AnyEventNumber = -1;

/// One item of a list that is not empty.
template <class T>
const T& DrawEventItem(const std::vector<T>& items)
{
    return items[RandomManager::Instance()->Range(0, static_cast<int>(items.size()), Team::TeamA)];
}

// Counts the same list that Drop indexes, so an index below this count is valid there.
int EventPointCount(const AreaData& area)
{
    return static_cast<int>(area.GenerateEventFixPoint().size());
}

} // namespace

void RandomEventManager::Initialize()
{
    // The lists below are appended to, so a second battle would otherwise keep the first one's
    // areas and props. This also sets the interval factor back to 1, so a factor set before
    // Initialize is lost.
    Clear();
    mState.areas = AreaManager::Instance()->AllPlaneAreaData();
    mState.blockAreas = AreaManager::Instance()->AllBlockArea();
    for (AreaData* area : mState.areas)
        mState.teamAreas[area->GetTeam()].push_back(area);

    GameRoom& room = *GameRoom::Instance();
    mState.events = DataBattleInfoEvent::GetDataEventByBattleInfoId(EngineBattle::Instance()->DataStage()->id());
    if (!mState.events || !room.HasRandomEvent)
        return;

    DataManager& tables = *DataManager::Instance();
    for (const auto option : {RES::BATTLE_OPTION_CLIENT_TYPE_EVENT_PROP_ID_CONFIG_BEGIN,
                              RES::BATTLE_OPTION_CLIENT_TYPE_EVENT_PROP_ID_CONFIG_1,
                              RES::BATTLE_OPTION_CLIENT_TYPE_EVENT_PROP_ID_CONFIG_END})
        mState.propIdPool.push_back(tables.GetBattleOptionValue(option).AsInt());
    // Without this row the room keeps the CustomerID it has.
    if (const auto* customer = tables.Get<RES::PB_BattleOption>(RES::BATTLE_OPTION_TYPE_EVENT_CUSTOMER_ID))
        room.CustomerID = customer->value();

    mState.moversStopped = EventManager.Subscribe(EventToLogic::EVT_REGENERATE_EVENT_POINT,
                                                  ListenInStep<&RandomEventManager::ReGenerateEventPoint>(this));
}

void RandomEventManager::Update(FP deltaTime)
{
    const GameRoom& room = *GameRoom::Instance();
    const LogicStageManager& stage = *LogicStageManager::Instance();
    if (!mState.events || !room.HasRandomEvent)
        return;
    // Nothing falls during the opening story. A tutorial may also stop the clock, but plays on.
    if (room.HasPVEStory && !stage.IsClockRunning())
        return;
    const int elapsed = stage.ElapsedTime();
    // A slot freezes both timers, and the interval later goes on from where it stood. A fixed time
    // whose step falls within the slot is lost.
    if (InStopSlot(elapsed))
        return;

    if (mState.minInterval > 0)
        mState.minInterval -= deltaTime;

    // With a prop_interval of 30000 and a factor of 2, an event is due once 60000 has gathered.
    if (mState.intervalTime >= FP(mState.events->DbBattleInfoEvent().prop_interval()) * mState.intervalFactor)
    {
        TriggerEvent();
        // Starts over even if TriggerEvent did nothing, so a blocked periodic event waits a whole
        // interval again.
        mState.intervalTime = 0;
    }
    else
        mState.intervalTime += deltaTime;

    for (const int time : mState.events->FixTimeList())
    {
        // True in the step that passes the time: with steps of 50, a time of 980 matches at 1000,
        // as 950 < 980, but not at 1050. If a periodic event has just happened in this step, the
        // least gap swallows the fixed one.
        if (elapsed >= time && elapsed - deltaTime.AsInt() < time)
            TriggerEvent();
    }
}

void RandomEventManager::ReGenerateEventPoint()
{
    for (AreaData* area : mState.areas)
        area->GeneratePoint();
}

void RandomEventManager::Clear()
{
    mState = {};
}

// Bounds are read in pairs, both ends included; an odd last one is ignored. {10, 20, 30} stops
// events from 10 to 20 only.
bool RandomEventManager::InStopSlot(int time) const
{
    const std::vector<int>& bounds = mState.events->StopEventTimeSlot();
    for (size_t i = 0; i + 1 < bounds.size(); i += 2)
    {
        if (bounds[i] <= time && time <= bounds[i + 1])
            return true;
    }
    return false;
}

void RandomEventManager::TriggerEvent()
{
    if (mState.minInterval > 0)
        return;

    const auto& groups = mState.events->PropConfigGroup();
    // An entry for this very number wins over the general one, even when it is empty; then no
    // event happens and the number stays.
    const auto* kinds = groups.Find(mState.eventCount);
    if (!kinds)
        kinds = groups.Find(AnyEventNumber);
    if (!kinds || kinds->empty())
        return;

    // The customers are shown throwing the props.
    if (BattleDef::EventEnable)
    {
        for (const AbstractContainer* table :
             MoveableManager::Instance()->GetAllContainers(ContainerType::CustomerTable))
            EventManager.DispatchEvent(EventToView::EVT_CUSTOMER_CASTING, table->GetGuid());
    }

    EvolutionManager::LogTrack(TraceId::RandomEventTrigger);
    const EventPosStruct& kind = DrawEventItem(*kinds);
    switch (kind.propPosType)
    {
    case PropPosType::FixPos:
        DropAtFixedPoints(kind);
        break;
    case PropPosType::RandomPos:
        DropInAllAreas(kind);
        break;
    case PropPosType::FixArea:
        DropInDrawnAreas(kind);
        break;
    }

    // Counts the event even if its areas or props turned out unusable, so the next one uses the
    // next number's entry.
    ++mState.eventCount;
    mState.minInterval = EVENT_MIN_INTERVAL;
}

void RandomEventManager::DropAtFixedPoints(const EventPosStruct& kind)
{
    for (const auto& [areaId, props] : kind.fixPosConfig)
    {
        const AreaData* const area = FindArea(areaId);
        if (!area)
        {
            Debugger::LogError("Not Found Area Id{0}", areaId);
            continue;
        }
        for (const auto& [pointIndex, propId] : props)
            Drop(propId, *area, pointIndex, TraceId::RandomEventFixPosPool);
    }
}

void RandomEventManager::DropInAllAreas(const EventPosStruct& kind)
{
    for (const AreaData* area : mState.areas)
    {
        // The points must be distinct, so an area with too few is skipped whole and draws nothing.
        if (EventPointCount(*area) < kind.posCount)
            Debugger::LogError("这块区域生成的点数小于 配置的点数");
        else
            DropAtDrawnPoints(kind, *area, TraceId::RandomEventRandomPosPoint, TraceId::RandomEventRandomPosPool);
    }
}

void RandomEventManager::DropInDrawnAreas(const EventPosStruct& kind)
{
    const int candidates = static_cast<int>(kind.areaIds.size());
    // Draws positions in areaIds, not ids: from {7, 9, 12}, the positions 0 and 2 give the areas 7
    // and 12. An unusable area is not replaced by another draw.
    RandomManager::Instance()->RangeDistinct(kind.areaCount, 0, candidates, Team::TeamA, mDrawnAreas);
    for (const int index : mDrawnAreas)
    {
        const AreaData* const area = FindArea(kind.areaIds[index]);
        if (!area)
            Debugger::LogError("未找到配置的区域Id：{0}", kind.areaIds[index]);
        else if (EventPointCount(*area) < kind.posCount)
            Debugger::LogWarning("这块区域生成的点数小于 配置的点数{0}", kind.posCount);
        else
            DropAtDrawnPoints(kind, *area, TraceId::RandomEventFixAreaPoint, TraceId::RandomEventFixAreaPool);
    }
}

void RandomEventManager::DropAtDrawnPoints(const EventPosStruct& kind, const AreaData& area, TraceOf<> pointTrace,
                                           TraceOf<> poolTrace)
{
    // All points are drawn before the first prop. Points do not repeat within an area, but props
    // may.
    RandomManager::Instance()->RangeDistinct(kind.posCount, 0, EventPointCount(area), Team::TeamA, mDrawnPoints);
    for (const int pointIndex : mDrawnPoints)
    {
        EvolutionManager::LogTrack(pointTrace);
        Drop(DrawEventItem(kind.props), area, pointIndex, poolTrace);
    }
}

void RandomEventManager::Drop(int propId, const AreaData& area, int pointIndex, TraceOf<> poolTrace)
{
    if (propId == NoProp)
        return;
    // The pool is empty when the room's events were switched on after the set-up.
    if (propId == PropFromPool && !mState.propIdPool.empty())
    {
        EvolutionManager::LogTrack(poolTrace);
        propId = DrawEventItem(mState.propIdPool);
    }

    const auto* const missile = DataManager::Instance()->Get<RES::PB_SkillMissile>(propId);
    if (!missile || pointIndex < 0 || pointIndex >= EventPointCount(area))
        return;

    // The prop starts straight above its point: for a target of (2, 0, 3) and a height of 10, it
    // starts at (2, 10, 3) and heads along (0, -1, 0).
    const FPVector target = area.GenerateEventFixPoint()[pointIndex];
    const FPVector start = target + FPVector(0, mState.events->DbBattleInfoEvent().prop_init_pos(), 0);
    ILuaSkillManager::Instance().GenerateRandomEventMissile(missile->missile_key(), start,
                                                            (target - start).Normalized(), target);
}

const AreaData* RandomEventManager::FindArea(int id) const
{
    const auto found = std::ranges::find(mState.areas, id, &AreaData::Id);
    return found == mState.areas.end() ? nullptr : *found;
}

} // namespace brigade
