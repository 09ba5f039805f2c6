#pragma once

#include "platform/scene/SceneObject.h"
#include "platform/scene/Transform.h"

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace brigade
{

class Button;
class Image;
class Label;
class RichLabel;
class Toggle;
class ToggleGroup;

/// Base of the client's own screens and items: finds their children by path and fills them in. A setter does nothing
/// when its child or component is missing.
class BaseUI : public Component
{
public:
    /// The component of a child; a missing child is logged.
    template <class T>
    T* GetUIComponent(std::string_view name)
    {
        const Transform* const child = FindOrLog(name);
        return child ? child->GetComponent<T>() : nullptr;
    }

    /// Adds a click listener; a title goes to the button's child "Text".
    void SetButton(std::string_view name, std::function<void()> action, const std::string& title = {});
    void SetButton(Button* btn, std::function<void()> action, const std::string& title = {});

    /// With `key`, the text is looked up in the current language.
    void SetText(std::string_view name, const std::string& text, bool key);
    void SetText(RichLabel* txt, const std::string& text, bool key);
    void SetSystemText(std::string_view name, const std::string& text, bool key);
    void SetSystemText(Label* txt, const std::string& text, bool key);

    // Colours are hexadecimal: "RRGGBB" or "RRGGBBAA".
    void SetTextColor(std::string_view name, std::string_view color);
    void SetTextColor(RichLabel* txt, std::string_view color);
    void SetSystemTextColor(std::string_view name, std::string_view color);
    void SetSystemTextColor(Label* txt, std::string_view color);
    Image* SetColor(std::string_view name, std::string_view color);
    Image* SetColor(Image* img, std::string_view color);

    Image* SetImage(std::string_view name, int iconId);
    Image* SetImage(Image* img, int resId);

    Toggle* SetToggle(std::string_view name, std::function<void(bool)> action);
    Toggle* SetToggle(Toggle* toggle, std::function<void(bool)> action);

    /// Listens to one toggle of a group and then sets it, so the listener hears of that change.
    ToggleGroup* SetToggle(std::string_view toggleGroupName, std::string_view toggleName,
                           std::function<void(bool)> action, bool isOn);
    ToggleGroup* SetToggleGroup(ToggleGroup* group, std::string_view toggleName, std::function<void(bool)> action,
                                bool isOn);

    void SetActive(std::string_view name, bool active);
    void SetActive(SceneObject* go, bool show);

    /// The child at a relative path; null when there is none.
    virtual Transform* Find(std::string_view name) = 0;

protected:
    virtual void StartBase() = 0;
    virtual void StartEx() = 0;
    virtual void OnDestroyBase() = 0;
    virtual void OnDestroyEx() = 0;

    void Start() final;
    void OnDestroy() final;

    /// Empties every event that was listened to, of other code's listeners too.
    void ClearEvents();

    /// The child "ROOT", or else the own node.
    Transform& FindRoot() const;

private:
    Transform* FindOrLog(std::string_view name);

    std::vector<Handle<Button>> mButtons;
    std::vector<Handle<Toggle>> mToggles;
};

} // namespace brigade
