/*
 * Plays each stage of Stages::All once without views and then with them, to show that views follow
 * the battle and never steer it. The fixture's constructor makes the reference run and keeps its
 * hash and result; the tests then build views at the start, in mid battle, repeatedly or for
 * another seat, and compare. MismatchOf() checks a single view against its object, and
 * ExpectNothingLeft() makes sure that views, delays, pooled instances, sounds and listeners are
 * gone once the battle is. A last test checks where a carried stool is shown.
 */
#include "battle/engine/room/GameRoom.h"
#include "battle/entities/MoveableManager.h"
#include "battle/entities/food/Food.h"
#include "battle/entities/player/Player.h"
#include "battle/kitchen/Station.h"
#include "battle/kitchen/utensils/Utensil.h"
#include "battle/stages/TeamManager.h"
#include "battle/stages/npcs/Npc.h"
#include "events/EventBus.h"
#include "framework/resources/InstancePoolManager.h"
#include "platform/FrameLoop.h"
#include "platform/audio/AudioSource.h"
#include "platform/scene/VectorMath.h"
#include "support/CapturedLog.h"
#include "support/battle/ShownBattle.h"
#include "support/battle/Walker.h"
#include "view/base/BattleDelays.h"
#include "view/base/MonoContainer.h"
#include "view/flow/MonoMoveableManager.h"

#include <PB_MapStationData.pb.h>
#include <fmt/core.h>
#include <gmock/gmock.h>
#include <map>
#include <set>

namespace brigade
{
namespace
{

/// How a battle ended.
struct StageResult
{
    int steps;
    int scoreA;
    int scoreB;
    Team winner;

    // Only the step comes from the battle passed in. Scores and winner are read from the
    // TeamManager singleton, so build this while that battle is still the current one.
    explicit StageResult(const LocalBattle& battle)
        : steps(battle.Step()), scoreA(ScoreOf(Team::TeamA)), scoreB(ScoreOf(Team::TeamB)),
          winner(TeamManager::Instance()->GetWinnerTeam())
    {
    }

    static int ScoreOf(Team team)
    {
        // A team without data counts as 0, so a stage that lacks one of the two teams can be
        // compared as well.
        return TeamManager::Instance()->TeamDataDict().Contains(team) ? TeamManager::Instance()->GetScore(team) : 0;
    }

    bool operator==(const StageResult&) const = default;
};

/// What is wrong with an object's view; empty when nothing is.
std::string MismatchOf(AbstractMoveable& object, std::map<int, int>& stepsAwayByGuid)
{
    // The checks run from coarse to fine: whether there is a view, then its holder, its working
    // state, and last its place. The first difference is returned, as the later checks make no
    // sense without the earlier ones.
    const MonoMoveable* const view = MonoMoveableManager::Instance()->Find(object.GetGuid());
    if (!view)
    {
        // Not everything needs a view: station groups may go without, and so may objects that are
        // neither station, food, utensil nor character.
        const Station* const station = As<Station>(&object);
        const bool isShown = station ? station->GetContainerType() != ContainerType::StationGroup
                                     : object.Is<Food>() || object.Is<Utensil>() || object.Is<Character>();
        return isShown ? "has no view" : "";
    }

    const MonoContainer* const holder = view->MonoParent();
    // Guid 0 stands for no holder on both sides, so a view that hangs somewhere while its object
    // lies free is caught, and the reverse too.
    if ((holder ? holder->GetBindGUID() : 0) != (object.Parent() ? object.Parent()->GetGuid() : 0))
        return "has another holder";
    if (view->GetWorkingState() != object.WorkingState())
        return fmt::format("shows state {} for {}", int(view->GetWorkingState()), int(object.WorkingState()));
    if (holder)
        return view->transform->IsBelow(*holder->transform) ? "" : "hangs outside its holder";

    // Foods and utensils have no place of their own.
    if (object.Is<Food>() || object.Is<Utensil>() || !object.ActiveSelf())
        return "";
    // Only x and z count; a difference in height is ignored.
    const Vector3 offset = view->Position() - object.Position().GetVector();
    const float distance = std::hypot(offset.x, offset.z);

    // A model trails its object a little, and a chef's glides for a few steps when a new round puts the body elsewhere.
    int& stepsAway = stepsAwayByGuid[object.GetGuid()];
    // Counts steps in a row. A view 0.3 away for four steps still passes and is reported in the
    // fifth; one step within 0.25 starts the count again at 0.
    stepsAway = distance <= 0.25F ? 0 : stepsAway + 1;
    return stepsAway <= 4 ? "" : fmt::format("stays {} away", distance);
}

class ShownStage : public testing::TestWithParam<int>
{
protected:
    ShownStage()
    {
        // A local of the constructor, so the reference battle is gone before a test builds its
        // own. The result has to be taken before that, while the team data still stands.
        LocalBattle battle(game.Tables().MapOf(GetParam()), setup);
        battle.RunToEnd();
        hash = battle.Hash();
        result.emplace(battle);
    }

