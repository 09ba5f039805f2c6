/*
 * Checks that a player who comes back into a running battle sees and hears the same as one who has
 * stayed. LookAndListen turns the kitchen, the interface, the looping sounds and the camera into a
 * flat list of impressions, and Difference pairs two such lists and writes down what is left over.
 * ExpectToSeeTheSame plays the battle once for who stayed, then enters it anew for each moment,
 * then plays it again with cuts. This relies on a battle that runs alike each time and on moments
 * in rising order, since PlayTo only goes forward.
 */
#include "app/RobotBattle.h"
#include "battle/engine/EngineBattle.h"
#include "battle/engine/StepListener.h"
#include "battle/entities/MoveableManager.h"
#include "battle/entities/player/Player.h"
#include "events/EventBus.h"
#include "events/EventToView.h"
#include "platform/animation/Animation.h"
#include "platform/animation/Animator.h"
#include "platform/audio/AudioSource.h"
#include "platform/render/SpriteRenderer.h"
#include "platform/scene/VectorMath.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/Image.h"
#include "platform/ui/Label.h"
#include "support/battle/LocalBattle.h"
#include "view/camera/CameraControl.h"
#include "view/flow/BaseMonoManager.h"

#include <fmt/format.h>
#include <limits>

namespace brigade
{
namespace
{

/// Something that a player sees or hears, and where.
struct Impression
{
    std::string what;
    Vector3 place;

    float DistanceTo(const Impression& other) const
    {
        // Infinity keeps two different things from matching, however near they are, because
        // Difference accepts only distances below 0.2.
        return what == other.what ? Length(place - other.place) : std::numeric_limits<float>::infinity();
    }
};
using Impressions = std::vector<Impression>;

// Joins the names from the root down, as in "Root/Table/Plate". Siblings of one name share a path,
// so only their places tell them apart.
std::string PathOf(const Transform& node)
{
    return (node.Parent() ? PathOf(*node.Parent()) + "/" : "") + node.Object().Name();
}

/// What differs by chance or by its phase, or tells a newcomer where he is.
bool IsPassing(std::string_view name)
{
    static constexpr std::array Names{"Banner", "Lamp", "HeadArrow", "Notice", "Npc", "InnerPoint", "VFX", "Popup"};
    return std::ranges::count(Names, name) > 0;
}

/// Of a model that moves by itself, only where it stands counts.
void AddKitchen(Impressions& all, const Transform& node, const Transform* animated = nullptr)
{
    if (!node.Object().ActiveSelf() || IsPassing(node.Object().Name()))
        return;
    const auto* const animator = node.GetComponent<Animator>();
    // The outermost animated node is kept and handed down to its children. A hand is thus noted at
    // the place of its chef, not where the phase of the movement has put it.
    if (!animated && (animator || node.GetComponent<Animation>()))
        animated = &node;
    const Vector3 place = animated ? animated->Position() : node.Position();
    if (const auto* const renderer = node.GetComponent<Renderer>())
    {
        const auto* const sprite = dynamic_cast<const SpriteRenderer*>(renderer);
        all.push_back({PathOf(node) + " " + (sprite && sprite->sprite ? sprite->sprite->Name() : ""), place});
    }
    if (animator && animator->Controller())
    {
        std::string flags;
        for (const AnimatorParameter& parameter : animator->Parameters())
            if (parameter.type == AnimatorParameterType::Bool && animator->GetBool(parameter.id))
                flags += " " + parameter.name;
        // A pumpkin shakes at each stroke of a knife, whose phase differs.
        const AnimatorId state = animator->GetCurrentAnimatorStateInfo(0).id;
        // What stands in the text must match to the letter, while the place has some play: a
        // weight of 0.5 against 0.51 is a difference.
        all.push_back({fmt::format("{} plays {}{} with weight {}", PathOf(node),
                                   state == AnimatorId("Shake") ? AnimatorId("Idle").hash : state.hash, flags,
                                   animator->GetLayerWeight(1)),
                       place});
    }
    for (int i = 0; i < node.ChildCount(); ++i)
        AddKitchen(all, *node.GetChild(i), animated);
}

void AddInterface(Impressions& all)
{
    for (const Canvas::Item& item : Canvas::Collect())
    {
        const Transform& node = item.graphic->GetTransform();
        bool isPassing = item.placement.alpha < 0.05F;
        // Collect gives a flat list, so the parents must be asked here; AddKitchen has no need of
        // it, as it does not descend into a passing node.
        for (const Transform* above = &node; above && !isPassing; above = above->Parent())
            isPassing = IsPassing(above->Object().Name());
        if (isPassing)
            continue;

        const auto* const label = dynamic_cast<const Label*>(item.graphic);
        const auto* const image = dynamic_cast<const Image*>(item.graphic);
        const Vector2 place = item.placement.frame.Bounds(item.placement.rect).Center() * 0.01F;
        // Goes into the third coordinate, so that a bar is compared with the same tolerance as a
        // place. A half-filled image at an alpha of 0.8 gives 0.4.
        const float fill = (image ? image->fillAmount : 1) * item.placement.alpha;
        all.push_back({PathOf(node) + " " +
                           (label                    ? label->text
                            : image && image->sprite ? image->sprite->Name()
                                                     : ""),
                       {place.x, place.y, fill}});
    }
}

Impressions LookAndListen()
{
    Impressions all;
    AddKitchen(all, BaseMonoManager::Instance()->SceneRoot->GetTransform());
    AddInterface(all);
    SceneManager::FindComponent<AudioSource>(
        [&](const AudioSource& source)
        {
            // A sound that plays once may have begun before the return, and then only the one who
            // stayed would hear it.
            if (source.IsPlaying() && source.Loops())
                all.push_back({"sound " + source.Clip()->Name(), {}});
            return false;
        });
    const CameraControl& camera = *CameraControl::Instance();
    all.push_back({fmt::format("camera {}", static_cast<int>(camera.Mode())), camera.GetTransform().Position()});
    return all;
}

/// A line for each impression of only one of them: - for who stayed, and + for who came back.
std::string Difference(const Impressions& stayed, Impressions returned)
{
    std::string lines;
    const auto add = [&](char sign, const Impression& seen) {
        lines +=
            fmt::format("{} {} at {:.1f} {:.1f} {:.1f}\n", sign, seen.what, seen.place.x, seen.place.y, seen.place.z);
    };
    for (const Impression& seen : stayed)
    {
        // The nearest: a stack of plates is higher than what may differ.
        const auto distance = [&](const Impression& other) { return seen.DistanceTo(other); };
        // Each match is erased, so two plates against one leave a line. With plates at 0 and 0.5
        // against one at 0.45, the first is 0.45 away and is reported, and the second is 0.05 away
        // and matches.
        const auto match = std::ranges::min_element(returned, {}, distance);
        if (match == returned.end() || distance(*match) >= 0.2F)
            add('-', seen);
        else
            returned.erase(match);
    }
    for (const Impression& seen : returned)
        add('+', seen);
    return lines;
}

/// The steps at which a player returns, and at which he is compared with who stayed.
struct Moment
{
    // Must be below `looks`: the client needs the steps between them to load and catch up.
    int returns;
    int looks;
};

// Takes a chef who is held still as the sign of the pause. Without a chef the answer is no, so it
// may be asked at any time.
bool IsBetweenRounds()
{
    const Player* const chef = MoveableManager::Instance()->GetSelfPlayer();
    return chef && chef->StopPlayerUpdate();
}

class ReturningPlayer : public RobotBattle
{
protected:
    void PlayTo(int step)
    {
        while (server->Sent() < step)
        {
            // One frame for each step lets the client keep pace. Nothing is sent when the step has
            // already been reached.
            server->SendNext();
            app->Frame();
        }
    }

