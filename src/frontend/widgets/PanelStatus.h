/*
 * Awake connects each button to its handler, and every handler ends in Toggle, which flips one
 * panel and may hide a rival. The data panel and the controls are rivals of each other; the
 * settings panel has none, so it can be open beside either.
 */
#pragma once

#include "framework/io/GFUtils.h"
#include "platform/scene/Fields.h"
#include "platform/ui/controls/Button.h"

namespace brigade
{

/// The button handlers of the status overlay. Its data panel and its controls never show together.
class PanelStatus : public Component
{
public:
    Handle<SceneObject> _dataPanel, _settingPanel, _controlClick;
    Handle<Button> settingButton, statusButton, controlButton; ///< they call the three handlers

    void OnSettingCLick() { Toggle(_settingPanel, nullptr); }
    void OnStatusClick() { Toggle(_dataPanel, _controlClick); }
    void OnControlClick() { Toggle(_controlClick, _dataPanel); }

protected:
    void Describe(Fields& fields) override
    {
        fields("_dataPanel", _dataPanel);
        fields("_settingPanel", _settingPanel);
        fields("_controlClick", _controlClick);
        fields("settingButton", settingButton);
        fields("statusButton", statusButton);
        fields("controlButton", controlButton);
    }

    void Awake() override
    {
        Connect(settingButton, &PanelStatus::OnSettingCLick);
        Connect(statusButton, &PanelStatus::OnStatusClick);
        Connect(controlButton, &PanelStatus::OnControlClick);
    }

private:
    // A button that is not set is skipped, and the others still work.
    void Connect(const Handle<Button>& button, void (PanelStatus::*handler)())
    {
        if (button)
            button->onClick.AddListener([this, handler] { (this->*handler)(); }, this);
    }

    // Without the panel itself nothing happens, and the rival keeps its state.
    static void Toggle(const Handle<SceneObject>& panel, const Handle<SceneObject>& rival)
    {
        if (!panel)
            return;
        // The rival is hidden only when the panel is about to open. Closing a panel does not bring
        // the rival back, so both can be hidden.
        if (!panel->ActiveSelf())
            GFUtils::SetActive(rival.Get(), false);
        panel->SetActive(!panel->ActiveSelf());
    }
};

} // namespace brigade
