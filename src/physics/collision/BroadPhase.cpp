/*
 * Turns moved proxies into candidate pairs: creating, moving or touching a proxy queues its id,
 * and the next collection queries the tree with each queued proxy's fat box and then empties the
 * queue.
 */
#include "physics/collision/BroadPhase.h"

#include "physics/collision/CollisionUtils.h"

namespace brigade::physics
{

int BroadPhase::CreateProxy(const AABB& box, FixtureProxy* userData)
{
    const int id = mTree.CreateProxy(box, userData);
    ++mProxyCount;
    TouchProxy(id);
    return id;
}

void BroadPhase::DestroyProxy(int id)
{
    // Every copy of the id must go, or the next collection would query a box that no longer
    // exists.
    std::erase(mMoveBuffer, id);
    --mProxyCount;
    mTree.DestroyProxy(id);
}

void BroadPhase::MoveProxy(int id, const AABB& box, FPVector2 displacement)
{
    if (mTree.MoveProxy(id, box, displacement))
        TouchProxy(id);
}

bool BroadPhase::TestOverlap(int idA, int idB) const
{
    return CollisionUtils::TestOverlap(GetFatAABB(idA), GetFatAABB(idB));
}

void BroadPhase::CollectPairs()
{
    mPairBuffer.clear();
    for (const int moved : mMoveBuffer)
        mTree.Query(
            [&](int other)
            {
                if (other != moved)
                    mPairBuffer.push_back({std::min(moved, other), std::max(moved, other)});
                return true;
            },
            mTree.GetFatAABB(moved));
    mMoveBuffer.clear();

    // Two moved neighbours find each other, so 7 and 3 give (3, 7) twice; sorting brings equal
    // pairs together for unique.
    std::sort(mPairBuffer.begin(), mPairBuffer.end());
    mPairBuffer.erase(std::unique(mPairBuffer.begin(), mPairBuffer.end()), mPairBuffer.end());
}

} // namespace brigade::physics
