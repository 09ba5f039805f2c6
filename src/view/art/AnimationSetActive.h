/*
 * Turns listed objects on or off by index, either through direct calls or through animation events
 * that carry the index as their integer parameter. Both ways end in Switch.
 */
#pragma once

#include "platform/animation/AnimationEventHandler.h"
#include "platform/scene/Fields.h"

#include <vector>

namespace brigade
{

/// Lets the animation events "Active" and "Inactive" switch objects of a list, by their index.
class AnimationSetActive final : public Component, public AnimationEventHandler
{
public:
    std::vector<Handle<SceneObject>> activeObject;

    void Active(int index) { Switch(index, true); }
    void Inactive(int index) { Switch(index, false); }

    void OnAnimationEvent(const AnimationEvent& event) override
    {
        if (event.name == "Active" || event.name == "Inactive")
            Switch(event.intParameter, event.name == "Active");
    }

protected:
    void Describe(Fields& fields) override { fields("activeObject", activeObject); }

private:
    void Switch(int index, bool active)
    {
        // std::ssize is signed, so an index of -1 is compared as such and refused. Empty entries
        // of the list are skipped too.
        if (index >= 0 && index < std::ssize(activeObject) && activeObject[index])
            activeObject[index]->SetActive(active);
    }
};

} // namespace brigade
