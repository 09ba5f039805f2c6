/*
 * Runs a panel on which stages and computer chefs are picked, then played as a single local game
 * or handed over as a test plan. Each of the two kinds has a Choice: itemList holds the rows now
 * listed, selectedList the chips of what is picked. The chips are the lasting record, since the
 * mode filter rebuilds the stage rows. Toggling a row adds or removes its chip, and removing a
 * chip turns its row off. Clear stores the picked ids when they have changed, and Start restores
 * them.
 */
#include "devtools/harness/GameTestMain.h"

#include "battle/engine/room/GameRoom.h"
#include "battle/types/FightModeNames.h"
#include "client/config/IniValues.h"
#include "client/config/VersionManager.h"
#include "client/net/SendMsg.h"
#include "client/states/GameStateManager.h"
#include "config/DataManager.h"
#include "devtools/harness/GameTestManager.h"
#include "framework/io/PlayerprefsManager.h"
#include "frontend/settings/LocalizationManager.h"
#include "platform/input/Input.h"
#include "platform/scene/EngineRandom.h"
#include "platform/ui/Label.h"
#include "platform/ui/controls/Dropdown.h"
#include "platform/ui/controls/Toggle.h"
#include "telemetry/DataStatManager.h"

#include <algorithm>
#include <fmt/core.h>
#include <optional>
#include <sstream>

#include "battleinfo.pb.h"
#include "robot_behavior_config.pb.h"

