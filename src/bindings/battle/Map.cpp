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

Stations FilteredStationsInRange(LatticeManager& lattice, FPVector center, FP radius, ScriptSlot<bool(Station*)> filter,
                                 bool includeCorner)
{
    Stations stations;
    lattice.GetStationsInRange(
        center, radius, stations, [&](Station* station) { return !filter || filter(station); }, includeCorner);
    return stations;
}

Stations DirStations(LatticeManager& lattice, const Station& station, Direction localDir, bool isComplete)
{
    Stations stations;
    lattice.GetDirStations(station, localDir, stations, isComplete);
    return stations;
}

Stations StationsBeyond(LatticeManager& lattice, CellIndex start, CellIndex size, FPVector dir,
                        ScriptSlot<bool(Station*, Grid*)> filter)
{
    Stations stations;
    lattice.GetDirStation(start, size, dir, stations,
                          [&](Station* station, Grid& grid) { return !filter || filter(station, &grid); });
    return stations;
}

Stations SortedAround(LatticeManager& lattice, Stations stations, int neighborCount)
{
    lattice.SortAroundStation(stations, neighborCount);
    return stations;
}

std::vector<AreaData*> ChildrenOfArea(const AreaData& area)
{
    std::vector<AreaData*> children;
    for (const auto& child : area.ChildAreas())
        children.push_back(child.get());
    return children;
}

/// The cells are listed first, so that the visitor may move the box.
void VisitCells(LatticeManager& lattice, const PhysicsBoxComponent& box, ScriptSlot<void(Grid*)> visitor)
{
    LatticeManager::Grids cells;
    lattice.VisitPhyComAllGrids(box, [&](Grid& grid) { cells.push_back(&grid); });
    for (Grid* const cell : cells)
        visitor(cell);
}

void BindLattice(ScriptMachine& scripts)
{
    ScriptType<CellIndex>(scripts, "CellIndex")
        .Constructor<CellIndex(int, int)>()
        .Fields<&CellIndex::x, &CellIndex::z>();
    BattleType<Grid>(scripts, "Grid")
        .Values<&Grid::GridX, &Grid::GridZ, &Grid::Index, &Grid::Stations, &Grid::IsWalkAble, &Grid::IsMoveAble,
                &Grid::WorkAreaMask, &Grid::PhyComs>()
        .Queries<&Grid::GetPos>();

    using L = LatticeManager;
    using OfPlace = void(FPVector, Stations&);
    using OfCell = void(CellIndex, Stations&);
    using InRange = void(FPVector, FP, Stations&);
    BattleType<L>(scripts, "LatticeManager")
        .Values<&L::GridUnit, &L::ShiftLen, &L::RowIdxNum, &L::HalfRowIdxNum, &L::MinIdx, &L::MaxIdx, &L::InitMinPos,
                &L::InitMaxPos, &L::InitMinIdx, &L::InitMaxIdx, &L::SlimeGrid>()
        .Value<[] { return L::RangeLen; }>("RangeLen")
        .Queries<&L::GetIndexByPos, &L::GetPosByIndex, &L::GetPosByXZ, &L::IsInRange, &L::GetIndex, &L::GetGridByPos,
                 &L::IsStationGroup, &L::IsWalkableAt, &L::GetStationAtPoint, &L::GetNearestEmptyStation,
                 &L::IsCanInteractive, &L::GetCornerStation, &L::GetGridXZ, &L::Comparison>()
        .Query<Pick<bool(const Station*, const Station&, bool, bool)>(&L::CheckNearStation),
               Pick<bool(const Station*, const Station*, std::span<Station* const>, bool, bool)>(&L::CheckNearStation)>(
            "CheckNearStation")
        .Query<&DirStations>("GetDirStations")
        .Query<&StationsBeyond>("GetDirStation")
        .Query<&SortedAround>("SortAroundStation")
        .Query<&VisitCells>("VisitPhyComAllGrids")
        .Lists<&L::GetAroundGrid, &L::GetNeighborGrid, &L::Get4CornerGrid, &L::GetDirGrid, &L::GetRangeGrids,
               &L::GetNeighbors, &L::GetNearStation>()
        .Query<Pick<Grid*(int)>(&L::GetGridByIndex), Pick<Grid*(int, int)>(&L::GetGridByIndex)>("GetGridByIndex")
        .Query<ReturningList<Pick<InRange>(&L::GetStationsInRange)>(), &FillWithStationsInRange,
               &FilteredStationsInRange>("GetStationsInRange")
        .Query<Pick<Station*(const Station&, FPVector)>(&L::GetNextStation),
               Pick<Station*(const Station&, Direction, bool)>(&L::GetNextStation)>("GetNextStation")
        .Query<Pick<bool(const Station&)>(&L::IsCorner), Pick<bool(const Station&, FPVector)>(&L::IsCorner)>("IsCorner")
        .Query<ReturningList<Pick<OfPlace>(&L::GetNeighborStation)>(),
               ReturningList<Pick<OfCell>(&L::GetNeighborStation)>(),
               &Neighbours<Pick<void(const Station&, Stations&, bool, bool)>(&L::GetNeighborStation), const Station&>>(
            "GetNeighborStation")
        .Query<ReturningList<Pick<OfPlace>(&L::Get4CornerStation)>(),
               ReturningList<Pick<OfCell>(&L::Get4CornerStation)>(),
               &Neighbours<Pick<void(const Station*, Stations&, bool, bool)>(&L::Get4CornerStation), const Station*>>(
            "Get4CornerStation")
        .Query<ReturningList<Pick<OfPlace>(&L::GetAroundStation)>(),
               ReturningList<Pick<void(const Station&, Stations&)>(&L::GetAroundStation)>()>("GetAroundStation")
        .Commands<&L::SetWalkableAt, &L::AddGrid, &L::ResetFindPathInfo>()
        .Command<Pick<FPVector(const Station&)>(&L::GetAroundEmptyPos), Pick<FPVector(FPVector)>(&L::GetAroundEmptyPos),
                 Pick<FPVector(CellIndex, CellIndex)>(&L::GetAroundEmptyPos)>("GetAroundEmptyPos");

    using A = AreaData;
    BattleType<A>(scripts, "AreaData")
        .Values<&A::BindObjectKey, &A::Id, &A::GetAreaType, &A::GetTeam, &A::FixPlaneArea, &A::GenerateEventFixPoint>()
        .Value<&A::Position, &A::SetPosition>()
        .Value<&A::Euler, &A::SetEuler>()
        .Value<&ChildrenOfArea>("ChildAreas")
        .Queries<&A::GetWorldSpaceArea>()
        .Commands<&A::GeneratePoint>();
}

