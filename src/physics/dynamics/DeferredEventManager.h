#pragma once

#include "physics/common/WorkList.h"

#include <cstdint>

namespace brigade::physics
{

class Body;
class Contact;
class IContactListener;

enum class EventType : uint8_t
{
    None,
    ContactBegin,
    ContactStay,
    ContactEnd,
    PositionUpdate
};

/// Queues the events of a locked step until the world may be changed again.
class DeferredEventManager
{
public:
    /// Whether events are deferred. Those of a new world wait for the end of its first step.
    bool IsEnable = true;

    void OnBeginContact(IContactListener& listener, Contact& contact);
    void OnStayContact(IContactListener& listener, Contact& contact);
    void OnEndContact(IContactListener& listener, Contact& contact);
    void OnPositionUpdated(Body& body);

    /// Dispatches the queue, including what the listeners add meanwhile, and empties it.
    void DispatchEvents();
    void ClearEvent() { mStorageData.clear(); }
    /// Drops the queued events of a contact or a body that is destroyed.
    void RemoveContact(const Contact& contact);
    void RemoveBody(const Body& body);

private:
    struct StorageData
    {
        EventType type = EventType::None; ///< None once it is delivered or dropped
        Body* body = nullptr;
        Contact* contact = nullptr;
        IContactListener* listener = nullptr;
    };

    void Post(const StorageData& event);
    static void Trigger(const StorageData& event);

    WorkList<StorageData> mStorageData;
};

} // namespace brigade::physics
