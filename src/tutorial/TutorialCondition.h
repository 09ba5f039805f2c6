#pragma once

#include "tutorial/TimeCounter.h"
#include "tutorial/chart/ChartArguments.h"

#include <map>
#include <string>

namespace brigade
{

/// What a chart can wait for and branch on. Each comment begins with the arguments; see TutorialHelper for `chef` and
/// `x, z`. A condition is false when its chef or station does not exist.
class TutorialCondition
{
public:
    using Args = const ChartArguments&;

    static constexpr std::string_view Name = "Condition";

    /// Drops the timers and the marks of events.
    static void Clear();

    // Time

    /// ms: so much game time has passed since the step first asked.
    static bool WaiteForSeconds(const std::string& stepId, FP dt, Args args);
    /// tenths of a second: less than that is left of the battle.
    static bool TimeLeftLess(Args args);
    /// n: the round of a customer race; any other battle is in round 1.
    static bool IsRoundNumber(Args args);
    static bool FakeCondition() { return true; }
    static bool NpcFollow() { return true; }

    // Events; each consumes a mark of the TutorialEventCounter

    /// A talk has ended, or talks are skipped.
    static bool WaiteForClick();
    /// The watched chef has pulled a slot machine.
    static bool WaitForSlot();
    static bool WaiteForOrder();
    /// Team A has served an order.
    static bool OrderFinish();
    /// The skill button was pressed.
    static bool WaiteForReleaseSkill();
    /// Any chef has done something with the action button.
    static bool WaiteForPlayerOpt();
    /// event id
    static bool WaiteForEvent(Args args);

    // Chefs

    /// chef, x1, z1, x2, z2: strictly inside.
    static bool PlayerInRect(Args args);
    /// chef, x, z: faces that station.
    static bool CheckHighlight(Args args);
    /// chef: holds something.
    static bool WaiteForPlayerPickUp(Args args);
    /// chef: holds nothing.
    static bool WaiteForPlayerPutDown(Args args) { return PlayerHandEmpty(args); }
    static bool PlayerHandEmpty(Args args);
    /// chef: holds nothing, or an empty utensil.
    static bool PlayerWithoutFood(Args args);
    /// chef, element ids...: holds a food, bare or in a utensil, of exactly these elements if any are given.
    static bool PlayerWithFood(Args args);
    /// chef: with or without food on it.
    static bool PlayerWithCleanPlate(Args args);
    static bool PlayerWithDirtyPlate(Args args);
    static bool PlayerWithPot(Args args);
    /// chef: holds an empty pot.
    static bool PlayerWithCleanPot(Args args);

    // Stations

    /// x, z
    static bool StationHasContent(Args args);
    /// x, z, element ids...: holds a food, bare or in a utensil, with at least these elements.
    static bool StationHasFood(Args args);
    /// x, z: a chef works at that board.
    static bool WaiteForCutStart(Args args);
    /// x, z, tenths of a percent: the cut has gone further than that.
    static bool WaiteForCut(Args args);
    /// x, z: the board holds a food that cannot be cut any more.
    static bool WaiteForCutOver(Args args);
    /// x, z, tenths: so much of the cooking in the stove's pot is done.
    static bool WaiteForCook(Args args);
    /// x, z: what the station holds is complete, or beyond.
    static bool WaiteForCookOver(Args args);

    // Team A

    /// n: has at least so many points.
    static bool WaiteForPoints(Args args);
    /// element ids...: has an order of exactly these; a 0 does not count.
    static bool HasOrder(Args args);

    // The presentation

    /// percent, object name: that object's camera path has come so far.
    static bool WaiteCameraPathValue(Args args);
    /// The scripts answer these two.
    static bool IsPlayingPlot();
    static bool Is101FirstGame();

private:
    static inline std::map<std::string, TimeCounter> sTimers; ///< by step id
};

} // namespace brigade
