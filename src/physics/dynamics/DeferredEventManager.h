#pragma once

#include <cstdint>
#include <vector>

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

/// Keeps what a locked step finds out until the world may be changed again.
class DeferredEventManager
{
public:
    /// Whether events wait. Those of a new world wait for the end of its first step.
    bool IsEnable = true;

    void OnBeginContact(IContactListener& listener, Contact& contact);
    void OnStayContact(IContactListener& listener, Contact& contact);
    void OnEndContact(IContactListener& listener, Contact& contact);
    void OnPositionUpdated(Body& body);

    /// Delivers the queue, with what the listeners add to it on the way, and empties it.
    void DispatchEvents();
    void ClearEvent() { mStorageData.clear(); }
    /// Drops what is still queued about a contact or a body that goes.
    void RemoveContact(const Contact& contact);
    void RemoveBody(const Body& body);

private:
    struct StorageData
    {
        EventType Type = EventType::None; ///< None once it is delivered or dropped
        Body* ForBody = nullptr;
        Contact* ForContact = nullptr;
        IContactListener* Listener = nullptr;
    };

    void Post(const StorageData& event);
    static void Trigger(const StorageData& event);

    std::vector<StorageData> mStorageData;
};

} // namespace brigade::physics
