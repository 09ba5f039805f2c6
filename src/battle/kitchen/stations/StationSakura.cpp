/*
 * Calls a ninja cat out of hiding by a timetable. Reset binds the tree to its cat, loads the
 * timetable and hides the cat; Update counts down and starts a call with OnShowNpc, whose timers
 * show the cat and release its skill. The cat reports back through the callback set in Reset,
 * which leads to OnSkillFinished and, after the emotion time, to OnHideNpc. The next countdown
 * starts with the call itself, so intervals run from call to call, not from hiding.
 */
#include "battle/kitchen/stations/StationSakura.h"

#include "battle/engine/EngineBattle.h"
#include "battle/engine/EvolutionManager.h"
#include "battle/engine/room/GameRoom.h"
#include "battle/entities/MoveableManager.h"
#include "battle/map/bodies/PhysicsComponent.h"
#include "battle/stages/npcs/NpcNinjaCat.h"
#include "config/DataManager.h"
#include "core/Debugger.h"
#include "events/EventToView.h"

#include "battleinfo.pb.h"

namespace brigade
{

namespace
{

/// What the tree tells its view.
enum SakuraPhase : int
{
    // The view gets these as plain ints, so it depends on the numbers.
    CatCalled = 1,
    CatHasCut = 2,
    CatHides = 3,
};

constexpr FPVector CatHidingPlace{0, -9999, 0};

/// Bodies know no height, so chefs would run into the hidden cat.
void Hide(NpcNinjaCat& cat)
{
    cat.SetPosition(CatHidingPlace);
    cat.GetPhysicsComponent()->SetActive(false);
}

void Show(NpcNinjaCat& cat)
{
    // Moved first, or the body would become active at the hiding place.
    cat.SetPosition({cat.RebornPosition().X, 0, cat.RebornPosition().Z});
    cat.GetPhysicsComponent()->SetActive(true);
}

} // namespace

void StationSakura::Reset(const MapRecord& record, int resId)
{
    EvolutionManager::LogTrack(TraceId::SakuraReset, resId);
    Station::Reset(record, resId);

    // One number serves twice: it finds the cat among the NPCs and, with the stage's sakura_id,
    // the timetable.
    const std::optional<int> pile = StationNumber();
    auto* const cat = pile ? As<NpcNinjaCat>(MoveableManager::Instance()->GetNpcByNpcId(*pile)) : nullptr;
    if (!cat)
    {
        Debugger::LogError("Sakura tree {0} has no ninja cat.", GetStationId());
        return;
    }

    DataManager& tables = *DataManager::Instance();
    if (const auto* const stage = tables.Get<RES::PB_BattleInfo>(GameRoom::Instance()->StageId))
        mLife.timetable = tables.Get<RES::PB_SakuraStation>(stage->sakura_id(), *pile);
    if (mLife.timetable)
        GetNextTriggerGroup();
    // Added after GetNextTriggerGroup, which overwrites the timer. A first interval_time of 10 and
    // a start time of 3000 give 13000; later calls get no such extra.
    mLife.timer += EngineBattle::Instance()->DataStage()->begin_show_joystick_time();
    mLife.warningTime = tables.GetBattleOptionValue(RES::BATTLE_OPTION_CLIENT_TYPE_NINJACAT_WARNING_TIME);
    mLife.emotionTime = tables.GetBattleOptionValue(RES::BATTLE_OPTION_CLIENT_TYPE_NINJACAT_EMOTION_TIME);

    mLife.catGuid = cat->GetGuid();
    cat->SetSpecialSensor(GetGuid(), true);
    cat->SetGetCutFoodNumberCallback([this](int cutCount) { OnSkillFinished(cutCount); });
    Hide(*cat);
}

void StationSakura::Clear()
{
    EvolutionManager::LogTrack(TraceId::SakuraClear);
    // The callback holds this tree, so it is removed while mLife still knows the cat's guid.
    if (NpcNinjaCat* const cat = Cat())
        cat->SetGetCutFoodNumberCallback(nullptr);
    mLife = {};
    Station::Clear();
}

void StationSakura::Update(FP deltaTime)
{
    Station::Update(deltaTime);
    if (!mLife.timetable)
        return;

    mLife.timer -= deltaTime;
    if (mLife.timer > 0)
        return;
    // Comes before GetNextTriggerGroup, which replaces direction with that of the following call.
    OnShowNpc(mLife.direction);
    GetNextTriggerGroup();
}

NpcNinjaCat* StationSakura::Cat() const
{
    return MoveableManager::Instance()->Get<NpcNinjaCat>(mLife.catGuid);
}

void StationSakura::GetNextTriggerGroup()
{
    const auto& entries = mLife.timetable->trigger_data();
    // loop_index counts from 1. With 5 entries and a loop_index of 3, the calls use entries 0 to 4
    // and then repeat 2, 3, 4. A loop_index of 0 gives -1 after the last entry, which ends the
    // timetable below.
    mLife.entry = mLife.entry + 1 < entries.size() ? mLife.entry + 1 : mLife.timetable->loop_index() - 1;
    if (mLife.entry < 0 || mLife.entry >= entries.size())
    {
        Debugger::LogError("The timetable of sakura tree {0} has no entry {1}.", GetStationId(), mLife.entry + 1);
        mLife.timetable = nullptr;
        return;
    }
    mLife.timer = entries[mLife.entry].interval_time() * 1000;
    mLife.direction = entries[mLife.entry].direction_type();
}

void StationSakura::OnShowNpc(int direction)
{
    constexpr int EntranceDelay = 300;

    NpcNinjaCat* const called = Cat();
    if (!called)
        return;

    called->OnPlayerRotation(direction);
    // Both delays start now, so the cat is seen before it cuts only if warningTime exceeds
    // EntranceDelay. The timers look the cat up again, as it may be gone by then.
    AddTimer(EntranceDelay,
             [this]
             {
                 if (NpcNinjaCat* const cat = Cat())
                     Show(*cat);
             });
    DispatchEvent(EventToView::EVT_SAKURA_STATION_STATE, GetGuid(), int{CatCalled}, 0);
    AddTimer(mLife.warningTime,
             [this]
             {
                 if (NpcNinjaCat* const cat = Cat())
                     cat->ReleaseSkill(0);
             });
}

void StationSakura::OnSkillFinished(int cutCount)
{
    // Kept for OnHideNpc, which sends it once more.
    mLife.cutCount = cutCount;
    DispatchEvent(EventToView::EVT_SAKURA_STATION_STATE, GetGuid(), int{CatHasCut}, cutCount);
    AddTimer(mLife.emotionTime, [this] { OnHideNpc(); });
}

void StationSakura::OnHideNpc()
{
    DispatchEvent(EventToView::EVT_SAKURA_STATION_STATE, GetGuid(), int{CatHides}, mLife.cutCount);
    if (NpcNinjaCat* const cat = Cat())
        Hide(*cat);
}

} // namespace brigade
