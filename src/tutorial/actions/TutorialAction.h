#pragma once

#include "fixedpoint/FPVector.h"
#include "tutorial/chart/ChartArguments.h"

#include <string>
#include <utility>

namespace brigade
{

/// What a chart can do. Each comment begins with the arguments, optional ones in brackets; see TutorialHelper for
/// `chef` and `x, z`. An action reads all its arguments before it acts, and does nothing when its chef, station or food
/// does not exist. The sources are split by the headings below.
class TutorialAction
{
public:
    using Args = const ChartArguments&;
    using StepId = const std::string&;

    static constexpr std::string_view Name = "Action";

    /// Takes away what the actions show, and gives the kitchen back to the player.
    static void Clear();

    /// x1, z1, x2, z2: the centre and the size of the box between two opposite corners.
    static std::pair<FPVector, FPVector> GetGate(Args args);

    // Flow, orders and gates

    /// Holds back ready-go and the orders, and locks all stations.
    static void PrepareTutorial();
    static void PauseGame();
    static void ResumeGame();
    /// percent: of the battle and of the frames.
    static void SetTimeSpeed(Args args);
    static void ShowReadyGo();
    /// bool: whether the stage's clock runs.
    static void ChangeStageTimeCount(Args args);
    /// FireType
    static void ChangFireType(Args args);
    /// [bool: show "time up"]
    static void EndGame(Args args);
    /// Tells the server that the school's mission is won.
    static void EndMission();

    /// bool: whether orders come by themselves.
    static void SetOrderManagerState(Args args);
    /// formula id, [anything, Team]: an order whose clock stands still.
    static void EmergeOrder(Args args);
    static void EmergeOrderNow(Args args) { EmergeOrder(args); }
    /// formula id: the same as team A's final order.
    static void EmergeFinalOrder(Args args);
    /// Lets the card of the order served last go; see SetOrderAutoHide.
    static void HideOrder();
    /// x, z, "true" or anything else: whether a slot machine makes orders.
    static void SetSlotGenerateOrder(Args args);
    /// x, z, quality, order id: its next order.
    static void EmergeSlotOrder(Args args);

    /// name, x1, z1, x2, z2
    static void CloseGate(Args args);
    static void CloseGateNoAnim(Args args);
    /// name
    static void OpenGate(Args args);

    // The kitchen

    /// x, z: removes or adds one lock for the local chef.
    static void EnableStation(Args args);
    static void DisableStation(Args args);
    static void EnableStations();
    static void DisableStations();
    /// x, z: the station and its contents stop or go on working.
    static void StopStationUpdate(Args args);
    static void ResumeStationUpdate(Args args);
    /// x, z, bool
    static void ChangeStationActive(Args args);
    /// x, z: releases its contents.
    static void ClearStation(Args args);
    /// x, z, CPropType, int: adds to the property's P accumulator.
    static void ChangSpeedCook(Args args);
    /// x, z, int: of the utensil there, else of the station.
    static void SetContainerCapacity(Args args);
    /// Food creators and conveyors stand; they start again with the conveyors at a quarter of their speed.
    static void StopFoodCreater();
    static void StartCreateFood();
    /// per mille
    static void ChangSpeedConvey(Args args);

    /// x, z, element ids...
    static void EmergeFood(Args args);
    /// chef, element ids...
    static void EmergeFoodToPlayer(Args args);
    /// "Station", x, z, ContainerType; or "Player", chef, ContainerType
    static void EmergeUtensil(Args args);
    /// x, z: the food in the utensil there reaches its next state.
    static void CookOver(Args args);
    /// anything, x, z: the same.
    static void CutOver(Args args);
    /// x, z: the food there is about to burn, is burnt, or will never burn.
    static void ToWarning(Args args);
    static void FoodToFire(Args args);
    static void SetToNotFire(Args args);
    /// x, z, numerator, denominator: so much of its warning has run.
    static void LeftWarningRatio(Args args);
    /// x, z, ms: the food on that stove is done after so many whole seconds.
    static void SetBoilSpeed(Args args);

    /// x, z: places the local chef.
    static void InitPlayer(Args args);
    /// chef, degrees
    static void SetOrientation(Args args);
    /// chef, x, z: unlocks that station, presses the chef's action button, and locks all stations.
    static void PlayerOperation(Args args);
    /// chef, int
    static void AddSkillEnergy(Args args);
    /// chef, AiInsertCommand, x, z
    static void AiCommand(Args args);
    /// chef, bool: whether the computer may play it.
    static void SetAiState(Args args);

