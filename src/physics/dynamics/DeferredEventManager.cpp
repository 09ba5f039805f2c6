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
        mStorageData[i].Type = EventType::None;
        Trigger(event);
    }
    ClearEvent();
}

void DeferredEventManager::RemoveContact(const Contact& contact)
{
    for (StorageData& event : mStorageData)
        if (event.ForContact == &contact)
            event.Type = EventType::None;
}

void DeferredEventManager::RemoveBody(const Body& body)
{
    for (StorageData& event : mStorageData)
        if (event.ForBody == &body)
            event.Type = EventType::None;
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
    switch (event.Type)
    {
    case EventType::None:
        break;
    case EventType::ContactBegin:
        event.Listener->BeginContact(*event.ForContact);
        break;
    case EventType::ContactStay:
        event.Listener->StayContact(*event.ForContact);
        break;
    case EventType::ContactEnd:
        event.Listener->EndContact(*event.ForContact);
        break;
    case EventType::PositionUpdate:
        if (event.ForBody->PositionUpdated)
            event.ForBody->PositionUpdated->OnPositionUpdated(*event.ForBody);
        break;
    }
}

} // namespace brigade::physics
