#pragma once

#include "battle/entities/MoveableManager.h"
#include "battle/map/Grid.h"
#include "battle/map/LatticeManager.h"

namespace brigade
{

/// The look-ups that all decisions of the computer chefs share. Each answers null, or 0, for nothing.
struct AiExtension
{
    /// The battle object of a guid.
    static AbstractMoveable* GetMoveable(int guid) { return MoveableManager::Instance()->GetMoveable(guid); }

    /// The same, if it is a T.
    template <class T>
    static T* Get(int guid)
    {
        return MoveableManager::Instance()->Get<T>(guid);
    }

    /// The outermost holder of the object of a guid, if it is a T.
    template <class T>
    static T* RootOf(int guid)
    {
        AbstractMoveable* const object = GetMoveable(guid);
        return object ? As<T>(object->GetRoot()) : nullptr;
    }

    static int GuidOf(const AbstractGuidObject* object) { return object ? object->GetGuid() : 0; }

    /// The cell of the lattice under a point.
    static const Grid* CellAt(FPVector point) { return LatticeManager::Instance()->GetGridByPos(point.X, point.Z); }

    /// The cell under a point whose coordinates are first rounded down to whole units.
    static const Grid* CellAtFloorOf(FPVector point) { return CellAt({point.X.AsInt(), 0, point.Z.AsInt()}); }

    static bool IsWalkable(const Grid* cell) { return cell && cell->IsWalkAble(); }
};

} // namespace brigade
