// Real clients in their own processes play through the stand-in server. As they stand, the battles are cut short and
// run on a virtual clock; tests/online/long plays them whole and in real time. BRIGADE_ONLINE_SEED chooses other
// battles and other packets to lose; BRIGADE_ONLINE_LOG prints the clients' logs.

#include "core/Clock.h"
#include "support/online/DelayMeter.h"
#include "support/online/OnlineGame.h"

#include <cstdlib>
#include <fmt/format.h>
#include <gmock/gmock.h>
#include <optional>
#include <set>
#include <span>
#include <string>
#include <vector>

namespace brigade
{
namespace
{

using Place = ClientStatus::Place;

// Only the presence of the variable counts, so even an empty value or a 0 turns the long form on.
const bool IsLongForm = std::getenv("BRIGADE_ONLINE_LONG") != nullptr;

// Battles run at 30 steps a second, so a step lasts about 33.3 ms. The same 30 turns seconds into
// frames in RunToSecond.
constexpr double StepMs = 1000.0 / 30;

// The bounds on the delay in the first test are multiples of this round trip, so they move along
// when it is changed.
constexpr LinkFaults Train{.roundTripMs = 150, .jitterMs = 50, .loss = 0.1, .duplicates = 0.02, .reorders = 0.02};
constexpr LinkFaults Steady{.roundTripMs = 150};
// Nothing gets through while this is set. A test ends the tunnel by setting Train or Steady for
// the same uid again.
constexpr LinkFaults Tunnel{.roundTripMs = 150, .isCut = true};

/// For a client's command "lua": its battle server's verdict arrives.
const std::string Verdict = R"( local report = {head = {cmd = 9009}, cs_body = {battle_report_ntf = {}}}
                                local packet = require('pb').encode('ProtoPkg.Msg', report)
                                NetManager.Instance:OnReceive(ESessionType.Battle, packet, #packet, 0))";

// Holds one game with its server and clients for each test. The usual order is Open, StartPlayers,
// Meet, and then whatever the test does to the line or the clients. Open has to come first, since
// the other helpers and TearDown use game without asking whether it is there.
class Online : public testing::Test
{
protected:
    // The clock follows the form of the run unless a test says otherwise, as the one with many
    // battles in a row does.
    void Open(const LinkFaults& faults, StandInServer::Settings settings, bool isRealTime = IsLongForm)
    {
        // The faults given here replace those in settings.wire, which is why callers leave wire
        // empty.
        settings.wire.faults = faults;
        // A fixed seed makes a run choose the same battles again.
        settings.seed = 1;
        // One number sets both the seed of the battles and that of the line, so a failed run can
        // be repeated with the same lost packets. Text that is no number counts as 0.
        if (const char* const seed = std::getenv("BRIGADE_ONLINE_SEED"))
            settings.wire.seed = settings.seed = std::atoi(seed);
        game.emplace(isRealTime ? OnlineGame::Time::Real : OnlineGame::Time::Virtual, settings);
    }

    // An error in a client's log fails the test even if all its other checks pass. A test that
    // provokes one therefore sends "expect" with a part of its text to the client beforehand.
    void TearDown() override
    {
        for (ClientProcess& client : game->Clients())
        {
            EXPECT_EQ(client.Status().errors, 0) << client.Name();
            client.Quit();
        }
    }

    // Waits for the state, not for a change: if the client is still in that place from before,
    // this returns at once. Where a place is left and entered again, await the one in between
    // first.
    void AwaitPlace(const ClientProcess& client, Place place)
    {
        game->Await(fmt::format("{} gets to place {}", client.Name(), int(place)),
                    [&] { return client.Status().place == place; });
    }

    /// Until the player has the chef again, as every client sees it.
    void AwaitControl(const ClientProcess& client)
    {
        // The seat of the awaited client is looked up in the view of each of the players. So
        // players may hold only clients whose view has such a seat; observers are kept out of it.
        const auto seesPlayer = [&](const ClientProcess* other)
        { return !other->Status().isRobotPlaying[client.Status().seat]; };
        // The client's own canInput is not enough, because the others learn of the change by a
        // frame that may reach them later.
        game->Await(client.Name() + " plays",
                    [&] { return client.Status().canInput && std::ranges::all_of(players, seesPlayer); });
    }

    // Logs in as a guest and sets the client to cook by itself. It returns the client, so that a
    // call can be wrapped around Start. Tests that need a chef who does not cook send "walk"
    // afterwards or click Guest themselves.
    ClientProcess& LogIn(ClientProcess& client)
    {
        game->Click(client, "Guest");
        game->Ask(client, "cook ");
        return client;
    }

    /// Each has another chef.
    void StartPlayers(int count)
    {
        // The name stands for the account: a client started later under the same name gets the
        // same uid and with it the same seat.
        for (int i = 0; i < count; ++i)
            players.push_back(&game->Start(fmt::format("player{}", i + 1)));
        for (int i = 0; i < count; ++i)
        {
            // The chef is chosen before the login, so that it is settled by the time a match is
            // asked for.
            game->Ask(*players[i], fmt::format("lua require('@Lua.core.profile').ChooseChef({})", i + 1));
            LogIn(*players[i]);
        }
    }

    /// The players ask for a match; afterwards they are sorted by seat.
    void Meet(int stage = 1001)
    {
        // All ask before anybody is waited for. With a wait in this loop, the first would look for
        // mates who have not asked yet.
        for (ClientProcess* player : players)
        {
            AwaitPlace(*player, Place::Lobby);
            game->Click(*player, fmt::format("Stage{}", stage));
            game->Click(*player, "Online");
        }
        for (const ClientProcess* player : players)
            AwaitControl(*player);
        // From here on players[i] belongs to seat i, which the tests use to index the server's
        // seats, the statistics and the robot flags. Only the pointers move, so references to the
        // clients stay good.
        std::ranges::sort(players, {}, [](const ClientProcess* player) { return player->Status().seat; });
    }

    // The common start of the tests for four. Robots would fill the seats only after 600 seconds,
    // so the four clients meet each other however slowly they load.
    void StartFourOnATrain()
    {
        Open(Train, {.wire = {}, .robotSeconds = 600});
        StartPlayers(4);
        Meet();
    }

    // Counts the battle's own time and not the time since the call: second 8 is frame 240, and if
    // that has passed, this returns at once. The same number limits the wait, which is enough for
    // a battle that has just begun.
    void RunToSecond(int second)
    {
        game->Await(
            "the battle goes on", [&] { return game->Battle().Frame() >= second * 30; }, second);
    }

    // Finds the seat by uid, so it works before players is sorted and for a restarted client too.
    // The client must have a seat in the current battle, as the result of the search is used
    // unchecked; an observer has none.
    const ServedBattle::Seat& SeatOf(const ClientProcess& client)
    {
        return *std::ranges::find(game->Battle().Seats(), client.Status().uid, &ServedBattle::Seat::uid);
    }

    /// Plays to the end, which the short form calls now.
    void Finish()
    {
        // The long form lets the battle run out by itself. The short one puts the command for
        // victory into the frames, so that all clients end at the same step.
        if (!IsLongForm)
            game->Battle().AddCommand(0, ProtoComm::OPERATE_COMMAND_TYPE_GM, ProtoComm::GM_COMMAND_TYPE_VICTORY);
        // The limit has room for a whole battle, which only the long form needs.
        game->Await(
            "the battle ends", [&] { return game->Battle().IsOver(); }, 900);
        // The server may settle before the last client shows its result, and the checks that
        // follow read the clients' status.
        game->Run(1);
    }

    /// Checks that the server has a result, and that these clients have reported and shown it.
    void ExpectOneResult(const std::vector<ClientProcess*>& clients)
    {
        const ServedBattle& battle = game->Battle();
        // The first client's result is the measure for the others, and its winner is compared with
        // the server's. The list must not be empty.
        const ClientStatus::Result& result = clients.front()->Status().result;
        EXPECT_EQ(result.winner, battle.Result().win_team_flag());
        EXPECT_GT(result.step, 0);
        for (const ClientProcess* client : clients)
        {
            const ServedBattle::Seat& seat = SeatOf(*client);
            EXPECT_EQ(client->Status().result, result) << client->Name();
            // Without a report the next line would read an empty optional. The assertion leaves
            // only this function; the test itself goes on.
            ASSERT_TRUE(seat.report) << client->Name();
            EXPECT_EQ(seat.report->status_hash(), battle.Result().status_hash()) << client->Name();
            // Hashes are reported every 30 steps, so the last report must be among the last two.
            // If the battle ends at step 1000, it must be for a frame after 940.
            EXPECT_GT(seat.lastHashFrame, result.step - 60) << client->Name();
            fmt::print("{}: {} hash reports, {} wrong, {} takeovers\n", client->Name(), seat.hashReports,
                       seat.wrongHashes, seat.takeovers);
        }
        // The disagreements are only printed here, because a test with a forged hash has some.
        // ExpectAgreement is the stricter check.
        fmt::print("{} steps, scores {}:{}, {} disagreements\n", result.step, result.scores[0], result.scores[1],
                   battle.Disagreements());
    }

    // For battles that all the players finish with the same state. Whoever left early must be
    // taken out of players before.
    void ExpectAgreement()
    {
        EXPECT_EQ(game->Battle().Disagreements(), 0);
        ExpectOneResult(players);
    }

    /// Checks that the player's commands get into the frames again.
    void ExpectToPlayOn(const ClientProcess& client)
    {
        // This has to be a copy. A reference would follow the server's counts, and the comparison
        // below would never see a difference.
        const auto before = SeatOf(client).commands;
        // Any kind of command will do, and a changed count of one kind makes the whole differ.
        game->Await(
            client.Name() + " plays on", [&] { return SeatOf(client).commands != before; }, 20);
        // Three more seconds bring about three more hash reports, so that a wrong state after a
        // return shows in the caller's checks.
        game->Run(3);
    }

    /// A count of the player's deeds, as GameInfoRecorder keeps it on the player's own client.
    int CountOf(const char* deed, ClientProcess& client)
    {
        // The answer comes as text. If the script returns something other than a number, stoi
        // throws and the test fails there.
        return std::stoi(
            game->Ask(client, fmt::format("lua return GameInfoRecorder.Instance:{}({})", deed, client.Status().uid)));
    }

    /// How fast chefs cook depends on who stands in whose way.
    void AwaitServingOfBothTeams()
    {
        // Applies to each wait and not to their sum.
        constexpr double Patience = 120;
        // Cutting is awaited from each player, because the statistics of each are checked later.
        // Serving is asked of one in each team only.
        for (ClientProcess* player : players)
            game->Await(
                player->Name() + " has cut food", [&] { return CountOf("GetFinishChop10S", *player) > 0; }, Patience);

        const auto hasServed = [&](ClientProcess* player) { return CountOf("GetFinishedOrderCount", *player) > 0; };
        // Relies on four players sorted by seat: the first two are one team and the last two the
        // other.
        for (const auto team : {std::span(players).first(2), std::span(players).last(2)})
            game->Await(
                fmt::format("{} or {} has served", team[0]->Name(), team[1]->Name()),
                [&] { return std::ranges::any_of(team, hasServed); }, Patience);
    }

    /// Changes the client's state hash for good, as a desync would.
    void Forge(ClientProcess& client) { game->Ask(client, "forge "); }

    /// Makes the client keep its tips for TipsOf, since one may be gone before anybody looks.
    void KeepTips(ClientProcess& client)
    {
        // Wraps the function that shows a tip and still calls it, so the player sees no
        // difference. It must be in place before the tip in question, and before TipsOf, which
        // calls the function defined here.
        game->Ask(client, R"(lua local Tip, tips = require("@Lua.ui.tip"), {}
                                 local show = Tip.Show
                                 function Tip.Show(text)
                                     table.insert(tips, text)
                                     show(text)
                                 end
                                 function KeptTips() return table.concat(tips, "; ") end)");
    }

    /// The game's own text of a key, with the value in place of {0}.
    std::string TextOf(ClientProcess& client, const std::string& key, const std::string& value = "")
    {
        // Comparing with the client's own text keeps the tests free of any wording or language.
        // Key and value land between single quotes in the script, so they must not contain one.
        return game->Ask(client, fmt::format("lua return require('@Lua.core.texts').Get('{}', '{}')", key, value));
    }

    std::string FirstKitchen(ClientProcess& client)
    {
        // Takes two questions, since the row of the stage holds only the key of its name. 1001 is
        // also the stage that Meet chooses by default.
        return TextOf(client, game->Ask(client, "lua return require('@Lua.lobby.stages').Row(1001).stage_name"));
    }

    // All tips since KeepTips, joined by semicolons; an empty text means that none was shown.
    std::string TipsOf(ClientProcess& client) { return game->Ask(client, "lua return KeptTips()"); }

    // Empty until Open, because the server's settings differ from test to test.
    std::optional<OnlineGame> game;
    // The clients that take part in the battle, sorted by seat after Meet. These are plain
    // pointers to what game->Start returned; a test that restarts a client has to put the new one
    // in its place.
    std::vector<ClientProcess*> players;
};

// Four play over a bad line and a fifth joins as an observer. Besides the agreement of all
// clients, this checks what the server counted for each seat and how long a stick command takes
// until it runs.
TEST_F(Online, FourPlayersAndAnObserverSeeOneBattle)
{
    StartFourOnATrain();
    DelayMeter meter;
    game->OnTick = [&]
    {
        for (const ClientProcess* player : players)
            meter.Sample(player->Status());
    };
    // The observer starts eight seconds late, so it has to make up for frames that ran before it
    // came.
    RunToSecond(8);
    ClientProcess& observer = LogIn(game->Start("observer"));
    AwaitPlace(observer, Place::Lobby);
    game->Click(observer, "Watch");
    game->Click(observer, "Rows/1");
    RunToSecond(40);
    EXPECT_GT(observer.Status().step, 0);
    // The text names whom the observer follows. It is kept because only the difference after the
    // click shows that the view has moved on.
    const std::string followed = game->AwaitText(observer, "Follow");
    game->Click(observer, "Follow");
    EXPECT_NE(game->AwaitText(observer, "Follow"), followed);
    // Must come before Finish. The short form would otherwise end the battle before there are any
    // deeds to check.
    AwaitServingOfBothTeams();
    Finish();
    ExpectAgreement();

    const ServedBattle& battle = game->Battle();
    // A set, as both chefs of a team may have served; it also sorts the teams for the comparison
    // below.
    std::set<int> teamsThatServed;
    for (int i = 0; i < 4; ++i)
    {
        SCOPED_TRACE(i);
        const ServedBattle::Seat& seat = battle.Seats()[i];
        // Seats, statistics and players share the index i only because Meet has sorted the
        // players.
        const ProtoComm::FighterTask& deeds = battle.Result().fighter_statistics(i).fighter_task();
        EXPECT_EQ(seat.takeovers, 0);
        // One report is due every 30 steps, and the last may be missing: a battle of 1250 steps
        // must have at least 1250 / 30 - 1 = 40.
        EXPECT_GE(seat.hashReports, players[i]->Status().result.step / 30 - 1);
        // A seat without any stick command has no entry, and at then throws instead of comparing.
        EXPECT_GT(seat.commands.at(ProtoComm::OPERATE_COMMAND_TYPE_JOYSTICK), 50);
        EXPECT_GT(deeds.cut_food_size(), 0);
        // The next line reads the first entry, so the test must stop here if there is none.
        ASSERT_EQ(deeds.use_skill_size(), 1);
        EXPECT_GT(deeds.use_skill(0).use_count(), 0);
        if (!deeds.finish_order().empty())
            teamsThatServed.insert(battle.Result().fighter_statistics(i).team_flag());
    }
    EXPECT_THAT(teamsThatServed, testing::ElementsAre(1, 2));

    const DelayMeter::Delays delays = meter.Between(battle);
    fmt::print("{} stick commands ran after {:.0f} ms (median), {:.0f} ms (99th percentile)\n", delays.sorted.size(),
               delays.Percentile(50), delays.Percentile(99));
    // One and a half round trips are 225 ms. The short form allows half a step more, which makes
    // about 242 ms.
    EXPECT_LT(delays.Percentile(50), 1.5 * Train.roundTripMs + (IsLongForm ? 0 : StepMs / 2)); // the longer frames
    // The slowest commands are those whose packets got lost; five round trips give them 750 ms.
    EXPECT_LT(delays.Percentile(99), 5 * Train.roundTripMs);

    // The observer sees the end later than the players, so Finish has not waited for it.
    game->Await("the observer sees the end", [&] { return observer.Status().result.step != 0; });
    EXPECT_EQ(observer.Status().result, players[0]->Status().result);
    AwaitPlace(observer, Place::Lobby);
    for (ClientProcess* player : players)
        EXPECT_EQ(game->AwaitText(*player, "Result/Middle/Card/Stage"), FirstKitchen(*player));
}

// The connection is cut long enough for a robot to take the seat and then comes back. The client
// must catch up within the battle it is in, without joining anew.
TEST_F(Online, ARobotCooksForWhoIsCutOffUntilTheyCatchUp)
{
    StartFourOnATrain();
    RunToSecond(IsLongForm ? 60 : 6);
    ClientProcess& traveller = *players[2];
    game->Server().SetFaults(traveller.Status().uid, Tunnel);
    // Ten seconds are enough for the server to hand the chef to a robot and for the client to
    // notice the loss.
    game->Run(10);
    EXPECT_FALSE(traveller.Status().canInput);
    EXPECT_EQ(game->Ask(traveller, "text Reconnect"), TextOf(traveller, "battle_reconnecting"));
    // Another player's view shows that the takeover went into the frames: of the four seats only
    // the traveller's, seat 2, is with a robot.
    EXPECT_THAT(players[0]->Status().isRobotPlaying, testing::ElementsAre(false, false, true, false));

    // The line is as bad as before the tunnel, so catching up has to work with lost packets too.
    game->Server().SetFaults(traveller.Status().uid, Train);
    const double start = Clock::RealTime();
    AwaitControl(traveller);
    fmt::print("back in control {:.2f} s after the tunnel\n", Clock::RealTime() - start);
    // Having control must also mean being close to the server's latest frame, not only being
    // allowed to press buttons.
    EXPECT_GT(traveller.Status().step, game->Battle().Frame() - ServedBattle::CaughtUpFrames);
    ExpectToPlayOn(traveller);
    Finish();
    ExpectAgreement();
    // One takeover shows that the robot did not come and go repeatedly.
    EXPECT_EQ(SeatOf(traveller).takeovers, 1);
    EXPECT_EQ(SeatOf(traveller).joins, 1) << "the scripts were to notice nothing";
}

// Here the process itself is gone, unlike in the tunnel. The new one knows nothing of the battle
// and has to join again, which the server counts as a second join.
TEST_F(Online, WhoIsKilledRejoins)
{
    StartFourOnATrain();
    RunToSecond(IsLongForm ? 60 : 8);
    players[1]->Kill();
    game->Run(5);
    EXPECT_TRUE(players[0]->Status().isRobotPlaying[1]);

    // The new client takes the old one's index, so players stays sorted by seat and the checks at
    // the end read the right process.
    players[1] = &LogIn(game->Start(players[1]->Name()));
    AwaitControl(*players[1]);
    EXPECT_EQ(players[1]->Status().seat, 1);
    ExpectToPlayOn(*players[1]);
    Finish();
    ExpectAgreement();
    EXPECT_EQ(SeatOf(*players[1]).joins, 2);
}

// A client whose state differs is asked to enter the battle again, which must give it a correct
// state. A second difference must not throw it out once more.
TEST_F(Online, AForgedHashLeadsToOneReEntry)
{
    StartFourOnATrain();
    RunToSecond(IsLongForm ? 60 : 6);
    ClientProcess& forger = *players[3];
    // Has to be sent before the forgery, since TearDown accepts no error that was not announced.
    game->Ask(forger, "expect Hash Inconsistent");
    Forge(forger);
    EXPECT_EQ(game->AwaitText(forger, "Dialog/Card"), TextOf(forger, "Common_Hash_Inconsistency"));
    game->Click(forger, "Dialog/Yes");
    // Shows that the client has really left the kitchen. Without this, the next wait could be met
    // by the state before the re-entry.
    AwaitPlace(forger, Place::Elsewhere);
    AwaitControl(forger);

    // Taken after the return, so that only what comes later can change it. ExpectToPlayOn then
    // runs long enough for new reports, and the number must not grow.
    const int disagreements = game->Battle().Disagreements();
    const int wrongHashes = SeatOf(forger).wrongHashes;
    ExpectToPlayOn(forger);
    EXPECT_GT(disagreements, 0);
    EXPECT_EQ(game->Battle().Disagreements(), disagreements);

    // The second time it is told again, but plays on.
    Forge(forger);
    // Four more wrong reports take about 120 steps, or four seconds. By then the client has had
    // time to react, and the checks below can tell that it does not.
    game->Await("the server objects", [&] { return SeatOf(forger).wrongHashes >= wrongHashes + 4; });
    EXPECT_TRUE(forger.Status().canInput);
    EXPECT_EQ(game->Ask(forger, "text Dialog/Card"), "");

    Finish();
    // The forger's hash is wrong to the end, so only the other three can agree, and
    // ExpectAgreement would not do.
    ExpectOneResult({players[0], players[1], players[2]});
    // The server must blame the forger alone and not those who differ from it.
    for (int seat = 0; seat < 3; ++seat)
        EXPECT_EQ(SeatOf(*players[seat]).wrongHashes, 0);
}

// Here each seat is the local one somewhere, with its own view and interface: none of that may reach the hash.
TEST_F(Online, OneBattleAfterAnotherAgreesInEveryFightMode)
{
    // Uses the virtual clock even in the long form, as six whole battles in real time would take
    // too long.
    Open(Train, {.wire = {}, .robotSeconds = 600}, false);
    StartPlayers(4);
    // Each entry is a stage and its number of seats. The seats must not grow along the list:
    // resize only drops players here, and growing would add null pointers.
    for (const auto& [stage, seats] : {std::pair{1002, 4}, {1003, 4}, {1004, 2}, {1005, 2}, {1006, 2}, {1007, 2}})
    {
        SCOPED_TRACE(stage);
        players.resize(seats);
        Meet(stage);
        RunToSecond(10);
        // The long form plays each battle to its result. The short one stops after ten seconds and
        // only compares the hashes so far.
        if (IsLongForm)
        {
            Finish();
            ExpectAgreement();
            for (ClientProcess* player : players)
                game->Click(*player, "Result/Continue");
            continue;
        }

        EXPECT_EQ(game->Battle().Disagreements(), 0);
        for (ClientProcess* player : players)
        {
            // Ten seconds are 300 frames and so about ten reports; two of them may still be under
            // way.
            EXPECT_GE(SeatOf(*player).hashReports, 8);
            // Brings the client back to the lobby, where the next Meet waits for it.
            game->Ask(*player, "lua GameStateManager.Instance:ChangeState2GameMain()");
        }
    }
}

// Measures the delay of stick commands on a good line, then spoils the line or stops the client in
// several ways. Five seconds after each, the delay must be nearly what it was.
TEST_F(Online, TheDelayRecoversFiveSecondsAfterABadSpell)
{
    Open(Steady, {.wire = {}, .robotSeconds = 0});
    StartPlayers(1);
    ClientProcess& player = *players[0];
    game->Ask(player, "test-tables ");
    Meet();
    // Replaces the cooking from the login, so that the stick keeps moving and the meter has
    // commands to measure throughout.
    game->Ask(player, "walk ");
    DelayMeter meter;
    game->OnTick = [&] { meter.Sample(player.Status()); };
    // Runs one second longer than it measures, because commands from the end of the span still
    // need time to run. medianOfNext(3) takes four seconds and looks at the first three.
    const auto medianOfNext = [&](double seconds)
    {
        const double start = Clock::RealTime();
        game->Run(seconds + 1);
        return meter.Between(game->Battle(), start, start + seconds).Percentile(50);
    };
    // Lets the start of the battle pass, so that the measure for all spells is taken on a settled
    // line.
    game->Run(5);
    const double before = medianOfNext(3);

    // Four spells spoil the line and two stop the process while the line stays good. They follow
    // each other in one battle, so a delay left over from one would also show in the next.
    const struct
    {
        const char* name;
        LinkFaults faults;
        double seconds;
        bool isSuspended = false;
    } spells[] = {{"a slow and lossy stretch", {.roundTripMs = 700, .jitterMs = 300, .loss = 0.3}, 5},
                  {"a stall within the prediction", Tunnel, 1.2},
                  {"a stall beyond it", Tunnel, 2.5},
                  {"a tunnel", Tunnel, 10},
                  {"a glance at another application", Steady, 1, true},
                  {"a phone call", Steady, 20, true}};
    for (const auto& spell : spells)
    {
        game->Server().SetFaults(player.Status().uid, spell.faults);
        player.isSuspended = spell.isSuspended;
        game->Run(spell.seconds);
        // Both are set back after either kind of spell, so the five seconds begin with a good line
        // and a running client.
        player.isSuspended = false;
        game->Server().SetFaults(player.Status().uid, Steady);
        game->Run(5);
        const double after = medianOfNext(1);
        fmt::print("delay before {:.0f} ms; five seconds after {}: {:.0f} ms\n", before, spell.name, after);
        // The allowance of one and a half steps is 50 ms.
        EXPECT_LE(after, before + 1.5 * StepMs) << spell.name; // the phases of a step and of a frame
    }
}

// A client that comes back late must compute the whole battle so far. This measures how long that
// takes from the moment it hears of the battle.
TEST_F(Online, RejoinsQuicklyAtTheEndOfThreeMinutes)
{
    Open(Steady, {.wire = {}, .robotSeconds = IsLongForm ? 600.0 : 0.0});
    StartPlayers(IsLongForm ? 4 : 1);
    for (ClientProcess* each : players)
        game->Ask(*each, "test-tables ");
    Meet();
    ClientProcess* player = players[0];

    // Without a client the server's clock costs nothing, but it gives a battle up after two minutes.
    RunToSecond(IsLongForm ? 165 : 60);
    // In the short form the player is away from second 60 to 168. These 108 seconds stay below the
    // two minutes after which the server would give up.
    player->Kill();
    RunToSecond(168);
    player = players[0] = &game->Start(player->Name());
    // What was sent to the old process is gone with it, so the new one needs the command again.
    game->Ask(*player, "test-tables ");
    LogIn(*player);
    AwaitPlace(*player, Place::Lobby);
    // The time is taken only from here, so the start of the process and the login do not count.
    game->Await("it hears of its battle", [&] { return !game->Ask(*player, "text Waiting/Card").empty(); });

    const double start = Clock::RealTime();
    game->Await("it has caught up", [&] { return player->Status().canInput; });
    const double seconds = Clock::RealTime() - start;
    fmt::print("rejoined at step {} in {:.2f} s\n", player->Status().step, seconds);
    // Control must come at the present of the battle, at step 5040 or later, and not somewhere on
    // the way there.
    EXPECT_GE(player->Status().step, 168 * 30);
    EXPECT_LT(seconds, 2);
    Finish();
    ExpectAgreement();
}

// Follows one player through two lost connections, a departure by choice and a look at the
// recording, all with the same server.
TEST_F(Online, ALostConnectionLeadsToTheLobbyAndBack)
{
    Open(Steady, {.wire = {}, .robotSeconds = 0, .offersFastPath = true});
    StartPlayers(1);
    Meet();
    ClientProcess& player = *players[0];
    // Makes sure that the fast path is really in use; otherwise its loss would not be tested
    // below.
    EXPECT_EQ(game->Ask(player, "lua return NetManager.Instance:IsFastModeInUse(ESessionType.Battle)"), "true");

    game->Server().Kick(player.Status().uid);
    AwaitPlace(player, Place::Lobby);
    EXPECT_EQ(game->AwaitText(player, "Dialog/Card"), TextOf(player, "online_lost"));
    game->Click(player, "Dialog/Yes");
    EXPECT_EQ(game->Ask(player, "text Waiting/Card"), TextOf(player, "online_connecting"));

    // Once more, while the battle loads.
    AwaitPlace(player, Place::Elsewhere);
    // This kick hits a client that has no running battle yet, which is another path than the one
    // above.
    game->Server().Kick(player.Status().uid);
    AwaitPlace(player, Place::Lobby);
    game->Click(player, "Dialog/Yes");
    AwaitControl(player);
    ExpectToPlayOn(player);
    EXPECT_EQ(game->Battle().Disagreements(), 0);

    // Who leaves by choice gives the seat up, and may look for another match.
    game->Ask(player, "lua GameStateManager.Instance:ChangeState2GameMain()");
    AwaitPlace(player, Place::Lobby);
    game->Click(player, "Online");
    AwaitControl(player);
    // Nobody else sat in the first battle, so it ends when its only player gives the seat up. The
    // second match is a new battle and not a return.
    EXPECT_TRUE(game->Server().Battles().front().IsOver());
    EXPECT_EQ(game->Server().Battles().size(), 2u);

    // The first battle can still be watched.
    game->Ask(player, "lua GameStateManager.Instance:ChangeState2GameMain()");
    AwaitPlace(player, Place::Lobby);
    game->Ask(player, "lua StartObTest(1)");
    game->Await("the recording ends", [&] { return player.Status().result.step != 0; });
    // The recording must run to the last frame that the server made before the player left.
    EXPECT_EQ(player.Status().result.step, game->Server().Battles().front().Frame());
}

// A player who is out of the race can finish early, even without a connection. The server keeps
// the seat, and a new process under the same name must find the same choice again.
TEST_F(Online, WhoIsOutOfALiveRaceMayComeBackAndGoToTheResult)
{
    Open(Steady, {.wire = {}, .robotSeconds = 0});
    StartPlayers(1);
    game->Ask(*players[0], "prolong-race ");
    Meet(1003);
    // Without cooking the player is put out of the race, which is what the wait below counts on.
    game->Ask(*players[0], "walk ");
    game->Await(
        "the idle player is out", [&] { return !game->Ask(*players[0], "text Out/Finish").empty(); }, 100);

    // Also in a tunnel. The server hears nothing of that, and keeps the seat.
    game->Server().SetFaults(players[0]->Status().uid, Tunnel);
    EXPECT_EQ(game->AwaitText(*players[0], "Reconnect"), TextOf(*players[0], "battle_reconnecting"));
    game->Click(*players[0], "Out/Finish");
    game->AwaitText(*players[0], "Result/Continue");
    // The result was shown while the line was cut. The restart shows what the server still knows
    // about the seat.
    players[0]->Kill();

    ClientProcess& player = game->Start(players[0]->Name());
    game->Ask(player, "prolong-race ");
    LogIn(player);
    game->AwaitText(player, "Out/Watch");
    // Clock and button show that the one who came back is still out and has nothing to play.
    EXPECT_EQ(game->AwaitText(player, "Clock"), "0:00");
    EXPECT_EQ(game->Ask(player, "text ButtonA"), "");
    game->Click(player, "Out/Finish");
    game->AwaitText(player, "Result/Continue");
}

// One waits for a player who still loads, one watches their battle, and one is in a tunnel.
TEST_F(Online, WhoeverABattleKeepsWaitingWhileItLoadsMayLeave)
{
    Open(Steady, {.wire = {}, .robotSeconds = 2});
    StartPlayers(2);
    ClientProcess& player = *players[0];
    ClientProcess& slow = *players[1];
    ClientProcess& observer = LogIn(game->Start("observer"));
    for (const ClientProcess* client : {&player, &slow, &observer})
        AwaitPlace(*client, Place::Lobby);
    // Waits until the client gives the expected reason for the stall and then leaves by the button
    // next to it. The key decides which reason has to be shown.
    const auto leave = [&](ClientProcess& client, const std::string& key)
    {
        const std::string reason = TextOf(client, key);
        game->Await(client.Name() + " is told: " + reason, [&] { return game->Ask(client, "text Stall") == reason; });
        game->Click(client, "Stall/Leave");
        AwaitPlace(client, Place::Lobby);
    };

    game->Click(slow, "Online");
    game->Click(player, "Online");
    // The list must be checked first, as there is no seat to look up before the first battle
    // exists.
    game->Await("the slow one joins", [&] { return !game->Server().Battles().empty() && SeatOf(slow).joins == 1; });
    // Stopped after it has joined but before it has loaded, this client keeps the battle and its
    // observer waiting.
    slow.isSuspended = true;
    game->Click(observer, "Watch");
    game->Click(observer, "Rows/1");
    leave(player, "battle_waiting");
    game->Await("the seat is given up", [&] { return SeatOf(player).hasQuit; });
    leave(observer, "battle_waiting");
    slow.Kill();

    // Meet and AwaitControl look at all the players, so the one just killed has to go.
    players = {&player};
    game->Click(player, "Online");
    game->Await("it joins", [&] { return SeatOf(player).joins == 1; });
    AwaitPlace(player, Place::Elsewhere);
    game->Server().SetFaults(player.Status().uid, Tunnel);
    leave(player, "battle_reconnecting");
    game->Click(player, "Play");
    // The line is still cut here: playing alone must not depend on it.
    game->Await("a local battle runs", [&] { return player.Status().canInput; });
    game->Server().SetFaults(player.Status().uid, Steady);
    // The news that he has left could not be sent in the tunnel. It has to follow when the line is
    // back, though he is in another kitchen by then.
    game->Await("the seat is given up", [&] { return SeatOf(player).hasQuit; });
    game->Ask(player, "lua GameStateManager.Instance:ChangeState2GameMain()");
    Meet();
    // One battle with the slow player, one left in the tunnel, and one that Meet has just made.
    EXPECT_EQ(game->Server().Battles().size(), 3u);
}

// While the question after a desync is open, the battle connection ends. The question must stay,
// and the answer must lead to the lobby instead of a battle that cannot be reached.
TEST_F(Online, AConnectionThatEndsBehindTheQuestionAfterADesyncLeadsToTheLobby)
{
    Open(Steady, {.wire = {}, .robotSeconds = 0});
    StartPlayers(1);
    Meet();
    ClientProcess& player = *players[0];
    game->Ask(player, "expect Hash Inconsistent");
    // The notice is made on the client itself and handed to its network code, so no hash has to
    // differ and the server takes no part.
    game->Ask(player,
              R"(lua local notice = {head = {cmd = 9015}, cs_body = {battle_hash_inconsistent_ntf = {reconnect = true}}}
                             local packet = require('pb').encode('ProtoPkg.Msg', notice)
                             NetManager.Instance:OnReceive(ESessionType.Battle, packet, #packet, 0))");
    EXPECT_EQ(game->AwaitText(player, "Dialog/Card"), TextOf(player, "Common_Hash_Inconsistency"));
    game->Server().SetGameFaults(player.Status().uid, {.roundTripMs = 4000}); // without a login, it leaves by itself
    game->Server().Kick(player.Status().uid);
    game->Run(0.5);
    // The lost connection must not replace the question that is already open.
    EXPECT_EQ(game->Ask(player, "text Dialog/Card"), TextOf(player, "Common_Hash_Inconsistency"));
    game->Click(player, "Dialog/Yes");
    AwaitPlace(player, Place::Lobby);
}

// A second client logs in under the name of the first while that one plays. The battle moves over,
// the first is told why, and the second's failed attempts to connect and its pending tutorial come
// in the right order.
TEST_F(Online, AnAccountMovesToTheDeviceThatLoggedInLast)
{
    Open(Steady, {.wire = {}, .robotSeconds = 0});
    StartPlayers(1);
    Meet();
    ClientProcess& first = *players[0];
    ClientProcess& second = game->Start(first.Name());
    // Counts the offers of the tutorial and sends the login to where nobody answers. The
    // assignment in the last line keeps the real function in a global variable, from which it is
    // restored below.
    game->Ask(second, R"(lua local Dialog, Profile = require("@Lua.ui.dialog"), require("@Lua.core.profile")
                             local Server = require("@Lua.online.server")
                             Profile.skipsTutorial = false
                             offers, ask = 0, Dialog.Ask
                             function Dialog.Ask(text, ...)
                                 offers = offers + (text == "tutorial_offer" and 1 or 0)
                                 ask(text, ...)
                             end
                             gateway, Server.Gateway = Server.Gateway, function() return "127.0.0.1", 1 end)");
    game->Ask(first, "expect RET_DUP_LOGIN");
    // Both have to be ready on the first client before the second logs in, as its dialog may come
    // at any time after.
    KeepTips(first);

    // The server answers at the second attempt.
    game->Ask(second, "expect ConnectError");
    // From here the second client is the player, so AwaitControl no longer asks the first one's
    // view.
    players = {&LogIn(second)};
    EXPECT_EQ(game->AwaitText(second, "Dialog/Card"), TextOf(second, "online_unreachable"));
    game->Click(second, "Dialog/Yes");
    // Half a second is enough for the dialog to close and too short for the attempt to fail, so
    // the card in between can be seen.
    game->Run(0.5);
    EXPECT_EQ(game->Ask(second, "text Waiting/Card"), TextOf(second, "online_connecting")) << "the attempt is seen";
    EXPECT_EQ(game->AwaitText(second, "Dialog/Card"), TextOf(second, "online_unreachable"));
    game->Ask(second, R"(lua require("@Lua.online.server").Gateway = gateway)");
    game->Click(second, "Dialog/Yes");
    AwaitControl(second);
    EXPECT_EQ(game->Ask(second, "lua return offers"), "0") << "the battle comes before the tutorial";

    AwaitPlace(first, Place::Lobby);
    EXPECT_EQ(game->AwaitText(first, "Dialog/Card"), TextOf(first, "online_elsewhere"));
    EXPECT_EQ(TipsOf(first), "") << "the server can be reached";
    game->Click(first, "Dialog/Yes");
    ExpectToPlayOn(second);
    // The question is only asked after the second has played on for some seconds, so a dialog that
    // came back would be found.
    EXPECT_EQ(game->Ask(first, "text Dialog/Card"), "");

    // The offer was put off and not dropped: it comes as soon as the battle is left.
    game->Ask(second, "lua GameStateManager.Instance:ChangeState2GameMain()");
    EXPECT_EQ(game->AwaitText(second, "Dialog/Card"), TextOf(second, "tutorial_offer"));
}

// The same move to another device, but the news over the game session is late. The first client
// loses its battle before it knows the reason, and must still name the right one.
TEST_F(Online, TheFirstDeviceLearnsOfTheSecondWhenItsBattleHasAlreadyGoneThere)
{
    Open(Steady, {.wire = {}, .robotSeconds = 0});
    StartPlayers(1);
    Meet();
    ClientProcess& first = *players[0];
    game->Ask(first, "expect RET_DUP_LOGIN");
    // Slows only the game session, so the battle connection reacts long before the notice arrives.
    game->Server().SetGameFaults(first.Status().uid, {.roundTripMs = 4000});
    AwaitControl(LogIn(game->Start(first.Name())));
    EXPECT_EQ(game->AwaitText(first, "Dialog/Card"), TextOf(first, "online_elsewhere"));
}

// An observer has no seat that could be taken over, so the notice about the second login is all it
// gets.
TEST_F(Online, WhoWatchesAlsoHearsThatTheirNamePlaysElsewhere)
{
    Open(Steady, {.wire = {}, .robotSeconds = 0});
    StartPlayers(1);
    Meet();
    ClientProcess& observer = LogIn(game->Start("observer"));
    AwaitPlace(observer, Place::Lobby);
    game->Click(observer, "Watch");
    game->Click(observer, "Rows/1");
    game->Await("the observer sees it", [&] { return observer.Status().step > 1; });

    game->Ask(observer, "expect RET_DUP_LOGIN");
    KeepTips(observer);
    LogIn(game->Start(observer.Name()));
    EXPECT_EQ(game->AwaitText(observer, "Dialog/Card"), TextOf(observer, "online_elsewhere"));
    EXPECT_EQ(TipsOf(observer), "");
}

// He leaves on the first device in a tunnel, and cooks on with the second. Back online, the first gives the seat up.
TEST_F(Online, WhoHasLeftOnOneDeviceIsNotStuckInTheKitchenOnAnother)
{
    Open(Steady, {.wire = {}, .robotSeconds = 0});
    for (const bool isStillLoading : {false, true})
    {
        SCOPED_TRACE(isStillLoading);
        // Each round begins with a new client of the same name; the two of the round before were
        // killed at its end.
        players.clear();
        StartPlayers(1);
        Meet();
        ClientProcess& first = *players[0];
        game->Ask(first, "expect FlowNotExist");
        game->Server().SetFaults(first.Status().uid, Tunnel);
        game->Ask(first, "click Menu");
        game->Click(first, "Buttons/Leave");
        AwaitPlace(first, Place::Lobby);

        ClientProcess& second = LogIn(game->Start(first.Name()));
        game->Ask(second, "expect RET_DUP_LOGIN");
        KeepTips(second);
        // One join was the first device's and one is the second's, so the seat is now with the
        // second.
        game->Await("the second joins", [&] { return game->Battle().Seats()[0].joins == 2; });
        if (isStillLoading)
            AwaitPlace(second, Place::Elsewhere);
        else
            AwaitControl(second);
        // Stopped while it loads, the second client hears only afterwards that the seat has been
        // given up.
        second.isSuspended = isStillLoading;

        game->Click(first, "Dialog/Yes");
        game->Await("the seat is given up", [&] { return game->Battle().Seats()[0].hasQuit; });
        second.isSuspended = false;
        AwaitPlace(second, Place::Lobby);
        EXPECT_EQ(game->AwaitText(second, "Dialog/Card"), TextOf(second, "online_elsewhere"));
        EXPECT_EQ(TipsOf(second), "");
        EXPECT_EQ(first.Status().place, Place::Lobby);
        EXPECT_TRUE(game->Battle().Seats()[0].hasQuit);
        // Both go, so that the account is free for the next round.
        first.Kill();
        second.Kill();
    }
}

// The server turns the login down, and the dialog must show the code, which TextOf puts in the
// place of {0}.
TEST_F(Online, ALoginThatTheServerRefusesNamesTheCode)
{
    Open(Steady, {});
    ClientProcess& player = game->Start(std::string(200, 'x')); // too long for a nickname
    game->Ask(player, "expect RET_LOGIN_AUTH_PARAM_ERROR");
    LogIn(player);
    EXPECT_EQ(game->AwaitText(player, "Dialog/Card"), TextOf(player, "login_failed", "101"));
}

// The battle is settled while one of the two is in a tunnel. When the line comes back there is
// nothing to return to, and the client must get out by itself.
TEST_F(Online, WhoComesBackAfterTheEndIsLedToTheLobby)
{
    Open(Steady, {.wire = {}, .robotSeconds = 2});
    StartPlayers(2);
    Meet();
    game->Server().SetFaults(players[1]->Status().uid, Tunnel);
    // Four seconds exceed the time of a short stall, so the battle goes on to its end without this
    // player.
    game->Run(4);
    game->Battle().AddCommand(0, ProtoComm::OPERATE_COMMAND_TYPE_GM, ProtoComm::GM_COMMAND_TYPE_VICTORY);
    game->Await("the battle ends", [&] { return game->Battle().IsOver(); });
    game->Run(1);
    // Only the player who was there has a report and a result.
    ExpectOneResult({players[0]});

    game->Server().SetFaults(players[1]->Status().uid, Steady);
    AwaitPlace(*players[1], Place::Lobby);
}

// The verdict is held back until the first player is between kitchen and lobby. It must not
// disturb the result that this client has already reached.
TEST_F(Online, AVerdictThatComesWhileTheLobbyLoadsLeavesTheResultAlone)
{
    Open({}, {.wire = {}, .robotSeconds = 2});
    StartPlayers(2);
    Meet();
    game->Server().SetFaults(players[1]->Status().uid, {.isCut = true});
    game->Battle().AddCommand(0, ProtoComm::OPERATE_COMMAND_TYPE_GM, ProtoComm::GM_COMMAND_TYPE_VICTORY);
    AwaitPlace(*players[0], Place::Elsewhere);
    // The server still waits for the report of the one who is cut off, and that is what delays the
    // verdict.
    EXPECT_FALSE(game->Battle().IsOver());
    // Takes away the last report that was missing, so the server settles at this moment, while the
    // lobby loads.
    game->Battle().Quit(players[1]->Status().uid);
    game->AwaitText(*players[0], "Result/Continue");
    EXPECT_TRUE(game->Battle().IsOver());
    EXPECT_EQ(game->Ask(*players[0], "text Tip"), "");
}

// The player has seen the end, but the server's battle is still open when he logs in again. He
// must give the seat up instead of joining once more.
TEST_F(Online, WhoHasSeenTheEndIsNotCalledBackIntoTheBattle)
{
    Open({}, {.wire = {}, .robotSeconds = 2});
    StartPlayers(2);
    Meet();
    ClientProcess& player = *players[0];
    game->Server().SetFaults(players[1]->Status().uid, {.isCut = true}); // the server waits for his report
    game->Battle().AddCommand(0, ProtoComm::OPERATE_COMMAND_TYPE_GM, ProtoComm::GM_COMMAND_TYPE_VICTORY);
    game->Await("the player sees the end", [&] { return player.Status().result.step != 0; });
    game->Server().Kick(player.Status().uid);
    game->Click(player, "Dialog/Yes");
    game->Await("the seat is given up", [&] { return SeatOf(player).hasQuit; });
    // The battle being open is what makes a call back possible; if it were over, the checks below
    // would prove nothing.
    EXPECT_FALSE(game->Battle().IsOver());
    game->Click(player, "Result/Continue");
    // Gives a wrong call into the battle time to happen.
    game->Run(2);
    EXPECT_EQ(player.Status().place, Place::Lobby);
    EXPECT_EQ(SeatOf(player).joins, 1);
}

// The clients' final states differ, so both must show a disputed result, and the best result of
// the stage must stay as it was.
TEST_F(Online, AResultOnWhichThePlayersDifferCountsForNobody)
{
    Open(Steady, {.wire = {}, .robotSeconds = 2});
    StartPlayers(2);
    Meet();
    const auto hasCut = [&](ClientProcess* player) { return CountOf("GetChopFoodCount", *player) > 0; };
    game->Await("somebody has cut food", [&] { return std::ranges::any_of(players, hasCut); });
    // The wait above has made sure that there is one, and the count does not fall.
    ClientProcess& cook = **std::ranges::find_if(players, hasCut);
    // Enters a known best result of 7 beforehand. The last check must find it unchanged.
    game->Ask(cook, "lua require('@Lua.core.profile').AddResult(1001, 7, 1)");
    // Both are prepared, as the server may tell either of them that the hashes differ.
    for (ClientProcess* player : players)
        game->Ask(*player, "expect Hash Inconsistent");

    // Just after a report of the hashes, so that only the results differ.
    game->Await("the next report", [&] { return cook.Status().step % 30 == 1; });
    // Forgery and victory follow with no time in between, so the battle ends before the next
    // regular report, which is up to 29 steps away.
    Forge(cook);
    game->Battle().AddCommand(0, ProtoComm::OPERATE_COMMAND_TYPE_GM, ProtoComm::GM_COMMAND_TYPE_VICTORY);
    for (ClientProcess* player : players)
        EXPECT_EQ(game->AwaitText(*player, "Result/Title"), TextOf(*player, "result_disputed"));
    game->Click(cook, "Result/Continue");
    EXPECT_EQ(game->AwaitText(cook, "Best"), "7");
}

// A live race reports one step before it ends. Without a delay, the server has all reports before that step has run.
TEST_F(Online, WhoStaysToTheEndOfALiveRaceHasAResult)
{
    Open({}, {.wire = {}, .robotSeconds = 600});
    ClientProcess& observer = LogIn(game->Start("observer"));
    StartPlayers(4);
    for (const bool isOneCutOff : {false, true})
    {
        SCOPED_TRACE(isOneCutOff);
        Meet(1003);
        game->Click(observer, "Watch");
        game->Click(observer, "Rows/1");
        RunToSecond(10);

        // After Meet the last one has the highest seat. Taking him from the end leaves the others
        // with their indexes.
        ClientProcess* const leaver = players.back();
        game->Ask(*leaver, "lua GameStateManager.Instance:ChangeState2GameMain()");
        // Agreement is expected only from those who stay, so the one who left must not be in the
        // list.
        players.pop_back();
        if (isOneCutOff) // until the others have seen the end
            game->Server().SetFaults(players[2]->Status().uid, {.isCut = true});
        game->Run(4);
        game->Battle().AddCommand(0, ProtoComm::OPERATE_COMMAND_TYPE_GM, ProtoComm::GM_COMMAND_TYPE_VICTORY);
        game->Run(5);
        // Without effect in the first round, where this line was not cut.
        game->Server().SetFaults(players[2]->Status().uid, {});

        for (ClientProcess* client : {players[0], players[1], players[2], &observer})
            game->Click(*client, "Result/Continue");
        ExpectAgreement();
        EXPECT_EQ(observer.Status().result, players[0]->Status().result);
        // Back in the list for the next match, which needs four players again.
        players.push_back(leaver);
    }
}

// The server may settle between a client's last step and its end.
TEST_F(Online, AVerdictThatComesJustBeforeTheEndLeavesTheResultAlone)
{
    Open(Steady, {.wire = {}, .robotSeconds = 0});
    StartPlayers(1);
    ClientProcess& player = *players[0];
    Meet(1003);
    // Both parts run in one script, so no step can come between the end of the race and the
    // verdict. The space at the start of Verdict separates the two statements.
    game->Ask(player, "lua LogicStageManager.Instance.RaceMode:FailedExit()" + Verdict);
    game->Run(1);
    // The client must stay in the kitchen until its own end of the race, and must not leave early
    // or show a tip because of the verdict.
    EXPECT_EQ(player.Status().place, Place::Battle);
    EXPECT_EQ(game->Ask(player, "text Tip"), "");
    game->AwaitText(player, "Result/Continue");
}

// The verdict arrives while the client is joining. It must drop the attempt, so that a local
// battle can be started from the lobby.
TEST_F(Online, ABattleThatEndsWhileOneJoinsLeavesTheLobbyUsable)
{
    Open(Steady, {.wire = {}, .robotSeconds = 0});
    StartPlayers(1);
    ClientProcess& player = *players[0];
    AwaitPlace(player, Place::Lobby);
    game->Click(player, "Online");
    // Catches the short time between the match and the kitchen, which the verdict has to hit.
    game->Await("it joins", [&] { return game->Ask(player, "text Waiting/Card") == TextOf(player, "online_joining"); });
    game->Ask(player, "lua" + Verdict);

    game->Click(player, "Play");
    game->Await("a local battle runs", [&] { return player.Status().canInput; });
}

// Goes through the places where versions matter: the match, the list of battles to watch, and the
// return to a battle after an update.
TEST_F(Online, PlayersOfDifferentVersionsHearWhyTheyDoNotMeet)
{
    Open(Steady, {.wire = {}, .robotSeconds = 5});
    for (const int version : {0, 2})
    {
        ClientProcess& player = game->Start(fmt::format("player{}", version));
        // Set before the login, so that the request for a match is made with this number. 0 stands
        // for a match without one.
        game->Ask(player, fmt::format("lua PlayerprefsManager.SetInt('T_KEY_fight_check_num', {})", version));
        players.push_back(&LogIn(player));
    }
    for (const ClientProcess* player : players)
        AwaitPlace(*player, Place::Lobby);
    for (ClientProcess* player : players)
        game->Click(*player, "Online");
    for (ClientProcess* player : players)
        EXPECT_EQ(game->AwaitText(*player, "Tip"), TextOf(*player, "online_other_version"));
    for (const ClientProcess* player : players)
        AwaitControl(*player);
    // Each got a battle with robots instead of one with the other.
    EXPECT_EQ(game->Server().Battles().size(), 2u);

    // Nor do they see each other's battles.
    ClientProcess& first = *players[0];
    game->Ask(first, "lua GameStateManager.Instance:ChangeState2GameMain()");
    AwaitPlace(first, Place::Lobby);
    game->Click(first, "Watch");
    game->Click(first, "Rows/1");
    EXPECT_EQ(game->AwaitText(first, "Tip"), TextOf(first, "online_battle_of_other_version"));
    EXPECT_EQ(first.Status().place, Place::Lobby);

    // Nor does anybody return to his own after an update.
    const auto update = [&](ClientProcess& player) -> ClientProcess&
    {
        player.Kill();
        ClientProcess& updated = game->Start(player.Name());
        game->Ask(updated, "lua PlayerprefsManager.SetInt('T_KEY_fight_check_num', 3)");
        return LogIn(updated);
    };
    ClientProcess& updated = update(*players[1]);
    EXPECT_EQ(game->AwaitText(updated, "Dialog/Card"), TextOf(updated, "online_battle_before_update"));
    EXPECT_EQ(updated.Status().place, Place::Lobby);
    game->Await("he gives his seat up", [&] { return game->Battle().Seats()[0].hasQuit; });

    // But a match without a number may be of any version.
    players = {&first};
    // The first client has the number 0, so the updated one may return to this match, unlike the
    // one before.
    Meet();
    players = {&update(first)};
    AwaitControl(*players[0]);
}

// The server makes a match at the moment at which the player gives it up. He is told of it when his connection is back,
// or at his next login.
TEST_F(Online, WhoCancelsInATunnelIsNotCalledIntoAKitchen)
{
    Open(Train, {.wire = {}, .robotSeconds = 10});
    ClientProcess& player = LogIn(game->Start("player"));
    for (const bool endsSession : {false, true})
    {
        SCOPED_TRACE(endsSession);
        AwaitPlace(player, Place::Lobby);
        game->Click(player, "Online");
        game->Await("it is logged in",
                    [&] { return game->Ask(player, "text Waiting/Card") == TextOf(player, "online_matching"); });
        // Robots would fill the match after ten seconds. Nine bring it close to that, and the line
        // is cut in time for the cancel to get lost.
        game->Run(9);
        // The wait below needs the number from before, since the second round starts with battles
        // already on the server.
        const size_t battles = game->Server().Battles().size();
        game->Server().SetFaults(player.Status().uid, Tunnel);
        game->Click(player, "Waiting/Cancel");
        game->Run(0.1);
        // For the player the cancel works at once, though the server cannot have heard of it.
        EXPECT_EQ(game->Ask(player, "text Waiting/Card"), "");
        game->Await("the match", [&] { return game->Server().Battles().size() > battles; });

        // With the session gone, the news of the match comes with the next login and not over the
        // old connection.
        if (endsSession)
        {
            game->Ask(player, "expect FlowNotExist");
            game->Server().Kick(player.Status().uid);
        }
        game->Server().SetFaults(player.Status().uid, Train);
        if (endsSession)
            game->Click(player, "Dialog/Yes");
        // Asked again and again while waiting, so it also shows that the client does not start to
        // join at any of these moments.
        const auto isGivenUp = [&]
        {
            EXPECT_NE(game->Ask(player, "text Waiting/Card"), TextOf(player, "online_joining"));
            return game->Battle().Seats()[0].hasQuit;
        };
        game->Await("the match is given up", isGivenUp, 30);
        game->Run(2);
        EXPECT_EQ(player.Status().place, Place::Lobby);
        // The seat must be given up without ever having been taken.
        EXPECT_EQ(game->Battle().Seats()[0].joins, 0);

        // Nothing of that is in the way of the next.
        game->Click(player, "Online");
        AwaitControl(player);
        game->Ask(player, "lua GameStateManager.Instance:ChangeState2GameMain()");
    }
}

// He leaves before the client has given the connection up, or after the loss of the game session alone.
TEST_F(Online, WhoLeavesTheKitchenInATunnelIsNotTakenBackIntoIt)
{
    Open(Steady, {.wire = {}, .robotSeconds = 0});
    StartPlayers(1);
    ClientProcess& player = *players[0];
    game->Ask(player, "test-tables ");
    // The answer is text, so the boolean is compared as a word.
    const auto isLoggedIn = [&]
    { return game->Ask(player, "lua return require('@Lua.online.account').isLoggedIn") == "true"; };
    // In the first round the whole line is cut, in the second only the game session, while the
    // battle goes on.
    for (const bool losesLoginFirst : {false, true})
    {
        SCOPED_TRACE(losesLoginFirst);
        Meet();
        game->Ask(player, "expect ReconnectTimeout");
        const uint64_t uid = player.Status().uid;
        if (losesLoginFirst)
        {
            game->Server().SetGameFaults(uid, Tunnel);
            game->Await(
                "the login is lost", [&] { return !isLoggedIn(); }, 100);
            // Playing needs the battle connection alone, so the lost login must not take the chef
            // away.
            EXPECT_TRUE(player.Status().canInput);
        }
        else
            game->Server().SetFaults(uid, Tunnel);
        game->Ask(player, "click Menu");
        game->Click(player, "Buttons/Leave");
        AwaitPlace(player, Place::Lobby);
        // Until this dialog appears, the client is still trying by itself; only the answer to it
        // starts a new login.
        game->Await(
            "the offer to log in again", [&] { return !game->Ask(player, "text Dialog/Card").empty(); }, 100);

        game->Server().SetFaults(uid, Steady);
        game->Click(player, "Dialog/Yes");
        game->Await("the seat is given up", [&] { return game->Battle().Seats()[0].hasQuit; });
        game->Run(2);
        EXPECT_EQ(player.Status().place, Place::Lobby);
        // The only join is the one from Meet, so the client did not go back even for a moment.
        EXPECT_EQ(game->Battle().Seats()[0].joins, 1);
    }
}

// The client reads of the loss only while the lobby loads.
TEST_F(Online, WhoLeavesTheKitchenJustAsItsServerGoesIsNotTakenBackIntoIt)
{
    Open(Steady, {.wire = {}, .robotSeconds = 0});
    StartPlayers(1);
    Meet();
    ClientProcess& player = *players[0];
    // A stopped client cannot read that its connection has ended, so it still takes it for good
    // when it is told to leave.
    player.isSuspended = true;
    game->Server().Kick(player.Status().uid);
    game->Run(1);
    // Ordered before the client runs on, so that the change to the lobby is already under way when
    // it reads of the loss.
    game->Ask(player, "lua GameStateManager.Instance:ChangeState2GameMain()");
    player.isSuspended = false;
    AwaitPlace(player, Place::Lobby);
    game->Click(player, "Dialog/Yes");
    game->Await("the seat is given up", [&] { return SeatOf(player).hasQuit; });
    EXPECT_EQ(SeatOf(player).joins, 1);
}

// His battle calls him back while he cooks alone. Before he is done, the account is in use on another device.
TEST_F(Online, WhoHasLostTheLoginIsNotCalledIntoAKitchen)
{
    Open(Steady, {.wire = {}, .robotSeconds = 0});
    StartPlayers(1);
    Meet();
    players[0]->Kill();
    ClientProcess& first = LogIn(game->Start(players[0]->Name()));
    game->Ask(first, "expect RET_DUP_LOGIN");
    AwaitPlace(first, Place::Lobby);
    // Starts a local battle, which the call back into the online one must not interrupt.
    game->Ask(first, "lua require('@Lua.lobby.stages').Play(1001)");
    game->Await("he cooks alone", [&] { return first.Status().canInput; });

    ClientProcess& second = LogIn(game->Start(first.Name()));
    AwaitControl(second);
    // On the way out the client would follow the call of its battle. As the login has gone to the
    // other device, it must give the reason instead.
    game->Ask(first, "lua GameStateManager.Instance:ChangeState2GameMain()");
    EXPECT_EQ(game->AwaitText(first, "Dialog/Card"), TextOf(first, "online_elsewhere"));
    EXPECT_EQ(game->Ask(first, "text Waiting/Card"), "");
    // One join was the killed client's and one the second device's; the first device has added
    // none.
    EXPECT_EQ(SeatOf(second).joins, 2);
}

// The answer to the first cancel comes before the news of the second match.
TEST_F(Online, WhoCancelsTwiceWithinARoundTripIsNotCalledIntoAKitchen)
{
    // With no wait for robots, each request gets a match at once. At 600 ms for a round trip, both
    // cancels come too late to prevent it.
    Open({.roundTripMs = 600}, {.wire = {}, .robotSeconds = 0});
    ClientProcess& player = LogIn(game->Start("player"));
    AwaitPlace(player, Place::Lobby);
    for (int i = 0; i < 2; ++i)
    {
        game->Click(player, "Online");
        game->Await("it looks for a match",
                    [&] { return game->Ask(player, "text Waiting/Card") == TextOf(player, "online_matching"); });
        game->Run(0.1);
        game->Click(player, "Waiting/Cancel");
        game->Run(0.1);
    }
    // Looks every tenth of a second for two seconds, which is more than three round trips, so a
    // card that shows up only briefly would be found as well.
    for (int i = 0; i < 20; ++i)
    {
        game->Run(0.1);
        ASSERT_EQ(game->Ask(player, "text Waiting/Card"), "");
    }
    // Two battles show that the server had really made a match for both requests.
    EXPECT_EQ(game->Server().Battles().size(), 2u);
    EXPECT_TRUE(game->Battle().Seats()[0].hasQuit);
}

// In contrast to the tests where the match comes anyway, the server learns here in time that
// nobody is waiting.
TEST_F(Online, NobodyIsMatchedAfterACancelOrInATunnel)
{
    Open(Train, {.wire = {}, .robotSeconds = 10});
    ClientProcess& player = LogIn(game->Start("player"));
    AwaitPlace(player, Place::Lobby);
    game->Click(player, "Online");
    game->Run(3);
    game->Click(player, "Waiting/Cancel");
    // Three seconds of waiting and these twenty are well past the ten after which robots would
    // make the match.
    game->Run(20);
    EXPECT_TRUE(game->Server().Battles().empty());

    game->Click(player, "Online");
    game->Run(3);
    // Cut after three of the ten seconds, so the server has seven left to notice that the player
    // is gone.
    game->Server().SetFaults(player.Status().uid, Tunnel);
    game->Run(20);
    EXPECT_EQ(game->Ask(player, "text Waiting/Card"), TextOf(player, "battle_reconnecting"));
    EXPECT_TRUE(game->Server().Battles().empty());
    game->Server().SetFaults(player.Status().uid, Train);
    // The request is still valid: once the line is back, the match comes without another click.
    AwaitControl(player);
}

// The server has given him a seat, but its answer does not get through.
TEST_F(Online, WhoIsCutOffWhileJoiningMayLeave)
{
    Open(Steady, {.wire = {}, .robotSeconds = 0});
    ClientProcess& player = LogIn(game->Start("player"));
    AwaitPlace(player, Place::Lobby);
    game->Click(player, "Online");
    game->Await("he joins", [&] { return !game->Server().Battles().empty() && game->Battle().Seats()[0].joins == 1; });
    game->Server().SetFaults(player.Status().uid, Tunnel);
    game->Run(1);
    // After one second the client takes the silence for a slow answer; only later does it name the
    // connection as the reason.
    EXPECT_EQ(game->Ask(player, "text Waiting/Card"), TextOf(player, "online_joining"));
    EXPECT_FALSE(game->Battle().Seats()[0].hasQuit);
    game->Run(5);
    EXPECT_EQ(game->Ask(player, "text Waiting/Card"), TextOf(player, "battle_reconnecting"));
    // The cancel cannot reach the server now. It must be made good when the line returns, or the
    // seat would stay taken.
    game->Click(player, "Waiting/Cancel");

    game->Server().SetFaults(player.Status().uid, Steady);
    game->Await("the seat is given up", [&] { return game->Battle().Seats()[0].hasQuit; });
    game->Run(2);
    EXPECT_EQ(player.Status().place, Place::Lobby);
    EXPECT_EQ(game->Ask(player, "text Waiting/Card"), "");
}

// An observer comes late, catches up and watches a team drop out. It must know the state of the
// race, and a cut line must show as such.
TEST_F(Online, AnObserverKnowsHowTheRaceStandsAndWhyItStops)
{
    Open(Steady, {.wire = {}, .robotSeconds = 0});
    StartPlayers(1);
    ClientProcess& observer = LogIn(game->Start("observer"));
    for (ClientProcess* client : {players[0], &observer})
        game->Ask(*client, "prolong-race ");
    Meet(1003);
    game->Ask(*players[0], "walk ");
    RunToSecond(40);
    game->Click(observer, "Watch");
    game->Click(observer, "Rows/1");
    game->Await("the observer sees it", [&] { return observer.Status().step > 1; });

    // From the beginning, two clicks make it four times as fast.
    game->Click(observer, "Bar/Speed");
    game->Click(observer, "Bar/Speed");
    // 300 frames are ten seconds. At four times the speed the observer gains three seconds each
    // second, so it goes from 40 seconds behind to ten in about ten.
    game->Await(
        "the observer has caught up", [&] { return observer.Status().step > game->Battle().Frame() - 300; }, 60);

    const auto seesTheEndOfOne = [&]
    { return game->Ask(observer, "lua return TeamManager.Instance:GetTeamController(1).Lose") == "true"; };
    game->Await("the player's team is out", seesTheEndOfOne, 200);
    // The race goes on for the others, so the clock must not stand at its end as it does for a
    // player who is out.
    EXPECT_NE(game->AwaitText(observer, "Clock/Value"), "0:00");

    game->Server().SetFaults(observer.Status().uid, Tunnel);
    EXPECT_EQ(game->AwaitText(observer, "Reconnect"), TextOf(observer, "battle_reconnecting"));
    // Taken while the line is cut. More than 30 further steps prove that new frames arrive, beyond
    // those that may still have been in store.
    const int step = observer.Status().step;
    game->Server().SetFaults(observer.Status().uid, Steady);
    game->Await("the race goes on", [&] { return observer.Status().step > step + 30; });
    EXPECT_EQ(game->Ask(observer, "text Reconnect"), "");
}

// A match record holds neither how the computer's chefs cook nor the school's mission.
TEST_F(Online, AStageHasTheSameRulesAsOffline)
{
    Open(Steady, {.wire = {}, .robotSeconds = 0});
    StartPlayers(1);
    ClientProcess& observer = LogIn(game->Start("observer"));
    // The expected text holds whether it is a school, then each member's level, with "slow" for a
    // chopping ability of 25. For stage 1002 that is no school, one member of level 2 and three
    // slow ones of level 1.
    for (const auto& [stage, rules] : {std::pair{1002, "false 2 1slow 1slow 1slow"}, {1007, "true 1 1slow"}})
    {
        Meet(stage);
        RunToSecond(3);
        game->Click(observer, "Watch");
        game->Click(observer, "Rows/1");
        game->Await("the observer sees it", [&] { return observer.Status().step > 1; });
        // The player has the rules from the match and the observer from the record, so both are
        // asked for the same text.
        for (ClientProcess* client : {players[0], &observer})
        {
            EXPECT_EQ(game->Ask(*client, R"(lua local rules = { tostring(GameRoom.Instance.IsSchool) }
                                                for _, member in ipairs(GameRoom.Instance:GetPlayer()) do
                                                    local isSlow = member.props[CPropType.ChopAbility][1] == FP(25)
                                                    table.insert(rules, member.IqLevel .. (isSlow and "slow" or ""))
                                                end
                                                return table.concat(rules, " "))"),
                      rules);
            // Both have to be back in the lobby before the next stage.
            game->Ask(*client, "lua GameStateManager.Instance:ChangeState2GameMain()");
            AwaitPlace(*client, Place::Lobby);
        }
    }
}

// A robot cooks for the player while he is away. The result must name the stage only if he had cut
// something himself before.
TEST_F(Online, OnlyWhatAPlayerCooksHimselfCounts)
{
    Open(Steady, {.wire = {}, .robotSeconds = 10});
    StartPlayers(2); // a robot as the mate would often be at the player's board
    for (const bool hasCooked : {false, true})
    {
        SCOPED_TRACE(hasCooked);
        Meet();
        // In the first round he is killed at once, so whatever is cut in his name is the robot's
        // work.
        if (hasCooked)
            game->Await("the player has cut food", [&] { return CountOf("GetChopFoodCount", *players[0]) > 0; });
        players[0]->Kill();
        game->Run(40);
        players[0] = &LogIn(game->Start(players[0]->Name()));
        // Stops the cooking that LogIn has started, as his own work after the return would spoil
        // the first round.
        game->Ask(*players[0], "walk ");
        AwaitControl(*players[0]);
        // The recorder counts the robot's work too, so this number alone cannot decide what the
        // result says.
        EXPECT_GT(CountOf("GetChopFoodCount", *players[0]), 0);
        Finish();
        EXPECT_EQ(game->AwaitText(*players[0], "Result/Middle/Card/Stage"),
                  hasCooked ? FirstKitchen(*players[0]) : TextOf(*players[0], "result_idle"));
        for (ClientProcess* player : players)
            game->Click(*player, "Result/Continue");
        // The second round needs him to cook again.
        game->Ask(*players[0], "cook ");
    }
}

// Without a teammate, only this chef can finish it.
TEST_F(Online, WhatARobotHasBegunToCutIsNotThePlayersDeed)
{
    Open(Steady, {.wire = {}, .robotSeconds = 0});
    ClientProcess& idler = game->Start("idler");
    players.push_back(&idler);
    // Does without LogIn, which would set this client to cooking.
    game->Click(idler, "Guest");
    Meet(1005);
    // Puts a change of status straight into the frames, so a robot takes over and hands back at
    // chosen moments while the line stays good.
    const auto setStatus = [&](ProtoComm::StatusCommandType status)
    { game->Battle().AddCommand(idler.Status().seat, ProtoComm::OPERATE_COMMAND_TYPE_STATUS, status); };
    setStatus(ProtoComm::STATUS_COMMAND_TYPE_OFFLINE);
    // A station in use means that the robot has begun; Lua's missing value arrives as the word
    // nil.
    game->Await(
        "the robot cuts",
        [&] { return game->Ask(idler, "lua return MoveableManager.Instance.SelfPlayer.OperationStation") != "nil"; });
    // Given back in the middle of the cut, so that it is finished while the player has the chef.
    setStatus(ProtoComm::STATUS_COMMAND_TYPE_ONLINE);
    AwaitControl(idler);
    // Nothing may be finished yet, or the next wait would not show who had the chef at the end of
    // the cut.
    EXPECT_EQ(CountOf("GetChopFoodCount", idler), 0);
    game->Await("it is cut", [&] { return CountOf("GetChopFoodCount", idler) == 1; });
    Finish();
    // The finished cut is in the count, and still the player is told that he was idle, since the
    // robot had begun it.
    EXPECT_EQ(game->AwaitText(idler, "Result/Middle/Card/Stage"), TextOf(idler, "result_idle"));
}

} // namespace
} // namespace brigade
