#pragma once

#include "battle/types/Team.h"
#include "fixedpoint/FPVector.h"
#include "fixedpoint/FPVector2.h"
#include "platform/scene/Handle.h"
#include "platform/scene/Routine.h"
#include "platform/script/ScriptReference.h"
#include "tutorial/chart/ChartArguments.h"

#include <span>
#include <variant>

namespace RES
{
class PB_Formula;
}

namespace brigade
{

class MonoMoveable;
class MonoPlayer;
class Order;
class Player;
class SceneObject;
class Station;
class Transform;

/// What actions, conditions and scripts share. In a chart a chef is its seat, counted from 1, and a place is x and z in
/// tenths of a unit. A look-up answers null when it finds nothing.
class TutorialHelper
{
public:
    /// What a script can send with an event.
    using MessageArgument = std::variant<bool, int, float, std::string_view, ScriptReference>;

    /// The serial number of the bubble that blinks; 0 for none. Its routine ends when this changes.
    static inline int _showBubble = 0;

    // Arguments, from an index on

    static FPVector2 ParseFPVector2_10(const ChartArguments& args, int i)
    {
        return {args.Tenths(i), args.Tenths(i + 1)};
    }
    /// The same for a place that something is to go to: throws when it lies outside the lattice.
    static FPVector2 ParseGoal(const ChartArguments& args, int i);
    static Vector3 ParseVector3_10(const ChartArguments& args, int i);
    /// Not scaled.
    static Vector2 ParseVec2(const ChartArguments& args, int i);
    /// Lifts a place of the floor into space.
    static FPVector Vector2To3(FPVector2 v) { return {v.X, 0, v.Y}; }

    // Look-ups

    static Player* GetPlayer(int index);
    static MonoPlayer* GetMonoPlayer(int index);
    /// The first station of the cell that holds the place, wherever its bounds are.
    static Station* GetStation(FPVector2 place);
    static Station* GetStation(const ChartArguments& args, int i) { return GetStation(ParseFPVector2_10(args, i)); }
    /// The view of that station.
    static MonoMoveable* GetMonoMoveable(const ChartArguments& args, int i);
    static Transform* GetBindPoint(const SceneObject* object, std::string_view name);
    /// Where the customer of the local team's table sits; logs an error when there is no such table.
    static Transform* GetCustomerNpc();

    // Locks keep the local chef from a station. They add up: each needs an enabling of its own.

    static void EnableStation(Station* station);
    static void EnableStations();
    static void DisableStation(Station* station);
    static void DisableStation(int guid);
    static void DisableStations();
    /// Takes away all of them.
    static void UnlockStations();

    // Orders

    /// In a score race or a live race, gives a team its next order at once.
    static void RefreshTeamOrder(Team team);
    static Order* GenerateOrder(Team team, const RES::PB_Formula* formula, bool isFinal);
    /// With `stopCountDown` its clock stands still.
    static void GenerateOrder(Team team, int formulaId, bool stopCountDown);

    // Dialogue

    /// Replaces the bubble by one that is shown and hidden for so many seconds in turn, until the battle ends.
    static void ShowBubble(float showTime, float hideTime, Transform* target, std::string key, bool flop,
                           Vector2 offset);
    static void HideBubble();
    /// Closes the talk, and skips all that follow.
    static void SkipDialog();
    /// Raises an event on the view bus; nothing with more than four arguments.
    static void ReceiveMessage(int key, std::span<const MessageArgument> args);

private:
    static Routine<> CoShowBubble(float showTime, float hideTime, Handle<SceneObject> anchor, std::string key,
                                  bool flop, Vector2 offset);
};

} // namespace brigade
