/*
 * Drives sample battles and checks which sounds the game starts for the player at its seat or for
 * an observer. A test lets the battle play in, empties the record with Heard, raises an event or
 * calls a manager, and reads from Heard what that has started. Heard also stops what it reports,
 * so the order of its calls matters: without the emptying call, older sounds leak into the next
 * expectation. Orders, winners and views come from singletons, so a LoggedBattle has to be running
 * before they are used.
 */
#include "battle/entities/MoveableManager.h"
#include "battle/entities/player/Player.h"
#include "battle/kitchen/Station.h"
#include "battle/orders/Order.h"
#include "battle/orders/OrderManager.h"
#include "battle/orders/OrderPVEMode.h"
#include "battle/stages/AbstractStageMode.h"
#include "battle/stages/TeamController.h"
#include "battle/stages/TeamManager.h"
#include "config/DataManager.h"
#include "events/EventBus.h"
#include "events/EventToView.h"
#include "events/EventViewToView.h"
#include "framework/sound/AudioManager.h"
#include "support/battle/LoggedBattle.h"
#include "view/camera/CameraControl.h"
#include "view/characters/MonoPlayer.h"
#include "view/flow/MonoMoveableManager.h"
#include "view/flow/MonoSoundManager.h"

#include <element.pb.h>
#include <filesystem>
#include <gtest/gtest.h>

