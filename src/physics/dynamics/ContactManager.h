#pragma once

#include "physics/collision/BroadPhase.h"
#include "physics/common/IntrusiveList.h"
#include "physics/dynamics/Contact.h"

namespace brigade::physics
{

class IContactFilter;

/// Owns the contacts of a world: finds, updates and destroys them.
class ContactManager
{
public:
    ContactManager();
    ~ContactManager();

    BroadPhase broadPhase;
    IContactListener* listener = nullptr;
    IContactFilter* filter;

    const IntrusiveList<Contact>& Contacts() const { return mContacts; }
    /// Creates a contact for each new broad-phase pair that passes the filters.
    void FindNewContacts();
    /// The narrow phase of a step: updates the contacts of all awake bodies.
    void Collide();
    /// Calls EndContact at once, not deferred, when the contact was touching.
    void Destroy(Contact& contact);
    void DestroyRetired() { mSlab.DestroyRetired(); }

private:
    void MarkPartners(const FixtureProxy& proxy);
    void AddPair(FixtureProxy& a, FixtureProxy& b);
    bool ShouldCollide(Fixture& a, Fixture& b) const;

    Slab<Contact> mSlab;
    IntrusiveList<Contact> mContacts;
    uint64_t mStamp = 0; ///< a new one for each proxy whose partners are marked
};

} // namespace brigade::physics
