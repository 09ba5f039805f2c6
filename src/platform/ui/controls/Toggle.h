#pragma once

#include "platform/scene/Signal.h"
#include "platform/ui/controls/Selectable.h"

namespace brigade
{

/// A switch. The object "On" below it is active while it is on, and "Off" while it is not.
class Toggle : public Selectable
{
public:
    Signal<bool> onValueChanged;

    bool IsOn() const { return mIsOn; }

    /// Tells the listeners of a change, after the others of its ToggleGroup went off.
    void SetIsOn(bool isOn);

    /// Tells neither the listeners nor the group.
    void SetIsOnWithoutNotify(bool isOn);

    void OnPointerClick(const PointerEvent& event) override;

protected:
    void Describe(Fields& fields) override;
    void Awake() override;

private:
    void Show();

    bool mIsOn = false;
};

} // namespace brigade