    /// The errors since the last call.
    std::set<std::string> TakeErrors()
    {
        std::set<std::string> errors;
        for (const auto& line : std::exchange(log.lines, {}))
            if (line.level == LogLevel::Error)
                errors.insert(line.text.substr(line.text.find(": ") + 1));
        return errors;
    }

    /// Plays, and compares every view with its object after each step.
    static void PlayAndCompare(ShownBattle& battle, int steps = Seconds(900))
    {
        std::map<int, int> stepsAway;
        for (int i = 0; i < steps && !battle.IsOver(); ++i)
        {
            battle.Play();
            // A failed ASSERT leaves only this function, so the calling test goes on with its
            // remaining checks.
            for (AbstractMoveable* const object : MoveableManager::Instance()->GetAllMoveables())
                ASSERT_EQ(MismatchOf(*object, stepsAway), "")
                    << typeid(*object).name() << object->GetGuid() << " in step " << battle.Step();
        }
    }

    void ExpectNothingLeft()
    {
        EXPECT_THAT(MonoMoveableManager::Instance()->All(), testing::IsEmpty());
        EXPECT_EQ(BattleDelays::Instance()->Count(), 0u);
        EXPECT_THAT(InstancePoolManager::Instance()->PathsOfInstancesOut(), testing::IsEmpty());

        // A timer that survived would start a sound, or touch a view that is gone.
        for (int second = 0; second < 8; ++second)
        {
            // Looks after each second, since a late sound could start and end again within the
            // eight.
            FrameLoop::Run(1);
            EXPECT_FALSE(
                SceneManager::FindComponent<AudioSource>([](const AudioSource& source) { return source.IsPlaying(); }));
        }

        // The scene's own components listen until it goes.
        SceneManager::Clear();
        // No frame runs after the clearing, so this is called directly, before the dump. The
        // errors are read last and therefore cover the dump and everything logged earlier in the
        // test.
        EventManager.RemoveListenerOnFrameEnd();
        EventManager.DumpAllListener();
        EXPECT_THAT(TakeErrors(), testing::IsEmpty());
    }