    /// Plays up to that step, and lets the picture come to rest. Nothing is seen of a battle that is over.
    Impressions LookAt(int step)
    {
        PlayTo(step);
        // No step is sent during this second, so the battle stays where it is while movements on
        // the screen run out.
        app->Run(1);
        const EnginePeriod period = EngineBattle::Instance()->GetEnginePeriod();
        return period > EnginePeriod::Init && period < EnginePeriod::End ? LookAndListen() : Impressions();
    }

    /// Compares the one who plays with one who starts the client anew at each moment, and with one who is cut off until
    /// then.
    void ExpectToSeeTheSame(int stage, const std::vector<Moment>& moments)
    {
        // Entry i belongs to moments[i]. Leaving out empty looks keeps this true, because the
        // moments rise and a battle that is over stays over, so only the tail is missing.
        std::vector<Impressions> stayed;
        for (const Moment& moment : moments)
            if (Impressions seen = LookAt(moment.looks); !seen.empty())
                stayed.push_back(std::move(seen));
        EXPECT_GE(stayed.size(), 2U);
        for (std::size_t i = 0; i < stayed.size(); ++i)
        {
            Enter(stage, moments[i].returns);
            // Enter goes on sending steps until the client has loaded, so it may end well after
            // `returns`. Past `looks`, the two would be compared at different steps.
            EXPECT_LT(server->Sent(), moments[i].looks);
            EXPECT_EQ(Difference(stayed[i], LookAt(moments[i].looks)), "") << "step " << moments[i].returns;
        }

        app->ExpectError("Network Disconnect");
        Enter(stage, 1);
        for (std::size_t i = 0; i < stayed.size(); ++i)
        {
            // The client gets no steps for eight seconds, then the missing ones in one go, without
            // a frame between them. If the last look was later than the start of the cut, PlayTo
            // does nothing: a look at second 6 and a return at 12 give a cut from 6 on, not from
            // 4.
            PlayTo(moments[i].returns - Seconds(8));
            app->Run(8);
            while (server->Sent() < moments[i].returns)
                server->SendNext();
            EXPECT_EQ(Difference(stayed[i], LookAt(moments[i].looks)), "") << "cut off, step " << moments[i].returns;
        }
    }
};

class ReturningToAStage : public ReturningPlayer, public testing::WithParamInterface<int>
{
};

TEST_P(ReturningToAStage, ShowsAndTellsWhatTheOthersSeeAndHear)
{
    StartWithTestTables();
    Enter(GetParam(), 1);
    std::vector<Moment> moments;
    for (const int second : {1, 12, 30, 50, 75, 90, 118})
        moments.push_back({Seconds(second), Seconds(second + 5)});
    ExpectToSeeTheSame(GetParam(), moments);
}

INSTANTIATE_TEST_SUITE_P(Stages, ReturningToAStage, testing::ValuesIn(Stages::All), testing::PrintToStringParamName());

TEST_F(ReturningPlayer, WaitsForTheNextRoundWithTheOthers)
{
    StartWithTestTables();
    Enter(Stages::CustomerRace, 1);
    // Goes step by step, so that `end` is the very step at which the pause begins. The 900 seconds
    // bound the loop if neither a pause nor an end comes.
    while (server->Sent() < Seconds(900) && EngineBattle::Instance()->GetEnginePeriod() < EnginePeriod::End &&
           !IsBetweenRounds())
        PlayTo(server->Sent() + 1);
    const int end = server->Sent();
    ExpectToSeeTheSame(Stages::CustomerRace, {{end, end + Seconds(3)}, {end + Seconds(2), end + Seconds(10)}});
}

/// What befalls the player's chef in a step.
struct Misfortune
{
    int step;
    std::function<void(Player&)> happen;
    // The listener keeps the address of this object, which must therefore not be moved or copied
    // while it is subscribed.
    Subscription steps =
        EventManager.Subscribe(EventToView::EVT_BATTLE_PREDICTION_REVISE, ListenInStep<&Misfortune::OnStep>(this));

