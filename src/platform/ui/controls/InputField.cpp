/*
 * Edits a line of text by pointer and keys and shows it in a label below. mAnchor and mCaret are
 * byte offsets into mText with the selection between them; when equal, they are just a caret.
 * Typing, pasting, cutting and deleting go through Replace, and caret moves through MoveCaret,
 * which also refreshes the label. Editing starts with a press or Activate and ends when focus is
 * lost or the component is disabled.
 */
#include "platform/ui/controls/InputField.h"

#include "core/Clock.h"
#include "platform/input/Clipboard.h"
#include "platform/text/Utf8.h"
#include "platform/ui/EventSystem.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace brigade
{

void InputField::Describe(Fields& fields)
{
    Selectable::Describe(fields);
    fields("text", mText);
    fields("characterLimit", characterLimit);
}

void InputField::Awake()
{
    Selectable::Awake();
    mLabel = FindBelow<Label>("Text");
    mPlaceholder = FindBelow("Placeholder");
    // The label finds offsets and carets in its first line alone, so the text must not wrap, and
    // tags must stay plain characters.
    if (mLabel)
        mLabel->wraps = mLabel->richText = false;
    Show();
}

void InputField::OnDisable()
{
    Selectable::OnDisable();
    mIsEditing = false;
}

void InputField::LateUpdate()
{
    Selectable::LateUpdate();
    Show();
}

void InputField::Show()
{
    if (mPlaceholder)
        mPlaceholder->SetActive(mText.empty());
    if (!mLabel)
        return;
    // Lit for the first half of each second since the caret last moved, so it shows at once after
    // a move.
    const bool isLit = std::fmod(Clock::UnscaledTime() - mBlinkStart, 1) < 0.5;
    mLabel->text = mText;
    // Even when idle the label gets a selection, at offset 0, which keeps it clipped and scrolls
    // it back to the start.
    mLabel->selection = mIsEditing ? Label::Selection{mAnchor, mCaret, isLit} : Label::Selection{};
}

void InputField::SetText(std::string text)
{
    if (text == mText)
        return;
    mText = std::move(text);
    MoveCaret(mText.size(), false);
    onValueChanged.Invoke(std::string(mText));
}

void InputField::Activate()
{
    EventSystem::SetFocus(&Object());
    mIsEditing = true;
    MoveCaret(mText.size(), false);
}

void InputField::OnPointerDown(const PointerEvent& event)
{
    if (!Accepts(event))
        return;
    mIsEditing = true;
    MoveCaret(mLabel ? mLabel->OffsetAt(event.position) : mText.size(), false);
}

void InputField::OnDrag(const PointerEvent& event)
{
    if (mIsEditing && mLabel)
        MoveCaret(mLabel->OffsetAt(event.position), true);
}

void InputField::OnFocusLost()
{
    // The flag is cleared before the call, so a listener finds the editing over and a second loss
    // of focus reports nothing.
    if (std::exchange(mIsEditing, false))
        onEndEdit.Invoke(std::string(mText));
}

void InputField::OnKey(const InputEvent& event)
{
    if (!mIsEditing || !IsInteractable())
        return;
    if (event.kind == InputEvent::Kind::Text)
        return Replace(event.text);
    if (event.withControl)
        return OnShortcut(event.key);

    // Without shift, an arrow key drops a selection and goes to its edge on that side instead of
    // moving one character.
    const bool collapses = mAnchor != mCaret && !event.withShift;
    switch (event.key)
    {
    case Key::LeftArrow:
        return MoveCaret(collapses ? std::min(mAnchor, mCaret) : Before(), event.withShift);
    case Key::RightArrow:
        return MoveCaret(collapses ? std::max(mAnchor, mCaret) : Behind(), event.withShift);
    case Key::Home:
        return MoveCaret(0, event.withShift);
    case Key::End:
        return MoveCaret(mText.size(), event.withShift);
    case Key::Backspace:
    case Key::Delete:
        // With nothing selected, the neighbouring character is selected first, so Replace has
        // something to remove.
        if (mAnchor == mCaret)
            mAnchor = event.key == Key::Delete ? Behind() : Before();
        return Replace("");
    case Key::Return:
    case Key::KeypadEnter:
        onSubmit.Invoke(std::string(mText));
        [[fallthrough]];
    case Key::Escape:
        return EventSystem::SetFocus(nullptr);
    default:
        return;
    }
}

void InputField::OnShortcut(Key key)
{
    const std::size_t begin = std::min(mAnchor, mCaret), end = std::max(mAnchor, mCaret);
    if ((key == Key::C || key == Key::X) && begin != end)
        Clipboard::Instance().SetText(mText.substr(begin, end - begin));

    if (key == Key::X)
        Replace("");
    else if (key == Key::V)
        Replace(Clipboard::Instance().Text());
    else if (key == Key::A)
    {
        mAnchor = 0;
        MoveCaret(mText.size(), true);
    }
}

void InputField::MoveCaret(std::size_t offset, bool extendsSelection)
{
    mCaret = std::min(offset, mText.size());
    if (!extendsSelection)
        mAnchor = mCaret;
    mBlinkStart = Clock::UnscaledTime();
    Show();
}

std::size_t InputField::Before() const
{
    std::size_t before = 0;
    // Characters differ in length, so it walks from the start: in "aé" with the caret at 3 it
    // passes 0 and 1 and returns 1.
    for (std::size_t offset = 0; offset < mCaret; Utf8::Next(mText, offset))
        before = offset;
    return before;
}

std::size_t InputField::Behind() const
{
    std::size_t offset = mCaret;
    if (offset < mText.size())
        Utf8::Next(mText, offset);
    return offset;
}

void InputField::Replace(std::string_view typed)
{
    std::string head = mText.substr(0, std::min(mAnchor, mCaret));
    const std::string tail = mText.substr(std::max(mAnchor, mCaret));
    int length = Utf8::Length(head) + Utf8::Length(tail);
    // With "bc" selected in "abcd" and a limit of 5, typing "wxyz" gives "awxyd". Refused
    // characters do not count towards the limit.
    for (std::size_t offset = 0; offset < typed.size() && (characterLimit <= 0 || length < characterLimit);)
    {
        const char32_t character = Utf8::Next(typed, offset);
        if (character < ' ' || (onValidateInput && !onValidateInput(head + tail, character)))
            continue;
        Utf8::Append(head, character);
        ++length;
    }

    const bool hasChanged = std::exchange(mText, head + tail) != head + tail;
    // Must follow the change of mText, whose new size bounds the caret.
    MoveCaret(head.size(), false);
    if (hasChanged)
        onValueChanged.Invoke(std::string(mText));
}

} // namespace brigade
