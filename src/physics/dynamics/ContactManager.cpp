/*
 * Owns the contacts from the overlap of two proxies until they part. FindNewContacts turns pairs
 * from the broad phase into contacts, and Collide later filters, updates or destroys them. Each
 * contact is in the manager's list and in the edge lists of both bodies, so AddPair and Destroy
 * must change all three together. Retired contacts stay readable until the slab destroys them.
 */
#include "physics/dynamics/ContactManager.h"

#include "physics/dynamics/DefaultContactFilter.h"
#include "physics/dynamics/IContactListener.h"
#include "physics/dynamics/World.h"

namespace brigade::physics
{

ContactManager::ContactManager() : filter(&DefaultContactFilter::Shared())
{
}

ContactManager::~ContactManager()
{
    // No EndContact is sent here; the slab's destructor then destroys what was retired.
    while (Contact* contact = mContacts.First())
    {
        mContacts.Remove(*contact);
        mSlab.Retire(*contact);
    }
}

void ContactManager::FindNewContacts()
{
    // The pairs are sorted by their first proxy, which stamps those that it has a contact with already.
    const FixtureProxy* first = nullptr;
    broadPhase.UpdatePairs(
        [&](FixtureProxy& a, FixtureProxy& b)
        {
            // Marks once per run of equal first proxies: the pairs (1,2), (1,3), (2,3) mark for 1
            // and then for 2.
            if (std::exchange(first, &a) != &a)
                MarkPartners(a);
            if (b.mark != mStamp)
                AddPair(a, b);
        });
}

void ContactManager::MarkPartners(const FixtureProxy& proxy)
{
    // A new stamp makes all earlier marks stale without a pass to clear them.
    ++mStamp;
    for (const ContactEdge& edge : proxy.Fixture->GetBody().ContactEdges())
    {
        const Contact& contact = *edge.Contact;
        // The proxy may be on either side, since AddPair can swap the two.
        if (contact.mProxyA == &proxy)
            contact.mProxyB->mark = mStamp;
        else if (contact.mProxyB == &proxy)
            contact.mProxyA->mark = mStamp;
    }
}

void ContactManager::Collide()
{
    for (Contact *contact = mContacts.First(), *next = nullptr; contact; contact = next)
    {
        // Taken first, since this contact may be unlinked below.
        next = contact->Next;
        Fixture& a = contact->FixtureA();
        Fixture& b = contact->FixtureB();
        if (contact->mIsToBeFiltered)
        {
            if (!ShouldCollide(a, b))
            {
                Destroy(*contact);
                continue;
            }
            contact->mIsToBeFiltered = false;
        }
        // Two bodies at rest keep their contact and its impulses untouched. The filter comes
        // before this, so a changed rule also reaches sleeping pairs.
        if (!a.GetBody().CanMove() && !b.GetBody().CanMove())
            continue;
        if (broadPhase.TestOverlap(contact->mProxyA->ProxyId, contact->mProxyB->ProxyId))
            contact->Update(listener);
        else
            Destroy(*contact);
    }
}

void ContactManager::Destroy(Contact& contact)
{
    Body& bodyA = contact.FixtureA().GetBody();
    Body& bodyB = contact.FixtureB().GetBody();
    // A body may have rested on this contact, so both wake to react to its loss; a sensor supports
    // nothing.
    if (contact.mManifold.PointCount > 0 && !contact.IsSensor())
    {
        bodyA.SetAwake(true);
        bodyB.SetAwake(true);
    }

    // All else comes before the listener: it may destroy the bodies, which must not find the contact any more.
    mContacts.Remove(contact);
    bodyA.mContactEdges.Remove(contact.mEdgeA);
    bodyB.mContactEdges.Remove(contact.mEdgeB);
    // Drops queued events, so none is delivered for a contact that is gone.
    bodyA.GetWorld().GetDeferredEventManager().RemoveContact(contact);
    mSlab.Retire(contact);
    // Called at once rather than queued, and only if the pair was touching.
    if (contact.mIsTouching && listener)
        listener->EndContact(contact);
    // Set after the callback, so the contact ends up disabled whatever the listener did. The slab
    // still keeps the memory.
    contact.mIsEnabled = false;
}

void ContactManager::AddPair(FixtureProxy& a, FixtureProxy& b)
{
    Body& bodyA = a.Fixture->GetBody();
    Body& bodyB = b.Fixture->GetBody();
    if (&bodyA == &bodyB || !ShouldCollide(*a.Fixture, *b.Fixture))
        return;

    const auto& kind = ContactRegister::Get(a.Fixture->GetShape().GetShapeType(), b.Fixture->GetShape().GetShapeType());
    // The evaluator expects its shapes in a set order, so the pair is swapped when it is
    // registered the other way round.
    FixtureProxy& first = kind.Primary ? a : b;
    FixtureProxy& second = kind.Primary ? b : a;
    Contact& contact = *mSlab.Create(first, second, kind.Evaluate);
    mContacts.PushFront(contact);
    first.Fixture->GetBody().mContactEdges.PushFront(contact.mEdgeA);
    second.Fixture->GetBody().mContactEdges.PushFront(contact.mEdgeB);
    // A sensor only observes, so entering it wakes nobody.
    if (!contact.IsSensor())
    {
        bodyA.SetAwake(true);
        bodyB.SetAwake(true);
    }
}

bool ContactManager::ShouldCollide(Fixture& a, Fixture& b) const
{
    // The bodies' types and joints can rule a pair out before the filter is asked; without a
    // filter they alone decide.
    return b.GetBody().ShouldCollide(a.GetBody()) && (!filter || filter->ShouldCollide(a, b));
}

} // namespace brigade::physics
