#pragma once

#include "platform/scene/Signal.h"
#include "platform/ui/FocusHandler.h"
#include "platform/ui/controls/Selectable.h"

#include <string>
#include <vector>

namespace brigade
{

/// A choice of one text among several. The label "Label" below it shows the one chosen. A click opens "List" in front
/// of everything, with a copy of "Item" and its first label for each option.
class Dropdown : public Selectable, public FocusHandler
{
public:
    Signal<int> onValueChanged;

    const std::vector<std::string>& Options() const { return mOptions; }
    void SetOptions(std::vector<std::string> options);

    /// The index of the option chosen; 0 when there is none.
    int Value() const { return mValue; }
    void SetValue(int value);

    bool IsOpen() const { return mList && mList->ActiveSelf(); }
    void Open();
    void Close();

    void OnPointerClick(const PointerEvent& event) override;
    void OnKey(const InputEvent& event) override;
    void OnFocusLost() override { Close(); }

protected:
    void Describe(Fields& fields) override;
    void Awake() override;
    void OnDisable() override;

private:
    void AddItem(int index);

    std::vector<std::string> mOptions;
    int mValue = 0;
    Handle<SceneObject> mList, mTemplate;
    std::vector<Handle<SceneObject>> mItems;
};

} // namespace brigade
