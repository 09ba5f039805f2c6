#pragma once

#include "battle/map/Direction.h"
#include "battle/map/MapRecords.h"
#include "battle/map/bodies/PhysicsComponent.h"

#include <span>

namespace brigade
{

class Grid;
class Station;

/// How a box's owner wants fractions rounded.
enum class EDecimalToInt : int
{
    Round = 1,
    Ceil,
    Floor,
    Max
};

/// The static rectangle of a station, a map item or a gate, with what the lattice needs to know of it.
class PhysicsBoxComponent : public PhysicsComponent
{
public:
    using EDecimalToInt = brigade::EDecimalToInt;

    using PhysicsComponent::PhysicsComponent;
    PhysicsBoxComponent* AsBox() final { return this; }

    /// Builds the body from map records.
    virtual void Initialize(const PB_MapPositionInfo& pos, const PB_MapDTMInfo& dtm, EnumGroup group, bool isCalLattice,
                            bool isWalkAble, EDecimalToInt decimalEnum = EDecimalToInt::Round);
    /// Builds the body, at height 0 whatever pos says. Without isCalLattice it has neither size nor probe points.
    virtual void Initialize(FPVector pos, FP angle, FPVector size, EnumGroup group, bool isCalLattice, bool isWalkAble,
                            EDecimalToInt decimalEnum = EDecimalToInt::Round);

    /// The full extents, not turned.
    FPVector Size() const { return mSize; }
    void SetSize(FPVector size);
    /// The size turned by the angle; it does not follow later turns by itself.
    FPVector TransSize() const { return mTransSize; }
    void SetTransSize(FPVector size) { mTransSize = size; }
    /// Turns the size by the present angle, rounded to whole degrees.
    void ResetTransSize();
    /// The point of the box that is closest to another.
    FPVector ClosestPointOnBounds(FPVector origin) const;
    EDecimalToInt DecimalToInt() const { return mDecimalToInt; }
    void SetDecimalToInt(EDecimalToInt mode) { mDecimalToInt = mode; }

    /// Whether the box takes part in the lattice.
    bool IsNeedCalLattice() const { return mIsNeedCalLattice; }
    bool IsWalkAble() const { return mIsWalkAble; }
    void SetIsWalkAble(bool isWalkAble) { mIsWalkAble = isWalkAble; }
    /// The rounded height of the top: the highest box of a cell decides whether it can be walked on.
    int WalkPriority() const { return mWalkPriority; }
    /// The cells that list the box.
    std::span<Grid* const> OwnGrids() const { return mOwnGrids; }
    /// The station that those cells list for it, or null.
    Station* ListedStation() const { return mListedStation; }
    /// The two probe points just outside a side, in the box's own frame; none for a box outside the lattice.
    std::span<const FPVector> NextAthPoint(Direction side) const;

    /// The station leaves the cells; the box stays in them and still counts for walking.
    void Destroy() override;
    void ForgetOwner() override;

protected:
    /// Creates the body with a rectangle of this size as its shape.
    bool InitializeBox(FPVector pos, FP angle, FPVector size, physics::BodyDef bodyDef, physics::FixtureDef fixtureDef,
                       EnumGroup group);
    /// The same for a station that chefs move: dynamic, but it never turns.
    bool InitializeLooseBox(FPVector pos, FP angle, FPVector size, EnumGroup group);
    void InitLattice(bool isCalLattice, FPVector pos, FPVector size, bool isWalkAble, EDecimalToInt decimalEnum);
    void SetWalkPriority(FPVector pos, FPVector size) { mWalkPriority = FP::Round(pos.Y + size.Y / 2).AsInt(); }

private:
    friend class LatticeManager;

    void OnPlaceChanged() final;
    void UnlistStation();

    FPVector mSize;
    FPVector mTransSize;
    EDecimalToInt mDecimalToInt = EDecimalToInt::Round;
    bool mIsNeedCalLattice = false;
    bool mIsWalkAble = false;
    int mWalkPriority = 0;
    std::vector<Grid*> mOwnGrids;
    Station* mListedStation = nullptr;
    std::array<FPVector, 8> mProbePoints; ///< two for each side, in the order of Direction
};

} // namespace brigade
