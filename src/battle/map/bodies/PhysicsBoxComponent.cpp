/*
 * Puts a rectangle into the physics world and, if asked, enters it in the lattice. The Initialize
 * overloads and the loose variant all end in InitializeBox, which halves the extents, leaves out
 * the height and converts the angle; the later steps run only once the base class has made the
 * body. Later moves reach the lattice through OnPlaceChanged, while Destroy and ForgetOwner take
 * the station out of the cells.
 */
#include "battle/map/bodies/PhysicsBoxComponent.h"

#include "battle/map/LatticeManager.h"
#include "battle/map/bodies/PhysicsHelper.h"
#include "physics/shapes/PolygonShape.h"

namespace brigade
{
namespace
{

/// Just outside each side, and a little in from its ends so that a station across the corner does not count.
std::array<FPVector, 8> ProbePointsOf(FPVector size)
{
    // For a size of 2 by 1, endX is 0.8, sideX 1.1, endZ 0.3 and sideZ 0.6, so the first pair is
    // (0.8, 0.6) and (-0.8, 0.6). On a side shorter than 0.4 the end turns negative and the two
    // points change places.
    constexpr FP outerShift = FP::EN1;
    constexpr FP innerShift = 2 * FP::EN1;
    const FP endX = size.X / 2 - innerShift;
    const FP endZ = size.Z / 2 - innerShift;
    const FP sideX = size.X / 2 + outerShift;
    const FP sideZ = size.Z / 2 + outerShift;
    return {{{endX, 0, sideZ},
             {-endX, 0, sideZ},
             {endX, 0, -sideZ},
             {-endX, 0, -sideZ},
             {-sideX, 0, endZ},
             {-sideX, 0, -endZ},
             {sideX, 0, endZ},
             {sideX, 0, -endZ}}};
}

} // namespace

void PhysicsBoxComponent::Initialize(const PB_MapPositionInfo& pos, const PB_MapDTMInfo& dtm, EnumGroup group,
                                     bool isCalLattice, bool isWalkAble, EDecimalToInt decimalEnum)
{
    Initialize(MapRecords::Position(pos), MapRecords::Angle(pos), MapRecords::Size(dtm), group, isCalLattice,
               isWalkAble, decimalEnum);
}

void PhysicsBoxComponent::Initialize(FPVector pos, FP angle, FPVector size, EnumGroup group, bool isCalLattice,
                                     bool isWalkAble, EDecimalToInt decimalEnum)
{
    physics::FixtureDef fixtureDef;
    fixtureDef.Friction = 0;
    // After a failure there may be no body at all, so neither the missile settings nor the lattice
    // may be reached.
    if (!InitializeBox(pos, angle, size, {}, fixtureDef, group))
        return;

    if (group == EnumGroup::Missile)
    {
        SetIsSensor(true);
        Body()->SetBodyType(physics::BodyType::DynamicBody);
        Body()->IsAlwaysAwake = true;
    }
    InitLattice(isCalLattice, pos, size, isWalkAble, decimalEnum);
}

bool PhysicsBoxComponent::InitializeBox(FPVector pos, FP angle, FPVector size, physics::BodyDef bodyDef,
                                        physics::FixtureDef fixtureDef, EnumGroup group)
{
    physics::PolygonShape shape;
    shape.SetAsBox(size.X / 2, size.Z / 2);
    // The definition only points at this local shape, which has to live until Initialized returns.
    fixtureDef.Shape = &shape;
    bodyDef.Position = pos.ToXZ();
    bodyDef.Angle = angle * FP::Deg2Rad;
    return Initialized(bodyDef, fixtureDef, group);
}

bool PhysicsBoxComponent::InitializeLooseBox(FPVector pos, FP angle, FPVector size, EnumGroup group)
{
    physics::BodyDef bodyDef;
    bodyDef.BodyType = physics::BodyType::DynamicBody;
    bodyDef.FixedRotation = true;
    physics::FixtureDef fixtureDef;
    fixtureDef.Density = 1;
    fixtureDef.Friction = 1;
    if (!InitializeBox(pos, angle, size, bodyDef, fixtureDef, group))
        return false;

    // Turned from the argument, as this path leaves mSize alone: before a call of SetSize,
    // ResetTransSize would not give this result.
    mTransSize = PhysicsHelper::TransformSize(size, Angle());
    if (group == EnumGroup::Missile)
        SetIsSensor(true);
    return true;
}

void PhysicsBoxComponent::InitLattice(bool isCalLattice, FPVector pos, FPVector size, bool isWalkAble,
                                      EDecimalToInt decimalEnum)
{
    mIsNeedCalLattice = isCalLattice;
    if (!isCalLattice)
        return;

    // Also turns the size by Angle(), which is right only once the body has been created.
    SetSize(size);
    mIsWalkAble = isWalkAble;
    mDecimalToInt = decimalEnum;
    SetWalkPriority(pos, size);
    mProbePoints = ProbePointsOf(size);
    // Comes last, so that the manager finds size, priority and probe points filled in.
    LatticeManager::Instance()->AddPhysicsCom(this);
}

void PhysicsBoxComponent::SetSize(FPVector size)
{
    mSize = size;
    ResetTransSize();
}

void PhysicsBoxComponent::ResetTransSize()
{
    // Placements drift on their way through radians; rounding lets 89.97 count as 90.
    mTransSize = PhysicsHelper::TransformSize(mSize, FP::Round(Angle()));
}

FPVector PhysicsBoxComponent::ClosestPointOnBounds(FPVector origin) const
{
    return PhysicsHelper::ClosestPointOnBounds(origin, Position(), mSize, Angle(), false);
}

std::span<const FPVector> PhysicsBoxComponent::NextAthPoint(Direction side) const
{
    if (!mIsNeedCalLattice || IsDestroyed() || side < Direction::PosZ || side > Direction::PosX)
        return {};
    // Each side owns two neighbouring points: the value 3 gives offset 4, and so the two points at
    // -sideX.
    return std::span(mProbePoints).subspan(2 * (static_cast<size_t>(side) - 1), 2);
}

void PhysicsBoxComponent::OnPlaceChanged()
{
    if (mIsNeedCalLattice)
        LatticeManager::Instance()->UpdatePhyComGrid(*this);
}

void PhysicsBoxComponent::Destroy()
{
    PhysicsComponent::Destroy();
    UnlistStation();
    // Emptied only now, because UnlistStation walks this list. ForgetOwner keeps it.
    mOwnGrids.clear();
}

void PhysicsBoxComponent::ForgetOwner()
{
    PhysicsComponent::ForgetOwner();
    UnlistStation();
}

void PhysicsBoxComponent::UnlistStation()
{
    for (Grid* grid : mOwnGrids)
        grid->RemoveStation(mListedStation);
    mListedStation = nullptr;
}

} // namespace brigade
