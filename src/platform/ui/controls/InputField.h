#pragma once

#include "platform/scene/Signal.h"
#include "platform/ui/FocusHandler.h"
#include "platform/ui/Label.h"
#include "platform/ui/controls/Selectable.h"

#include <functional>
#include <string>
#include <string_view>

namespace brigade
{

/// One line of text that the player edits. The label "Text" below it shows that, tags and all, and "Placeholder" is
/// active while it is empty.
class InputField : public Selectable, public DragHandler, public FocusHandler
{
public:
    int characterLimit = 0; ///< in code points; 0 for none

    /// Gets the text so far and a character that was typed or pasted; false refuses it.
    std::function<bool(const std::string&, char32_t)> onValidateInput;

    Signal<const std::string&> onValueChanged;
    Signal<const std::string&> onSubmit;  ///< the player pressed return
    Signal<const std::string&> onEndEdit; ///< the field lost the focus, after onSubmit too

    const std::string& Text() const { return mText; }

    /// Takes any text, unchecked, and tells the listeners of a change.
    void SetText(std::string text);

    /// Takes the focus, with the caret at the end.
    void Activate();

    void OnPointerDown(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnKey(const InputEvent& event) override;
    void OnFocusLost() override;
    bool IsTyping() const override { return mIsEditing; }

protected:
    void Describe(Fields& fields) override;
    void Awake() override;
    void OnDisable() override;
    void LateUpdate() override;

private:
    void OnShortcut(Key key);
    void MoveCaret(std::size_t offset, bool extendsSelection);

    /// The offset of the code point before or behind the caret.
    std::size_t Before() const;
    std::size_t Behind() const;

    /// Types a text in place of the selection.
    void Replace(std::string_view typed);
    void Show();

    std::string mText;
    std::size_t mAnchor = 0, mCaret = 0;
    bool mIsEditing = false;
    double mBlinkStart = 0;
    Handle<Label> mLabel;
    Handle<SceneObject> mPlaceholder;
};

} // namespace brigade
