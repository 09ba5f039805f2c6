/*
 * Binds the engine side of the battle for scripts: room and members, clock, input, trace, random
 * events and recipe tables. Small adapters turn shared rows, property lists and overloads into
 * forms that the binding templates can take. The kind of registration decides which BattleAccess
 * check a script's call passes before it reaches the engine. BindEngine runs the groups one after
 * another on the same script machine.
 */
#include "battle/engine/AxesDirection.h"
#include "battle/engine/DbManager.h"
#include "battle/engine/DbStageManager.h"
#include "battle/engine/EngineBattle.h"
#include "battle/engine/GNS.h"
#include "battle/engine/InputManager.h"
#include "battle/engine/LockStepActionManager.h"
#include "battle/engine/LockStepManager.h"
#include "battle/engine/RandomEventManager.h"
#include "battle/engine/RandomManager.h"
#include "battle/engine/room/GameRoom.h"
#include "battle/tables/DataBattleInfoEvent.h"
#include "bindings/Records.h"
#include "bindings/battle/BattleType.h"

#include "battleinfo.pb.h"
#include "chef.pb.h"
#include "element.pb.h"
#include "mission.pb.h"
#include "robot_behavior_config.pb.h"

namespace brigade
{
namespace
{

template <auto Field>
auto RowOfMember(const RoomPlayer& member)
{
    // The member keeps its share of the row; the caller gets a plain pointer, which is null if no
    // row is set.
    return (member.*Field).get();
}

template <auto Field, class Row>
void SetRowOfMember(RoomPlayer& member, const Row& row)
{
    // The member holds the row through a shared pointer to const, so a script changes a row by
    // assigning another one, not through this pointer.
    member.*Field = std::static_pointer_cast<const Row>(ShareRecord(row));
}

using PropertyLists = std::map<int, std::vector<FP>>;

// The lists are copies. Changing one does not reach the member until the script assigns `props`
// again.
PropertyLists PropsOf(const RoomPlayer& member)
{
    PropertyLists lists;
    for (const auto& [id, parts] : member.props)
        lists[id].assign(parts.begin(), parts.end());
    return lists;
}

// Writes only the ids that are in `lists`; the member's other ids keep their values. The parameter
// is taken by value because the lists are resized on the way.
void SetPropsOf(RoomPlayer& member, PropertyLists lists)
{
    for (auto& [id, parts] : lists)
    {
        // The member's own size wins, so the copy can't run past its end. Where the member has 3
        // parts, a list of 2 gets a default value as its third, and a list of 5 loses its last
        // two.
        parts.resize(member.props[id].size());
        std::ranges::copy(parts, member.props[id].begin());
    }
}

// Gives plain pointers in the room's order. A script that receives one shares the member through
// its holder, so it may keep the member longer than the room does.
std::vector<RoomPlayer*> MembersOf(GameRoom& room)
{
    std::vector<RoomPlayer*> members;
    for (const auto& member : room.GetPlayer())
        members.push_back(member.get());
    return members;
}

// Both classes use Setup as their changing access, because a room is filled before its battle
// exists and Command would then raise an error. While others compute the battle too, writes from
// outside the step are still refused.
void BindRoom(ScriptMachine& scripts)
{
    using P = RoomPlayer;
    // Value drops the leading "Get", so the first GetTeam binding is called `Team`; the second
    // adds `team` for the same getter and setter. `props` and the three rows go through the
    // adapters above instead of Fields, since their stored types differ from what scripts handle.
    BattleType<P, void, &BattleAccess::Setup>(scripts, "RoomPlayer")
        .Fields<&P::playerId, &P::playerName, &P::playerGender, &P::RobotNameKey, &P::teamId, &P::level,
                &P::rankGradeId, &P::isFriendWithSelf, &P::pendant_ids, &P::IsAdvance, &P::IsRobot, &P::IqLevel,
                &P::DeputyPropertiesInfos, &P::PotentialIds, &P::BattlePassLevel, &P::PlayerNobleIcon,
                &P::PlayerHighLightType>()
        .Value<&P::GetTeam, &P::SetTeam>()
        .Value<&P::GetTeam, &P::SetTeam>("team")
        .Value<&PropsOf, &SetPropsOf>("props")
        .Value<&RowOfMember<&P::HeroData>, &SetRowOfMember<&P::HeroData, RES::PB_HeroProp>>("HeroData")
        .Value<&RowOfMember<&P::PbSkill>, &SetRowOfMember<&P::PbSkill, RES::PB_Skill>>("PbSkill")
        .Value<&RowOfMember<&P::HeroDisplay>, &SetRowOfMember<&P::HeroDisplay, RES::PB_HeroSkinProp>>("HeroDisplay")
        .Commands<&P::InitByRobotData, &P::SetRoomPlayerData, &P::AdjustProp>();

    using R = GameRoom;
    // ObserverPlayerId is a Switch, so the interface may write it even during a shared battle,
    // unlike the fields before it. GetPlayer joins two overloads under one name: without an
    // argument it lists the members, with a player id it looks up one.
    BattleType<R, void, &BattleAccess::Setup>(scripts, "GameRoom")
        .Fields<&R::MissionId, &R::IsRequired, &R::IsTutorial, &R::PVEStageId, &R::PVEDifficulty, &R::HasPVEStory,
                &R::StageId, &R::RoomId, &R::HasRandomEvent, &R::CustomerID, &R::ServerID, &R::BattleHandle, &R::Seed,
                &R::FramesPerSecond, &R::CurMatchType, &R::SpecFightMode, &R::BattleUUID, &R::StartTime,
                &R::ServerRegion, &R::ServerProvider, &R::LocalStageId, &R::IsSceneList>()
        .Switch<&R::ObserverPlayerId, ScriptFieldSetter<&R::ObserverPlayerId>(&R::ObserverPlayerId)>()
        .Values<&R::IsSchool, &R::IsHard>()
        .Value<&R::GetSelfPlayer, &R::SetSelfPlayer>()
        .Queries<&R::GetPlayerByTeam, &R::GetTeamMate, &R::GetSelfPlayer>()
        .Query<&MembersOf, Pick<P*(uint64_t) const>(&R::GetPlayer)>("GetPlayer")
        .Commands<&R::SetSelfPlayer, &R::GetNewRoomPlayer, &R::GetLicensePlayer, &R::InitLicenseRobot,
                  &R::InitStandAloneRoom, &R::InitBatchTest, &R::SetTeamMateData>()
        .Controls<&R::ClearRoom>();
}

/// Without a limit, a frame would never get through its steps.
float CheckedPace(float factor)
{
    constexpr float MaxPace = 1000;
    // The range is tested as a whole and then negated so that NaN is refused too: every comparison
    // with NaN is false. Thus 0 and 1000 pass, while -1, 1000.5 and NaN throw.
    if (!(factor >= 0 && factor <= MaxPace))
        throw std::invalid_argument("the pace must be from 0 to 1000");
    return factor;
}

// Sorts the clock's members by who may use them. What moves the battle on is a Driver, what shapes
// the coming battle uses Setup, and pace and pause are open to the interface. A member moved to
// another group changes when scripts may call it.
void BindClock(ScriptMachine& scripts)
{
    using E = EngineBattle;
    // SetEnginePeriod is bound both as the setter of `EnginePeriod` and as a method, and both are
    // commands. FrameSpeed passes CheckedPace first, so a bad value throws before the engine sees
    // it.
    BattleType<E>(scripts, "EngineBattle")
        .Values<&E::StepCountClient, &E::FrameLength, &E::DataStage, &E::EngineLoadingReady, &E::EngineDoneSelf,
                &E::FlagNetworkDisconnect, &E::FlagHistoryRequesting, &E::ReconnectRebuild, &E::ObserverEndTime>()
        .Value<&E::GetFightMode, &E::SetFightMode, &BattleAccess::Setup>()
        .Value<&E::GetLockStepMode, &E::SetLockStepMode, &BattleAccess::Setup>()
        .Value<&E::GetEnginePeriod, &E::SetEnginePeriod>()
        .Switch<&E::FrameSpeed, [](E& engine, float speed) { engine.SetFrameSpeed(CheckedPace(speed)); }>()
        .Switch<&E::Paused, &E::SetPaused>()
        .Switch<&E::StopReadyCook, &E::SetStopReadyCook>()
        .Switch<&E::AutoBeginBattle, &E::SetAutoBeginBattle>()
        .Switch<&E::ReEnterTimes, &E::SetReEnterTimes>()
        .Switch<&E::ReEnterMaxTimes, &E::SetReEnterMaxTimes>()
        .Switch<&E::PredictionEnable, &E::SetPredictionEnable>()
        .Queries<&E::CheckNeedServer, &E::CheckCanInput, &E::CheckPredictionEnable, &E::GetHistoryFrameCount,
                 &E::CheckLoadingReady, &E::OBCanSpeedUp>()
        .Value<[] { return E::PredictionStepCount; }>("PredictionStepCount")
        .Queries<&E::Rebuild>()
        .Commands<&E::AddTimer, &E::SetEnginePeriod, &E::SwitchEnginePeriod>()
        .Drivers<&E::BeginBattle, &E::UpdateBattle, &E::RunningBattle, &E::RealRunningBattle, &E::ResetBattle,
                 &E::EndBattle, &E::ClearBattle, &E::TryUpdateMultiFrame, &E::TryUpdateToRealFrame>()
        .Controls<&E::ForceEndBattle, &E::RepairMissingFrame, &E::SetEngineLoadingReady>();

    // The time scale obeys the same limits as FrameSpeed; bound directly, it would be a way around
    // them.
    BattleType<LockStepManager>(scripts, "LockStepManager")
        .Control<[](LockStepManager& clock, float scale) { clock.SetTimeScale(CheckedPace(scale)); }>("SetTimeScale")
        .Controls<&LockStepManager::ResetCacheElapsedMs>();

    using A = LockStepActionManager;
    // No access is named for these setters, so they are commands and need a battle.
    BattleType<A>(scripts, "LockStepActionManager")
        .Value<&A::StepCountAxes, &A::SetStepCountAxes>()
        .Value<&A::StepCountServer, &A::SetStepCountServer>()
        .Value<&A::StepCountHiatus, &A::SetStepCountHiatus>()
        .Value<&A::StepCountBeginHiatus, &A::SetStepCountBeginHiatus>()
        .Values<&A::Axes, &A::CurrentAxes>()
        .Queries<&A::ReadyForNextStep>();

    // The lambda reads the static member at each access, so scripts see its present value and not
    // the one at binding time. As it takes no object, the property can be read on the class
    // itself.
    BattleType<BattleDef>(scripts, "BattleDef").Value<[] { return BattleDef::EventEnable; }>("EventEnable");
    // Of the three, only ConveySpeedFactor has a setter. It writes a static member, but still as a
    // command.
    BattleType<GNS>(scripts, "GNS")
        .Value<[] { return GNS::FoodMoveSpeed; }>("FoodMoveSpeed")
        .Value<[] { return GNS::TrapMoveSpeed; }>("TrapMoveSpeed")
        .Value<[] { return GNS::ConveySpeedFactor; }, [](FP factor) { GNS::ConveySpeedFactor = factor; }>(
            "ConveySpeedFactor");
}

void BindInput(ScriptMachine& scripts)
{
    using I = InputManager;
    // ScriptType binds members without a BattleAccess check, so these can be used inside and
    // outside the step. It also needs `Instance` spelled out, which BattleType adds by itself for
    // managers.
    ScriptType<I>(scripts, "InputManager")
        .Property<&I::Instance>("Instance")
        .Property<&I::RealAxis>("RealAxis")
        .Fields<&I::EnablePlayerInput, &I::NormalizedMagnitude>()
        .Methods<&I::SendMove, &I::OnButtonADown, &I::OnButtonBDown, &I::SendBattleTips, &I::SendBattlePing,
                 &I::OnGmTool>();

    using D = AxesDirection;
    ScriptType<D>(scripts, "AxesDirection")
        .Constructor<D(), D(Vector3, int)>()
        .Fields<&D::X, &D::Z, &D::PredictionFrame, &D::PredictionCount>();
}

/// `LogTrack(id, ...)`, with whole numbers, booleans, FP and FPVector.
int LogTrackOfScript(lua_State* lua)
{
    // The first argument is the id, which is why the loop starts at 2. With an id alone, the list
    // stays empty.
    const auto id = ScriptArgument<uint16_t>(lua, 1);
    std::vector<int64_t> values;
    for (int i = 2; i <= lua_gettop(lua); ++i)
    {
        // Every value is stored as whole numbers, fixed-point ones by their raw value, so nothing
        // is rounded. A vector takes three places: `LogTrack(7, true, 5, v)` gives 1, 5 and then
        // the raw X, Y and Z of v. Whatever matches no earlier test must convert to FP.
        if (lua_isboolean(lua, i))
            values.push_back(ScriptArgument<bool>(lua, i));
        else if (lua_type(lua, i) == LUA_TNUMBER)
            values.push_back(ScriptArgument<int64_t>(lua, i));
        else if (const FPVector* const vector = ScriptBox::Find<FPVector>(lua, i))
            values.insert(values.end(), {vector->X.RawValue(), vector->Y.RawValue(), vector->Z.RawValue()});
        else
            values.push_back(ScriptArgument<FP>(lua, i).RawValue());
    }
    EvolutionManager::LogScriptTrack(id, values);
    return 0;
}

void BindTrace(ScriptMachine& scripts)
{
    using F = LogTrackFrame;
    // None of these has a setter, so scripts can only read a frame. The names are given because
    // the members' own spelling differs, as with `frameIndex` and `FrameIndex`.
    BattleType<F>(scripts, "LogTrackFrame")
        .Value<&F::frameIndex>("FrameIndex")
        .Value<&F::hash>("Hash")
        .Value<&F::ids>("Ids")
        .Value<&F::args>("Args")
        .Value<&F::luaLogs>("LuaLogs");
    using S = FrameStatus;
    BattleType<S>(scripts, "FrameStatus").Value<&S::frame>().Value<&S::status_hash>().Value<&S::uid>();

    // As queries, since only what the step traces may count.
    using E = EvolutionManager;
    // Yields a copy of the current frame, or an empty one if there is none, so the properties
    // built on it need no null check. It is static so that the lambdas below can call it without a
    // capture.
    static constexpr auto open = [] { return E::CurrLogTrackFrame() ? *E::CurrLogTrackFrame() : F(); };
    BattleType<E>(scripts, "EvolutionManager")
        .Queries<&E::LogLuaTrack, &E::IgnoreTrack, &E::Check, &E::CheckEvolution, &E::GetCurrentFrameHash,
                 &E::GetAllEvolutionStatus>()
        .Values<&E::FrameCount>()
        .Value<&E::LastFrameStatus>("FrameStatus")
        .Value<open>("CurrLogTrackFrame")
        .Value<[] { return open().ids; }>("CurrLogTrackIds")
        .Value<[] { return open().args; }>("CurrLogTrackArgs");
    // LogTrack takes any number of arguments of mixed types, which the typed templates can't
    // express, so it is added as a raw function and wrapped in Query by hand. It is a function of
    // the class only: called with a colon, the class would land in the place of the id.
    ScriptClassOf<E>.Add(scripts.Lua(), ScriptClass::Members::Functions, "LogTrack",
                         [](lua_State* lua) { return BattleAccess::Query(lua, &LogTrackOfScript); });
}

void BindChance(ScriptMachine& scripts)
{
    // Drawing counts as changing the battle, so a script outside the step can't draw while others
    // compute the same battle. RangeDistinct is wrapped by hand because Lists would make it a
    // query.
    BattleType<RandomManager>(scripts, "RandomManager")
        .Commands<&RandomManager::Range, &RandomManager::RandomProbability>()
        .Command<ReturningList<&RandomManager::RangeDistinct>()>("RangeDistinct");

    using S = EventPosStruct;
    ScriptType<S>(scripts, "EventPosStruct")
        .Property<&S::propPosType>("PropPosType")
        .Property<&S::fixPosConfig>("fixPosConfig")
        .Property<&S::posCount>("PosCount")
        .Property<&S::props>("Props")
        .Property<&S::areaIds>("AreaIds")
        .Property<&S::areaCount>("AreaCount");
    using D = DataBattleInfoEvent;
    // A script's hold on this object ends with the battle's generation; after that it no longer
    // resolves.
    BattleType<D>(scripts, "DataBattleInfoEvent")
        .Values<&D::DbBattleInfoEvent, &D::FixTimeList, &D::StopEventTimeSlot, &D::PropConfigGroup>();

    using E = RandomEventManager;
    // The event data is read-only here; scripts influence events through the two commands.
    BattleType<E>(scripts, "RandomEventManager")
        .Values<&E::CurrStageEventData, &E::EventCount, &E::AllArea, &E::TeamAreaDict, &E::AllBlockArea,
                &E::PropIdPool>()
        .Commands<&E::SetEventIntervalFactor, &E::ReGenerateEventPoint>();
}

void BindRecipes(ScriptMachine& scripts)
{
    using S = DbStageManager;
    // Pick selects the overload of GetNextElementId that takes an element id and an action, since
    // the bare name would be ambiguous.
    BattleType<S>(scripts, "DbStageManager")
        .Values<&S::UsefulSourceFoodId, &S::Elements, &S::ElementModels>()
        .Queries<&S::GetElement, &S::CheckElementAction, &S::GetElementAction, &S::GetInvertElementTransformAction,
                 &S::CheckElementAndNextCanPutIn>()
        .Query<Pick<int(int, CookingFoodAction) const>(&S::GetNextElementId)>("GetNextElementId");
    // As queries, these look-ups don't ask for a running battle.
    BattleType<DbManager>(scripts, "DbManager").Queries<&DbManager::GetMission, &DbManager::GetMissionByStageId>();
}

} // namespace

// The groups hand nothing to one another but the script machine; a class bound in a new group is
// reached only if that group is called here.
void BindEngine(ScriptMachine& scripts)
{
    BindRoom(scripts);
    BindClock(scripts);
    BindInput(scripts);
    BindTrace(scripts);
    BindChance(scripts);
    BindRecipes(scripts);
}

} // namespace brigade