namespace brigade
{
namespace
{

constexpr int OrderNew = 40001052, OrderFinished = 40001048;

/// The sounds that have started since the last time.
std::string Heard()
{
    // Walks the audio sources below the manager and leaves out the one for background music, which
    // could otherwise turn up in any answer. A clip file ordernew.wav adds "ordernew " with a
    // trailing space, so the expectations carry that space too; silence is an empty string.
    std::string names;
    for (const AudioSource* source : AudioManager::Instance()->Object().GetComponentsInChildren<AudioSource>())
        if (source->IsPlaying() && source != AudioManager::Instance()->GetBgmSource())
            names += std::filesystem::path(source->Clip()->Name()).stem().string() + " ";
    // Without this, a clip that lasts until the next call would be reported twice.
    AudioManager::Instance()->StopAll();
    return names;
}

TEST(BattleSounds, ATeamHearsItsOwnOrdersAndHowTheGameEndsForIt)
{
    LoggedBattle battle;
    battle.Play(Seconds(4));
    // The inner lambda copies the event number, since it outlives the call that made it.
    const auto announce = [](int event)
    { return [event](Order* order, Player&) { EventManager.DispatchEvent(event, order); }; };
    struct Case
    {
        const char* ofOwnTeam;
        const char* ofRivals;
        std::function<void(Order*, Player&)> happen;
    };
    const Case cases[] = {
        {"ordernew ", "", announce(EventToView::EVT_NEW_ORDER)},
        {"orderfinished ", "", announce(EventToView::EVT_ORDER_FINISH)},
        {"ordertimeout ", "", announce(EventToView::EVT_ORDER_TIMEOUT)},
        {"refused ", "",
         [](Order*, Player& chef)
         { EventManager.DispatchEvent(EventToView::EVT_SHOW_TIPS, chef.GetGuid(), 0, std::string_view()); }},
        {"won ", "lost ",
         [](Order*, Player& chef)
         {
             // The winner has to be set before the end is announced. For the own chef that makes
             // "won " due; for the rival it makes TeamB the winner, which the same listener hears
             // as "lost ".
             TeamManager::Instance()->SetWinnerTeam(chef.GetTeam());
             EventManager.DispatchEvent(EventViewToView::EVT_END_GAME);
         }},
    };

    const auto& dish = *DataManager::Instance()->Get<RES::PB_Formula>(1);
    Player& rival = battle.Chef(2);
    ASSERT_EQ(rival.GetTeam(), Team::TeamB);
    Order* const ownOrder = OrderManager::Instance()->GenerateOrder(&dish, Team::TeamA, nullptr, false);
    Order* const rivalOrder = OrderManager::Instance()->GenerateOrder(&dish, Team::TeamB, nullptr, false);
    Heard();
    for (const Case& event : cases)
    {
        event.happen(ownOrder, battle.Chef());
        EXPECT_EQ(Heard(), event.ofOwnTeam);
        event.happen(rivalOrder, rival);
        // Four of the five cases expect silence here, so the message names the case by its other
        // sound.
        EXPECT_EQ(Heard(), event.ofRivals) << event.ofOwnTeam;
    }
}

TEST(BattleSounds, AnObserverHearsWhomHeChoseLast)
{
    LoggedBattle battle({.mode = LockStepMode::Observer});
    battle.Play(Seconds(4));
    MonoMoveableManager& views = *MonoMoveableManager::Instance();
    // Stays the winner for both verdicts, so the change from silence to "won " comes from whom the
    // observer watches.
    TeamManager::Instance()->SetWinnerTeam(Team::TeamB);
    const auto verdict = []
    {
        Heard();
        EventManager.DispatchEvent(EventViewToView::EVT_END_GAME);
        return Heard();
    };
    EXPECT_EQ(verdict(), "") << "the whole kitchen has neither won nor lost";

    views.ChangeGodView(false);
    views.Find<MonoPlayer>(battle.Chef().GetGuid())->OnRebornHandle({});

    const int rival = battle.Chef(2).GetGuid();
    views.ChangeLookPlayer(rival);
    CameraControl::Instance()->AttachLerp(views.Find(rival)->transform.Get());
    Heard();
    const auto play = [](Team team, int sound)
    { MonoSoundManager::Instance()->PlaySound(sound, PB_SoundVisibility::SELF_TEAM, static_cast<int>(team), false); };
    // Both teams sound before the one reading, so a single string shows that TeamA is kept out and
    // TeamB let through.
    play(Team::TeamA, OrderNew);
    play(Team::TeamB, OrderFinished);
    EXPECT_EQ(Heard(), "orderfinished ");
    EXPECT_EQ(verdict(), "won ");
}

TEST(BattleSounds, EverybodyHearsTheOrdersOfASharedGuestAsOneBell)
{
    for (const int seat : {0, 2})
    {
        LoggedBattle battle({.stage = Stages::CustomerRace, .ownSeat = seat});
        const auto orders = [] { return OrderManager::Instance()->GetOrders(Team::TeamA); };
        // Emptying the record before each Play leaves in it only what the last one sounded, the
        // one that brought the orders. Ten seconds bound the loop; if no order has come by then,
        // the size check fails.
        while (orders().empty() && battle.Step() < Seconds(10))
        {
            Heard();
            battle.Play();
        }
        EXPECT_GT(orders().size(), 1u);
        EXPECT_EQ(Heard(), "ordernew ") << seat;
    }
}

TEST(BattleSounds, AWishThatALuckyCatGivesUpIsNoMissedOrder)
{
    LoggedBattle battle({.stage = Stages::Pve, .mode = LockStepMode::Observer});
    battle.Play(Seconds(4));
    const auto* const dish = DataManager::Instance()->Get<RES::PB_Formula>(1);
    const auto cats = MoveableManager::Instance()->GetAllContainers(ContainerType::LuckyCat);
    ASSERT_FALSE(cats.empty());
    const auto* const cat = As<Station>(cats.front());
    Order* const wish = OrderManager::Instance()->PveMode()->GenerateLuckyCatOrder(dish, cat);
    Heard();
    EventManager.DispatchEvent(EventToView::EVT_ORDER_TIMEOUT, wish);
    EXPECT_EQ(Heard(), "");
}

TEST(BattleSounds, ALiveRaceIsSilentAboutTheStageClockAndTheOrdersOfWhoeverIsOut)
{
    // Both stages are asked for the same two sounds: the score race shows that they can be heard
    // at all, the live race that they are held back.
    for (const auto& [stage, heard] : {std::pair{Stages::ScoreRace, "countdown timeup "}, {Stages::LiveRace, ""}})
    {
        LoggedBattle battle({.stage = stage});
        battle.Play(Seconds(4));
        Heard();
        EventManager.DispatchEvent(EventToView::EVT_PLAY_SOUND, AbstractStageMode::CountdownSound);
        EventManager.DispatchEvent(EventToView::EVT_PLAY_SOUND, AbstractStageMode::LastSecondSound);
        EXPECT_EQ(Heard(), heard);
    }

    LoggedBattle battle({.stage = Stages::LiveRace});
    battle.Play(Seconds(4));
    const auto& dish = *DataManager::Instance()->Get<RES::PB_Formula>(1);
    Order* const order = OrderManager::Instance()->GenerateOrder(&dish, Team::TeamA, nullptr, false);
    // The turn with the team still in play comes first and must be heard, which gives the silence
    // after SetLose(true) its meaning.
    for (const bool isOut : {false, true})
    {
        TeamManager::Instance()->GetTeamController(Team::TeamA)->SetLose(isOut);
        Heard();
        EventManager.DispatchEvent(EventToView::EVT_NEW_ORDER, order);
        EventManager.DispatchEvent(EventToView::EVT_ORDER_TIMEOUT, order);
        EXPECT_EQ(Heard(), isOut ? "" : "ordernew ordertimeout ");
    }
}

} // namespace
} // namespace brigade
