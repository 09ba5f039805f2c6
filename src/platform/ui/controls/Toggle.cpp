/*
 * Keeps a switch, its two child objects and the other toggles of its group in step. A toggle that
 * goes on calls SetIsOn(false) on the others; this goes no further, because the group is looked up
 * only for one that goes on.
 */
#include "platform/ui/controls/Toggle.h"

#include "platform/ui/controls/ToggleGroup.h"

namespace brigade
{
namespace
{

/// A panel may be set up before it is shown, so the group need not be active.
const ToggleGroup* GroupOf(const Toggle& toggle)
{
    // The nearest enabled group counts, so a group within another has its toggles to itself.
    for (const Transform* above = toggle.GetTransform().Parent(); above; above = above->Parent())
        if (const auto* const group = above->GetComponent<ToggleGroup>(); group && group->Enabled())
            return group;
    return nullptr;
}

} // namespace

void Toggle::Describe(Fields& fields)
{
    Selectable::Describe(fields);
    fields("isOn", mIsOn);
}

void Toggle::Awake()
{
    Selectable::Awake();
    Show();
}

void Toggle::SetIsOn(bool isOn)
{
    if (isOn == mIsOn)
        return;
    // Set before the others go off, so their listeners already find this one on.
    SetIsOnWithoutNotify(isOn);
    if (const ToggleGroup* const group = isOn ? GroupOf(*this) : nullptr)
        for (Toggle* const other : group->Object().GetComponentsInChildren<Toggle>(true))
            if (other != this && GroupOf(*other) == group)
                other->SetIsOn(false);
    onValueChanged.Invoke(isOn);
}

void Toggle::SetIsOnWithoutNotify(bool isOn)
{
    mIsOn = isOn;
    Show();
}

void Toggle::OnPointerClick(const PointerEvent& event)
{
    const ToggleGroup* const group = GroupOf(*this);
    // In a group, a click on the toggle that is on does nothing unless allowSwitchOff is set.
    // SetIsOn(false) from code does not ask the group.
    if (Accepts(event) && (!mIsOn || !group || group->allowSwitchOff))
        SetIsOn(!mIsOn);
}

void Toggle::Show()
{
    if (SceneObject* const on = FindBelow("On"))
        on->SetActive(mIsOn);
    if (SceneObject* const off = FindBelow("Off"))
        off->SetActive(!mIsOn);
}

} // namespace brigade
