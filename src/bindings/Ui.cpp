/*
 * Exposes the user interface components to Lua: graphics, controls and layouts, each type naming
 * the base whose members it builds on. Plain members are bound as fields, and values that need
 * code to read or write them go through getters and setters. The events of controls take a path of
 * their own: reading one yields a small ControlEvent that pairs the control with its signal, and
 * each call on it first checks that the control still exists. Within each function a base is
 * registered ahead of the types derived from it.
 */
#include "bindings/Bindings.h"
#include "frontend/ui/LuaUtils.h"
#include "platform/render/Material.h"
#include "platform/render/Sprite.h"
#include "platform/script/ScriptType.h"
#include "platform/text/Font.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Image.h"
#include "platform/ui/RawImage.h"
#include "platform/ui/WorldLabel.h"
#include "platform/ui/controls/Button.h"
#include "platform/ui/controls/Dropdown.h"
#include "platform/ui/controls/InputField.h"
#include "platform/ui/controls/LoopScrollRect.h"
#include "platform/ui/controls/Slider.h"
#include "platform/ui/controls/Toggle.h"
#include "platform/ui/controls/ToggleGroup.h"
#include "platform/ui/layout/ContentSizeFitter.h"
#include "platform/ui/layout/GridLayoutGroup.h"
#include "platform/ui/layout/LayoutElement.h"
#include "platform/ui/layout/LinearLayoutGroup.h"

#include <stdexcept>

namespace brigade
{

namespace
{

/// An event of a control as scripts hold it: `button.onClick:AddListener(f)`. It may outlive the control.
template <class... Arguments>
struct ControlEvent
{
    // Tells whether the control still exists; the event itself does not use it for anything else.
    Handle<Component> control;
    // Points into the control, so it may be followed only while the handle above still yields the
    // control.
    Signal<Arguments...>* signal;

    // AddListener, RemoveListener and RemoveAllListeners all reach the signal through here. A call
    // on an event whose control is gone therefore ends in an exception before the dangling pointer
    // is followed.
    Signal<Arguments...>& Get() const
    {
        if (!control.GetUntilFreed())
            throw std::invalid_argument("the control is destroyed");
        return *signal;
    }

