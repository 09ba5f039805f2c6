#pragma once

#include "devtools/harness/SelectItem.h"
#include "devtools/harness/StageItem.h"

#include <string>
#include <vector>

namespace brigade
{

class Toggle;

/// The local test panel: choose stages and computer chefs, then play one battle or queue a batch. The selection is
/// kept on the device.
class GameTestMain : public HarnessPanel
{
public:
    static GameTestMain& CreateInstance(Transform& container);

    /// Plays the stage that was selected last.
    void StartGame();

    /// Has the selected computer chefs play every selected stage.
    void StartTest();

    /// Asks the game server for this version's desync statistics; the answer goes to the log.
    static void GetTestStat();

    /// Saves the selection, if it has changed.
    void Clear();
    void Close() override;

protected:
    void Start() override;
    void Update() override;
    void OnDestroy() override { Clear(); }

private:
    static constexpr int StageType = 1;
    static constexpr int RobotType = 2;

    /// The stages or the computer chefs.
    struct Choice
    {
        Transform* listRoot = nullptr;
        Transform* selectRoot = nullptr;
        Toggle* selectAll = nullptr;
        std::vector<StageItem*> itemList;      ///< the rows that show
        std::vector<SelectItem*> selectedList; ///< the chips, in the order of selection

        std::vector<int> SelectedIds() const;
        bool CheckSelectedId(int id) const;
        bool RemoveChip(int id);
        void ClearItem();
        void SelectAll(bool isOn);
    };

    Choice& ChoiceOf(int itemType) { return itemType == StageType ? mScenes : mRobots; }
    void FindControls(Choice& choice, const std::string& prefix);
    void RestoreSelection();
    void AddRow(int id, std::string text, int itemType);
    void AddChip(int id, int itemType);

    void OnFightModeDropdownChanged(int fightMode);
    void OnShowAiList();
    void OnSelectedItemHandle(StageItem& row, bool isOn, int itemType);
    void OnBatchSelect(const StageItem& row);
    void OnRemoveSelectedItem(int id, int itemType);
    void OnRandomScene();

    /// Brings the target's text and the select-all toggles up to date.
    void SetTargetSelecte();

    Choice mScenes;
    Choice mRobots;
    Handle<StageItem> lastSelectItem; ///< the row that was turned on last
    bool mSelectedChanged = false;
    bool mSelectedSingleMode = false;
    bool mPressLeftShift = false;
};

} // namespace brigade
