/*
 * Carries contents across a station step by step, first to its attach point and then, for an End
 * action, along its direction to the edge. Each leg has its own list of bare pointers, and a
 * content moves from the centre list to the end list on arrival. At the edge it goes to the
 * station in front if that one takes it, and otherwise waits and tries again in each step. Reset
 * has to name the owner before contents are started, and a content must be taken off before it is
 * destroyed.
 */
#include "battle/kitchen/ConveyAction.h"

#include "battle/engine/EngineBattle.h"
#include "battle/engine/EvolutionManager.h"
#include "battle/engine/GNS.h"
#include "battle/kitchen/Station.h"
#include "events/EventToView.h"

namespace brigade
{

namespace
{

/// How far a belt carries its load in a step.
FPVector MoveDelata(FP deltaTime, FPVector direction)
{
    return direction * GNS::FoodMoveSpeed * deltaTime / 1000 * GNS::ConveySpeedFactor;
}

FPVector OnFloor(FPVector vector)
{
    return {vector.X, 0, vector.Z};
}

// Compares the two floor axes separately and ignores height. Offsets of 0.04 on both count as
// arrived, although the distance is about 0.057; an offset of 0.06 on one axis does not.
bool HasArrived(FPVector position, FPVector target)
{
    constexpr FP Tolerance = FP::Ratio(5, 100);
    return FP::Abs(position.X - target.X) < Tolerance && FP::Abs(position.Z - target.Z) < Tolerance;
}

// A belt or portal entrance takes one content at a time and a bin takes any number; in front of
// other types the content stays at the edge.
bool TakesFromBelt(const Station& station)
{
    const ContainerType type = station.GetContainerType();
    if (type == ContainerType::Convey || type == ContainerType::PortalEnter)
        return !station.HasContent();
    return type == ContainerType::Bin;
}

void AnnouncePosition(const AbstractMoveable& content)
{
    Station::DispatchEvent(EventToView::EVT_SYNC_POSITION, content.GetGuid(), content.Position());
}

} // namespace

void ConveyAction::Reset(Station* owner, ConveyActionType type, FinishCallback finishCallback)
{
    EvolutionManager::LogTrack(TraceId::ConveyActionReset);
    mOwner = owner;
    mActionType = type;
    mFinishCallback = std::move(finishCallback);
}

void ConveyAction::Clear()
{
    EvolutionManager::LogTrack(TraceId::ConveyActionClear);
    mOwner = nullptr;
    mMoveCenterList.clear();
    mMoveEndList.clear();
}

void ConveyAction::Update(FP deltaTime)
{
    // The previous position is not kept up while nothing is carried. Both start methods set it, so
    // the first step after a pause sees no stale offset.
    if (mMoveEndList.empty() && mMoveCenterList.empty())
        return;

    const FPVector ownerPosition = mOwner->Position();
    const FPVector ownerOffset = OnFloor(ownerPosition - mPrePosition);
    // The end list goes first, so a content that reaches the centre in this step starts outwards
    // in the next one instead of moving twice.
    MoveToEnd(deltaTime, ownerOffset);
    MoveToCenter(deltaTime, ownerOffset);
    mPrePosition = ownerPosition;
}

void ConveyAction::StartMoveToEnd(AbstractMoveable* content)
{
    if (mActionType == ConveyActionType::Center)
        return;

    mPrePosition = mOwner->Position();
    content->SetPosition(mOwner->AttachPointPos());
    AnnouncePosition(*content);
    mMoveEndList.push_back(content);
}

void ConveyAction::StartMoveToCenter(AbstractMoveable* content)
{
    mPrePosition = mOwner->Position();
    content->SetConveyStepCount(EngineBattle::Instance()->StepCountClient());
    AnnouncePosition(*content);
    mMoveCenterList.push_back(content);
}

void ConveyAction::TakeContent(AbstractMoveable* content)
{
    EvolutionManager::LogTrack(TraceId::ConveyActionTakeContent);
    std::erase(mMoveCenterList, content);
    std::erase(mMoveEndList, content);
}

void ConveyAction::MoveToEnd(FP deltaTime, FPVector ownerOffset)
{
    for (size_t i = 0; i < mMoveEndList.size();)
    {
        AbstractMoveable* const content = mMoveEndList[i];
        const FPVector direction = mOwner->Direction();
        const FPVector position = content->Position() + MoveDelata(deltaTime, direction) + ownerOffset;
        if (mOwner->ContainsPoint(position))
        {
            content->SetPosition(position);
            ++i;
        }
        else if (Station* const next = mOwner->StationInFront(); next && TakesFromBelt(*next))
        {
            // Takes the content off the list.
            content->SetPosition(position);
            // The index stays, because the next entry slides into this place. That relies on the
            // owner's TakeContent reaching the one here; otherwise the same content would be
            // handled again.
            HandOn(content, next);
        }
        else
        {
            WaitAtEdge(content, direction);
            ++i;
        }
    }
}

void ConveyAction::HandOn(AbstractMoveable* content, Station* next)
{
    mOwner->TakeContent(content, 0);
    next->PutMoveContent(content, 0);
    // An empty std::function throws when called, hence the test.
    if (mFinishCallback)
        mFinishCallback(content);
}

void ConveyAction::WaitAtEdge(AbstractMoveable* content, FPVector direction)
{
    // It keeps its distance from the centre, and so follows a belt that moves or turns.
    const FPVector position = content->Position();
    // The old content position is measured from the old owner position. If the owner went from X 0
    // to 1 and the content lay at 0.48, facing along X puts it at 1.48; had the belt turned to
    // face Z, it would lie at X 1 and 0.48 along Z.
    const FPVector place = mOwner->Position() + direction * OnFloor(mPrePosition - position).Magnitude();
    content->SetPosition({place.X, position.Y, place.Z});
}

void ConveyAction::MoveToCenter(FP deltaTime, FPVector ownerOffset)
{
    for (size_t i = 0; i < mMoveCenterList.size();)
    {
        // What was handed on in this step has had its move.
        AbstractMoveable* const content = mMoveCenterList[i];
        if (content->ConveyStepCount() == EngineBattle::Instance()->StepCountClient())
        {
            ++i;
            continue;
        }

        const FPVector center = mOwner->AttachPointPos();
        const FPVector direction = OnFloor((center - content->Position()).Normalized());
        const FPVector position = content->Position() + MoveDelata(deltaTime, direction) + ownerOffset;
        if (!HasArrived(position, center))
        {
            content->SetPosition(position);
            ++i;
            continue;
        }

        // Off the list before the callback runs; the next entry moves up, so the index is not
        // advanced.
        mMoveCenterList.erase(mMoveCenterList.begin() + static_cast<std::ptrdiff_t>(i));
        if (mActionType == ConveyActionType::End)
        {
            // Keeps the small remaining offset, so the content travels on without a jump, while a
            // Center action sets it exactly on the point.
            content->SetPosition(position);
            mMoveEndList.push_back(content);
        }
        else if (mActionType == ConveyActionType::Center)
        {
            content->SetPosition(center);
            if (mFinishCallback)
                mFinishCallback(content);
        }
    }
}

} // namespace brigade
