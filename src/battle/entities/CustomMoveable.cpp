/*
 * Takes a scripted object through its life and its moves between holders. CustomFactory::Get draws
 * it from the pool, resets it, registers it and then rebuilds it, which announces it to the view.
 * Release runs the other way and ends in the registry. The moves share one path: PutTo leaves the
 * present holder before it enters the next, and the Try methods change nothing unless valid is
 * set.
 */
#include "battle/entities/CustomMoveable.h"

#include "battle/entities/BattlePool.h"
#include "battle/entities/MoveableManager.h"
#include "battle/types/KindTraits.h"
#include "events/EventToLogic.h"
#include "events/EventToView.h"

namespace brigade
{

void CustomMoveable::Reset(Team team, int resId)
{
    EvolutionManager::LogTrack(TraceId::CustomMoveableReset, team, resId);
    mResId = resId;
    Reset(team);
}

void CustomMoveable::Rebuild()
{
    if (mResId != 0)
        DispatchEvent(EventToView::EVT_MOVEABLE_CUSTOM_NEW, GetGuid(), GetTeam(), mResId);
}

void CustomMoveable::Rebuild2()
{
    // One that is held stands where its holder's view puts it.
    if (!Parent())
        ForcePlace();
    AbstractMoveable::Rebuild2();
}

void CustomMoveable::Release()
{
    // The listeners hear of the release before the base class and the registry take the object
    // apart. Put comes last because unregistering may return it to the pool, which clears it.
    EvolutionManager::LogTrack(TraceId::CustomMoveableRelease);
    EventManager.DispatchEvent(EventToLogic::EVT_CUSTOM_MOVEABLE_RELEASE, this);
    AbstractMoveable::Release();
    CustomFactory::Put(this);
}

void CustomMoveable::Clear()
{
    EvolutionManager::LogTrack(TraceId::CustomMoveableClear);
    mResId = 0;
    AbstractMoveable::Clear();
}

bool CustomMoveable::TryExchange(AbstractMoveable* content, int handler, bool valid)
{
    if (!CheckBothTeams(content, handler))
        return false;

    if (!HoldersAllowExchange(content, handler))
    {
        // The swap may still work one level down: with a plate as content, the thing on top of the
        // plate is tried, and so on until a content is no container or is empty.
        const auto* const container = As<AbstractContainer>(content);
        return container && container->HasContent() && TryExchange(container->GetTopContent(), handler, valid);
    }
    if (!valid)
        return true;

    // Both holders are noted before anything moves, because each object ends up with the holder
    // that the other one left.
    AbstractContainer* const ownHolder = Parent();
    AbstractContainer* const otherHolder = content->Parent();
    ownHolder->TakeContent(this, handler);
    otherHolder->TakeContent(content, handler);
    PutTo(otherHolder, handler);
    content->PutTo(ownHolder, handler);
    return true;
}

bool CustomMoveable::CanPutTo(AbstractContainer* container)
{
    return KindTraits::Has(container->GetContainerType(), KindTraits::HoldsCustom);
}

bool CustomMoveable::TryPutTo(AbstractContainer* container, int handler, bool valid)
{
    if (!CanTakeOut(nullptr, false) || !CanPutTo(container))
        return false;
    if (valid)
        PutTo(container, handler);
    return true;
}

void CustomMoveable::PutTo(AbstractContainer* container, int handler)
{
    EvolutionManager::LogTrack(TraceId::CustomMoveablePutTo, handler);
    if (Parent())
        Parent()->TakeContent(this, handler);
    container->PutContent(this, handler, true);
}

CustomMoveable* CustomFactory::Get(int resId, Team team)
{
    auto* const custom = BattlePool::Get<CustomMoveable>();
    // Reset has to come before AddMoveable, which refuses an object whose guid is below FirstGuid.
    custom->Reset(team, resId);
    MoveableManager::Instance()->AddMoveable(custom);
    custom->Rebuild();
    return custom;
}

void CustomFactory::Put(CustomMoveable* custom)
{
    MoveableManager::Instance()->RemoveMoveable(custom);
}

} // namespace brigade
