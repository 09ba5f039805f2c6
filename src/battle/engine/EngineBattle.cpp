/*
 * Builds, steps and tears down one battle by calling the managers in a fixed order. PrepareBattle
 * holds the tables and loads the stage's recipes, InitBattle builds on them, and BeginBattle makes
 * the battle ready to step. The lockstep clock then drives TryUpdateMultiFrame or
 * TryUpdateToRealFrame, which go through UpdateBattle; there the period decides between a step, a
 * round reset and the end. The methods share mBattle, which is replaced whole on building and on
 * clearing, and mResources, which outlasts the objects that point into it until ClearBattle lets
 * go of it at the end.
 */
#include "battle/engine/EngineBattle.h"

#include "battle/ai/decisions/AiManager.h"
#include "battle/ai/navigation/PolyPathFindingManager.h"
#include "battle/ai/queries/AICookStepManager.h"
#include "battle/engine/BattleDef.h"
#include "battle/engine/BattleGeneration.h"
#include "battle/engine/DbStageManager.h"
#include "battle/engine/EvolutionManager.h"
#include "battle/engine/GNS.h"
#include "battle/engine/InputManager.h"
#include "battle/engine/KitchenSetup.h"
#include "battle/engine/LockStepActionManager.h"
#include "battle/engine/LockStepManager.h"
#include "battle/engine/RandomEventManager.h"
#include "battle/engine/RandomManager.h"
#include "battle/engine/SimulationScope.h"
#include "battle/engine/room/GameRoom.h"
#include "battle/entities/BattlePool.h"
#include "battle/entities/FixPromiseTimer.h"
#include "battle/entities/MoveableManager.h"
#include "battle/entities/SkillManager.h"
#include "battle/entities/food/ElementData.h"
#include "battle/entities/player/Player.h"
#include "battle/kitchen/Station.h"
#include "battle/kitchen/StationUtensilData.h"
#include "battle/kitchen/utensils/RebornManager.h"
#include "battle/map/AreaManager.h"
#include "battle/map/LatticeManager.h"
#include "battle/map/MapCheck.h"
#include "battle/map/movers/MoveComponentManager.h"
#include "battle/orders/OrderManager.h"
#include "battle/ports/BattleFiles.h"
#include "battle/ports/BattleScripts.h"
#include "battle/ports/BattleServer.h"
#include "battle/ports/BattleTelemetry.h"
#include "battle/ports/ILuaSkillManager.h"
#include "battle/ports/ISkill.h"
#include "battle/properties/PropertyManager.h"
#include "battle/stages/LogicStageManager.h"
#include "battle/stages/TeamManager.h"
#include "battle/statistics/GameInfoRecorder.h"
#include "config/DataManager.h"
#include "core/DebugModel.h"
#include "events/EventToView.h"
#include "physics/PhysicsManager.h"

#include <algorithm>
#include <array>
#include <exception>
#include <utility>

#include "PB_MapStationData.pb.h"
#include "battleinfo.pb.h"
#include "observer.pb.h"

