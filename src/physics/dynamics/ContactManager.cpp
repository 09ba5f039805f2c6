#include "physics/dynamics/ContactManager.h"

#include "physics/dynamics/DefaultContactFilter.h"
#include "physics/dynamics/IContactListener.h"
#include "physics/dynamics/World.h"

#include <algorithm>

namespace brigade::physics
{

ContactManager::ContactManager() : Filter(&DefaultContactFilter::Shared())
{
}

ContactManager::~ContactManager()
{
    while (Contact* contact = mContacts.First())
    {
        mContacts.Remove(*contact);
        mSlab.Retire(*contact);
    }
}

void ContactManager::FindNewContacts()
{
    // The pairs come in the order of their first boxes. Each first one marks those that it has a contact with already.
    const FixtureProxy* first = nullptr;
    Boxes.UpdatePairs(
        [&](FixtureProxy& a, FixtureProxy& b)
        {
            if (std::exchange(first, &a) != &a)
                MarkPartners(a);
            if (b.Mark != mMark)
                AddPair(a, b);
        });
}

void ContactManager::MarkPartners(const FixtureProxy& proxy)
{
    ++mMark;
    for (const ContactEdge& edge : proxy.Fixture->GetBody().ContactEdges())
    {
        const Contact& contact = *edge.Contact;
        if (contact.mProxyA == &proxy)
            contact.mProxyB->Mark = mMark;
        else if (contact.mProxyB == &proxy)
            contact.mProxyA->Mark = mMark;
    }
}

void ContactManager::Collide()
{
    for (Contact *contact = mContacts.First(), *next = nullptr; contact; contact = next)
    {
        next = contact->Next;
        Fixture& a = contact->GetFixtureA();
        Fixture& b = contact->GetFixtureB();
        if (contact->mIsToBeFiltered)
        {
            if (!ShouldCollide(a, b))
            {
                Destroy(*contact);
                continue;
            }
            contact->mIsToBeFiltered = false;
        }
        if (!a.GetBody().CanMove() && !b.GetBody().CanMove())
            continue;
        if (Boxes.TestOverlap(contact->mProxyA->ProxyId, contact->mProxyB->ProxyId))
            contact->Update(Listener);
        else
            Destroy(*contact);
    }
}

void ContactManager::Destroy(Contact& contact)
{
    Body& bodyA = contact.GetFixtureA().GetBody();
    Body& bodyB = contact.GetFixtureB().GetBody();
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
    if (&bodyA == &bodyB || !ShouldCollide(*a.Fixture, *b.Fixture))
        return;

    const auto& kind = ContactRegister::Get(a.Fixture->GetShape().GetShapeType(), b.Fixture->GetShape().GetShapeType());
    FixtureProxy& first = kind.Primary ? a : b;
    FixtureProxy& second = kind.Primary ? b : a;
    Contact& contact = *mSlab.Create(first, second, kind.Evaluate);
    mContacts.PushFront(contact);
    first.Fixture->GetBody().mContactEdges.PushFront(contact.mEdgeA);
    second.Fixture->GetBody().mContactEdges.PushFront(contact.mEdgeB);
    if (!contact.IsSensor())
    {
        bodyA.SetAwake(true);
        bodyB.SetAwake(true);
    }
}

bool ContactManager::ShouldCollide(Fixture& a, Fixture& b) const
{
    return b.GetBody().ShouldCollide(a.GetBody()) && (!Filter || Filter->ShouldCollide(a, b));
}

} // namespace brigade::physics
