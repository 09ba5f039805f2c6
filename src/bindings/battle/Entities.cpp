#include "battle/entities/CustomMoveable.h"
#include "battle/entities/MoveableManager.h"
#include "battle/entities/food/Food.h"
#include "battle/entities/player/Player.h"
#include "battle/kitchen/Station.h"
#include "battle/map/bodies/PhysicsCharacterComponent.h"
#include "battle/properties/PlayerData.h"
#include "battle/stages/items/Item.h"
#include "battle/stages/npcs/NpcMarmot.h"
#include "battle/stages/npcs/NpcNinjaCat.h"
#include "bindings/Records.h"
#include "bindings/battle/BattleType.h"

#include "PB_MapStationData.pb.h"

namespace brigade
{
namespace
{

/// Chefs, NPCs and the map's own objects are referred to for the whole battle.
void ReleaseForScript(AbstractMoveable& object)
{
    const auto* const station = As<Station>(&object);
    const bool isOfMap =
        station && station->GetStationType() != StationType::StationCustom && !station->JoinedRunningBattle();
    if (object.Is<Character>() || object.Is<Item>() || isOfMap)
        throw std::invalid_argument("neither characters nor what the map holds can be released");
    object.Release();
}

void BindMoveable(ScriptMachine& scripts)
{
    using G = AbstractGuidObject;
    BattleType<G>(scripts, "AbstractGuidObject")
        .Queries<&G::GetGuid>()
        .Values<&G::GetGuid>()
        .Commands<&G::GetNextGuid>()
        .Control<[](G& object, bool enable) { object.SetEventEnable(enable); }>("SetEventEnable");

    using M = AbstractMoveable;
    BattleType<M, G>(scripts, "AbstractMoveable")
        .Value<&M::Position, &M::SetPosition>()
        .Value<&M::Angle, &M::SetAngle>()
        .Value<&M::Paused, &M::SetPaused>()
        .Value<&M::GetTeam, &M::SetTeam>()
        .Value<&M::GetInteractiveAuthority, &M::SetInteractiveAuthority>()
        .Value<&M::IsWalkAble, &M::SetIsWalkAble>()
        .Value<&M::LastHandler, &M::SetLastHandler>()
        .Value<&M::PrepareReleaseSkill, &M::SetPrepareReleaseSkill>()
        .Values<&M::Direction, &M::Radius, &M::ActiveSelf, &M::Removed, &M::MoveDirection, &M::PhyMoveDirection,
                &M::EnableMoved, &M::MoveChildList, &M::Parent, &M::Working, &M::WorkingState, &M::TalentSkill,
                &M::Data, &M::GetPhysicsComponent>()
        .Queries<&M::GetRotationDegree, &M::GetTeam, &M::GetVirtualTeam, &M::CheckSameTeam, &M::CheckInsideSameTeam,
                 &M::GetRoot, &M::GetAttribute, &M::CanPutTo, &M::CheckWorking, &M::CheckReleaseCondition>()
        .Query<AllowingNil<&M::CanTakeOut, M*>()>("CanTakeOut")
        .Query<Pick<FPVector() const>(&M::GetDirection), [](const M&, FP degree) { return M::GetDirection(degree); }>(
            "GetDirection")
        .Commands<&M::ChangeActive, &M::OnDeath, &M::MoveInDirection, &M::StopMove, &M::ChangeHandler, &M::PutTo,
                  &M::ChangeWorking, &M::ChangeWorkingState, &M::RemoveTimer, &M::InitializeSkill, &M::ReleaseSkill,
                  &M::CancelSkill, &M::OnSkillReleaseEnd>()
        .Attempts<&M::TryMix, &M::TryExchange, &M::TryPutTo>()
        // These only tell the view, so Rebuild and the interface may call them too.
        .Queries<&M::BeforeSkillAnim, &M::PlayAnimator>()
        .Command<&ReleaseForScript>("Release")
        .Command<[](M& object, FP duration, ScriptSlot<void()> action)
                 {
                     object.AddTimer(duration, action);
                     return true;
                 },
                 [](M& object, int id, FP duration, ScriptSlot<void()> action)
                 { return object.AddTimer(id, duration, [action](FixTimer&) { action(); }) != nullptr; }>("AddTimer")
        .Command<[](M& object, ScriptSlot<void(M*)> callback)
                 {
                     if (callback)
                         object.AddReleaseCallback(InSimulation(std::move(callback)));
                 }>("AddReleaseCallback");

    using C = AbstractContainer;
    BattleType<C, M>(scripts, "AbstractContainer")
        .Values<&C::GetContainerType, &C::ContentCount>()
        .Value<&C::Capacity, &C::SetCapacity>()
        .Queries<&C::GetContainerType, &C::GetVirtualType, &C::GetContents, &C::GetContent, &C::GetTopContent,
                 &C::GetBottomContent, &C::GetInsideContent, &C::HasContent, &C::CheckEmpty, &C::CanExchange>()
        .Query<AllowingNil<&C::CanPut, M*>()>("CanPut")
        .Attempts<&C::TryGenContentTo>()
        .Commands<&C::PutContent, &C::TakeContent, &C::ClearContent, &C::ResetContentsTransform>();

    BattleType<Item, M>(scripts, "Item").Values<&Item::PbMapItem>().Commands<&Item::SetBodyType>();
    BattleType<CustomMoveable, M>(scripts, "CustomMoveable");
    BattleType<CustomFactory>(scripts, "CustomFactory")
        .Commands<&CustomFactory::Get>()
        .Command<[](CustomMoveable* custom) { custom->Release(); }>("Put");
}

void BindChef(ScriptMachine& scripts)
{
    using D = PlayerStateData;
    ScriptType<D>(scripts, "PlayerStateData")
        .Constructor<D()>()
        .Fields<&D::DeathType, &D::WorkStopType, &D::LookAtPos, &D::DurationTime, &D::TargetGuid>();

    using P = Player;
    BattleType<P, Character>(scripts, "Player")
        .Values<&P::GetRoomPlayer, &P::PBMapPlayer, &P::PlayerId, &P::PotentialIds, &P::GetPlayerData,
                &P::GetPhysicsCharacterComponent, &P::RebornPosition, &P::Height, &P::MaxSpeed, &P::OperationStation,
                &P::PushStation, &P::Offline, &P::SkillWorkplaceGuid>()
        .Value<&P::Failed, &P::SetFailed>()
        .Value<&P::StopPlayerUpdate, &P::SetStopPlayerUpdate>()
        .Value<&P::RoundWin, &P::SetRoundWin>()
        .Value<&P::PhysicsGroup, &P::SetPhysicsGroup>()
        .Value<&P::Scale, &P::SetScale>()
        .Value<&P::MinRotateDegree, &P::SetMinRotateDegree>()
        .Value<&P::RotateSpeed, &P::SetRotateSpeed>()

        .Queries<&P::ToString, &P::GetInitY, &P::GetContactGroundIDs, &P::CheckCanMove, &P::GetDegree,
                 &P::CheckHighLightIsChoppingBoard, &P::CheckHighLightIsSink, &P::CheckHighLightIsSpray,
                 &P::GetHighLightTarget_1, &P::GetHighLightTarget_2, &P::GetHighLightTarget_3, &P::CheckButtonAClick,
                 &P::IsSkillInCD, &P::GetSkillId, &P::GetSkillIdKey, &P::GetSkillLength, &P::GetSkillMaxLevel,
                 &P::CheckButtonBUp, &P::ShowSkillIndicator, &P::AbleTransitionState, &P::HighLightStrategy_2,
                 &P::HighLightStrategy_3>()
        .Query<Pick<Station*()>(&P::GetHighLightTarget), Pick<Station*(FPVector, FP)>(&P::GetHighLightTarget)>(
            "GetHighLightTarget")
        .Query<Pick<bool(PlayerStateType) const>(&P::CheckInState),
               Pick<bool(PlayerStateType, PlayerStateType) const>(&P::CheckInState)>("CheckInState")

        .Commands<&P::SetScale, &P::AdjustModelScale, &P::SetAxisMove, &P::SetAxisMoveInvalid, &P::OnPlayerRotation,
                  &P::SetPlayerDegree, &P::PlayerDash, &P::PlayerStopDash, &P::DealClick, &P::DoDealClick,
                  &P::TryPutGround, &P::HideHandObj, &P::ShowHandObj, &P::WorkStop, &P::WorkEnd, &P::StopWorkState,
                  &P::CheckWorkStation, &P::CalculateChopValue, &P::StartPush, &P::TryStopPush, &P::EndSkill,
                  &P::ExitState, &P::AddRestrictStateType, &P::RemoveRestrictState, &P::AddAllRestrictType,
                  &P::RemoveAllRestrictType, &P::SetOffline, &P::SetOnline, &P::RoundReset, &P::UpdateAxisMove,
                  &P::CheckPlayerMove, &P::UpdateStateData, &P::RemoveMonitorOffline, &P::ResetMonitorOption,
                  &P::StopAllMonitor>()
        .Commands<&P::Transition2State, &P::WorkStart>()
        .Queries<&P::ShowPlayerPing, &P::PlayerChangeState, &P::WolfCut>()
        .Query<&AbstractMoveable::PlayAnimator, Pick<void(std::string_view, int, int)>(&P::PlayAnimator),
               Pick<void(std::string_view, int, float)>(&P::PlayAnimator)>("PlayAnimator");
}

void BindNpcs(ScriptMachine& scripts)
{
    BattleType<Npc, Character>(scripts, "Npc")
        .Value<&Npc::NpcRes, &Npc::SetNpcRes>()
        .Value<&Npc::NpcType, &Npc::SetNpcType>()
        .Value<&Npc::RebornPosition, &Npc::SetRebornPosition>()
        .Value<&Npc::Target,
               [](Npc& npc, std::optional<Station*> target) { npc.SetTarget(target.value_or(nullptr)); }>()
        .Values<&Npc::PbMapNpc>()
        .Queries<&Npc::GetDegree>()
        .Commands<&Npc::NpcChangeState, &Npc::OnPlayerRotation, &Npc::SetSpecialSensor>()
        .Command<AllowingNil<&Npc::DealClick, Station*>()>("DealClick");
    BattleType<NpcMarmot, Npc>(scripts, "NpcMarmot").Value<&NpcMarmot::TargetBonfires, &NpcMarmot::SetTargetBonfires>();
    BattleType<NpcNinjaCat, Npc>(scripts, "NpcNinjaCat").Commands<&NpcNinjaCat::SetCutFoodNumber>();
}

void FillWithTeamStations(const MoveableManager& objects, Team team, const ScriptTable& list)
{
    std::vector<Station*> stations;
    objects.GetAllTeamStationList(team, stations);
    list.Fill(stations);
}

void BindRegistry(ScriptMachine& scripts)
{
    using M = MoveableManager;
    BattleType<M>(scripts, "MoveableManager")
        .Values<&M::GetSelfPlayer, &M::Updating>()
        .Value<&M::DeathTrigger, &M::SetDeathTrigger>()
        .Value<&M::DeathHeight, &M::SetDeathHeight>()
        .Queries<&M::GetMoveable, &M::GetContainer, &M::GetFirstContainer, &M::GetStationByID, &M::GetStationByKey,
                 &M::GetMoveableByKey, &M::GetNpcByNpcId, &M::GetAllMoveables, &M::GetAllStation, &M::GetAllFood,
                 &M::GetAllContainers, &M::GetAllPlayers, &M::GetPlayerByIndex, &M::GetPlayerByPlayerId,
                 &M::GetSelfPlayer, &M::GetPlayerSeatIndex, &M::CheckSelfCanMove, &M::CheckSelfSameTeam>()
        .Lists<&M::GetContainers, &M::GetAllTeamContainers, &M::GetContentContainers, &M::GetFoodContainers,
               &M::GetAllTeamStationList, &M::GetAllGround, &M::GetTeamPlayers>()
        .Query<&FillWithTeamStations>("GetAllTeamStation")
        .Controls<&M::SetSelfPlayer>()
        .Commands<&M::StopPlayerUpdate, &M::RefreshHugeFood, &M::FinishOrder, &M::StopAllMonitor>();
}

} // namespace

void BindEntities(ScriptMachine& scripts)
{
    BindMoveable(scripts);
    BattleType<Character, AbstractContainer>(scripts, "Character")
        .Queries<&Character::GetHighLightTarget>()
        .Query<AllowingNil<&Character::IsHighLightTarget, Station*>()>("IsHighLightTarget");
    BindChef(scripts);
    BindNpcs(scripts);
    BindRegistry(scripts);
}

} // namespace brigade
