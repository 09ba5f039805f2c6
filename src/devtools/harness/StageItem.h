#pragma once

#include "devtools/harness/HarnessPanel.h"

#include <functional>
#include <string>

namespace brigade
{

/// A row of the local test panel: a stage or a computer chef, with a toggle.
class StageItem : public HarnessPanel
{
public:
    using Callback = std::function<void(StageItem& row, bool isOn, int itemType)>;

    int ID = 0;
    int ItemType = 0;

    static StageItem& CreateInstance(Transform& container);

    /// The callback hears of changes from now on.
    void InitData(int id, std::string text, int itemType, Callback callback);

    bool IsOn() const;

    /// As if it were clicked.
    void SetToggleValue(bool isOn);

    /// Only paints it.
    void SetChanged(bool isOn);

private:
    void OnValueChanged(bool isOn);

    Callback mSelectedCallback;
};

} // namespace brigade
