#pragma once

#include "fixedpoint/FPVector.h"
#include "platform/scene/SceneObject.h"
#include "tutorial/chart/SlotTable.h"

#include <memory>
#include <string>

namespace brigade
{

class Animator;
class PhysicsBoxComponent;

/// Closes parts of the kitchen with invisible boxes. The gate "Gate1" also moves the scene's door, if it has one.
class GateController
{
public:
    GateController();

    /// Finds the door anew.
    void InitAnim();

    /// `pos` is the centre, `size` the full extents.
    void AddGate(const std::string& name, FPVector pos, FPVector size);
    void AddGateNoAnim(const std::string& name, FPVector pos, FPVector size);

    /// Removes the first gate of that name; the door opens even when there is none.
    void RemoveGate(const std::string& name);

    /// Removes all gates, and leaves the door as it is.
    void Clear();

private:
    struct Gate
    {
        std::string name;
        Handle<SceneObject> object;
        std::shared_ptr<PhysicsBoxComponent> box;

        void Open() const;
    };

    void SetDoorClosed(const std::string& gateName, bool closed);

    SlotTable<Gate> mGates;
    Handle<SceneObject> mRoot;
    Handle<Animator> mDoor;
};

} // namespace brigade
