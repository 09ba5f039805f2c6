#pragma once

#include "physics/collision/DynamicTree.h"
#include "physics/common/WorkList.h"

#include <algorithm>

namespace brigade::physics
{

/// The broad phase: finds overlapping pairs of fat AABBs, querying only the proxies that moved.
class BroadPhase
{
public:
    static constexpr int NullProxy = -1;

    int CreateProxy(const AABB& box, FixtureProxy* userData);
    void DestroyProxy(int id);
    void MoveProxy(int id, const AABB& box, FPVector2 displacement);
    /// Puts a proxy into the move buffer although it has not moved.
    void TouchProxy(int id) { mMoveBuffer.push_back(id); }

    const AABB& GetFatAABB(int id) const { return mTree.GetFatAABB(id); }
    FixtureProxy* GetUserData(int id) const { return mTree.GetUserData(id); }
    bool TestOverlap(int idA, int idB) const;
    int GetProxyCount() const { return mProxyCount; }
    const DynamicTree& Tree() const { return mTree; }
    void ShiftOrigin(FPVector2 newOrigin) { mTree.ShiftOrigin(newOrigin); }

    template <typename Callback>
    void Query(Callback&& callback, const AABB& box) const
    {
        mTree.Query(callback, box);
    }
    template <typename Callback>
    void RayCast(Callback&& callback, const RayCastInput& ray) const
    {
        mTree.RayCast(callback, ray);
    }

    /// Reports each pair with a moved proxy once, in ascending order of ids, which is deterministic.
    template <typename Callback>
    void UpdatePairs(Callback&& callback)
    {
        CollectPairs();
        for (const Pair& pair : mPairBuffer)
            callback(*mTree.GetUserData(pair.ProxyIdA), *mTree.GetUserData(pair.ProxyIdB));
    }

private:
    struct Pair
    {
        int ProxyIdA, ProxyIdB;

        bool operator==(const Pair&) const = default;
        bool operator<(const Pair& other) const
        {
            return ProxyIdA != other.ProxyIdA ? ProxyIdA < other.ProxyIdA : ProxyIdB < other.ProxyIdB;
        }
    };

    void CollectPairs();

    DynamicTree mTree;
    WorkList<int> mMoveBuffer;
    WorkList<Pair, 4096> mPairBuffer; ///< the first step pairs every fixture with its neighbours
    int mProxyCount = 0;
};

} // namespace brigade::physics
