/*
 * Keeps a stack of battle objects and moves them in and out of it. TryMix and TryExchange check
 * both teams first, then look for a pair that fits, by asking the top content or by unpacking an
 * offered container. PutContent and TakeContent keep the list, the content's parent link, its
 * working flag and the view in step. Release relies on this path: the release of a content takes
 * it out of the list again.
 */
#include "battle/entities/AbstractContainer.h"

#include "events/EventToView.h"

#include <algorithm>
#include <stdexcept>

namespace brigade
{
namespace
{

/// Whether an object is the other one, or holds it however deeply.
bool IsOrHolds(const AbstractMoveable* object, const AbstractMoveable* other)
{
    const auto* const container = dynamic_cast<const AbstractContainer*>(object);
    return object == other ||
           (container && std::ranges::any_of(container->GetContents(), [&](const AbstractMoveable* content)
                                             { return IsOrHolds(content, other); }));
}

} // namespace

AbstractContainer::AbstractContainer(ContainerType type) : mContainerType(type)
{
    // BeginLife records this as the constructed authority, so later lives start with it again.
    SetInteractiveAuthority(InteractiveAuthority::SameTeam);

    // Enough for most stacks, so that a put in mid-battle does not allocate.
    mContents.reserve(8);
}

AbstractMoveable* AbstractContainer::GetInsideContent() const
{
    AbstractMoveable* const top = GetTopContent();
    const auto* const container = As<AbstractContainer>(top);
    // As turns a null top into null, so an empty container answers null.
    return container && container->HasContent() ? container->GetInsideContent() : top;
}

bool AbstractContainer::CanExchange(AbstractMoveable* content, int /*handler*/)
{
    return content->CanTakeOut(nullptr, true) && content->CanPutTo(this);
}

void AbstractContainer::PutContent(AbstractMoveable* content, int handler, bool top)
{
    // Only a script can ask for this.
    if (IsOrHolds(content, this))
        throw std::invalid_argument("a container cannot be put into itself");

    EvolutionManager::LogTrack(TraceId::ContainerPutContent, handler, top);
    DispatchEvent(EventToView::EVT_CONTAINER_PUTIN, GetGuid(), content->GetGuid(), handler, top);
    mContents.insert(top ? mContents.end() : mContents.begin(), content);
    content->ChangeParent(this);
    content->ChangeWorking(Working());
    // Comes after ChangeParent, since it climbs the parent link to reach this container too.
    content->ChangeHandler(handler);
}

void AbstractContainer::TakeContent(AbstractMoveable* content, int handler)
{
    EvolutionManager::LogTrack(TraceId::ContainerTakeContent, handler);
    if (const auto found = std::ranges::find(mContents, content); found != mContents.end())
        mContents.erase(found);
    // Runs even when the list did not hold the content: the content's holder turns idle and the
    // link is cut.
    content->UnLinkParent();
    content->ChangeWorking(false);
    DispatchEvent(EventToView::EVT_CONTAINER_TAKEOUT, GetGuid(), content->GetGuid(), handler);
}

void AbstractContainer::ClearContent()
{
    EvolutionManager::LogTrack(TraceId::ContainerClearContent);
    // Each Release takes its content out of mContents through TakeContent. Counting down from 2 to
    // 0 meets all of three contents; counting up would skip the one that slid into the freed
    // place.
    for (int index = ContentCount() - 1; index >= 0; --index)
    {
        if (AbstractMoveable* const content = GetContent(index))
            content->Release();
    }
}

void AbstractContainer::ResetContentsTransform()
{
    DispatchEvent(EventToView::EVT_RESET_CONTENT_TRANSFORM, GetGuid());
}

bool AbstractContainer::TryMix(AbstractMoveable* content, int handler, bool valid, bool self)
{
    if (!CheckBothTeams(content, handler))
        return false;

    // What lies on top gets the first chance.
    if (!self && HasContent() && GetTopContent()->TryMix(content, handler, valid, false))
        return true;

    // An offered container gives what it holds, or what it produces.
    if (auto* const source = As<AbstractContainer>(content))
    {
        // The last true keeps the unpacked content away from this container's own top, which had
        // its chance above.
        if (source->HasContent() ? TryMix(source->GetTopContent(), handler, valid, true)
                                 : source->TryGenContentTo(this, handler, valid))
            return true;
    }
    return CanPut(content, handler) && content->TryPutTo(this, handler, valid);
}

bool AbstractContainer::TryExchange(AbstractMoveable* content, int handler, bool valid)
{
    if (!CheckBothTeams(content, handler))
        return false;

    // When the whole objects cannot swap, this container's top tries first, then this container
    // with the top of the offered one.
    if (!HoldersAllowExchange(content, handler))
    {
        if (HasContent() && GetTopContent()->TryExchange(content, handler, valid))
            return true;
        const auto* const container = As<AbstractContainer>(content);
        return container && container->HasContent() && TryExchange(container->GetTopContent(), handler, valid);
    }
    if (!valid)
        return true;

    // Read before the takes, which cut both links. HoldersAllowExchange has made sure that neither
    // is null.
    AbstractContainer* const ownHolder = Parent();
    AbstractContainer* const otherHolder = content->Parent();
    ownHolder->TakeContent(this, handler);
    otherHolder->TakeContent(content, handler);
    ownHolder->PutContent(content, handler, true);
    otherHolder->PutContent(this, handler, true);
    return true;
}

bool AbstractContainer::CheckInsideSameTeam(AbstractMoveable* other, int handler)
{
    return AbstractMoveable::CheckInsideSameTeam(other, handler) &&
           (!HasContent() || GetTopContent()->CheckInsideSameTeam(other, handler));
}

void AbstractContainer::ChangeWorking(bool working)
{
    EvolutionManager::LogTrack(TraceId::ContainerChangeWorking, working);
    AbstractMoveable::ChangeWorking(working);
    for (int index = 0; index < ContentCount(); ++index)
        mContents[index]->ChangeWorking(working);
}

void AbstractContainer::Rebuild2()
{
    AbstractMoveable::Rebuild2();
    // Replays the puts from the bottom up, each on top, so the view ends with the same order.
    for (int index = 0; index < ContentCount(); ++index)
        DispatchEvent(EventToView::EVT_CONTAINER_PUTIN, GetGuid(), mContents[index]->GetGuid(), 0, true);
}

void AbstractContainer::Release()
{
    EvolutionManager::LogTrack(TraceId::ContainerRelease);
    // The contents still need their holder here, since their release calls its TakeContent.
    ClearContent();
    AbstractMoveable::Release();
}

void AbstractContainer::Clear()
{
    EvolutionManager::LogTrack(TraceId::ContainerClear);
    mCapacity = 0;
    // Forgets the contents without unlinking them; Release has emptied the list before.
    mContents.clear();
    AbstractMoveable::Clear();
}

} // namespace brigade
