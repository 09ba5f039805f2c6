/*
 * Owns the contacts of a world, from the first overlap of two boxes to their parting.
 * FindNewContacts takes pairs from the broad phase and AddPair turns the new, permitted ones into
 * contacts; Collide then updates those whose boxes still overlap and destroys the others. A
 * contact is linked in mContacts and in the edge list of both bodies, so AddPair and Destroy must
 * keep these three in step.
 */
#include "physics/ContactManager.h"

#include "physics/DefaultContactFilter.h"
#include "physics/IContactListener.h"
#include "physics/World.h"

#include <algorithm>

namespace brigade::physics
{

ContactManager::ContactManager() : Filter(&DefaultContactFilter::Shared())
{
}

ContactManager::~ContactManager()
{
    // Unlike Destroy, this leaves the bodies alone and tells the listener nothing.
    while (Contact* contact = mContacts.First())
    {
        mContacts.Remove(*contact);
        mSlab.Retire(*contact);
    }
}

void ContactManager::FindNewContacts()
{
    Boxes.UpdatePairs([this](FixtureProxy& a, FixtureProxy& b) { AddPair(a, b); });
}

void ContactManager::Collide()
{
    for (Contact *contact = mContacts.First(), *next = nullptr; contact; contact = next)
    {
        // Read before the contact can be destroyed, which takes it out of the list.
        next = contact->Next;
        Fixture& a = *contact->mFixtureA;
        Fixture& b = *contact->mFixtureB;
        if (contact->mIsToBeFiltered)
        {
            if (!ShouldCollide(a, b))
            {
                Destroy(*contact);
                continue;
            }
            contact->mIsToBeFiltered = false;
        }
        // With neither body able to move, the contact stays as it is and raises no event.
        if (!a.GetBody().CanMove() && !b.GetBody().CanMove())
            continue;
        // This compares the boxes of the tree, which are larger than the shapes, so a contact may
        // live on without touching.
        if (Boxes.TestOverlap(a.Proxies()[contact->mChildIndexA].ProxyId, b.Proxies()[contact->mChildIndexB].ProxyId))
            contact->Update(Listener);
        else
            Destroy(*contact);
    }
}

void ContactManager::Destroy(Contact& contact)
{
    Body& bodyA = contact.mFixtureA->GetBody();
    Body& bodyB = contact.mFixtureB->GetBody();
    // A body may have rested on this contact, so it must wake to find its support gone.
    if (contact.mManifold.PointCount > 0 && !contact.IsSensor())
    {
        bodyA.SetAwake(true);
        bodyB.SetAwake(true);
    }

    // All else comes before the listener: it may destroy the bodies, which must not find the contact any more.
    mContacts.Remove(contact);
    bodyA.mContactEdges.Remove(contact.mEdgeA);
    bodyB.mContactEdges.Remove(contact.mEdgeB);
    bodyA.GetWorld().GetDeferredEventManager().RemoveContact(contact);
    mSlab.Retire(contact);
    if (contact.mIsTouching && Listener)
        Listener->EndContact(contact);
    contact.mIsEnabled = false;
}

void ContactManager::AddPair(FixtureProxy& a, FixtureProxy& b)
{
    Body& bodyA = a.Fixture->GetBody();
    Body& bodyB = b.Fixture->GetBody();
    if (&bodyA == &bodyB)
        return;

    // The contact would be in the lists of both bodies, so searching the shorter one is enough.
    const Body& lonelier = bodyA.ContactEdges().Count() < bodyB.ContactEdges().Count() ? bodyA : bodyB;
    // Both orders count as the same pair, since the creation below may swap the fixtures.
    const auto isKnown = [&](const ContactEdge& edge)
    {
        const Contact& contact = *edge.Contact;
        return (contact.mFixtureA == a.Fixture && contact.mChildIndexA == a.ChildIndex &&
                contact.mFixtureB == b.Fixture && contact.mChildIndexB == b.ChildIndex) ||
               (contact.mFixtureA == b.Fixture && contact.mChildIndexA == b.ChildIndex &&
                contact.mFixtureB == a.Fixture && contact.mChildIndexB == a.ChildIndex);
    };
    for (const ContactEdge& edge : lonelier.ContactEdges())
        if (isKnown(edge))
            return;
    if (!ShouldCollide(*a.Fixture, *b.Fixture))
        return;

    // When the entry is not the primary one, b becomes the contact's first fixture, so that
    // Evaluate gets the shapes in its own order.
    const auto& kind = ContactRegister::Get(a.Fixture->GetShape().GetShapeType(), b.Fixture->GetShape().GetShapeType());
    const FixtureProxy& first = kind.Primary ? a : b;
    const FixtureProxy& second = kind.Primary ? b : a;
    Contact& contact =
        *mSlab.Create(*first.Fixture, first.ChildIndex, *second.Fixture, second.ChildIndex, kind.Evaluate);
    mContacts.PushFront(contact);
    first.Fixture->GetBody().mContactEdges.PushFront(contact.mEdgeA);
    second.Fixture->GetBody().mContactEdges.PushFront(contact.mEdgeB);
    if (!contact.IsSensor())
    {
        bodyA.SetAwake(true);
        bodyB.SetAwake(true);
    }
}

// Bodies and filter must both agree; without a filter the bodies decide alone.
bool ContactManager::ShouldCollide(Fixture& a, Fixture& b) const
{
    return b.GetBody().ShouldCollide(a.GetBody()) && (!Filter || Filter->ShouldCollide(a, b));
}

} // namespace brigade::physics
