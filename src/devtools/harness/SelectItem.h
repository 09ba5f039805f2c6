#pragma once

#include "devtools/harness/HarnessPanel.h"

#include <functional>

namespace brigade
{

/// A chip of the local test panel's selection: an id, and a button that removes it.
class SelectItem : public HarnessPanel
{
public:
    using Callback = std::function<void(int id, int itemType)>;

    int ID = 0;

    static SelectItem& CreateInstance(Transform& container);

    void InitData(int id, int itemType, Callback callback);
    void OnClose();

private:
    int mItemType = 0;
    Callback mRemoveCallback;
};

} // namespace brigade
