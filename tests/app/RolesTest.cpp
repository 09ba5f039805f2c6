/*
 * Plays whole battles as a player, as two kinds of observer and as a replay, and checks that
 * sounds, controls and reported outcomes fit the role. The first fixture takes the roles through a
 * stage given as test parameter: order events from the bus fill a set, sounds are picked up after
 * frames, and the two tallies must agree in the end. The second goes on watching a live race once
 * the own team is out, and compares the cards on screen with what a script reads from the battle.
 * Server steps and app frames are driven separately, so the tests decide how they interleave.
 */
#include "app/RobotBattle.h"
#include "battle/entities/MoveableManager.h"
#include "battle/orders/Order.h"
#include "battle/stages/TeamController.h"
#include "battle/stages/TeamManager.h"
#include "events/EventBus.h"
#include "events/EventToView.h"
#include "framework/sound/AudioManager.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Label.h"
#include "support/battle/LocalBattle.h"

#include <filesystem>
#include <gtest/gtest.h>
#include <set>

namespace brigade
{
namespace
{

/// How somebody is there when a battle is played. Whoever is out of the live race was a player first.
struct Role
{
    const char* name;
    LockStepMode mode;
    // Such a role enters with ObserverPlayerId 0 instead of the own player's id, and its order
    // events are counted for whichever team they belong to.
    bool isWholeKitchen = false;
};

constexpr std::array Roles{Role{"player", LockStepMode::Server}, Role{"observer", LockStepMode::Observer, true},
                           Role{"follower", LockStepMode::Observer}, Role{"replay", LockStepMode::Replay}};

class EachRole : public RobotBattle, public testing::WithParamInterface<int>
{
protected:
    void Enter(const Role& given)
    {
        // Must be set before the battle is entered, because prepare reads the role through this
        // pointer and so does OnOrder when an event arrives during loading.
        role = &given;
        const auto prepare = [this](GameRoom& room)
        {
            room.IsSceneList = false;
            room.ObserverPlayerId = role->isWholeKitchen ? 0 : room.GetSelfPlayer()->playerId;
            room.IsRequired = Stages::IsSchool(GetParam());
            room.MissionId = room.IsRequired ? 1 : 0;
        };
        RobotBattle::Enter(GetParam(), 1, role->mode, prepare);
        // Stops what began to sound while entering, so that the tallies reset below start from
        // silence. The same fixture object plays the roles one after another.
        Listen();
        bells = 0;
        orderEvents.clear();
        tunes.clear();
        seen.clear();
    }

    /// So many steps, with a picture every few of them.
    void Play(int steps)
    {
        constexpr int StepsPerFrame = 3;
        for (int i = 0; i < steps; ++i)
        {
            server->SendNext();
            // Frames come at i = 0, 3, 6 and so on, and each is given the time of three steps, so
            // the picture keeps pace with the battle.
            if (i % StepsPerFrame != 0)
                continue;
            app->Frame(StepsPerFrame * RunningApp::FrameSeconds);
            Listen();
        }
        Look();
    }

    static Team OwnTeam() { return TeamManager::Instance()->SelfTeam(); }

    static bool IsOut(Team team)
    {
        const TeamController* const record = TeamManager::Instance()->GetTeamController(team);
        // A team without a controller counts as still in the race.
        return record && record->Lose();
    }

    const Role* role = nullptr;
    std::set<std::tuple<int, int, OrderQuality>> orderEvents; ///< of the orders that this role sees
    int bells = 0;
    std::string tunes;
    std::set<std::string> seen;

private:
    /// Hears each sound once.
    void Listen()
    {
        for (AudioSource* const source : AudioManager::Instance()->Object().GetComponentsInChildren<AudioSource>())
        {
            // Looping sources are left alone: they are neither counted nor stopped.
            if (!source->IsPlaying() || source->Loops())
                continue;
            const std::string name = std::filesystem::path(source->Clip()->Name()).stem().string();
            // Adds one when the clip's file name begins with "order", and nothing otherwise.
            bells += name.starts_with("order");
            // Names are appended, so a tune heard twice would read "wonwon" and fail the
            // comparison with a single name.
            if ((name == "won" || name == "lost") && RunningApp::State() == "GamePlay")
                tunes += name;
            // Without this the same sound would be counted again after the next frame.
            source->Stop();
        }
    }

