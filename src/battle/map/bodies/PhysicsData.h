#pragma once

#include "fixedpoint/FPVector.h"

#include <vector>

namespace brigade
{

class PhysicsComponent;

enum class PhysicsDataID : int
{
    None,
    Ground,
    Crouch
};

/// An add-on of a body: it hears of contacts and moves while the body is active. A death that it reports may destroy
/// it, so the report comes last in its method.
class PhysicsData
{
public:
    explicit PhysicsData(PhysicsDataID id = PhysicsDataID::None) : mId(id) {}
    virtual ~PhysicsData() = default;

    PhysicsDataID ID() const { return mId; }
    PhysicsComponent* PhysicsComp() const { return mPhysicsComp; }
    /// Called when the add-on is attached.
    virtual void SetPhysicsComp(PhysicsComponent& component) { mPhysicsComp = &component; }

    virtual void OnCollisionEnter(int /*guid*/) {}
    virtual void OnCollisionExit(int /*guid*/) {}
    /// Position and normal are zero for a contact without points, such as a sensor's.
    virtual void OnCollisionStay(int /*guid*/, FPVector /*position*/, FPVector /*normal*/) {}
    virtual void OnPositionUpdate() {}
    /// After each physics step, if the body wants late updates.
    virtual void UpdateData() {}
    /// Forgets all contacts.
    virtual void Clear() {}
    /// The guids of the grounds under the body; null for an add-on that does not track them.
    virtual const std::vector<int>* GetContactGroundIDs() const { return nullptr; }

private:
    PhysicsDataID mId;
    PhysicsComponent* mPhysicsComp = nullptr;
};

} // namespace brigade