    CapturedLog log;
    SampleGame game;
    RoomSetup setup = ShownBattle::ByRobots(GetParam());
    uint64_t hash = 0; ///< without views
    std::optional<StageResult> result;
};

TEST_P(ShownStage, ViewsFollowTheirObjectsAndLeaveNothingBehind)
{
    {
        // The inner block ends the battle, and with it whatever the battle owns, before the check
        // for leftovers.
        ShownBattle battle(game, setup);
        PlayAndCompare(battle);
        EXPECT_EQ(battle.Hash(), hash);
        for (int second = 0; second < 4; ++second)
            FrameLoop::Run(1);
    }
    ExpectNothingLeft();
}

TEST_P(ShownStage, ViewsBuiltInMidBattleCatchUpAndCanBeClearedInMidBattle)
{
    {
        // Views join after a third of the reference run: with 9000 steps, at step 3000. Leaving
        // the block after 15 more seconds clears them with the battle still under way, unless it
        // has ended by then.
        ShownBattle battle(game, setup, result->steps / 3);
        PlayAndCompare(battle, Seconds(15));
    }
    ExpectNothingLeft();
}

TEST_P(ShownStage, WhoeverBuildsTheViewsAnewPlaysTheSameBattleAsWhoDoesNot)
{
    ShownBattle battle(game, setup);
    while (!battle.IsOver())
    {
        battle.Play(Seconds(7), 30);
        // Rebuilding replaces the views every 7 s; the hash shows that this leaves the battle
        // itself untouched.
        battle.BuildViews();
    }
    EXPECT_EQ(battle.Hash(), hash);
}

TEST_P(ShownStage, EverySeatAndAnObserverSeeTheSameBattle)
{
    // Each seat joins later than the one before, on the pooled models of that one.
    const int seats = static_cast<int>(game.Tables().MapOf(GetParam()).players_size());
    for (setup.ownSeat = 1; setup.ownSeat < seats; ++setup.ownSeat)
    {
        // Seat 1 has its views from step 0, seat 2 from a quarter of the battle, seat 3 from half
        // of it.
        ShownBattle battle(game, setup, (setup.ownSeat - 1) * result->steps / 4);
        battle.Play(Seconds(900), 30);
        EXPECT_EQ(battle.Hash(), hash) << "seat " << setup.ownSeat;
    }

    // The loop has left the seat one past the last, so it is set back before the observer's
    // battle.
    setup.ownSeat = 0;
    setup.mode = LockStepMode::Observer;
    {
        ShownBattle battle(game, setup);
        EXPECT_TRUE(MonoMoveableManager::Instance()->CheckGodView());
        battle.Play(Seconds(900), 30);
        // The observer is held to the outcome, meaning steps, scores and winner, and not to the
        // hash.
        EXPECT_EQ(StageResult(battle), *result);
    }
    ExpectNothingLeft();
}

INSTANTIATE_TEST_SUITE_P(Samples, ShownStage, testing::ValuesIn(Stages::All), testing::PrintToStringParamName());

TEST(SampleStool, SitsOnTheHeadOfWhoCarriesIt)
{
    SampleGame game;
    ShownBattle battle(game, {.stage = Stages::School});
    const Player& chef = battle.Chef();
    const auto& stations = MoveableManager::Instance()->GetAllMoveables();
    const auto stool = std::ranges::find_if(stations,
                                            [](AbstractMoveable* object)
                                            {
                                                const auto* const station = As<Station>(object);
                                                return station && station->GetPlayerHandle() == PlayerHandle::Take;
                                            });
    ASSERT_NE(stool, stations.end());

    Walker walker(battle, 0);
    // Asks for the way anew before every two steps, and gives up after 20 s so that an unreachable
    // stool cannot hang the test.
    for (int step = 0; step < Seconds(20) && !walker.Approach(*As<Station>(*stool)); step += 2)
        battle.Play(2);
    battle.Click(0);
    battle.Play(Seconds(1));
    // Everything below measures the stool against its carrier, so the test stops here if the click
    // did not pick it up.
    ASSERT_EQ((*stool)->Parent(), &chef);

    const auto placeOf = [](const AbstractMoveable& object)
    { return MonoMoveableManager::Instance()->Find(object.GetGuid())->Position(); };
    const Vector3 offset = placeOf(**stool) - placeOf(chef);
    // Less than 0.2 aside and more than 1 above the chef's own position: on the head, not in the
    // hands.
    EXPECT_LT(std::hypot(offset.x, offset.z), 0.2f);
    EXPECT_GT(offset.y, 1);
}

} // namespace
} // namespace brigade
