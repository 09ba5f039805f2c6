#pragma once

#include "physics/collision/Manifold.h"
#include "physics/common/FixedArray.h"

namespace brigade::physics
{

class Contact;

/// The impulses of a contact's points in the last step.
struct ContactImpulse
{
    FixedArray<FP, PhysicsSettings::MaxManifoldPoints> NormalImpulses, TangentImpulses;
    int Count = 0;
};

/// The contact callbacks of a world. Begin, stay and end are deferred until the step is over and the world may be
/// changed; only the end of a contact that is destroyed while it touches is reported at once.
class IContactListener
{
public:
    virtual ~IContactListener() = default;

    virtual void BeginContact(Contact& contact) = 0;
    virtual void EndContact(Contact& contact) = 0;
    /// Every step while the touch lasts.
    virtual void StayContact(Contact& contact) = 0;
    /// Called inside the locked step, before the contact is solved; may disable it for this step.
    virtual void PreSolve(Contact& contact, const Manifold& oldManifold) = 0;
    /// Called inside the locked step.
    virtual void PostSolve(Contact& contact, const ContactImpulse& impulse) = 0;
    /// The last call of each step, after all events.
    virtual void LateUpdate() = 0;
};

} // namespace brigade::physics
