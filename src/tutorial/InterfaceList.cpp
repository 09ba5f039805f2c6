/*
 * Builds at compile time the table that links names in stored charts to C++ functions. Entry makes
 * one row for a function, with its group, its bare name and a pointer to a wrapper.
 * CallWithWhatItTakes is that wrapper: it takes the step id, the time step and the chart
 * arguments, and passes on the ones that the function accepts. The wrapper's type decides whether
 * the row holds a condition or an action. InterfaceList then hands out the finished table, so data
 * flows one way and nothing here changes at run time.
 */
#include "core/TypeName.h"
#include "tutorial/TutorialCondition.h"
#include "tutorial/actions/TutorialAction.h"
#include "tutorial/chart/DemoFunctions.h"
#include "tutorial/chart/InterfaceTrans.h"

#include <type_traits>

namespace brigade
{

namespace
{

/// Calls a function with what it asks for.
template <auto Function>
auto CallWithWhatItTakes(const std::string& stepId, FP dt, const ChartArguments& args)
{
    // The forms are tried from the longest parameter list to the shortest, and the first one that
    // compiles is used. WaiteForSeconds takes the step id, dt and the arguments, so it matches at
    // once; TimeLeftLess takes the arguments alone and matches third; WaiteForClick takes nothing
    // and reaches the last. A function that fits none of them fails to compile there, so dt can be
    // had only together with the step id and the arguments. Discarded branches play no part in
    // deducing the return type, which therefore follows the chosen function; Entry depends on
    // that.
    if constexpr (requires { Function(stepId, dt, args); })
        return Function(stepId, dt, args);
    else if constexpr (requires { Function(stepId, args); })
        return Function(stepId, args);
    else if constexpr (requires { Function(args); })
        return Function(args);
    else
        return Function();
}

/// Registers a function under its own name: as a condition when it answers, else as an action.
template <class Group, auto Function>
constexpr CommonInterface Entry()
{
    // The chart name is derived from the C++ name, so renaming a function also changes the name
    // that stored charts must use, and moving it to another class changes its group. Everything up
    // to the last colon is cut off: in "TutorialCondition::HasOrder" that colon is at index 18,
    // and the text from index 19 on is "HasOrder". If there were no colon, rfind would give npos,
    // and npos + 1 wraps to 0, which keeps the whole name.
    constexpr std::string_view name = MemberName<Function>();
    CommonInterface entry{Group::Name, name.substr(name.rfind(':') + 1)};
    if constexpr (std::is_convertible_v<decltype(&CallWithWhatItTakes<Function>), GraphCondition>)
        entry.condition = &CallWithWhatItTakes<Function>;
    else
        entry.action = [](const std::string& stepId, const ChartArguments& args)
        { CallWithWhatItTakes<Function>(stepId, 0, args); };
    // Just one of the two pointers has been assigned by now. WaiteForSeconds returns bool, so its
    // wrapper goes into condition as it is and receives the real dt. Changing such a function to
    // return void would silently make it an action. An action is called through a lambda that
    // passes 0 as dt and drops any result, so a function that measures time cannot work as an
    // action. The lambda captures nothing, because Function is a template argument; that lets it
    // convert to a plain function pointer and be part of a constant table.
    return entry;
}

// Stored charts spell the names so, slips included.
constexpr CommonInterface ChartFunctions[] = {
    Entry<TutorialAction, &TutorialAction::LogAction>(),
    Entry<TutorialAction, &TutorialAction::HideDialogCorner>(),
    Entry<TutorialAction, &TutorialAction::ShowDialogCorner>(),
    Entry<TutorialAction, &TutorialAction::StopStationUpdate>(),
    Entry<TutorialAction, &TutorialAction::ResumeStationUpdate>(),
    Entry<TutorialAction, &TutorialAction::UiShowView>(),
    Entry<TutorialAction, &TutorialAction::UiHideView>(),
    Entry<TutorialAction, &TutorialAction::UiHighlight>(),
    Entry<TutorialAction, &TutorialAction::AddUiHighlight>(),
    Entry<TutorialAction, &TutorialAction::ChangSpeedConvey>(),
    Entry<TutorialAction, &TutorialAction::SetOrderManagerState>(),
    Entry<TutorialAction, &TutorialAction::EmergeOrder>(),
    Entry<TutorialAction, &TutorialAction::EmergeFinalOrder>(),
    Entry<TutorialAction, &TutorialAction::EmergeOrderNow>(),
    Entry<TutorialAction, &TutorialAction::NpcTalk>(),
    Entry<TutorialAction, &TutorialAction::ClearEvent>(),
    Entry<TutorialAction, &TutorialAction::StopNpcTalk>(),
    Entry<TutorialAction, &TutorialAction::StopFoodCreater>(),
    Entry<TutorialAction, &TutorialAction::StartCreateFood>(),
    Entry<TutorialAction, &TutorialAction::ChangSpeedCook>(),
    Entry<TutorialAction, &TutorialAction::HighlightPos>(),
    Entry<TutorialAction, &TutorialAction::ClearHighlightPos>(),
    Entry<TutorialAction, &TutorialAction::HighlightStation>(),
    Entry<TutorialAction, &TutorialAction::EndHighlightStation>(),
    Entry<TutorialAction, &TutorialAction::HighlightOperation>(),
    Entry<TutorialAction, &TutorialAction::InitShowFormula>(),
    Entry<TutorialAction, &TutorialAction::PauseGame>(),
    Entry<TutorialAction, &TutorialAction::ResumeGame>(),
    Entry<TutorialAction, &TutorialAction::InitPlayer>(),
    Entry<TutorialAction, &TutorialAction::ChangFireType>(),
    Entry<TutorialAction, &TutorialAction::ChangeStageTimeCount>(),
    Entry<TutorialAction, &TutorialAction::EmergeFood>(),
    Entry<TutorialAction, &TutorialAction::ShowJoystickTips>(),
    Entry<TutorialAction, &TutorialAction::EnableStation>(),
    Entry<TutorialAction, &TutorialAction::EnableStations>(),
    Entry<TutorialAction, &TutorialAction::DisableStation>(),
    Entry<TutorialAction, &TutorialAction::DisableStations>(),
    Entry<TutorialAction, &TutorialAction::SwitchCamera>(),
    Entry<TutorialAction, &TutorialAction::ShowImageGuide>(),
    Entry<TutorialAction, &TutorialAction::CloseImageGuide>(),
    Entry<TutorialAction, &TutorialAction::CloseGate>(),
    Entry<TutorialAction, &TutorialAction::OpenGate>(),
    Entry<TutorialAction, &TutorialAction::CloseGateNoAnim>(),
    Entry<TutorialAction, &TutorialAction::AddSkillEnergy>(),
    Entry<TutorialAction, &TutorialAction::PrepareTutorial>(),
    Entry<TutorialAction, &TutorialAction::DisableInput>(),
    Entry<TutorialAction, &TutorialAction::EnableInput>(),
    Entry<TutorialAction, &TutorialAction::CookOver>(),
    Entry<TutorialAction, &TutorialAction::CameraCloseUp>(),
    Entry<TutorialAction, &TutorialAction::PlayerOperation>(),
    Entry<TutorialAction, &TutorialAction::SetOrderAutoHide>(),
    Entry<TutorialAction, &TutorialAction::HideOrder>(),
    Entry<TutorialAction, &TutorialAction::CutOver>(),
    Entry<TutorialAction, &TutorialAction::SetOrientation>(),
    Entry<TutorialAction, &TutorialAction::ToWarning>(),
    Entry<TutorialAction, &TutorialAction::FoodToFire>(),
    Entry<TutorialAction, &TutorialAction::LeftWarningRatio>(),
    Entry<TutorialAction, &TutorialAction::ShowReadyGo>(),
    Entry<TutorialAction, &TutorialAction::ShowBubble>(),
    Entry<TutorialAction, &TutorialAction::HideBubble>(),
    Entry<TutorialAction, &TutorialAction::SetTimeSpeed>(),
    Entry<TutorialAction, &TutorialAction::EnableWeakGuide>(),
    Entry<TutorialAction, &TutorialAction::SetSlotGenerateOrder>(),
    Entry<TutorialAction, &TutorialAction::EmergeSlotOrder>(),
    Entry<TutorialAction, &TutorialAction::AiCommand>(),
    Entry<TutorialAction, &TutorialAction::SetAiState>(),
    Entry<TutorialAction, &TutorialAction::SetToNotFire>(),
    Entry<TutorialAction, &TutorialAction::SetBoilSpeed>(),
    Entry<TutorialAction, &TutorialAction::SetShowMagnify>(),
    Entry<TutorialAction, &TutorialAction::ShowSkipButton>(),
    Entry<TutorialAction, &TutorialAction::HideSkipButton>(),
    Entry<TutorialAction, &TutorialAction::HidePlayerArrow>(),
    Entry<TutorialAction, &TutorialAction::ShowOrderGuide>(),
    Entry<TutorialAction, &TutorialAction::ShowEmptyContainerCapacity>(),
    Entry<TutorialAction, &TutorialAction::SetContainerCapacity>(),
    Entry<TutorialAction, &TutorialAction::PlayCustomerAnim>(),
    Entry<TutorialAction, &TutorialAction::PlayEffect>(),
    Entry<TutorialAction, &TutorialAction::EmergeUtensil>(),
    Entry<TutorialAction, &TutorialAction::EmergeFoodToPlayer>(),
    Entry<TutorialAction, &TutorialAction::ChangeStationActive>(),
    Entry<TutorialAction, &TutorialAction::ChangeBoardActive>(),
    Entry<TutorialAction, &TutorialAction::EndGame>(),
    Entry<TutorialAction, &TutorialAction::EndMission>(),
    Entry<TutorialAction, &TutorialAction::StartMission>(),
    Entry<TutorialAction, &TutorialAction::ShowPlot>(),
    Entry<TutorialAction, &TutorialAction::SetChangeScene>(),
    Entry<TutorialAction, &TutorialAction::TableTriggerOrderTips>(),
    Entry<TutorialAction, &TutorialAction::TableTriggerBubble>(),
    Entry<TutorialAction, &TutorialAction::TableTriggerDialogCorner>(),
    Entry<TutorialAction, &TutorialAction::ClearAllTableTrigger>(),
    Entry<TutorialAction, &TutorialAction::ClearTableTrigger>(),
    Entry<TutorialAction, &TutorialAction::PlayTimeLine>(),
    Entry<TutorialAction, &TutorialAction::HideOrderBubble>(),
    Entry<TutorialAction, &TutorialAction::ClearStation>(),
    Entry<TutorialAction, &TutorialAction::CloseBigDialog>(),
    Entry<TutorialAction, &TutorialAction::ShowBigDialog>(),
    Entry<TutorialAction, &TutorialAction::PlayAudio>(),
    Entry<TutorialAction, &TutorialAction::ShowOrderGenerate>(),

    Entry<TutorialCondition, &TutorialCondition::WaiteForSeconds>(),
    Entry<TutorialCondition, &TutorialCondition::PlayerInRect>(),
    Entry<TutorialCondition, &TutorialCondition::WaiteForClick>(),
    Entry<TutorialCondition, &TutorialCondition::FakeCondition>(),
    Entry<TutorialCondition, &TutorialCondition::WaiteForCookOver>(),
    Entry<TutorialCondition, &TutorialCondition::WaitForSlot>(),
    Entry<TutorialCondition, &TutorialCondition::WaiteForOrder>(),
    Entry<TutorialCondition, &TutorialCondition::OrderFinish>(),
    Entry<TutorialCondition, &TutorialCondition::CheckHighlight>(),
    Entry<TutorialCondition, &TutorialCondition::WaiteForReleaseSkill>(),
    Entry<TutorialCondition, &TutorialCondition::WaiteForPlayerOpt>(),
    Entry<TutorialCondition, &TutorialCondition::WaiteForEvent>(),
    Entry<TutorialCondition, &TutorialCondition::WaiteForCutStart>(),
    Entry<TutorialCondition, &TutorialCondition::WaiteForCut>(),
    Entry<TutorialCondition, &TutorialCondition::WaiteForCook>(),
    Entry<TutorialCondition, &TutorialCondition::WaiteForCutOver>(),
    Entry<TutorialCondition, &TutorialCondition::NpcFollow>(),
    Entry<TutorialCondition, &TutorialCondition::WaiteForPlayerPickUp>(),
    Entry<TutorialCondition, &TutorialCondition::WaiteForPlayerPutDown>(),
    Entry<TutorialCondition, &TutorialCondition::PlayerWithoutFood>(),
    Entry<TutorialCondition, &TutorialCondition::WaiteCameraPathValue>(),
    Entry<TutorialCondition, &TutorialCondition::PlayerWithFood>(),
    Entry<TutorialCondition, &TutorialCondition::StationHasContent>(),
    Entry<TutorialCondition, &TutorialCondition::WaiteForPoints>(),
    Entry<TutorialCondition, &TutorialCondition::StationHasFood>(),
    Entry<TutorialCondition, &TutorialCondition::PlayerWithCleanPlate>(),
    Entry<TutorialCondition, &TutorialCondition::PlayerWithDirtyPlate>(),
    Entry<TutorialCondition, &TutorialCondition::HasOrder>(),
    Entry<TutorialCondition, &TutorialCondition::PlayerWithPot>(),
    Entry<TutorialCondition, &TutorialCondition::PlayerWithCleanPot>(),
    Entry<TutorialCondition, &TutorialCondition::PlayerHandEmpty>(),
    Entry<TutorialCondition, &TutorialCondition::TimeLeftLess>(),
    Entry<TutorialCondition, &TutorialCondition::IsRoundNumber>(),
    Entry<TutorialCondition, &TutorialCondition::IsPlayingPlot>(),
    Entry<TutorialCondition, &TutorialCondition::Is101FirstGame>(),

    Entry<DemoFunctions, &DemoFunctions::Start>(),
    Entry<DemoFunctions, &DemoFunctions::IsTrue>(),
    Entry<DemoFunctions, &DemoFunctions::Print>(),
    Entry<DemoFunctions, &DemoFunctions::StartCount>(),
    Entry<DemoFunctions, &DemoFunctions::AddCount>(),
    Entry<DemoFunctions, &DemoFunctions::PrintCount>(),
    Entry<DemoFunctions, &DemoFunctions::IsCountBig>(),
};

} // namespace

// To offer another function to charts, add a row to the table above with its class and its
// address. The class needs a Name for the group, and the function must be static, since the
// wrapper calls it without an object. It must not be overloaded either, because the address alone
// has to identify it as a template argument.
std::span<const CommonInterface> InterfaceTrans::InterfaceList()
{
    // The span takes its length from the array, so added rows are included without a count to keep
    // up to date. The table has static storage and is initialized at compile time, so the span
    // stays valid for the whole run and can be used even while other static objects are being set
    // up.
    return ChartFunctions;
}

} // namespace brigade
