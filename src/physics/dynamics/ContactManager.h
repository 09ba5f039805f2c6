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

    BroadPhase Boxes;
    IContactListener* Listener = nullptr;
    IContactFilter* Filter;

    const IntrusiveList<Contact>& Contacts() const { return mContacts; }
    /// Creates a contact for each pair of boxes that has come to overlap and may touch.
    void FindNewContacts();
    /// The collision pass of a step: updates the contacts of all bodies that are awake.
    void Collide();
    /// Tells the listener at once when the contact was touching.
    void Destroy(Contact& contact);
    void DestroyRetired() { mSlab.DestroyRetired(); }

private:
    void MarkPartners(const FixtureProxy& proxy);
    void AddPair(FixtureProxy& a, FixtureProxy& b);
    bool ShouldCollide(Fixture& a, Fixture& b) const;

    Slab<Contact> mSlab;
    IntrusiveList<Contact> mContacts;
    uint64_t mMark = 0; ///< another one for each box whose partners are marked
};

} // namespace brigade::physics
