#pragma once

#include "fixedpoint/FPVector2.h"

#include <optional>
#include <span>
#include <vector>

namespace brigade
{

class PhysicsBoxComponent;
class Station;

/// One square cell of the lattice: what stands on it, and the marks of the path search.
class Grid
{
public:
    void Init(int x, int z, int index);
    /// Forgets everything, for another battle.
    void Reset();

    int GridX() const { return mState.x; }
    int GridZ() const { return mState.z; }
    /// The cell's key in the lattice.
    int Index() const { return mState.index; }
    /// The centre; its Y is the world's Z.
    FPVector2 GetPos() const;

    /// The stations of the boxes on the cell, in the order of their arrival.
    std::span<Station* const> Stations() const { return mStations; }
    /// The boxes on the cell, in the order of their arrival; destroyed ones stay and still count for walking.
    std::span<PhysicsBoxComponent* const> PhyComs() const { return mPhyComs; }
    void AddPhyCom(PhysicsBoxComponent& box);
    void RemovePhyCom(PhysicsBoxComponent& box);
    /// Unlists a station and leaves its box.
    void RemoveStation(const Station* station);

    bool IsWalkAble() const { return mState.isWalkAble; }
    /// Holds until a box comes or goes.
    void SetIsWalkAble(bool isWalkAble) { mState.isWalkAble = isWalkAble; }
    /// Whether the highest box can be walked on; the first of equals decides.
    bool CalWalkAble() const;
    /// Whether the box that came last has a mover.
    bool IsMoveAble() const { return mState.isMoveAble; }
    /// The bits of all work areas that contain the centre.
    int WorkAreaMask() const { return mState.workAreaMask; }
    void SetWorkAreaMask(int mask) { mState.workAreaMask = mask; }

    /// The estimated cost of the whole path through this cell.
    FP StartToEndLen() const { return mSearch.startToEndLen; }
    void SetStartToEndLen(FP length) { mSearch.startToEndLen = length; }
    /// The cost from the start.
    FP StartToCurLen() const { return mSearch.startToCurLen; }
    void SetStartToCurLen(FP length) { mSearch.startToCurLen = length; }
    /// The estimated cost to the goal, once it has been computed.
    std::optional<FP> CurToEndLen() const { return mSearch.curToEndLen; }
    void SetCurToEndLen(FP length) { mSearch.curToEndLen = length; }
    /// The cell from which the search came.
    Grid* PathParent() const { return mSearch.parent; }
    void SetPathParent(Grid* parent) { Dirty().parent = parent; }
    bool IsOpened() const { return mSearch.isOpened; }
    void SetIsOpened(bool isOpened) { Dirty().isOpened = isOpened; }
    bool IsClosed() const { return mSearch.isClosed; }
    void SetIsClosed(bool isClosed) { Dirty().isClosed = isClosed; }
    /// Whether the parent or one of the two flags was set since the last reset.
    bool IsPathDataDirty() const { return mSearch.isDirty; }
    void ResetFindPathInfo() { mSearch = {}; }
    /// Orders by StartToEndLen: -1, 0 or 1.
    int CompareTo(const Grid& other) const { return FP::Sign(StartToEndLen() - other.StartToEndLen()); }

    /// The path from the start of the search to this cell. Where cells are narrower than a chef, it has only the points
    /// that lead round corners, and fails in a corridor one cell wide.
    bool Backtrace(std::vector<FPVector2>& outPath) const;

private:
    struct State
    {
        int x = 0;
        int z = 0;
        int index = 0;
        int workAreaMask = 0;
        bool isWalkAble = false;
        bool isMoveAble = false;
    };

    struct Search
    {
        FP startToEndLen;
        FP startToCurLen;
        std::optional<FP> curToEndLen;
        Grid* parent = nullptr;
        bool isOpened = false;
        bool isClosed = false;
        bool isDirty = false;
    };

    Search& Dirty()
    {
        mSearch.isDirty = true;
        return mSearch;
    }
    /// Appends the point that keeps clear of a blocked corner, if there is one; false in a corridor.
    bool AppendCornerPoint(std::vector<FPVector2>& path) const;

    State mState;
    std::vector<Station*> mStations;
    std::vector<PhysicsBoxComponent*> mPhyComs;
    Search mSearch;
};

} // namespace brigade
