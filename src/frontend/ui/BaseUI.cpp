/*
 * Turns a child's name into a component and passes it to the overload that works on the component
 * itself, which changes it directly or through LuaUtils. Names go through the virtual Find, so a
 * derived class decides where to search. Buttons and toggles that get a listener are also
 * remembered in mButtons and mToggles, and ClearEvents empties their events from those lists when
 * the component is destroyed.
 */
#include "frontend/ui/BaseUI.h"

#include "core/Debugger.h"
#include "frontend/settings/LocalizationManager.h"
#include "frontend/ui/LuaUtils.h"
#include "platform/ui/Image.h"
#include "platform/ui/Label.h"
#include "platform/ui/controls/Button.h"
#include "platform/ui/controls/Toggle.h"
#include "platform/ui/controls/ToggleGroup.h"

namespace brigade
{

// The base hook comes first because StartEx may depend on it: in a BaseView it collects the
// stages, which Find then searches.
void BaseUI::Start()
{
    StartBase();
    StartEx();
}

// Events are cleared last, so a listener that one of the two hooks still adds through SetButton or
// SetToggle is removed too.
void BaseUI::OnDestroy()
{
    OnDestroyBase();
    OnDestroyEx();
    ClearEvents();
}

void BaseUI::ClearEvents()
{
    // The exchange leaves the member list empty before the loop starts, so a second call finds
    // nothing to do. The check skips buttons that were destroyed in the meantime.
    for (const auto& button : std::exchange(mButtons, {}))
        if (button)
            button->onClick.RemoveAllListeners();
    for (const auto& toggle : std::exchange(mToggles, {}))
        if (toggle)
            toggle->onValueChanged.RemoveAllListeners();
}

// Searches anew on each call; BaseItem keeps the result in a handle of its own.
Transform& BaseUI::FindRoot() const
{
    Transform* const root = GetTransform().Find("ROOT");
    return root ? *root : GetTransform();
}

Transform* BaseUI::FindOrLog(std::string_view name)
{
    Transform* const child = Find(name);
    // Every view looks for a close button, which it need not have.
    if (!child && name != "_btn_close")
        Debugger::LogError("找不到组件：{0}", name);
    return child;
}

void BaseUI::SetButton(std::string_view name, std::function<void()> action, const std::string& title)
{
    SetButton(GetUIComponent<Button>(name), std::move(action), title);
}

// Adds to the button's listeners and does not replace them, so repeated calls accumulate actions.
// An empty title leaves the label alone, and any other is written as it stands, without a language
// lookup.
void BaseUI::SetButton(Button* btn, std::function<void()> action, const std::string& title)
{
    if (!btn)
        return;
    btn->onClick.AddListener(std::move(action), this);
    mButtons.push_back(btn);
    if (title.empty())
        return;

    // A component goes by the name of its object.
    const Transform* const child = btn->GetTransform().Find("Text");
    if (!child)
        Debugger::LogError("NOT FIND: {0} /// {1} Text1111", Object().Name(), Object().Name());
    else if (RichLabel* const label = child->GetComponent<RichLabel>())
        label->text = title;
    else
        Debugger::LogError("NOT FIND: {0} /// {1} Text2222", Object().Name(), Object().Name());
}

void BaseUI::SetText(std::string_view name, const std::string& text, bool key)
{
    SetText(GetUIComponent<RichLabel>(name), text, key);
}

void BaseUI::SetText(RichLabel* txt, const std::string& text, bool key)
{
    LuaUtils::SetText(txt, text, key);
}

void BaseUI::SetSystemText(std::string_view name, const std::string& text, bool key)
{
    SetSystemText(GetUIComponent<Label>(name), text, key);
}

// Writes to the label directly, hence its own null check. With `key`, "Login_ForcedUpdate" becomes
// the text stored under that name; without it, those very characters appear.
void BaseUI::SetSystemText(Label* txt, const std::string& text, bool key)
{
    if (txt)
        txt->text = key ? LocalizationManager::GetString(text) : text;
}

void BaseUI::SetTextColor(std::string_view name, std::string_view color)
{
    SetTextColor(GetUIComponent<RichLabel>(name), color);
}

void BaseUI::SetTextColor(RichLabel* txt, std::string_view color)
{
    LuaUtils::SetColor(txt, color);
}

void BaseUI::SetSystemTextColor(std::string_view name, std::string_view color)
{
    SetSystemTextColor(GetUIComponent<Label>(name), color);
}

void BaseUI::SetSystemTextColor(Label* txt, std::string_view color)
{
    LuaUtils::SetColor(txt, color);
}

Image* BaseUI::SetColor(std::string_view name, std::string_view color)
{
    return SetColor(GetUIComponent<Image>(name), color);
}

// Hands back the image it was given, so the result is null when the child or component was
// missing.
Image* BaseUI::SetColor(Image* img, std::string_view color)
{
    LuaUtils::SetColor(img, color);
    return img;
}

Image* BaseUI::SetImage(std::string_view name, int iconId)
{
    return SetImage(GetUIComponent<Image>(name), iconId);
}

Image* BaseUI::SetImage(Image* img, int resId)
{
    LuaUtils::SetSpriteAtlasInfo(img, resId);
    return img;
}

Toggle* BaseUI::SetToggle(std::string_view name, std::function<void(bool)> action)
{
    return SetToggle(GetUIComponent<Toggle>(name), std::move(action));
}

Toggle* BaseUI::SetToggle(Toggle* toggle, std::function<void(bool)> action)
{
    if (!toggle)
        return nullptr;
    toggle->onValueChanged.AddListener(std::move(action), this);
    mToggles.push_back(toggle);
    return toggle;
}

ToggleGroup* BaseUI::SetToggle(std::string_view toggleGroupName, std::string_view toggleName,
                               std::function<void(bool)> action, bool isOn)
{
    return SetToggleGroup(GetUIComponent<ToggleGroup>(toggleGroupName), toggleName, std::move(action), isOn);
}

// Returns the group even when the toggle was not found, so a result that is not null does not
// prove that the action was attached. The toggle is searched below the group and not through
// FindOrLog, so its absence is not logged.
ToggleGroup* BaseUI::SetToggleGroup(ToggleGroup* group, std::string_view toggleName, std::function<void(bool)> action,
                                    bool isOn)
{
    if (const Transform* const child = group ? group->GetTransform().Find(toggleName) : nullptr)
        if (Toggle* const toggle = SetToggle(child->GetComponent<Toggle>(), std::move(action)))
            toggle->SetIsOn(isOn);
    return group;
}

void BaseUI::SetActive(std::string_view name, bool active)
{
    LuaUtils::SetActive(FindOrLog(name), active);
}

void BaseUI::SetActive(SceneObject* go, bool show)
{
    LuaUtils::SetActive(go, show);
}

} // namespace brigade