physics::Body& BodyOf(const PhysicsComponent& component)
{
    if (!component.Body())
        throw std::invalid_argument("the component has no body");
    return *component.Body();
}

template <auto Setter, class Signature>
void SetBodyCallback(PhysicsComponent& component, ScriptSlot<Signature> callback)
{
    (component.*Setter)(InSimulation(std::move(callback)));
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
                  &C::ClearSpecialSensor, &C::OnDeath>()
        .Command<&SetBodyCallback<&C::SetPositionUpdatedCallback, void(FPVector, FP)>>("SetPositionUpdatedCallback")
        .Command<&SetBodyCallback<&C::SetContactFilter, bool(int)>>("SetContactFilter")
        .Command<&SetBodyCallback<&C::SetCollisionEnter, void(int)>>("SetCollisionEnter")
        .Command<&SetBodyCallback<&C::SetCollisionStay, void(int, FPVector, FPVector)>>("SetCollisionStay")
        .Command<&SetBodyCallback<&C::SetCollisionExit, void(int)>>("SetCollisionExit")
        .Command<&SetBodyCallback<&C::SetOnDeath, void(DeathTriggerType)>>("SetOnDeath")
        .Command<&SetBodyCallback<&C::SetLateUpdate, void()>>("SetLateUpdate");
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

int TouchesGround(lua_State* lua)
{
    return PushScriptResult(lua, LuaUtils::IsContactGround(ScriptBox::Find<IPhysicsComponent>(lua, 1)));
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
                 &H::TransformSize, &H::ClosestPointOnBounds, &H::ToBoxRadian, &H::ToMapAngle, &H::IsForward>()
        .Query<Pick<FPVector(FPVector, FP)>(&H::Transform)>("Transform");

    const auto add = [&](std::string_view name, lua_CFunction function)
    { ScriptClassOf<LuaUtils>.Add(scripts.Lua(), ScriptClass::Members::Functions, name, function); };
    add("GetPhysicsComponent",
        [](lua_State* lua) { return BattleAccess::Query(lua, &ScriptEntry<&LuaUtils::GetPhysicsComponent>); });
    add("RemovePhysicsComponent", &WithComponent<&LuaUtils::RemovePhysicsComponent>);
    add("RunDropImitate", &WithComponent<&LuaUtils::RunDropImitate>);
    add("EndDropImitate", &WithComponent<&LuaUtils::EndDropImitate>);
    add("IsContactGround", [](lua_State* lua) { return BattleAccess::Query(lua, &TouchesGround); });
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
