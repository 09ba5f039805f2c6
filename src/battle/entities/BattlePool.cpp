#include "battle/entities/BattlePool.h"

#include <deque>

namespace brigade
{
namespace
{

struct PoolStorage
{
    std::vector<std::unique_ptr<AbstractGuidObject>> objects;
    std::deque<std::vector<AbstractGuidObject*>> idleLists;
    std::vector<AbstractGuidObject*> retired; ///< put back since the last Recycle
};

/// Never destroyed: the managers, which point into it, live until the process ends.
PoolStorage& Storage()
{
    static auto* const storage = new PoolStorage;
    return *storage;
}

} // namespace

void BattlePool::Put(AbstractGuidObject* object)
{
    if (!object || object->mPooled)
        return;
    object->mPooled = true;
    object->EndLife();
    object->Clear();
    if (object->mIdleList)
        Storage().retired.push_back(object);
}

void BattlePool::Recycle()
{
    std::vector<AbstractGuidObject*>& retired = Storage().retired;
    if (retired.empty())
        return;

    // Callers may have written to an object after its release. That must not reach its next life.
    const UntracedScope untraced;
    while (!retired.empty())
    {
        AbstractGuidObject* const object = retired.back();
        retired.pop_back();
        object->Clear();
        object->mIdleList->push_back(object);
    }
}

BattlePool::IdleList& BattlePool::NewIdleList()
{
    return Storage().idleLists.emplace_back();
}

void BattlePool::Adopt(std::unique_ptr<AbstractGuidObject> object, IdleList& idle)
{
    object->mIdleList = &idle;
    idle.push_back(object.get());
    Storage().objects.push_back(std::move(object));
}

AbstractGuidObject* BattlePool::Take(IdleList& idle)
{
    AbstractGuidObject* const object = idle.back();
    idle.pop_back();
    object->mPooled = false;
    object->BeginLife();
    return object;
}

} // namespace brigade