namespace brigade
{

namespace
{

/// Holds the stages and the computer chefs, such as "1001;1002;#3;7;".
constexpr const char* SelectionKey = "HISTORY_SELETCT_KEY";

/// Nothing when an entry is no number.
std::optional<std::vector<int>> ParseStoredIds(const std::string& text)
{
    std::vector<int> ids;
    std::istringstream entries(text);
    // "1001;1002;" yields two entries, as getline gives none after the final separator. Empty
    // entries are skipped, while one other entry that is no number discards the whole text.
    for (std::string entry; std::getline(entries, entry, ';');)
    {
        if (const std::optional<int> id = IniValues::PlainInt(entry))
            ids.push_back(*id);
        else if (!entry.empty())
            return std::nullopt;
    }
    return ids;
}

std::string FormatStoredIds(const std::vector<int>& ids)
{
    std::string text;
    for (const int id : ids)
        text += std::to_string(id) + ";";
    return text;
}

} // namespace

std::vector<int> GameTestMain::Choice::SelectedIds() const
{
    std::vector<int> ids;
    // Keeps the order of the chips, which matters because the last stage is the one StartGame
    // plays.
    for (const SelectItem* chip : selectedList)
        ids.push_back(chip->ID);
    return ids;
}

bool GameTestMain::Choice::CheckSelectedId(int id) const
{
    return std::ranges::count(selectedList, id, &SelectItem::ID) > 0;
}

bool GameTestMain::Choice::RemoveChip(int id)
{
    // The result tells the caller whether the id was selected at all, and so whether anything
    // changed.
    const auto chip = std::ranges::find(selectedList, id, &SelectItem::ID);
    if (chip == selectedList.end())
        return false;
    (*chip)->Close();
    selectedList.erase(chip);
    return true;
}

void GameTestMain::Choice::ClearItem()
{
    // The list is emptied before the rows close, so nothing that runs meanwhile finds a closing
    // row in it.
    for (StageItem* row : std::exchange(itemList, {}))
        row->Close();
}

void GameTestMain::Choice::SelectAll(bool isOn)
{
    // Reaches only the listed rows; stages hidden by the mode filter keep their state.
    for (StageItem* row : itemList)
        row->SetToggleValue(isOn);
}

GameTestMain& GameTestMain::CreateInstance(Transform& container)
{
    return Instantiate<GameTestMain>(10000602, container);
}

void GameTestMain::Start()
{
    // The order counts: the chips need the roots found here, and the rows built below look at the
    // restored chips to decide whether they start checked.
    FindControls(mScenes, "Scene");
    FindControls(mRobots, "AI");
    RestoreSelection();
    OnFightModeDropdownChanged(0);
    OnShowAiList();
    Control<Label>("TestTipsTxt").text = "请选择";

    // An option's index is its FightMode.
    Dropdown& fightMode = Control<Dropdown>("FightModeDropdown");
    std::vector<std::string> options(FightModeNames.begin(), FightModeNames.end());
    // Index 0 stands for no filter, matching the test for 0 in OnFightModeDropdownChanged.
    options.front() = "All";
    fightMode.SetOptions(std::move(options));
    fightMode.onValueChanged.AddListener([this](int mode) { OnFightModeDropdownChanged(mode); }, this);

    Control<Toggle>("TogSingleMode").onValueChanged.AddListener([this](bool on) { mSelectedSingleMode = on; }, this);
    OnClick("BtnRandomScene", [this] { OnRandomScene(); });
    OnClick("StartGame", [this] { StartGame(); });
    OnClick("StartTest", [this] { StartTest(); });
    OnClick("GetTestStat", &GetTestStat);
}

void GameTestMain::Update()
{
    // Sampled every frame, so that a row's handler can tell whether a click came with shift held.
    mPressLeftShift = Input::GetKey(Key::LeftShift);
}

void GameTestMain::FindControls(Choice& choice, const std::string& prefix)
{
    // The prefix "Scene" leads to "SceneListRoot", "SceneSelectRoot" and "SceneSelectAll".
    choice.listRoot = Control<Transform>(prefix + "ListRoot").Find("Content");
    choice.selectRoot = Control<Transform>(prefix + "SelectRoot").Find("Content");
    choice.selectAll = &Control<Toggle>(prefix + "SelectAll");
    // The listener holds a reference to the choice, so only a choice that lives as long as the
    // panel, such as a member, may be passed in.
    choice.selectAll->onValueChanged.AddListener([&choice](bool isOn) { choice.SelectAll(isOn); }, this);
}

void GameTestMain::RestoreSelection()
{
    const std::string stored = PlayerprefsManager::GetString(SelectionKey, "");
    // In "1001;1002;#3;7;" the mark is at 10, so the stages are the first ten characters and the
    // chefs are "3;7;". Without a mark the whole text is taken as stages.
    const size_t bar = stored.find('#');
    const auto stageIds = ParseStoredIds(stored.substr(0, bar));
    const auto robotIds = ParseStoredIds(bar == std::string::npos ? "" : stored.substr(bar + 1));
    // One unreadable half drops both, and the panel starts with nothing selected.
    if (!stageIds || !robotIds)
        return;

    // The tables may have changed since it was stored.
    DataManager& tables = *DataManager::Instance();
    // Adding chips directly leaves mSelectedChanged false, so ids skipped here stay in storage
    // until the selection is next changed.
    for (const int id : *stageIds)
        if (tables.Has<RES::PB_BattleInfo>(id))
            AddChip(id, StageType);
    for (const int id : *robotIds)
        if (tables.Has<RES::PB_Robot>(id))
            AddChip(id, RobotType);
}

void GameTestMain::Clear()
{
    // Resetting the flag while testing it makes a repeated call write nothing.
    if (std::exchange(mSelectedChanged, false))
        PlayerprefsManager::SetString(SelectionKey, FormatStoredIds(mScenes.SelectedIds()) + "#" +
                                                        FormatStoredIds(mRobots.SelectedIds()));
}

void GameTestMain::Close()
{
    // The ids are read from the chips, so they are stored before the panel closes.
    Clear();
    HarnessPanel::Close();
}

void GameTestMain::StartGame()
{
    if (mScenes.selectedList.empty())
        return;
    // Plays the last selected stage, the same one that SetTargetSelecte shows as the target.
    GameRoom::Instance()->InitStandAloneRoom(mScenes.selectedList.back()->ID, mSelectedSingleMode);
    GameStateManager::Instance()->ChangeState2GamePlay(LockStepMode::Local);
    DataStatManager::Instance()->LogAppEventChangeState2GamePlay("GameTestMain", "StartGame");
}

void GameTestMain::StartTest()
{
    // A reference to the label's own text, so each assignment below shows on the panel.
    std::string& tip = Control<Label>("TestTipsTxt").text;
    if (mScenes.selectedList.empty())
        tip = "选择场景";
    else if (mRobots.selectedList.empty())
        tip = "选择AI";
    else
    {
        tip = "开始测试";
        GameTestManager::Instance->OnStartTestGame(GameTestMainVo::Plan(mScenes.SelectedIds(), mRobots.SelectedIds()));
    }
}

void GameTestMain::GetTestStat()
{
    SendMsg::GetBattleCheckStatReq(VersionManager::GetResVersion());
}

void GameTestMain::AddRow(int id, std::string text, int itemType)
{
    Choice& choice = ChoiceOf(itemType);
    StageItem& row = StageItem::CreateInstance(*choice.listRoot);
    // The row gets its state before InitData gives it the handler, so building a list does not
    // count as a choice by the user.
    row.SetChanged(choice.CheckSelectedId(id));
    row.SetToggleValue(choice.CheckSelectedId(id));
    row.InitData(id, std::move(text), itemType, std::bind_front(&GameTestMain::OnSelectedItemHandle, this));
    choice.itemList.push_back(&row);
}

void GameTestMain::AddChip(int id, int itemType)
{
    Choice& choice = ChoiceOf(itemType);
    SelectItem& chip = SelectItem::CreateInstance(*choice.selectRoot);
    chip.InitData(id, itemType, std::bind_front(&GameTestMain::OnRemoveSelectedItem, this));
    choice.selectedList.push_back(&chip);
}

void GameTestMain::OnFightModeDropdownChanged(int fightMode)
{
    // Only the rows go; chips of stages that the new filter hides stay selected.
    mScenes.ClearItem();
    for (const RES::PB_BattleInfo& stage : DataManager::Instance()->GetIntALL<RES::PB_BattleInfo>())
        if (fightMode == 0 || stage.battle_mode() == fightMode)
            AddRow(stage.id(), fmt::format("{0}: {1}", stage.id(), LocalizationManager::GetString(stage.stage_name())),
                   StageType);
    SetTargetSelecte();
}

void GameTestMain::OnShowAiList()
{
    mRobots.ClearItem();
    for (const RES::PB_Robot& robot : DataManager::Instance()->GetIntALL<RES::PB_Robot>())
        AddRow(robot.id_key(),
               fmt::format("{0} : {1}", robot.id_key(), LocalizationManager::GetString(robot.nickname(), true)),
               RobotType);
    SetTargetSelecte();
}

void GameTestMain::OnSelectedItemHandle(StageItem& row, bool isOn, int itemType)
{
    Choice& choice = ChoiceOf(itemType);
    if (!isOn)
        choice.RemoveChip(row.ID);
    else
    {
        // An id that already has a chip gets no second one.
        if (!choice.CheckSelectedId(row.ID))
        {
            // Must run before lastSelectItem moves on, since the range starts at the previous row.
            // The rows between also get their chips first, which leaves the clicked row last and,
            // for stages, the target.
            OnBatchSelect(row);
            AddChip(row.ID, itemType);
        }
        lastSelectItem = row;
    }
    SetTargetSelecte();
    mSelectedChanged = true;
}

/// With shift held, turns on the rows between this one and the last.
void GameTestMain::OnBatchSelect(const StageItem& row)
{
    // A range needs shift, an earlier row that still exists, and two different rows of the same
    // kind.
    if (!mPressLeftShift || !lastSelectItem || lastSelectItem.Get() == &row || lastSelectItem->ItemType != row.ItemType)
        return;
    mPressLeftShift = false; // or each of them would begin a range of its own

    const std::vector<StageItem*>& rows = ChoiceOf(row.ItemType).itemList;
    // Sorting the two positions lets the range run either way. With the last row at 5 and this one
    // at 2, the loop turns on 3 and 4; both ends are left to their own clicks.
    const auto [first, last] =
        std::minmax({std::ranges::find(rows, &row), std::ranges::find(rows, lastSelectItem.Get())});
    std::for_each(first + 1, last, [](StageItem* between) { between->SetToggleValue(true); });
}

void GameTestMain::OnRemoveSelectedItem(int id, int itemType)
{
    Choice& choice = ChoiceOf(itemType);
    // When the row is listed, turning it off already removes the chip through
    // OnSelectedItemHandle, and the call below then finds nothing.
    if (const auto row = std::ranges::find(choice.itemList, id, &StageItem::ID); row != choice.itemList.end())
        (*row)->SetToggleValue(false);

    // The filter may hide its row.
    if (choice.RemoveChip(id))
        mSelectedChanged = true;
    SetTargetSelecte();
}

void GameTestMain::OnRandomScene()
{
    std::vector<SelectItem*>& chips = mScenes.selectedList;
    const int count = static_cast<int>(chips.size());
    // Swaps each chip with a randomly picked one; an empty list never asks for a random index.
    for (SelectItem*& chip : chips)
        std::swap(chip, chips[EngineRandom::Range(0, count - 1)]);
    // Moving each chip to the end in turn makes the order on screen follow the list.
    for (SelectItem* chip : chips)
        chip->GetTransform().SetAsLastSibling();
    // The shuffle may have put another stage last, so the target shown is refreshed.
    SetTargetSelecte();
    mSelectedChanged = true;
}

void GameTestMain::SetTargetSelecte()
{
    Control<Label>("GameTipsTxt").text =
        mScenes.selectedList.empty() ? "请选择目标" : "目标ID：" + std::to_string(mScenes.selectedList.back()->ID);
    // Set without notifying, or the listener would pass the value on to every row: turning one row
    // off would turn off the rest. The check for an empty list is needed because all_of is true
    // for no elements.
    for (const Choice* choice : {&mScenes, &mRobots})
        choice->selectAll->SetIsOnWithoutNotify(!choice->itemList.empty() &&
                                                std::ranges::all_of(choice->itemList, &StageItem::IsOn));
}

} // namespace brigade
