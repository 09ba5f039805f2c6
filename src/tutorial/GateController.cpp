/*
 * Blocks an area by pairing a kinematic physics box with a named scene object in one slot of a
 * table. Adding a gate creates both; removing it takes it out of the table and opens it, which
 * removes the box from physics and deactivates the object. Calls for one gate name also set two
 * flags on the door's animator. The wall root and the door are looked up on construction, and
 * either may be missing.
 */
#include "tutorial/GateController.h"

#include "battle/entities/AbstractGuidObject.h"
#include "battle/map/bodies/PhysicsBoxComponent.h"
#include "physics/PhysicsManager.h"
#include "platform/animation/Animator.h"
#include "platform/scene/SceneManager.h"
#include "platform/scene/Transform.h"

namespace brigade
{

namespace
{

constexpr std::string_view DoorGateName = "Gate1";

} // namespace

GateController::GateController() : mRoot(SceneManager::Find("WallRoot"))
{
    InitAnim();
}

void GateController::InitAnim()
{
    const SceneObject* const decoration = SceneManager::Find("DecorateRoot");
    const Transform* const door = decoration ? decoration->GetTransform().Find("Door/Door") : nullptr;
    mDoor = door ? door->GetComponent<Animator>() : nullptr;
}

void GateController::AddGate(const std::string& name, FPVector pos, FPVector size)
{
    AddGateNoAnim(name, pos, size);
    SetDoorClosed(name, true);
}

void GateController::AddGateNoAnim(const std::string& name, FPVector pos, FPVector size)
{
    const auto box = std::make_shared<PhysicsBoxComponent>(AbstractGuidObject::GetNextGuid());
    box->Initialize(pos, 0, size, EnumGroup::Kinematic, true, false, EDecimalToInt::Round);
    // Without a wall root the object is created with no parent.
    mGates.Add({name, &SceneObject::Create(name, mRoot ? &mRoot->GetTransform() : nullptr), box});
}

void GateController::RemoveGate(const std::string& name)
{
    SetDoorClosed(name, false);
    // Adding does not look for an existing name, so two gates of one name need two calls.
    if (const auto slot = mGates.Find([&](const Gate& gate) { return gate.name == name; }))
        mGates.Take(*slot).Open();
}

void GateController::Clear()
{
    for (size_t slot = 0; slot < mGates.SlotCount(); ++slot)
    {
        if (!mGates.At(slot))
            continue;
        const Gate gate = mGates.Take(slot);
        gate.Open();
        // RemoveGate leaves the object inactive in the scene; here it is destroyed as well.
        if (gate.object)
            gate.object->Destroy();
    }
}

void GateController::Gate::Open() const
{
    // At the end of a battle the physics world has gone first, and the box with it.
    if (!box->IsDestroyed())
        PhysicsManager::Instance()->RemovePhysicsComponent(*box);
    if (object)
        object->SetActive(false);
}

void GateController::SetDoorClosed(const std::string& gateName, bool closed)
{
    if (!mDoor || gateName != DoorGateName)
        return;
    // The two flags are set together, as opposites.
    mDoor->SetBool("Close", closed);
    mDoor->SetBool("Open", !closed);
}

} // namespace brigade
