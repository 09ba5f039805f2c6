#include "battle/kitchen/Station.h"
#include "battle/map/AreaData.h"
#include "battle/map/LatticeManager.h"
#include "battle/map/bodies/PhysicsBoxComponent.h"
#include "battle/map/bodies/PhysicsCharacterComponent.h"
#include "battle/map/bodies/PhysicsHelper.h"
#include "battle/map/bodies/PhysicsSphereComponent.h"
#include "bindings/battle/BattleType.h"
#include "frontend/ui/LuaUtils.h"
#include "physics/PhysicsManager.h"

namespace brigade
{

/// The script owns a new component until the physics manager shares it.
template <class Component>
struct NewComponent
{
    static NewComponent Make(int guid) { return {std::make_shared<Component>(guid)}; }

    std::shared_ptr<Component> component;
};

template <class Component>
struct ScriptConversion<NewComponent<Component>>
{
    static void Push(lua_State* lua, const NewComponent<Component>& made)
    {
        ScriptConversion<Component*>::Push(lua, made.component.get());
    }
};

namespace
{

using Stations = LatticeManager::Stations;

void FillWithStationsInRange(LatticeManager& lattice, FPVector center, FP radius, const ScriptTable& list)
{
    Stations stations;
    lattice.GetStationsInRange(center, radius, stations);
    FillScriptList(list, stations);
}

/// For the queries that filter a station's neighbours by team.
template <auto Query, class Centre>
Stations Neighbours(LatticeManager& lattice, Centre station, bool isSameTeam, bool isContainNoTeam)
{
    Stations stations;
    (lattice.*Query)(station, stations, isSameTeam, isContainNoTeam);
    return stations;
}

void BindLattice(ScriptMachine& scripts)
{
    BattleType<Grid>(scripts, "Grid")
        .Values<&Grid::GridX, &Grid::GridZ, &Grid::Index, &Grid::Stations, &Grid::IsWalkAble, &Grid::IsMoveAble,
                &Grid::WorkAreaMask>()
        .Queries<&Grid::GetPos>();

    using L = LatticeManager;
    using OfPlace = void(FPVector, Stations&);
    using InRange = void(FPVector, FP, Stations&);
    BattleType<L>(scripts, "LatticeManager")
        .Values<&L::GridUnit, &L::ShiftLen, &L::RowIdxNum, &L::HalfRowIdxNum>()
        .Queries<&L::GetIndexByPos, &L::GetPosByIndex, &L::GetPosByXZ, &L::IsInRange, &L::GetIndex, &L::GetGridByPos,
                 &L::IsStationGroup, &L::IsWalkableAt, &L::GetStationAtPoint, &L::GetNearestEmptyStation,
                 &L::IsCanInteractive, &L::GetCornerStation>()
        .Lists<&L::GetAroundGrid, &L::GetNeighborGrid, &L::Get4CornerGrid, &L::GetDirGrid, &L::GetRangeGrids,
               &L::GetNeighbors, &L::GetNearStation>()
        .Query<Pick<Grid*(int)>(&L::GetGridByIndex), Pick<Grid*(int, int)>(&L::GetGridByIndex)>("GetGridByIndex")
        .Query<ReturningList<Pick<InRange>(&L::GetStationsInRange)>(), &FillWithStationsInRange>("GetStationsInRange")
        .Query<Pick<Station*(const Station&, FPVector)>(&L::GetNextStation),
               Pick<Station*(const Station&, Direction, bool)>(&L::GetNextStation)>("GetNextStation")
        .Query<Pick<bool(const Station&)>(&L::IsCorner), Pick<bool(const Station&, FPVector)>(&L::IsCorner)>("IsCorner")
        .Query<ReturningList<Pick<OfPlace>(&L::GetNeighborStation)>(),
               &Neighbours<Pick<void(const Station&, Stations&, bool, bool)>(&L::GetNeighborStation), const Station&>>(
            "GetNeighborStation")
        .Query<ReturningList<Pick<OfPlace>(&L::Get4CornerStation)>(),
               &Neighbours<Pick<void(const Station*, Stations&, bool, bool)>(&L::Get4CornerStation), const Station*>>(
            "Get4CornerStation")
        .Query<ReturningList<Pick<OfPlace>(&L::GetAroundStation)>(),
               ReturningList<Pick<void(const Station&, Stations&)>(&L::GetAroundStation)>()>("GetAroundStation")
        .Commands<&L::SetWalkableAt>()
        .Command<Pick<FPVector(const Station&)>(&L::GetAroundEmptyPos),
                 Pick<FPVector(FPVector)>(&L::GetAroundEmptyPos)>("GetAroundEmptyPos");

    using A = AreaData;
    BattleType<A>(scripts, "AreaData")
        .Values<&A::BindObjectKey, &A::Id, &A::GetAreaType, &A::GetTeam, &A::FixPlaneArea, &A::GenerateEventFixPoint>()
        .Value<&A::Position, &A::SetPosition>()
        .Value<&A::Euler, &A::SetEuler>()
        .Queries<&A::GetWorldSpaceArea>()
        .Commands<&A::GeneratePoint>();
}

physics::Body& BodyOf(const PhysicsComponent& component)
{
    if (!component.Body())
        throw std::invalid_argument("the component has no body");
    return *component.Body();
}

void BindComponent(ScriptMachine& scripts)
{
    using I = IPhysicsComponent;
    BattleType<I>(scripts, "IPhysicsComponent").Values<&I::GUID>().Value<&I::Position, &I::SetPosition>();

    using C = PhysicsComponent;
    BattleType<C, I>(scripts, "PhysicsComponent")
        .Value<&C::Angle, &C::SetAngle>()
        .Value<&C::Gravity, &C::SetGravity>()
        .Value<&C::Mass, &C::SetMass>()
        .Value<&C::LinearDamping, &C::SetLinearDamping>()
        .Value<&C::LayerGroup, &C::SetLayerGroup>()
        .Value<&C::IsSensor, &C::SetIsSensor>()
        .Value<[](const C& component) { return BodyOf(component).LinearVelocity(); },
               [](C& component, FPVector2 velocity) { BodyOf(component).SetLinearVelocity(velocity); }>(
            "LinearVelocity")
        .Queries<&C::ContainsPoint, &C::GetActive, &C::GetSpecialSensor>()
        .Commands<&C::SetTransform, &C::SetActive, &C::SetSpecialSensor, &C::RemoveSpecialSensor,
                  &C::ClearSpecialSensor, &C::SetPositionUpdatedCallback, &C::SetContactFilter, &C::SetCollisionEnter,
                  &C::SetCollisionStay, &C::SetCollisionExit, &C::SetOnDeath, &C::SetLateUpdate, &C::OnDeath>();
}

void BindShapes(ScriptMachine& scripts)
{
    using S = PhysicsSphereComponent;
    BattleType<S, PhysicsComponent>(scripts, "PhysicsSphereComponent")
        .Constructor<&NewComponent<S>::Make>()
        .Value<&S::Radius, &S::SetRadius>()
        .Commands<&S::Initialize>();

    using B = PhysicsBoxComponent;
    BattleType<B, PhysicsComponent>(scripts, "PhysicsBoxComponent")
        .Constructor<&NewComponent<B>::Make>()
        .Value<&B::Size, &B::SetSize>()
        .Value<&B::TransSize, &B::SetTransSize>()
        .Value<&B::IsWalkAble, &B::SetIsWalkAble>()
        .Values<&B::IsNeedCalLattice, &B::WalkPriority>()
        .Queries<&B::ClosestPointOnBounds>()
        .Command<[](B& box, FPVector position, FP angle, FPVector size, EnumGroup group, bool inLattice, bool walkable)
                 { box.Initialize(position, angle, size, group, inLattice, walkable); }>("Initialize");

    using C = PhysicsCharacterComponent;
    BattleType<C, PhysicsComponent>(scripts, "PhysicsCharacterComponent")
        .Values<&C::Height, &C::Center>()
        .Value<&C::Radius, &C::SetRadius>()
        .Value<&C::Speed, &C::SetSpeed>()
        .Value<&C::MaxSpeed, &C::SetMaxSpeed>()
        .Value<&C::MoveDirection, &C::SetMoveDirection>()
        .Commands<&C::Move, &C::Stop>();
}

/// As for all of LuaUtils, an object that is gone is as good as nil.
template <auto Function>
int WithComponent(lua_State* lua)
{
    return ScriptBox::Find<IPhysicsComponent>(lua, 1) ? BattleAccess::Command(lua, &ScriptEntry<Function>) : 0;
}

void BindPhysicsServices(ScriptMachine& scripts)
{
    using D = physics::BodyDef;
    ScriptType<D>(scripts, "BodyDef")
        .Constructor<D()>()
        .Fields<&D::BodyType, &D::Position, &D::Angle, &D::LinearVelocity, &D::AngularVelocity, &D::LinearDamping,
                &D::AngularDamping, &D::GravityScale, &D::Active, &D::AllowSleep, &D::Awake, &D::Bullet,
                &D::FixedRotation>();

    using H = PhysicsHelper;
    BattleType<H>(scripts, "PhysicsHelper")
        .Queries<&H::FormatAngle, &H::InverseTransform, &H::TransformPoint, &H::InverseTransformPoint,
                 &H::TransformSize, &H::ClosestPointOnBounds>()
        .Query<Pick<FPVector(FPVector, FP)>(&H::Transform)>("Transform");

    const auto add = [&](std::string_view name, lua_CFunction function)
    { ScriptClassOf<LuaUtils>.Add(scripts.Lua(), ScriptClass::Members::Functions, name, function); };
    add("GetPhysicsComponent", &ScriptEntry<&LuaUtils::GetPhysicsComponent>);
    add("RemovePhysicsComponent", &WithComponent<&LuaUtils::RemovePhysicsComponent>);
    add("RunDropImitate", &WithComponent<&LuaUtils::RunDropImitate>);
    add("EndDropImitate", &WithComponent<&LuaUtils::EndDropImitate>);
    add("IsContactGround",
        [](lua_State* lua)
        {
            lua_pushboolean(lua, LuaUtils::IsContactGround(ScriptBox::Find<IPhysicsComponent>(lua, 1)));
            return 1;
        });
}

} // namespace

void BindMap(ScriptMachine& scripts)
{
    BindLattice(scripts);
    BindComponent(scripts);
    BindShapes(scripts);
    BindPhysicsServices(scripts);
}

} // namespace brigade