    void OnStep()
    {
        // Equality makes it happen once in each play of the battle. A client that returns later
        // meets it too, as it works through the earlier steps.
        if (EngineBattle::Instance()->StepCountClient() == step)
            happen(*MoveableManager::Instance()->GetSelfPlayer());
    }
};

TEST_F(ReturningPlayer, AwaitsHisRebirthWithTheOthers)
{
    constexpr int Death = Seconds(20);
    StartWithTestTables();
    // Made before the first Enter and kept to the end of the test, so that it strikes alike in
    // each of the battles that are compared.
    Misfortune misfortune{Death, [](Player& chef) { chef.OnDeath(DeathTriggerType::Water); }};
    Enter(Stages::ScoreRace, 1);
    ExpectToSeeTheSame(Stages::ScoreRace,
                       {{Death + 5, Death + Seconds(2.5)}, {Death + Seconds(2), Death + Seconds(10)}});
}

TEST_F(ReturningPlayer, LiesWhereHeHasSlipped)
{
    constexpr int Fall = Seconds(20);
    StartWithTestTables();
    Misfortune misfortune{Fall, [](Player&)
                          {
                              RunningApp::Lua("local State = require('@Lua.skills.state') "
                                              "State.Apply('slip', MoveableManager.Instance.SelfPlayer.Data)");
                          }};
    Enter(Stages::ScoreRace, 1);
    ExpectToSeeTheSame(Stages::ScoreRace, {{Fall + 2, Fall + 32}, {Fall + 2, Fall + Seconds(10)}});
}

TEST_F(ReturningPlayer, SeesTheResultOfABattleThatEndsWhileItLoads)
{
    const auto readResult = [&]
    {
        app->WaitForState("GameMain");
        app->Run(1);
        // Empty without a result card. The check for "" below keeps two missing cards from passing
        // as equal results.
        return RunningApp::Find("Result/Card") ? RunningApp::DescribeUi() : "";
    };
    StartWithTestTables();
    Enter(Stages::LiveRace, 1);
    while (server->Sent() < Seconds(900) && EngineBattle::Instance()->GetEnginePeriod() < EnginePeriod::End)
        PlayTo(server->Sent() + 1);
    const int end = server->Sent();
    const std::string result = readResult();
    EXPECT_NE(result, "");
    Enter(Stages::LiveRace, end);
    EXPECT_EQ(readResult(), result);
}

TEST_F(ReturningPlayer, ReadsAsAnObserverWhoHasWonARound)
{
    StartWithTestTables();
    Enter(Stages::CustomerRace, 1, LockStepMode::Observer);
    // The test sends no steps from here on: an observer asks for them, and EmptySteps answers with
    // as many as he wants.
    ASSERT_TRUE(app->RunUntil([] { return RunningApp::Find("Banner") && IsBetweenRounds(); }, 150));
    EXPECT_EQ(app->TextOf("Banner"), app->Text("battle_round_over"));
    EXPECT_EQ(app->TextOf("Notice/Text"), app->Text("battle_team_won_round"));
}

} // namespace
} // namespace brigade