    void Look()
    {
        // The suffix keeps apart what was on screen before and after the own team lost. One
        // control can thus leave two entries, and the test can demand one and forbid the other.
        for (const char* const name : {"ButtonA", "HeadArrow", "FishingHint", "Out/Watch"})
            if (RunningApp::Find(name))
                seen.insert(name + std::string(IsOut(OwnTeam()) ? " of who is out" : ""));
    }

    /// Equal sounds of one step are one.
    template <int Event>
    void OnOrder(Order* order)
    {
        const Team team = order->GetTeam();
        if (team == Team::NoTeam && order->TableGuid() == 0)
            return; // a lucky cat's wish
        // The role is still null between the fixture's construction, when the subscriptions begin,
        // and the first Enter. Orders of a team that has lost are not counted for any role.
        if (role && (role->isWholeKitchen || team == Team::NoTeam || team == OwnTeam()) && !IsOut(team))
            orderEvents.emplace(EngineBattle::Instance()->StepCountClient(), Event, order->Quality());
    }

    // The numbers 1 to 3 go into the set's entries, so that different events of one step stay
    // distinct. Declared last, the subscriptions are destroyed before the tallies they write to.
    Subscription mOrders[3]{
        EventManager.Subscribe(EventToView::EVT_NEW_ORDER, brigade::Listen<&EachRole::OnOrder<1>>(this)),
        EventManager.Subscribe(EventToView::EVT_ORDER_FINISH, brigade::Listen<&EachRole::OnOrder<2>>(this)),
        EventManager.Subscribe(EventToView::EVT_ORDER_TIMEOUT, brigade::Listen<&EachRole::OnOrder<3>>(this))};
};

TEST_P(EachRole, HearsSeesAndReportsWhatIsTrueForIt)
{
    StartWithTestTables();
    for (const Role& each : Roles)
    {
        SCOPED_TRACE(each.name);
        Enter(each);
        const FightMode mode = EngineBattle::Instance()->GetFightMode();
        const bool hasRods = !MoveableManager::Instance()->GetAllContainers(ContainerType::FishingRod).empty();
        const auto isOver = [] { return EngineBattle::Instance()->GetEnginePeriod() >= EnginePeriod::End; };
        // The bound of 900 battle seconds keeps a battle that does not finish from hanging the
        // test; the assertion after the loop then reports it.
        for (int second = 0; second < 900 && !isOver(); ++second)
            Play(Seconds(1));
        ASSERT_TRUE(isOver());
        // Asked before the further five seconds, in which a replay already leaves the kitchen.
        const char* const tune = TeamManager::Instance()->CheckTeamWinner(OwnTeam()) ? "won" : "lost";
        Play(Seconds(5));

        EXPECT_EQ(bells, std::ssize(orderEvents));
        // A replay leaves the kitchen at its end.
        if (each.mode != LockStepMode::Replay)
        {
            // The condition covers the whole conjunction: who watches the whole kitchen hears no
            // tune, except in an endless battle, where the own team's result is played to him too.
            EXPECT_EQ(tunes, each.isWholeKitchen && mode != FightMode::Endless ? "" : tune);
        }
        EXPECT_EQ(server->Outcomes(), Stages::IsSchool(GetParam()) && each.mode == LockStepMode::Server ? 1 : 0);
        EXPECT_EQ(seen.contains("ButtonA"), each.mode != LockStepMode::Observer);
        EXPECT_EQ(seen.contains("HeadArrow"), each.mode == LockStepMode::Server);
        EXPECT_EQ(seen.contains("FishingHint"), each.mode == LockStepMode::Server && hasRods);
        EXPECT_FALSE(seen.contains("ButtonA of who is out"));
        EXPECT_FALSE(seen.contains("Out/Watch"));
        EXPECT_EQ(seen.contains("Out/Watch of who is out"),
                  each.mode != LockStepMode::Observer && mode == FightMode::LiveRace);
    }
}

INSTANTIATE_TEST_SUITE_P(Stages, EachRole, testing::ValuesIn(Stages::All), testing::PrintToStringParamName());

/// Looks on at a live race, in which each chef has orders of his own.
class Onlooker : public RobotBattle
{
protected:
    // Draws a frame after every step, unlike the other fixture, so the cards are never more than
    // one step behind.
    void Play(int steps)
    {
        for (int i = 0; i < steps; ++i)
        {
            server->SendNext();
            app->Frame();
        }
    }

