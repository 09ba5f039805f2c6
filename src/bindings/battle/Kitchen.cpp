#include "battle/entities/food/Food.h"
#include "battle/entities/food/FoodFactory.h"
#include "battle/entities/player/Player.h"
#include "battle/kitchen/StationBuilder.h"
#include "battle/kitchen/StationFactory.h"
#include "battle/kitchen/stations/StationAutoSink.h"
#include "battle/kitchen/stations/StationBonfire.h"
#include "battle/kitchen/stations/StationConvey.h"
#include "battle/kitchen/stations/StationCustomer.h"
#include "battle/kitchen/stations/StationFishingRod.h"
#include "battle/kitchen/stations/StationFlowerpot.h"
#include "battle/kitchen/stations/StationHugeFood.h"
#include "battle/kitchen/stations/StationLuckyCat.h"
#include "battle/kitchen/stations/StationSlotMachine.h"
#include "battle/kitchen/utensils/UtensilFactory.h"
#include "battle/kitchen/utensils/UtensilPlate.h"
#include "battle/map/bodies/PhysicsBoxComponent.h"
#include "battle/orders/Order.h"
#include "bindings/Records.h"
#include "bindings/battle/BattleType.h"

#include "PB_MapStationData.pb.h"
#include "battleinfo.pb.h"
#include "element.pb.h"

