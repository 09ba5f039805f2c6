/*
 * Builds a toggle row that keeps its id and item type, repaints itself on a change and then
 * reports the new state to the stored callback, along with the row itself.
 */
#include "devtools/harness/StageItem.h"

#include "platform/ui/Image.h"
#include "platform/ui/Label.h"
#include "platform/ui/controls/Toggle.h"

namespace brigade
{

StageItem& StageItem::CreateInstance(Transform& container)
{
    return Instantiate<StageItem>(10000606, container);
}

void StageItem::InitData(int id, std::string text, int itemType, Callback callback)
{
    ID = id;
    ItemType = itemType;
    mSelectedCallback = std::move(callback);
    Object().SetName("Row" + std::to_string(id));
    Control<Label>("ItemDesc").text = std::move(text);
    // Wired last, so the callback and the label are in place before a change can arrive.
    Control<Toggle>("Toggle").onValueChanged.AddListener([this](bool isOn) { OnValueChanged(isOn); }, this);
}

bool StageItem::IsOn() const
{
    return Control<Toggle>("Toggle").IsOn();
}

void StageItem::SetToggleValue(bool isOn)
{
    Control<Toggle>("Toggle").SetIsOn(isOn);
}

void StageItem::SetChanged(bool isOn)
{
    // An on row gets 0.7 in each colour channel, an off row 1; alpha stays 1.
    const float brightness = isOn ? 0.7f : 1;
    Control<Image>("Toggle").color = {brightness, brightness, brightness, 1};
    Control<Transform>("Checkmark").Object().SetActive(isOn);
}

void StageItem::OnValueChanged(bool isOn)
{
    SetChanged(isOn);
    if (mSelectedCallback)
        mSelectedCallback(*this, isOn, ItemType);
}

} // namespace brigade
