#include "battle/kitchen/Station.h"
#include "battle/map/LatticeManager.h"
#include "battle/map/bodies/PhysicsBoxComponent.h"
#include "battle/map/bodies/PhysicsCharacterComponent.h"
#include "battle/map/bodies/PhysicsHelper.h"
#include "battle/map/bodies/PhysicsSphereComponent.h"
#include "bindings/Records.h"
#include "bindings/battle/BattleType.h"
#include "frontend/ui/LuaUtils.h"

#include <algorithm>

#include "PB_MapStationData.pb.h"

namespace brigade
{

/// What a script has made is its own until the battle shares it.
template <class T, class Argument>
struct NewObject
{
    static NewObject Make(Argument argument) { return {std::make_shared<T>(argument)}; }

    std::shared_ptr<T> object;
};

template <class T, class Argument>
struct ScriptConversion<NewObject<T, Argument>>
{
    static void Push(lua_State* lua, const NewObject<T, Argument>& made)
    {
        ScriptConversion<T*>::Push(lua, made.object.get());
    }
};

/// Scripts write a cell as the whole vector (x, 0, z).
template <>
struct ScriptConversion<CellIndex>
{
    using Vector = ScriptConversion<Vector3Int>;

    static const char* Name() { return Vector::Name(); }
    static void Push(lua_State* lua, CellIndex cell) { Vector::Push(lua, {cell.x, 0, cell.z}); }
    static bool Is(lua_State* lua, int index) { return Vector::Is(lua, index); }
    static CellIndex Get(lua_State* lua, int index) { return {Vector::Get(lua, index).x, Vector::Get(lua, index).z}; }
};

namespace
{

using Stations = LatticeManager::Stations;

void FillWithStationsInRange(LatticeManager& lattice, FPVector center, FP radius, const ScriptTable& list)
{
    Stations stations;
    lattice.GetStationsInRange(center, radius, stations);
    list.Fill(stations);
}

/// For the queries that filter a station's neighbours by team.
template <auto Query, class Centre>
Stations Neighbours(LatticeManager& lattice, Centre station, bool isSameTeam, bool isContainNoTeam)
{
    Stations stations;
    (lattice.*Query)(station, stations, isSameTeam, isContainNoTeam);
    return stations;
}

/// Those of a cell are the same whatever the teams.
template <auto Query, class Centre>
Stations NeighboursOfCell(LatticeManager& lattice, Centre cell, bool /*isSameTeam*/, bool /*isContainNoTeam*/)
{
    Stations stations;
    (lattice.*Query)(cell, stations);
    return stations;
}

Stations FilteredStationsInRange(LatticeManager& lattice, FPVector center, FP radius, ScriptSlot<bool(Station*)> filter,
                                 FPVector /*forward*/, bool includeCorner)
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

std::tuple<int, int> PlaceOfKey(const LatticeManager& lattice, int index)
{
    const CellIndex cell = lattice.GetGridXZ(index);
    return {cell.x, cell.z};
}

std::vector<AreaData*> ChildrenOfArea(const AreaData& area)
{
    std::vector<AreaData*> children;
    for (const auto& child : area.ChildAreas())
        children.push_back(child.get());
    return children;
}

bool Holds(const AreaData& area, const AreaData& other)
{
    return &area == &other ||
           std::ranges::any_of(area.ChildAreas(), [&](const auto& child) { return Holds(*child, other); });
}

/// An area that lay in itself would have no end of points.
void AddChildArea(AreaData& area, AreaData* child)
{
    if (Holds(*child, area))
        throw std::invalid_argument("an area cannot lie in itself");
    area.AddChildArea(child->shared_from_this());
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
    BattleType<Grid>(scripts, "Grid")
        .Values<&Grid::GridX, &Grid::GridZ, &Grid::Index, &Grid::Stations, &Grid::IsWalkAble, &Grid::IsMoveAble,
                &Grid::WorkAreaMask, &Grid::PhyComs>()
        .Queries<&Grid::GetPos>();

    using L = LatticeManager;
    using OneIsNear = bool(const Station*, const Station&, bool, bool);
    using AnotherIsNear = bool(const Station*, const Station*, std::span<Station* const>, bool, bool);
    using OfPlace = void(FPVector, Stations&);
    using OfCell = void(CellIndex, Stations&);
    using OfStation = void(const Station&, Stations&, bool, bool);
    using OfAnyStation = void(const Station*, Stations&, bool, bool);
    using InRange = void(FPVector, FP, Stations&);
    BattleType<L>(scripts, "LatticeManager")
        .Values<&L::GridUnit, &L::ShiftLen, &L::RowIdxNum, &L::HalfRowIdxNum, &L::MinIdx, &L::MaxIdx, &L::InitMinPos,
                &L::InitMaxPos, &L::InitMinIdx, &L::InitMaxIdx, &L::SlimeGrid>()
        .Value<[] { return L::RangeLen; }>("RangeLen")
        .Queries<&L::GetIndexByPos, &L::GetPosByIndex, &L::GetPosByXZ, &L::IsInRange, &L::GetIndex, &L::GetGridByPos,
                 &L::IsStationGroup, &L::IsWalkableAt, &L::GetStationAtPoint, &L::GetNearestEmptyStation,
                 &L::GetCornerStation, &L::Comparison>()
        .Query<&PlaceOfKey>("GetGridXZ")
        .Query<AllowingNil<&L::IsCanInteractive, const Station*>()>("IsCanInteractive")
        .Query<AllowingNil<Pick<OneIsNear>(&L::CheckNearStation), const Station*>(),
               AllowingNil<Pick<AnotherIsNear>(&L::CheckNearStation), const Station*>()>("CheckNearStation")
        .Query<&DirStations>("GetDirStations")
        .Query<&StationsBeyond>("GetDirStation")
        .Query<&SortedAround>("SortAroundStation")
        .Query<&VisitCells>("VisitPhyComAllGrids")
        .Query<AllowingNil<ReturningList<&L::GetAroundGrid>(), const Grid*>()>("GetAroundGrid")
        .Lists<&L::GetNeighborGrid, &L::Get4CornerGrid, &L::GetDirGrid, &L::GetRangeGrids, &L::GetNeighbors,
               &L::GetNearStation>()
        .Query<Pick<Grid*(int)>(&L::GetGridByIndex), Pick<Grid*(int, int)>(&L::GetGridByIndex)>("GetGridByIndex")
        .Query<ReturningList<Pick<InRange>(&L::GetStationsInRange)>(), &FillWithStationsInRange,
               &FilteredStationsInRange>("GetStationsInRange")
        .Query<Pick<Station*(const Station&, FPVector)>(&L::GetNextStation),
               Pick<Station*(const Station&, Direction, bool)>(&L::GetNextStation)>("GetNextStation")
        .Query<Pick<bool(const Station&)>(&L::IsCorner), Pick<bool(const Station&, FPVector)>(&L::IsCorner)>("IsCorner")
        .Query<&NeighboursOfCell<Pick<OfPlace>(&L::GetNeighborStation), FPVector>,
               &NeighboursOfCell<Pick<OfCell>(&L::GetNeighborStation), CellIndex>,
               &Neighbours<Pick<OfStation>(&L::GetNeighborStation), const Station&>>("GetNeighborStation")
        .Query<&NeighboursOfCell<Pick<OfPlace>(&L::Get4CornerStation), FPVector>,
               &NeighboursOfCell<Pick<OfCell>(&L::Get4CornerStation), CellIndex>,
               AllowingNil<&Neighbours<Pick<OfAnyStation>(&L::Get4CornerStation), const Station*>, const Station*>()>(
            "Get4CornerStation")
        .Query<ReturningList<Pick<OfPlace>(&L::GetAroundStation)>(),
               ReturningList<Pick<void(const Station&, Stations&)>(&L::GetAroundStation)>()>("GetAroundStation")
        .Commands<&L::SetWalkableAt, &L::AddGrid, &L::ResetFindPathInfo>()
        .Command<Pick<FPVector(const Station&)>(&L::GetAroundEmptyPos), Pick<FPVector(FPVector)>(&L::GetAroundEmptyPos),
                 Pick<FPVector(CellIndex, CellIndex)>(&L::GetAroundEmptyPos)>("GetAroundEmptyPos");

    using PB_MapStationData::PB_MapEventDataList;
    BindDecodedRecords<PB_MapEventDataList>(scripts.Lua());
    using A = AreaData;
    BattleType<A>(scripts, "AreaData")
        .Constructor<&NewObject<A, const PB_MapEventDataList&>::Make>()
        .Values<&A::BindObjectKey, &A::Id, &A::GetAreaType, &A::GetTeam, &A::FixPlaneArea, &A::GenerateEventFixPoint>()
        .Value<&A::Position, &A::SetPosition>()
        .Value<&A::Euler, &A::SetEuler>()
        .Value<&ChildrenOfArea>("ChildAreas")
        .Queries<&A::GetWorldSpaceArea>()
        .Commands<&A::GeneratePoint, &AddChildArea>();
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

    using Box = physics::AABB;
    ScriptType<Box>(scripts, "AABB").Fields<&Box::LowerBound, &Box::UpperBound>();

    using C = PhysicsComponent;
    BattleType<C, I>(scripts, "PhysicsComponent")
        .Values<&C::BoundingBox>()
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
        .Constructor<&NewObject<S, int>::Make>()
        .Value<&S::Radius, &S::SetRadius>()
        .Commands<&S::Initialize>();

    using B = PhysicsBoxComponent;
    BattleType<B, PhysicsComponent>(scripts, "PhysicsBoxComponent")
        .Constructor<&NewObject<B, int>::Make>()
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