    /// The dishes on the cards, and the golden name.
    static std::string Shown()
    {
        std::string shown;
        // The order of the two parts matters: dishes first and the name last, each ended by a bar,
        // just as Named builds its string.
        for (const char* const part : {"OwnOrders", "Names"})
            for (const Label* const label : RunningApp::Find(part)->GetComponentsInChildren<Label>())
                if (label->Object().Name() == "Name" || (label->Object().Name() == "Text" && label->color.b < 0.6F))
                    shown += label->text + "|";
        return shown;
    }

    /// The same of the chef whom the button names.
    static std::string Named(const std::string& button)
    {
        // The long brackets let a caption contain quotes. A chef who is out contributes his name
        // but no dishes, and a caption that fits nobody gives an empty string.
        return RunningApp::Lua("local caption = [[" + RunningApp::TextOf(button) + R"(]]
            local Battle, Texts = require "@Lua.battle.battle", require "@Lua.core.texts"
            local shown = ""
            for _, chef in ipairs(MoveableManager.Instance:GetAllPlayers()) do
                if Battle.WatchingText(chef) == caption then
                    local isOut = TeamManager.Instance:GetTeamController(chef.Team).Lose
                    for _, order in ipairs(isOut and {} or OrderManager.Instance:GetOrders(chef.Team)) do
                        shown = shown .. Texts.Get("dish_" .. order.Formula.id_key) .. "|"
                    end
                    shown = shown .. Battle.NameOf(chef.RoomPlayer) .. "|"
                end
            end
            return shown)");
    }
};

TEST_F(Onlooker, SeesTheOrdersAndTheNameOfWhomTheButtonNames)
{
    StartWithTestTables().ProlongLiveRace();
    for (const Role& role : Roles)
    {
        SCOPED_TRACE(role.name);
        Enter(Stages::LiveRace, 1, role.mode,
              [&](GameRoom& room)
              { room.ObserverPlayerId = role.isWholeKitchen ? 0 : room.GetSelfPlayer()->playerId; });
        while (!TeamManager::Instance()->GetTeamController(TeamManager::Instance()->SelfTeam())->Lose())
            Play(1);
        Play(Seconds(6)); // by then the camera has left who is out

        // Observers have the Follow button from the start, while a player or a replay gets the
        // other one once the own team is out.
        const std::string button = role.mode == LockStepMode::Observer ? "Follow" : "Out/Watch";
        for (int i = 0; i < 3; ++i)
        {
            for (int wait = 0; wait < Seconds(1) && Shown() != Named(button); ++wait)
                Play(1); // a served order's card still flies off
            EXPECT_EQ(Shown(), Named(button)) << RunningApp::TextOf(button);
            app->Click(button);
            // A frame without a server step: the cards must follow the click by themselves and not
            // wait for the battle to move on.
            app->Frame();
            EXPECT_EQ(Shown(), Named(button)) << "while the battle stands still";
        }
    }
}

} // namespace
} // namespace brigade
