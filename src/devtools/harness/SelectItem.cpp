/*
 * Shows an id on a chip and, when its button is pressed, hands that id and the item type to the
 * stored callback; the chip does not remove itself.
 */
#include "devtools/harness/SelectItem.h"

#include "platform/ui/Label.h"

namespace brigade
{

SelectItem& SelectItem::CreateInstance(Transform& container)
{
    return Instantiate<SelectItem>(10000605, container);
}

void SelectItem::InitData(int id, int itemType, Callback callback)
{
    ID = id;
    mItemType = itemType;
    mRemoveCallback = std::move(callback);
    Object().SetName("Chip" + std::to_string(id));
    Control<Label>("ItemDesc").text = std::to_string(id);
    OnClick("Remove", [this] { OnClose(); });
}

void SelectItem::OnClose()
{
    if (mRemoveCallback)
        mRemoveCallback(ID, mItemType);
}

} // namespace brigade