    // Dialogues and the interface. What the arguments of a dialogue mean is up to the scripts.

    /// any texts
    static void LogAction(Args args);
    /// int, text, ms, texts...: hides the controls until the talk ends.
    static void NpcTalk(Args args);
    /// Only logs.
    static void StopNpcTalk();
    /// Drops the marks of all events.
    static void ClearEvent();
    static void ShowSkipButton();
    /// Talks are shown again.
    static void HideSkipButton();
    /// text, int, text, int, [tenths of a second]
    static void ShowDialogCorner(Args args);
    static void HideDialogCorner();
    /// int, text, text, [ms]
    static void ShowBigDialog(Args args);
    static void CloseBigDialog();
    /// text, [ms]: hides the controls, as a talk does.
    static void ShowImageGuide(Args args);
    static void CloseImageGuide();
    /// chef, or 5 for the customer, or 102 for the teacher; tenths of a second shown and hidden; key, [bool, [x, y]]
    static void ShowBubble(Args args);
    static void HideBubble();
    /// int
    static void StartMission(Args args);
    static void ShowPlot(Args args);
    /// bool
    static void SetChangeScene(Args args);
    /// int, int, text, text, number
    static void ShowOrderGuide(Args args);
    /// text, int
    static void ShowOrderGenerate(Args args);
    static void HideOrderBubble();

    /// x, z, key, ms: a bubble at the orders, at each press of the action button at that station.
    static void TableTriggerOrderTips(Args args);
    /// x, z, then the arguments of ShowBubble or of ShowDialogCorner: the same with those.
    static void TableTriggerBubble(StepId stepId, Args args);
    static void TableTriggerDialogCorner(StepId stepId, Args args);
    /// x, z
    static void ClearTableTrigger(Args args);
    static void ClearAllTableTrigger(Args args);

    /// name: of a control; the end of a talk brings back those that showed before it.
    static void UiShowView(Args args);
    static void UiHideView(Args args);
    /// text: "Hide" takes the shade away.
    static void UiHighlight(Args args);
    /// "Order", int; or "Joystick", "ButtonA", "ButtonB"; or "GameObject", x, z, int, int: a hole in the shade.
    static void AddUiHighlight(Args args);
    /// name, bool: makes a control stand out.
    static void HighlightOperation(Args args);
    /// text
    static void InitShowFormula(Args args);
    /// text, key
    static void ShowJoystickTips(Args args);
    /// "true" or anything else
    static void SetShowMagnify(Args args);
    /// bool: whether a served order's card goes by itself.
    static void SetOrderAutoHide(Args args);
    static void DisableInput();
    static void EnableInput();
    /// The local chef gets no more arrow over its head.
    static void HidePlayerArrow();
    /// bool: the hints.
    static void EnableWeakGuide(Args args);
    /// x, z: shows how much the utensil there, or else the station, takes.
    static void ShowEmptyContainerCapacity(Args args);

    // The scene

    /// x, y, z in tenths: the one marker on the floor.
    static void HighlightPos(Args args);
    static void ClearHighlightPos();
    /// x, z, [picture's name, joystick position, key, ms until the arrow, ms more until the line]: unlocks a station
    /// and points at it, in place of the one before.
    static void HighlightStation(Args args);
    /// ["EnableStation"]: without it, the stations are locked again.
    static void EndHighlightStation(Args args);
    /// "Player", chef; or "Station", x, z; or "Position", x, y, z in tenths
    static void SwitchCamera(Args args);
    /// "Start", object name, ms; or "Pause", "Resume" or "Stop", object name: of a CameraPath.
    static void CameraCloseUp(Args args);
    /// object name, bool: plays or stops a TimelinePlayer.
    static void PlayTimeLine(Args args);
    /// "Station", x, z or "Player", chef; then bind point, resource id, ms: with 0 it stays.
    static void PlayEffect(StepId stepId, Args args);
    /// sound id
    static void PlayAudio(Args args);
    /// x, z, NpcAction
    static void PlayCustomerAnim(Args args);
    /// x, z, bool: the board of a chopping station.
    static void ChangeBoardActive(Args args);

private:
    static void ClearScene();
};

} // namespace brigade