namespace brigade
{

// A non-null map marks a built battle: InitBattle sets it, ClearBattle resets it, and
// PrepareBattle and UpdateBattle test it. The members are destroyed in reverse order, so the
// tables go last here too.
struct EngineBattle::Resources
{
    std::shared_ptr<const void> tables;
    GameRoom::Members members;           ///< the chefs refer to them, whatever happens to the room
    std::unique_ptr<PB_MapStations> map; ///< null until the battle is built
    // Holds the callbacks of AddTimer. Update advances it by the step length, so it stands still
    // while no step runs.
    FixPromiseTimer timer;
};

namespace
{

/// The engine's progress lines, silent while the debug log is off.
const DebugModel& EngineLog()
{
    // The channel is built once, but the switch is read again at every call, so turning the debug
    // log on or off takes effect with the next line.
    static DebugModel channel("green", "EngineBattle");
    channel.SetDebug(Debugger::isDebugLog);
    return channel;
}

/// Has the performance monitor time a stage of the step.
template <class Stage>
void Measure(std::string_view label, const Stage& stage)
{
    BattleTelemetry& monitor = BattleTelemetry::Instance();
    monitor.TimeCostMonitorBegin(label);
    stage();
    monitor.TimeCostMonitorEnd(label);
}

// Gives the period's name by its position in the array, so the array must keep the order of the
// enum. A number outside it gives "?", and so does a negative one, because the cast makes it huge.
std::string_view NameOf(EnginePeriod period)
{
    static constexpr std::array Names{"None",      "Init",      "Start",   "WaitEnd", "Running",
                                      "FlagReset", "FlagPause", "FlagEnd", "End",     "Settle"};
    const auto index = static_cast<size_t>(period);
    return index < Names.size() ? Names[index] : "?";
}

/// Why no battle can be built from the room and the map; empty when one can.
std::string FaultOf(GameRoom& room, const PB_MapStations& map)
{
    // The stage clock counts whole milliseconds.
    if (room.FramesPerSecond < 1 || room.FramesPerSecond > 1000)
        return fmt::format("{} frames per second", room.FramesPerSecond);
    // Every draw falls back on TeamA's stream.
    if (room.GetPlayerByTeam(Team::TeamA).empty())
        return "nobody is in TeamA";
    for (const auto& member : room.GetPlayer())
    {
        if (member->GetTeam() < Team::NoTeam || member->GetTeam() > Team::TeamD)
            return fmt::format("player {} is in team {}", member->playerId, member->teamId);
        if (!member->HeroData)
            return fmt::format("player {} has no hero", member->playerId);
    }
    // The row may still be missing here, because this check runs before PrepareBattle refuses an
    // unknown stage. The map is then checked with the Invalid mode.
    const auto* const stage = DataManager::Instance()->Get<RES::PB_BattleInfo>(room.StageId);
    const auto mode = stage ? static_cast<FightMode>(stage->battle_mode()) : FightMode::Invalid;
    if (const auto key = MapCheck::FindOutOfReach(map, mode))
        return fmt::format("the map's record '{}' lies or reaches too far", *key);
    if (MapCheck::HasTooManyEventPoints(map))
        return "the map's event areas have too many places or corners";
    return {};
}

/// Whether the next update has what it needs. An end waits for no step: none may follow the last.
bool ReadyForUpdate(const EngineBattle& engine)
{
    return engine.GetEnginePeriod() == EnginePeriod::FlagEnd || LockStepActionManager::Instance()->ReadyForNextStep();
}

int ObserverTimeDelay()
{
    // Without the row the delay is 0 seconds, and OBCanSpeedUp then asks for no more than one step
    // ahead.
    const auto* const option =
        DataManager::Instance()->Get<RES::PB_ObserverOption>(RES::OBSERVER_OPTION_TYPE_TIME_DELAY);
    return option ? static_cast<int>(option->value()) : 0;
}

} // namespace

// The resources exist as long as the engine does, so the methods use mResources without a null
// test and ask for its map instead.
EngineBattle::EngineBattle() : mResources(std::make_unique<Resources>())
{
}

// Defaulted here because the header only declares Resources, and unique_ptr needs the complete
// type to delete it.
EngineBattle::~EngineBattle() = default;

// May be called ahead of InitBattle, which calls it again. Without a map there is nothing to
// clear, so preparing twice merely renews the hold and the caches.
bool EngineBattle::PrepareBattle()
{
    if (mResources->map)
        ClearBattle();

    const GameRoom& room = *GameRoom::Instance();
    DataManager& tables = *DataManager::Instance();
    mResources->tables = tables.HoldTables();
    if (!DbStageManager::Instance()->InitStageData(room.StageId, !room.IsHard()))
    {
        // No map exists yet, and InitBattle returns on this failure without ClearBattle, so the
        // hold has to be dropped here.
        mResources->tables.reset();
        return false;
    }

    // What a step would otherwise stop to load or to index.
    tables.PreloadPBRes();
    ElementData::CacheElementsModel();
    ElementData::CacheElementsTransform();
    ElementData::CacheProbableElements();
    ElementData::CacheOrderData();
    // The results are ignored; the calls are made for what they load.
    StationUtensilData::GetStation(ContainerType::Table);
    StationUtensilData::GetUtensil(ContainerType::Table);
    return true;
}

// A refusal can come at three points: from FaultOf, from PrepareBattle, or from TryBuild. After
// the last of them parts of the battle exist already, so that path goes through ClearBattle.
bool EngineBattle::InitBattle(const PB_MapStations& map)
{
    EngineLog().Log("InitBattle Begin");
    GameRoom& room = *GameRoom::Instance();
    // Checked before PrepareBattle, so a room or map that is refused here does not cost an earlier
    // battle its state.
    if (const std::string fault = FaultOf(room, map); !fault.empty())
    {
        Debugger::LogError("The battle on stage {0} is refused: {1}", room.StageId, fault);
        return false;
    }
    // Cheap the second time, and right even if the room has changed since.
    if (!PrepareBattle())
        return false;

    mResources->members = room.GetPlayer();
    // The battle works on its own copy, so the caller may change or drop the map afterwards. From
    // here on the battle counts as built, and a failure must end in ClearBattle.
    mResources->map = std::make_unique<PB_MapStations>(map);
    mResources->timer.Clear();
    // Not null, because PrepareBattle fails when the stage has no row. The pointer stays valid
    // while mResources holds the tables.
    const auto* const stage = DataManager::Instance()->Get<RES::PB_BattleInfo>(room.StageId);
    // The server may report the battle's end while this client is still loading it.
    const bool isSettled = CheckNeedServer() && mBattle.period == EnginePeriod::Settle;
    // Fields not named here return to their defaults, among them the period, which becomes None.
    // The right side is evaluated first, so the playback speed and the tutorial's hold, which may
    // be set before the battle, carry over. At 20 frames per second a step lasts 1000 / 20 = 50
    // ms.
    mBattle = {.stepCountClient = 1,
               .frameLength = FP(1000) / FP(room.FramesPerSecond),
               .dataStage = stage,
               .fightMode = static_cast<FightMode>(stage->battle_mode()),
               .frameSpeed = mBattle.frameSpeed,
               .stopReadyCook = mBattle.stopReadyCook,
               .observerTimeDelay = ObserverTimeDelay()};
    // Without a server no start notice will arrive, so these modes must begin by themselves. Mode
    // None is left to the caller.
    if (mLockStepMode != LockStepMode::None && !CheckNeedServer())
        mAutoBeginBattle = true;
    EngineLog().Log("Random Seed {0}", room.Seed);

    if (!TryBuild())
    {
        ClearBattle();
        return false;
    }
    // The period is None since the assignment above, so this switch succeeds. After Settle the
    // switch in BeginBattle from Init to Start fails, and a battle that the server has already
    // ended runs no steps.
    SwitchEnginePeriod(EnginePeriod::None, isSettled ? EnginePeriod::Settle : EnginePeriod::Init);
    if (mAutoBeginBattle)
        BeginBattle();
    EngineLog().Log("InitBattle End");
    return true;
}

// Turns an exception thrown while building into the same false that a refusing manager gives, so
// InitBattle has one failure path.
bool EngineBattle::TryBuild()
{
    try
    {
        const SimulationScope simulation;
        return InitManagers() && InitKitchen();
    }
    catch (const std::exception& failure)
    {
        Debugger::LogError("The battle on stage {0} is refused: {1}", mBattle.dataStage->id(), failure.what());
        return false;
    }
}

// First half of the build: the managers themselves, before any chef or station is placed. A false
// from the stage manager makes InitBattle clear what has been set up so far.
bool EngineBattle::InitManagers()
{
    const GameRoom& room = *GameRoom::Instance();
    BattleTelemetry::Instance().MonitorBegin();
    EvolutionManager::Init();
    BattleScripts::Instance().InitLuaBattle();
    PropertyManager::Instance()->Init();
    TeamManager::Instance()->Init();
    // A battle that is entered again has lost the local team with its first run.
    if (room.GetSelfPlayer())
        TeamManager::Instance()->SetSelfTeam(room.GetSelfPlayer()->GetTeam());
    RandomManager::Instance()->Initialize(room.Seed);
    LatticeManager::Instance()->Initialize();
    SkillManager::Instance()->Initialize();
    if (!LogicStageManager::Instance()->Initialize())
        return false;
    // Physics is given the step length here, so mBattle must be filled in before the managers are
    // initialized.
    PhysicsManager::Instance()->Initialize(mBattle.frameLength);
    AreaManager::Instance()->Init(*mResources->map);
    RandomEventManager::Instance()->Initialize();
    AiManager::Instance()->Init();
    return true;
}

// Second half of the build: fills the managers with the contents of the map. Chefs come before the
// team data and stations before the utensils and food. ResetBattle later repeats just the utensils
// and food.
bool EngineBattle::InitKitchen()
{
    const PB_MapStations& map = *mResources->map;
    const KitchenSetup setup(map, *mBattle.dataStage);

    setup.InitCharacters();
    TeamManager::Instance()->InitTeamData();
    // There may be no local player, in which case no chef is marked as one's own.
    if (const RoomPlayer* self = GameRoom::Instance()->GetSelfPlayer())
        MoveableManager::Instance()->SetSelfPlayer(self->playerId);

    setup.InitStationsAndItems();
    MoveComponentManager::Instance()->Init(map);
    LatticeManager::Instance()->InitData(map);
    setup.InitSlimeArea();
    PolyPathFindingManager::Instance()->Init(map);
    AiManager::Instance()->InitCache();

    setup.InitNpcStation();
    setup.InitUtensil();
    setup.InitElement();
    if (!OrderManager::Instance()->Init(mBattle.dataStage->id(), mBattle.fightMode))
        return false;
    GameInfoRecorder::Instance()->Init();
    // Comes last, when the chefs, stations, utensils and food have been set up and the orders have
    // been accepted.
    MoveableManager::Instance()->AfterInit();
    return true;
}

// Expects the period Init. In any other period the switch is refused and logged, and the period
// stays as it was.
void EngineBattle::BeginBattle()
{
    const SimulationScope simulation;
    EngineLog().Log("BeginBattle Begin");
    SwitchEnginePeriod(EnginePeriod::Init, EnginePeriod::Start);
    AICookStepManager::Instance()->Init();
    AiManager::Instance()->Init();
    LockStepManager::Instance()->Initialize();
    LockStepActionManager::Instance()->Initialize();
    // ClearBattle closes this cache and tests the mode again to do so, so the mode must not change
    // during the battle.
    if (mLockStepMode == LockStepMode::LocalServerTime)
        BattleFiles::Instance().BeginFrameCache();
    EngineLog().Log("BeginBattle End");
}

void EngineBattle::UpdateBattle(FP deltaTime)
{
    // A message may set a period while there is no battle.
    if (!mResources->map)
        return;

    // The round reset and the end each take the place of a step: they do not raise the step
    // number. In the periods not listed an update does nothing.
    switch (mBattle.period)
    {
    case EnginePeriod::FlagEnd:
        EndBattle();
        break;
    case EnginePeriod::FlagReset:
        ResetBattle();
        break;
    case EnginePeriod::Start:
    case EnginePeriod::WaitEnd:
    case EnginePeriod::Running:
        // True just for the first update of a battle, since RunningBattle raises readyPeriod at
        // once. The step below still runs in that same update.
        if (mBattle.readyPeriod == ReadyPeriod::None)
            RunningBattle();
        Update(deltaTime);
        LimitObserverSpeed();
        break;
    default:
        break;
    }
}

// The order of the calls is part of the simulation: clients that share a battle compute it
// separately and must reach the same state, so moving a line changes the result.
void EngineBattle::Update(FP deltaTime)
{
    const SimulationScope simulation;
    LockStepActionManager& commands = *LockStepActionManager::Instance();
    BattleTelemetry::Instance().LogicCostMonitorBegin();

    // Must precede the managers: the entry for this step has to be there before the step's
    // commands are used.
    commands.EnsureStepCountAxes(mBattle.stepCountClient);
    commands.GameFrameTurn();
    // Advanced ahead of the managers, so that delays are measured in steps and not in real time.
    mResources->timer.Update(deltaTime);
    RandomEventManager::Instance()->Update(deltaTime);
    MoveableManager::Instance()->Update(deltaTime);
    RebornManager::Instance()->Update(deltaTime);
    Measure("Physics", [&] { PhysicsManager::Instance()->Update(deltaTime); });
    Measure("Skill", [&] { SkillManager::Instance()->Update(deltaTime); });
    Measure("Ai", [&] { AiManager::Instance()->Update(deltaTime, mBattle.stepCountClient); });
    TeamManager::Instance()->Update(deltaTime);
    OrderManager::Instance()->Update(deltaTime);
    MoveComponentManager::Instance()->Update(deltaTime);
    LogicStageManager::Instance()->Update(deltaTime);

    commands.AxisPredictionRevise();
    EvolutionManager::TrySendHash();
    EvolutionManager::NextFrame();
    // Recycled at the end of the step, after the managers have had their turn.
    BattlePool::Recycle();
    // Raised after the managers have run, so during a step they read the number of that step, and
    // afterwards readers see the number of the next.
    ++mBattle.stepCountClient;
    BattleTelemetry::Instance().TimeCostMonitorEnd("Logic");
}

void EngineBattle::RunningBattle()
{
    EngineLog().Log("RunningBattle Begin");
    // Set before play can start: with a delay below 1 RealRunningBattle runs inside this call and
    // sets Ready, which a later assignment would overwrite.
    mBattle.readyPeriod = ReadyPeriod::Show;
    // A delay of 3000 ms at 50 ms a step spans 60 steps. The period stays Start meanwhile, so the
    // simulation steps but CheckCanInput refuses input.
    if (const int delay = mBattle.dataStage->begin_show_joystick_time(); delay < 1)
        RealRunningBattle();
    else
        AddTimer(delay, [this] { RealRunningBattle(); });
    EvolutionManager::NextFrame();
    EngineLog().Log("RunningBattle End");
}

void EngineBattle::RealRunningBattle()
{
    // Needs its own scope, because RunningBattle may call this directly, outside that of Update.
    const SimulationScope simulation;
    EngineLog().Log("RealRunningBattle Begin");
    mBattle.readyPeriod = ReadyPeriod::Ready;
    SwitchEnginePeriod(EnginePeriod::Start, EnginePeriod::Running);
    LogicStageManager::Instance()->Start();
    OrderManager::Instance()->PrepareOrder();
    AiManager::Instance()->StartAi();
    EngineLog().Log("RealRunningBattle End");
}

// Empties stations and chefs first, then sets utensils and food out again from the same map. The
// step number, the running timers and readyPeriod are left alone, so the next round has no new
// joystick delay.
void EngineBattle::ResetBattle()
{
    const SimulationScope simulation;
    EngineLog().Log("ResetBattle Begin");
    const MoveableManager& objects = *MoveableManager::Instance();

    // By index: emptying a station may release another.
    for (size_t i = 0; i < objects.GetAllStation().size(); ++i)
        objects.GetAllStation()[i]->RoundReset();
    for (Player* chef : objects.GetAllPlayers())
        chef->RoundReset();
    AiManager::Instance()->RoundReset();
    // A second pass, so talents start again only after every chef and the computer chefs have been
    // reset. A chef may have no talent skill.
    for (const Player* chef : objects.GetAllPlayers())
    {
        if (ISkill* const skill = chef->TalentSkill())
        {
            skill->reset();
            skill->init();
        }
    }
    // Cleared before InitUtensil sets the utensils out, so that nothing pending from the last
    // round is added to them.
    RebornManager::Instance()->Clear();

    const KitchenSetup setup(*mResources->map, *mBattle.dataStage);
    setup.InitUtensil();
    setup.InitElement();
    PolyPathFindingManager::Instance()->RoundReset();
    OrderManager::Instance()->PrepareNextRound();
    SwitchEnginePeriod(EnginePeriod::FlagReset, EnginePeriod::Running);
    EngineLog().Log("ResetBattle End");
}

void EngineBattle::EndBattle()
{
    EngineLog().Log("EndBattle Begin");
    mBattle.engineDoneSelf = true;
    // End already counts as over, so whatever runs during the calls below finds no shared battle
    // running. Settle follows once the listeners of the event have returned.
    mBattle.period = EnginePeriod::End;
    BattleTelemetry::Instance().MonitorDone();
    MoveableManager::Instance()->StopAllMonitor();
    LogicStageManager::Instance()->EndBattle();
    AbstractEventable::DispatchEvent(EventToView::EVT_BATTLE_END);
    mBattle.period = EnginePeriod::Settle;
    EngineLog().Log("EndBattle End");
}

void EngineBattle::ForceEndBattle()
{
    EngineLog().Log("ForceClearBattle Begin");
    LockStepActionManager::Instance()->ReleaseStick();
    mBattle.forceEnded = true;
    // With None UpdateBattle runs no more steps, but the map and the objects stay until
    // ClearBattle.
    mBattle.period = EnginePeriod::None;
    AbstractEventable::DispatchEvent(EventToView::EVT_BATTLE_FORCE_END);
    EngineLog().Log("ForceClearBattle End");
}

// Also runs after a build that failed halfway, so the managers cleared here may not have been
// initialized. Objects go first, then the records and rows that they point to.
void EngineBattle::ClearBattle()
{
    const SimulationScope simulation;
    EngineLog().Log("ClearBattle Begin");
    ClearManagers();
    if (mLockStepMode == LockStepMode::LocalServerTime)
        BattleFiles::Instance().EndFrameCache();
    // The next battle numbers its objects from the start again, so the same battle gives the same
    // ids however many were played before.
    AbstractGuidObject::NextGuid = AbstractGuidObject::FirstGuid;
    GNS::ConveySpeedFactor = 1;
    // The mode, the automatic begin, the prediction switch and the re-entry counts lie outside
    // this state and survive.
    mBattle = {};
    mResources->timer.Clear();

    // Sent after the state is reset, so listeners find no stage and the period None, and before
    // EventEnable is turned off.
    AbstractEventable::DispatchEvent(EventToView::EVT_BATTLE_CLEAR);
    BattleDef::EventEnable = false;
    EvolutionManager::LogAllEvolution();
    EvolutionManager::Clear();
    BattleFiles::Instance().RecordObserverBin();

    // Only now is nobody left who refers to records and rows.
    BattlePool::Recycle();
    // The recipe graph points into the table rows, so it is emptied before the tables are released
    // at the end.
    DbStageManager::Instance()->Clear();
    mResources->map.reset();
    mResources->members.clear();
    mResources->tables.reset();
    EngineLog().Log("ClearBattle End");
}

void EngineBattle::ClearManagers()
{
    SkillManager::Instance()->Clear();
    InputManager::Instance()->Clear();
    LockStepActionManager::Instance()->Clear();
    LockStepManager::Instance()->Clear();
    MoveableManager::Instance()->Clear();
    AiManager::Instance()->Clear();
    AICookStepManager::Instance()->Clear();
    BattleScripts::Instance().ClearLuaBattle();
    PropertyManager::Instance()->Clear();
    TeamManager::Instance()->Clear();
    AreaManager::Instance()->Clear();
    OrderManager::Instance()->Clear();
    RebornManager::Instance()->Clear();
    MoveComponentManager::Instance()->Clear();
    RandomEventManager::Instance()->Clear();
    PhysicsManager::Instance()->Clear();
    LogicStageManager::Instance()->Clear();
    LatticeManager::Instance()->Clear();
    RandomManager::Instance()->Clear();
    GameInfoRecorder::Instance()->Clear();
    // The number differs after each clearing, so one noted during an earlier battle no longer
    // matches.
    ++BattleGeneration::Current;
}

void EngineBattle::Rebuild()
{
    const UntracedScope untraced;
    MoveableManager::Instance()->Rebuild();
    ILuaSkillManager::Instance().Rebuild();
}

// At 50 ms a step, 1000 ms take 20 steps. Building or clearing a battle drops the timers still
// waiting; a round reset does not.
void EngineBattle::AddTimer(FP duration, std::function<void()> onComplete)
{
    mResources->timer.WaitFor(duration, {std::move(onComplete)});
}

// With step 10 next, a limit of 12 and a total of 5, steps 10, 11 and 12 run and the loop stops at
// 13. CanAdvance is asked anew each time, because an update may end the battle or use up the last
// commands.
void EngineBattle::TryUpdateMultiFrame(int total, int limit)
{
    for (int i = 0; i < total && mBattle.stepCountClient <= limit && CanAdvance(); ++i)
        UpdateBattle(mBattle.frameLength);

    // Short of the limit although no step counts as missing: the server has simply sent nothing
    // further, and this is what gets reported.
    if (CheckNeedServer() && mBattle.stepCountClient < limit && GetHistoryFrameCount() < 1)
        BattleTelemetry::Instance().FrameEmptyMonitor();
}

// Without a server there is nothing to catch up on: one update runs whatever the total is, and the
// result tells whether it ran. With a server the result tells whether the simulation has caught up
// or is over.
bool EngineBattle::TryUpdateToRealFrame(int total)
{
    const LockStepActionManager& commands = *LockStepActionManager::Instance();
    if (!CheckNeedServer())
    {
        if (!ReadyForUpdate(*this))
            return false;
        UpdateBattle(mBattle.frameLength);
        return true;
    }

    for (int i = 0; i < total && CanAdvance(); ++i)
        UpdateBattle(mBattle.frameLength);
    // Before the first step both counts may be 0; the test for more than 0 keeps that from passing
    // as caught up.
    return IsOver() || (commands.StepCountAxes() > 0 && commands.StepCountAxes() >= commands.StepCountServer());
}

bool EngineBattle::CanAdvance() const
{
    return !IsOver() && ReadyForUpdate(*this);
}

// One request at a time: the flag set by either helper blocks further ones until the response or a
// new connection clears it.
void EngineBattle::RepairMissingFrame()
{
    if (IsOver() || mBattle.flagHistoryRequesting)
        return;
    if (mLockStepMode == LockStepMode::Observer)
        RepairObserverFrames();
    else if (CheckNeedServer())
        RepairServerFrames();
}

void EngineBattle::RepairObserverFrames()
{
    constexpr int EnoughAhead = 250;
    constexpr int PageSize = 1000;
    constexpr int RequestInterval = 500;

    const LockStepActionManager& commands = *LockStepActionManager::Instance();
    // If steps 1 to 300 are there and 301 is missing, this is 300. Should the server count then be
    // 305, steps beyond the gap exist and the recording breaks off at 300.
    const int lastInSequence = commands.StepCountBeginHiatus() - 1;

    // The recording has a hole, which no request can fill.
    if (mBattle.stepCountClient >= lastInSequence && commands.StepCountServer() != lastInSequence)
    {
        // Passing the current period as the expected one makes the switch succeed from any period,
        // and still logs it.
        SwitchEnginePeriod(mBattle.period, EnginePeriod::Settle);
        AbstractEventable::DispatchEvent(EventToView::EVT_OB_SHOW_QUIT_MSG);
        return;
    }
    // The client number is that of the next step, so with 500 as the last server step it is 501
    // once everything has run. The next update then ends the battle.
    if (mBattle.period == EnginePeriod::WaitEnd && commands.StepCountServer() == mBattle.stepCountClient - 1)
        SwitchEnginePeriod(EnginePeriod::WaitEnd, EnginePeriod::FlagEnd);
    if (mBattle.period == EnginePeriod::WaitEnd || mBattle.period > EnginePeriod::FlagPause)
        return;

    // Counts one step length per call: 500 ms at 50 ms a step is ten calls. It starts at 0, so the
    // first request need not wait, and it keeps falling while enough steps are in stock.
    mBattle.observerRequestInterval -= mBattle.frameLength;
    // With 301 as the first missing step, step 51 has 250 ahead and waits, while step 52 has 249
    // and asks for the page that starts at 301.
    if (mBattle.observerRequestInterval > 0 || commands.StepCountBeginHiatus() - mBattle.stepCountClient >= EnoughAhead)
        return;
    // Set before the request goes out, so a response handled within the call is not overwritten.
    mBattle.flagHistoryRequesting = true;
    mBattle.observerRequestInterval = RequestInterval;
    BattleServer::Instance().GetObserverBattleDataReq(GameRoom::Instance()->BattleUUID, commands.StepCountBeginHiatus(),
                                                      PageSize);
}

void EngineBattle::RepairServerFrames()
{
    const int missing = GetHistoryFrameCount();
    // While the next step is ready the simulation can go on, so a gap further ahead is not
    // requested yet.
    if (missing <= 0 || LockStepActionManager::Instance()->ReadyForNextStep())
        return;
    // The exchange returns the old value and leaves true behind, so the catch-up is reported once
    // per battle.
    if (!std::exchange(mBattle.reconnectRebuild, true))
        BattleTelemetry::Instance().MonitorReconnect(missing);
    mBattle.flagHistoryRequesting = true;
    BattleServer::Instance().ReportHistoryReq(mBattle.stepCountClient, missing);
}

// Returns fast playback to normal speed once the stock of steps no longer exceeds the observer
// delay.
void EngineBattle::LimitObserverSpeed()
{
    if (mLockStepMode != LockStepMode::Observer || mBattle.frameSpeed <= 1 || OBCanSpeedUp())
        return;
    mBattle.frameSpeed = 1;
    const SimulationScope simulation;
    AbstractEventable::DispatchEvent(EventToView::EVT_STOP_SPEED_UP);
}

bool EngineBattle::SharedBattleRuns() const
{
    const bool shared = mLockStepMode == LockStepMode::Server || mLockStepMode == LockStepMode::Observer ||
                        mLockStepMode == LockStepMode::Replay;
    // Covers Init up to and including FlagEnd; a battle that is being reported or settled no
    // longer counts.
    return shared && mBattle.period > EnginePeriod::None && mBattle.period < EnginePeriod::End;
}

// Needs Running as well as Ready, since readyPeriod stays Ready after the battle ends. A step
// number above 1 means that at least one step has been completed.
bool EngineBattle::CheckCanInput() const
{
    return mLockStepMode >= LockStepMode::Local && mBattle.period == EnginePeriod::Running &&
           mBattle.readyPeriod == ReadyPeriod::Ready && mBattle.engineLoadingReady && mBattle.stepCountClient > 1;
}

// Counts both ends: with step 100 next and 104 as the last missing one, steps 100 to 104 make 5.
// Zero or less means that nothing is missing.
int EngineBattle::GetHistoryFrameCount() const
{
    return LockStepActionManager::Instance()->StepCountHiatus() - mBattle.stepCountClient + 1;
}

int EngineBattle::CheckLoadingReady() const
{
    // Settle alone lies beyond End, so during End itself the remaining steps are still reported.
    if (mBattle.period > EnginePeriod::End)
        return -3;
    if (mBattle.period == EnginePeriod::None)
        return -2;
    if (mBattle.readyPeriod == ReadyPeriod::None)
        return -1;
    return std::max(GetHistoryFrameCount(), 0);
}

bool EngineBattle::OBCanSpeedUp() const
{
    const int stepsAhead = LockStepActionManager::Instance()->StepCountBeginHiatus() - mBattle.stepCountClient;
    // With a delay of 30 seconds and 50 ms a step, more than 600 steps must be ahead. Once the
    // observed battle has ended, the stock no longer matters.
    return mBattle.observerEndTime > 0 || FP(stepsAhead) * mBattle.frameLength > FP(mBattle.observerTimeDelay) * 1000;
}

// A period other than the expected one is left untouched, so a late or repeated request cannot
// throw the battle back. The caller learns nothing of it; the log says Fail.
void EngineBattle::SwitchEnginePeriod(EnginePeriod previous, EnginePeriod next)
{
    const bool expected = mBattle.period == previous;
    EngineLog().Log("SwitchEnginePeriod{0} {1} To {2} {3}", NameOf(mBattle.period), NameOf(previous), NameOf(next),
                    expected ? "Ok" : "Fail");
    if (expected)
        mBattle.period = next;
}

void EngineBattle::SetEngineLoadingReady(bool ready)
{
    mBattle.engineLoadingReady = ready;
    BattleTelemetry::Instance().RestartStuckMonitor();
    const LockStepActionManager& commands = *LockStepActionManager::Instance();
    EngineLog().Log("EngineLoadingReady {0} View:{1} Server:{2} Client:{3}", ready ? "True" : "False",
                    commands.StepCountAxes(), commands.StepCountServer(), mBattle.stepCountClient);
}

} // namespace brigade
