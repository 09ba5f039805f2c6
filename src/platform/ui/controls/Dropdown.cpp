/*
 * Lets the player choose one of several texts from a list that is filled on opening and emptied on
 * closing. Open copies the inactive template once per option, and a click on a copy closes the
 * list and passes its index to SetValue. Close also runs on Escape, on loss of focus, on disabling
 * and before the options change, so the items match mOptions while the list is open.
 */
#include "platform/ui/controls/Dropdown.h"

#include "platform/scene/Blueprint.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/Label.h"
#include "platform/ui/controls/Button.h"

#include <algorithm>
#include <utility>

namespace brigade
{

void Dropdown::Describe(Fields& fields)
{
    Selectable::Describe(fields);
    fields("options", mOptions);
    fields("value", mValue);
}

void Dropdown::Awake()
{
    Selectable::Awake();
    mList = FindBelow("List");
    mTemplate = FindBelow("Item");
    if (mTemplate)
        mTemplate->SetActive(false);
    if (mList && !mList->GetComponent<Canvas>())
    {
        constexpr int InFrontOfAll = 30000;
        mList->AddComponent<Canvas>().sortingOrder = InFrontOfAll;
    }
    // Handing over its own options hides the list, brings the described value into range and fills
    // the label.
    SetOptions(mOptions);
}

void Dropdown::OnDisable()
{
    Selectable::OnDisable();
    Close();
}

void Dropdown::SetOptions(std::vector<std::string> options)
{
    Close();
    mOptions = std::move(options);
    SetValue(mValue);
}

void Dropdown::SetValue(int value)
{
    // With three options 7 becomes 2; with none the inner result is -1 and the outer bound makes
    // it 0.
    value = std::max(0, std::min(value, static_cast<int>(mOptions.size()) - 1));
    if (auto* const label = FindBelow<Label>("Label"))
        label->text = mOptions.empty() ? "" : mOptions[value];
    if (std::exchange(mValue, value) != value)
        onValueChanged.Invoke(value);
}

void Dropdown::Open()
{
    if (IsOpen() || !mList || !mTemplate)
        return;
    EventSystem::SetFocus(&Object());
    for (int i = 0; i < std::ssize(mOptions); ++i)
        AddItem(i);
    mList->SetActive(true);
}

void Dropdown::AddItem(int index)
{
    SceneObject& item = Blueprint::Of(*mTemplate)->Instantiate(mTemplate->GetTransform().Parent());
    mItems.push_back(item);
    item.SetName("Item " + std::to_string(index));
    item.SetActive(true);
    if (const auto labels = item.GetComponentsInChildren<Label>(true); !labels.empty())
        labels.front()->text = mOptions[index];

    auto* const button = item.GetComponent<Button>();
    (button ? *button : item.AddComponent<Button>())
        .onClick.AddListener(
            [this, index]
            {
                // Closing first lets listeners of onValueChanged find the list closed.
                Close();
                SetValue(index);
            },
            this);
}

void Dropdown::Close()
{
    // mItems is emptied before the first Destroy, so a nested Close finds no items.
    for (const Handle<SceneObject>& item : std::exchange(mItems, {}))
        if (item)
            item->Destroy();
    if (mList)
        mList->SetActive(false);
}

void Dropdown::OnPointerClick(const PointerEvent& event)
{
    if (IsOpen())
        Close();
    else if (Accepts(event))
        Open();
}

void Dropdown::OnKey(const InputEvent& event)
{
    if (event.key == Key::Escape)
        Close();
}

} // namespace brigade