    // The returned id is what RemoveListener needs, so a script that wants to detach a single
    // listener has to keep it.
    int AddListener(std::function<void(Arguments...)> listener) const { return Get().AddListener(std::move(listener)); }
    void RemoveListener(int id) const { Get().RemoveListener(id); }
    void RemoveAllListeners() const { Get().RemoveAllListeners(); }
};

// Each argument list makes a distinct C++ type, which is why each is registered separately under
// its own script name. The word template in the chain is required because the type of the builder
// depends on Arguments.
template <class... Arguments>
void BindControlEvent(ScriptMachine& scripts, const char* name)
{
    using Event = ControlEvent<Arguments...>;
    ScriptType<Event>(scripts, name)
        .template Method<&Event::AddListener>("AddListener")
        .template Method<&Event::RemoveListener>("RemoveListener")
        .template Method<&Event::RemoveAllListeners>("RemoveAllListeners");
}

// The argument list is deduced from the signal, so callers need not spell it out. The signal must
// belong to the control passed with it, because the control's handle is the sole guard of the
// signal's lifetime.
template <class... Arguments>
ControlEvent<Arguments...> EventOf(Component& control, Signal<Arguments...>& signal)
{
    return {&control, &signal};
}

void BindGraphics(ScriptMachine& scripts)
{
    ScriptType<Canvas, Component>(scripts, "Canvas").Fields<&Canvas::sortingOrder, &Canvas::referenceResolution>();
    ScriptType<CanvasGroup, Component>(scripts, "CanvasGroup")
        .Fields<&CanvasGroup::alpha, &CanvasGroup::interactable, &CanvasGroup::blocksRaycasts>();

    ScriptType<Graphic, Component>(scripts, "Graphic")
        .Fields<&Graphic::color, &Graphic::raycastTarget, &Graphic::material>();
    // Reading takes the sprite member as it is, but assigning goes through LuaUtils::SetSprite,
    // which is why sprite is not listed among the fields.
    ScriptType<Image, Graphic>(scripts, "Image")
        .Property<[](const Image& image) { return image.sprite; }, &LuaUtils::SetSprite>("sprite")
        .Fields<&Image::preserveAspect, &Image::fillAmount, &Image::radius, &Image::border, &Image::borderColor>();
    ScriptType<RawImage, Graphic>(scripts, "RawImage").Fields<&RawImage::texture>();

    ScriptType<Font, Asset>(scripts, "Font");
    // The preferred sizes are asked of the label at each read, with axis 0 for the width and 1 for
    // the height. They have no setter.
    ScriptType<Label, Graphic>(scripts, "Label")
        .Fields<&Label::text, &Label::font, &Label::fontSize, &Label::lineSpacing, &Label::alignment, &Label::wraps,
                &Label::richText, &Label::autoSize, &Label::outline, &Label::outlineColor>()
        .Property<[](Label& label) { return label.PreferredSize(0); }>("preferredWidth")
        .Property<[](Label& label) { return label.PreferredSize(1); }>("preferredHeight");
    // RichLabel and WorldLabel add no members of their own here; scripts use them through what
    // Label and Graphic offer.
    ScriptType<RichLabel, Label>(scripts, "RichLabel");
    ScriptType<WorldLabel, RichLabel>(scripts, "WorldLabel");
}

void BindControls(ScriptMachine& scripts)
{
    // EventOf returns the ControlEvent that matches the signal's own argument list. A control
    // whose signal carries a list not named here would need a further line, or its event would
    // have no registered type.
    BindControlEvent<>(scripts, "ClickEvent");
    BindControlEvent<bool>(scripts, "ToggleEvent");
    BindControlEvent<float>(scripts, "SliderEvent");
    BindControlEvent<int>(scripts, "DropdownEvent");
    BindControlEvent<const std::string&>(scripts, "InputFieldEvent");
    BindControlEvent<Vector2>(scripts, "ScrollEvent");
    BindControlEvent<SceneObject*, int>(scripts, "FillItemEvent");

    ScriptType<Selectable, Component>(scripts, "Selectable").Fields<&Selectable::interactable>();
    // Every read of onClick builds a new ControlEvent, yet all of them lead to the same signal, so
    // a listener added through one can be removed through another by its id.
    ScriptType<Button, Selectable>(scripts, "Button")
        .Property<[](Button& c) { return EventOf(c, c.onClick); }>("onClick");
    ScriptType<Toggle, Selectable>(scripts, "Toggle")
        .Property<&Toggle::IsOn, &Toggle::SetIsOn>("isOn")
        .Property<[](Toggle& c) { return EventOf(c, c.onValueChanged); }>("onValueChanged");
    ScriptType<ToggleGroup, Component>(scripts, "ToggleGroup").Fields<&ToggleGroup::allowSwitchOff>();
    // The limits are plain members, so setting minValue or maxValue runs no setter, whereas a
    // write to value goes through SetValue.
    ScriptType<Slider, Selectable>(scripts, "Slider")
        .Fields<&Slider::minValue, &Slider::maxValue, &Slider::wholeNumbers>()
        .Property<&Slider::Value, &Slider::SetValue>("value")
        .Property<[](Slider& c) { return EventOf(c, c.onValueChanged); }>("onValueChanged");
    ScriptType<Dropdown, Selectable>(scripts, "Dropdown")
        .Property<&Dropdown::Options, &Dropdown::SetOptions>("options")
        .Property<&Dropdown::Value, &Dropdown::SetValue>("value")
        .Property<[](Dropdown& c) { return EventOf(c, c.onValueChanged); }>("onValueChanged");
    ScriptType<InputField, Selectable>(scripts, "InputField")
        .Fields<&InputField::characterLimit>()
        .Methods<&InputField::Activate>()
        .Property<&InputField::Text, &InputField::SetText>("text")
        .Property<[](InputField& c) { return EventOf(c, c.onValueChanged); }>("onValueChanged")
        .Property<[](InputField& c) { return EventOf(c, c.onSubmit); }>("onSubmit")
        .Property<[](InputField& c) { return EventOf(c, c.onEndEdit); }>("onEndEdit");
    ScriptType<ScrollRect, Component>(scripts, "ScrollRect")
        .Fields<&ScrollRect::horizontal, &ScrollRect::vertical>()
        .Methods<&ScrollRect::StopMovement>()
        .Property<&ScrollRect::Content>("content")
        .Property<&ScrollRect::NormalizedPosition, &ScrollRect::SetNormalizedPosition>("normalizedPosition")
        .Property<[](ScrollRect& c) { return EventOf(c, c.onValueChanged); }>("onValueChanged");
    // The scroll events and position come from ScrollRect; this type adds the cells, their count
    // and the event for filling an item.
    ScriptType<LoopScrollRect, ScrollRect>(scripts, "LoopScrollRect")
        .Methods<&LoopScrollRect::RefreshCells, &LoopScrollRect::ScrollToCell>()
        .Property<&LoopScrollRect::TotalCount, &LoopScrollRect::SetTotalCount>("totalCount")
        .Property<[](LoopScrollRect& c) { return EventOf(c, c.onFillItem); }>("onFillItem");
}

// These are all plain members, so an assignment from a script changes the value and calls no
// setter of the component.
void BindLayouts(ScriptMachine& scripts)
{
    ScriptType<LinearLayoutGroup, Component>(scripts, "LinearLayoutGroup").Fields<&LinearLayoutGroup::spacing>();
    ScriptType<GridLayoutGroup, Component>(scripts, "GridLayoutGroup")
        .Fields<&GridLayoutGroup::cellSize, &GridLayoutGroup::spacing, &GridLayoutGroup::columns>();
    ScriptType<LayoutElement, Component>(scripts, "LayoutElement")
        .Fields<&LayoutElement::ignoreLayout, &LayoutElement::flexible>();
    ScriptType<ContentSizeFitter, Component>(scripts, "ContentSizeFitter")
        .Fields<&ContentSizeFitter::horizontal, &ContentSizeFitter::vertical, &ContentSizeFitter::maxWidth>();
}

} // namespace

void BindUi(ScriptMachine& scripts)
{
    BindGraphics(scripts);
    BindControls(scripts);
    BindLayouts(scripts);
}

} // namespace brigade