namespace brigade
{
namespace
{

void BindFood(ScriptMachine& scripts)
{
    using F = Food;
    BattleType<F, AbstractMoveable>(scripts, "Food")
        .Values<&F::DBElementModel, &F::ElementDbs>()
        .Value<Pick<const std::vector<int>&() const>(&F::ElementIds)>("ElementIds")
        .Value<&F::FoodOperationValue, &F::SetFoodOperationValue>()
        .Value<&F::FoodCompleteValue, &F::SetFoodCompleteValue>()
        .Value<&F::FoodWarningValue, &F::SetFoodWarningValue>()
        .Value<&F::FoodCompleteDuration, &F::SetFoodCompleteDuration>()
        .Value<&F::ExtraFoodCompleteDuration, &F::SetExtraFoodCompleteDuration>()
        .Value<&F::FoodCompleteKeeping, &F::SetFoodCompleteKeeping>()
        .Queries<&F::GetFoodMaterialCount, &F::IsSourceFood, &F::GetSourceFoodGroup, &F::CheckGarbage,
                 &F::GetCookProgress, &F::GetWarningProgress, &F::GetWarningCountDown, &F::CanAction,
                 &F::GetOnlyOneCookingAction, &F::GetTransformElementsModelWrap, &F::GetMixElementsModelWrap>()
        .Commands<&F::AddFoodValue, &F::ResetCookingValue, &F::ReplaceToGarbage, &F::TryFoodTransform,
                  &F::TryCompleteTransform>()
        .Attempt<AllowingNil<&F::TryGenContentTo, AbstractMoveable*>()>("TryGenContentTo");
    BattleType<FoodFactory>(scripts, "FoodFactory")
        .Command<Pick<Food*(int, ContainerType, Team)>(&FoodFactory::Get)>("Get");

    BattleType<Utensil, AbstractContainer>(scripts, "Utensil")
        .Values<&Utensil::DbUtensil>()
        .Value<&Utensil::BornStation, &Utensil::SetBornStation>()
        .Query<AllowingNil<&Utensil::CanExchange, AbstractMoveable*>()>("CanExchange")
        .Commands<&Utensil::SetBornStation>();
    using P = UtensilPlate;
    BattleType<P, Utensil>(scripts, "UtensilPlate")
        .Value<&P::NeedWash, &P::SetNeedWash>()
        .Values<&P::GetPlateState>()
        .Commands<&P::ChangePlateState>();
    BattleType<UtensilFactory>(scripts, "UtensilFactory").Commands<&UtensilFactory::Get>();
}

void BindStation(ScriptMachine& scripts)
{
    using S = Station;
    BattleType<S, AbstractContainer>(scripts, "Station")
        .Values<&S::GetStationType, &S::Key, &S::ElementId, &S::GetPlayerHandle, &S::PbMapStation, &S::PbStation,
                &S::PbStationKitchen, &S::WorkingPlayers, &S::GetPhysicsBoxComponent, &S::Size, &S::BoundingBox>()
        .Value<&S::TransformSize, &S::SetTransformSize>()
        .Value<&S::AttachPointPos, &S::SetAttachPointPos>()
        .Queries<&S::GetStationType, &S::GetStationId, &S::HasWorkingPlayer, &S::CheckCanWork, &S::GetCookingSpeed,
                 &S::GetDefaultCookingSpeed, &S::GetAttributeRatio, &S::GetCookProgress, &S::CheckMultiContainer,
                 &S::HasInsideContent, &S::CanSelected, &S::HasRestrictHandler, &S::CheckRestrict, &S::GetMatchTipsKey,
                 &S::GetMoveableForward, &S::GetGridPos, &S::ContainsPoint, &S::ClosestPointOnBounds,
                 &S::ClosestPointOnBoundsMiddle, &S::GetDirVec>()
        .Query<AllowingNil<&S::CanPutUtensil, const Utensil*>()>("CanPutUtensil")
        .Lists<&S::AllClosestPointOnBoundsMiddle, &S::AllClosestPointIgnoreMovingTables>()
        .Attempts<&S::TryBeginWork>()
        .Commands<&S::StopWork, &S::CalcWorkSpeed, &S::ExecuteWorkValue, &S::WorkDone, &S::PutMoveContent,
                  &S::AddRestrictHandler, &S::RemoveRestrictHandler, &S::ShowTips, &S::TryPush, &S::OnStopPush,
                  &S::PutToGround, &S::ResetPosition, &S::SetPhysicsActive, &S::SyncPositionRotation,
                  &S::SetIsMoveStation>();
}

/// The kinds of station that have more to offer than a Station.
void BindStationKinds(ScriptMachine& scripts)
{
    using C = StationCustomer;
    BattleType<C, Station>(scripts, "StationCustomer")
        .Value<&C::NotAccept, &C::SetNotAccept>()
        .Value<&C::AcceptWithoutScore, &C::SetAcceptWithoutScore>()
        .Value<&C::CustomerId, &C::SetCustomerId>()
        .Checks<&C::CheckFood>();
    BattleType<StationAutoSink, Station>(scripts, "StationAutoSink").Values<&StationAutoSink::DirtyPlates>();
    BattleType<StationBonfire, Station>(scripts, "StationBonfire")
        .Values<&StationBonfire::FirePowerLevel>()
        .Commands<&StationBonfire::RefreshFirePower>();
    BattleType<StationConvey, Station>(scripts, "StationConvey").Queries<&StationConvey::GetNextStation>();
    using R = StationFishingRod;
    BattleType<R, Station>(scripts, "StationFishingRod")
        .Values<&R::FishingState, &R::AbleWork, &R::FishingWorkTime, &R::CurElementId>()
        .Queries<&R::GetFishingLuresPos>();
    BattleType<StationFlowerpot, Station>(scripts, "StationFlowerpot").Values<&StationFlowerpot::State>();
    BattleType<StationHugeFood, Station>(scripts, "StationHugeFood")
        .Values<&StationHugeFood::CurState>()
        .Commands<&StationHugeFood::ResetHugeFood>();
    BattleType<StationLuckyCat, Station>(scripts, "StationLuckyCat").Checks<&StationLuckyCat::CheckFood>();
    using M = StationSlotMachine;
    BattleType<M, Station>(scripts, "StationSlotMachine")
        .Values<&M::IsOccupied>()
        .Commands<&M::SetEnableGenerateOrder, &M::SetNextOrderQuality>();
}

using Builder = std::shared_ptr<StationBuilder>;

template <auto Setter, class Value>
Builder SetAndChain(Builder builder, Value value)
{
    if (!builder)
        throw std::invalid_argument("there is no station builder");
    ((*builder).*Setter)(value);
    return builder;
}

template <auto Setter, class Value>
void BindBuilderSetter(lua_State* lua, StationBuilder& (StationBuilder::*)(Value))
{
    ScriptClassOf<StationBuilder>.Add(
        lua, ScriptClass::Members::Methods, ScriptNameOf<Setter>(),
        [](lua_State* state) { return BattleAccess::Query(state, &ScriptEntry<&SetAndChain<Setter, Value>>); });
}

template <auto... Setters>
void BindBuilderSetters(lua_State* lua)
{
    (BindBuilderSetter<Setters>(lua, Setters), ...);
}

void BindStationFactory(ScriptMachine& scripts)
{
    using B = StationBuilder;
    static constexpr auto make = [] { return std::make_shared<B>(); };
    BattleType<B>(scripts, "StationBuilder").Constructor<make>().Queries<&B::Build>();
    BindBuilderSetters<&B::SetStationType, &B::SetTeam, &B::SetPos, &B::SetSize, &B::SetRotation, &B::SetMoveAble,
                       &B::SetElementId, &B::SetAttachPoint, &B::SetIsMoveStation, &B::SetActionType,
                       &B::SetPlayerHandle, &B::SetPutToTable, &B::SetPutToBin, &B::SetImmediately, &B::SetDirection>(
        scripts.Lua());

    using F = StationFactory;
    BattleType<F>(scripts, "StationFactory")
        .Query<make>("GetStationBuilder")
        .Command<Pick<Station*(const B&, int)>(&F::Get),
                 Pick<Station*(StationType, const Station::MapRecord&, bool, int)>(&F::Get)>("Get");
}

} // namespace

void BindKitchen(ScriptMachine& scripts)
{
    BindFood(scripts);
    BindStation(scripts);
    BindStationKinds(scripts);
    BindStationFactory(scripts);
}

} // namespace brigade
