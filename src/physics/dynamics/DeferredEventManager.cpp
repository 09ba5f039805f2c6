/*
 * Turns contact and body events into records that are delivered at once or queued, depending on
 * IsEnable at the time of posting. DispatchEvents later delivers the queue in the order of
 * posting. The records hold plain pointers, so a contact or body must be removed here before its
 * memory goes away.
 */
#include "physics/dynamics/DeferredEventManager.h"

#include "physics/dynamics/Body.h"
#include "physics/dynamics/IContactListener.h"

namespace brigade::physics
{

void DeferredEventManager::OnBeginContact(IContactListener& listener, Contact& contact)
{
    Post({EventType::ContactBegin, nullptr, &contact, &listener});
}

void DeferredEventManager::OnStayContact(IContactListener& listener, Contact& contact)
{
    Post({EventType::ContactStay, nullptr, &contact, &listener});
}

void DeferredEventManager::OnEndContact(IContactListener& listener, Contact& contact)
{
    Post({EventType::ContactEnd, nullptr, &contact, &listener});
}

void DeferredEventManager::OnPositionUpdated(Body& body)
{
    Post({EventType::PositionUpdate, &body, nullptr, nullptr});
}

void DeferredEventManager::DispatchEvents()
{
    // By index, since listeners may queue more.
    for (size_t i = 0; i < mStorageData.size(); ++i)
    {
        // Marked first: a listener may destroy what the event is about, or throw.
        const StorageData event = mStorageData[i];
        mStorageData[i].type = EventType::None;
        Trigger(event);
    }
    // Not reached when a listener throws: the delivered entries are then None, and the next
    // dispatch goes on with the rest.
    ClearEvent();
}

void DeferredEventManager::RemoveContact(const Contact& contact)
{
    // Entries are blanked, not erased, because a listener may cause this call during
    // DispatchEvents, and erasing would shift the indices and skip events.
    for (StorageData& event : mStorageData)
        if (event.contact == &contact)
            event.type = EventType::None;
}

void DeferredEventManager::RemoveBody(const Body& body)
{
    for (StorageData& event : mStorageData)
        if (event.body == &body)
            event.type = EventType::None;
}

void DeferredEventManager::Post(const StorageData& event)
{
    if (IsEnable)
        mStorageData.push_back(event);
    else
        Trigger(event);
}

void DeferredEventManager::Trigger(const StorageData& event)
{
    switch (event.type)
    {
    case EventType::None:
        break;
    case EventType::ContactBegin:
        event.listener->BeginContact(*event.contact);
        break;
    case EventType::ContactStay:
        event.listener->StayContact(*event.contact);
        break;
    case EventType::ContactEnd:
        event.listener->EndContact(*event.contact);
        break;
    case EventType::PositionUpdate:
        // Looked up at delivery, so a handler cleared after the event was queued is not called.
        if (event.body->PositionUpdated)
            event.body->PositionUpdated->OnPositionUpdated(*event.body);
        break;
    }
}

} // namespace brigade::physics
