#include "support/standin/StandInServer.h"

#include "core/Clock.h"
#include "platform/net/Connection.h"
#include "support/net/LoopbackClock.h"

#include <deque>
#include <fmt/format.h>
#include <gmock/gmock.h>
#include <google/protobuf/text_format.h>

#include "error_code.pb.h"
#include "msg.pb.h"

namespace brigade
{
namespace
{

using ProtoPkg::CSBody;
using ProtoPkg::Msg;
using testing::ElementsAre;

/// A client that is only a connection, and keeps what it receives.
class BareClient : public ConnectionListener
{
public:
    explicit BareClient(int port)
    {
        connection.settings.magicNumber = 57;
        connection.Connect({{"127.0.0.1", port}}, 60'000);
    }

    void OnMessage(std::string_view message) override { inbox.emplace_back().ParseFromString(std::string(message)); }

    /// The body is in text format.
    uint64_t Send(const std::string& body)
    {
        Msg msg;
        EXPECT_TRUE(google::protobuf::TextFormat::ParseFromString(body, msg.mutable_cs_body())) << body;
        // The command number is the field number of the body's oneof, so it follows from the text
        // and cannot disagree with it. Notice relies on the same numbering.
        msg.mutable_head()->set_cmd(msg.cs_body().cs_body_case());
        // Numbered requests count up from 1, so a sequence number finds one request's answer among
        // all messages. A proc_battle_req carries 0 and has no number to match, so it goes through
        // Send and not through Ask.
        msg.mutable_head()->set_seq(msg.cs_body().has_proc_battle_req() ? 0 : ++mSequence);
        connection.Send(Channel::Stream, msg.SerializeAsString());
        return msg.head().seq();
    }

    // Searches from the oldest message and gives null if none fits. The pointer stays valid as
    // more messages arrive, because a deque does not move its elements when it grows at the end.
    const Msg* Find(const std::function<bool(const Msg&)>& isWanted) const
    {
        const auto found = std::ranges::find_if(inbox, isWanted);
        return found == inbox.end() ? nullptr : &*found;
    }

    Connection connection{*this};
    std::deque<Msg> inbox;
    ProtoComm::MatchInfo match;
    uint64_t uid = 0;

private:
    uint64_t mSequence = 0;
};

// GoogleTest builds a new fixture for each test, so every test has its own server and clock, and
// its first battle can be asked for as battle_uid 1.
class StandIn : public testing::Test
{
protected:
    // The condition is checked before the first step, so one that already holds costs no time.
    // Each turn is 5 ms of the test's clock, so the wait gives up after about 100 seconds of that
    // time. The exception fails the test instead of letting it hang.
    void Await(const std::function<bool()>& isDone)
    {
        for (int i = 0; !isDone(); ++i)
        {
            if (i > 20'000)
                throw std::runtime_error("it never happens");
            clock.Advance(5);
            server.Update();
            for (BareClient& client : clients)
                client.connection.Update();
        }
    }

    // Overshoots by up to one 5 ms step, so limits in the tests are checked with some room on both
    // sides. Await's limit applies here too: more than about 100 seconds in one call throws.
    void Pass(double seconds)
    {
        const double end = Clock::RealTime() + seconds;
        Await([=] { return Clock::RealTime() >= end; });
    }

    // The reference survives later connections, since `clients` is a deque that grows at its end.
    BareClient& Connect()
    {
        BareClient& client = clients.emplace_back(server.Port());
        Await([&] { return client.connection.IsConnected(); });
        return client;
    }

    // The inbox is not emptied, so a message that came before the call counts too, and of several
    // that fit the oldest is returned. A test that needs a second notice of the same kind must ask
    // for something that tells it from the first.
    const Msg& Await(const BareClient& client, const std::function<bool(const Msg&)>& isWanted)
    {
        Await([&] { return client.Find(isWanted); });
        return *client.Find(isWanted);
    }

    const CSBody& Notice(const BareClient& client, int command)
    {
        return Await(client, [=](const Msg& msg) { return msg.head().cmd() == command; }).cs_body();
    }

    const Msg& Ask(BareClient& client, const std::string& body)
    {
        const uint64_t sequence = client.Send(body);
        return Await(client, [=](const Msg& msg) { return msg.head().seq() == sequence; });
    }

    int ResultOf(BareClient& client, const std::string& body) { return Ask(client, body).head().ret(); }

    // Gets a token without logging in, so a test can hold tokens on several connections before any
    // of them is used.
    std::string TokenFor(BareClient& client, const std::string& account)
    {
        const Msg& directions = Ask(client, "query_game_svr_req { auth_param: ['" + account + "', 'Chef'] }");
        return directions.cs_body().query_game_svr_rsp().gs_token();
    }

    // The uid comes with a notice of its own and not from the login's answer. Claim needs it
    // later, so the client is returned only when it is known.
    BareClient& LogIn(const std::string& account)
    {
        BareClient& client = Connect();
        Ask(client, "login_req { gs_token: '" + TokenFor(client, account) + "' }");
        client.uid = Notice(client, CSBody::kPlayerInfoNtf).player_info_ntf().player_info().account_info().uid();
        return client;
    }

    // The three numbers come from the match record sent to one player. The doubled braces are
    // fmt's way to write a single one.
    static std::string Claim(uint64_t uid, const ProtoComm::MatchInfo& match)
    {
        return fmt::format("connect_battle_req {{ uid: {} battle_handle: {} fighter_handle: {} battle_key: {} }}", uid,
                           match.battle_handle(), match.fighter_handle(), match.battle_key());
    }

    /// The players are the first of `clients`, in seat order.
    ServedBattle& StartBattle(int players)
    {
        // All players ask for their match before any notice is awaited. Seats follow the order of
        // the requests, so `clients` must be empty when this starts.
        for (int i = 0; i < players; ++i)
            Ask(LogIn(std::to_string(i)), "make_match_req { battle_id: 1001 }");
        for (BareClient& client : clients)
        {
            client.match = Notice(client, CSBody::kMakeMatchNtf).make_match_ntf().match_info();
            Ask(client, Claim(client.uid, client.match));
            Ask(client, "join_battle_req {}");
            Ask(client, "report_loading_req { loading_value: 100 }");
        }
        ServedBattle& battle = server.Battles().back();
        // Frames 1 to 30 exist once this returns. The tests that read early history or date a move
        // to frame 30 depend on it.
        Await([&] { return battle.Frame() >= 30; });
        return battle;
    }

    // Members are built in this order and destroyed in reverse: the clock is there before the
    // server and the clients, and the clients go before the server does.
    LoopbackClock clock;
    StandInServer server{{.wire = {.maxPeers = 16, .faults = {}}, .robotSeconds = 1}};
    std::deque<BareClient> clients;
};

TEST_F(StandIn, RefusesWhoeverLacksTheTokenOrTheHandle)
{
    StartBattle(2);
    BareClient& stranger = Connect();
    EXPECT_EQ(ResultOf(stranger, "login_req {}"), RET_GS_TOKEN_ERROR);
    EXPECT_EQ(ResultOf(stranger, "make_match_req { battle_id: 1001 }"), RET_GS_TOKEN_ERROR);
    EXPECT_EQ(ResultOf(stranger, "get_history_frame_req { start_frame: 1 count: 1 }"), RET_GS_TOKEN_ERROR);

    // Neither a team-mate's record nor an observer's opens a seat.
    EXPECT_EQ(ResultOf(stranger, Claim(clients[0].uid, clients[1].match)), RET_JOIN_BATTLE_ERROR);
    // The record sent to a player shows a team-mate's handle as 0, so the handle of another seat
    // cannot be read from it.
    EXPECT_EQ(clients[1].match.fighter(0).fighter_handle(), 0);
    ProtoComm::MatchInfo watched;
    const Msg& page =
        Ask(LogIn("observer"), "get_observer_battle_data_req { battle_uid: 1 pull_match_info_flag: true }");
    watched.ParseFromString(page.cs_body().get_observer_battle_data_rsp().match_info());
    EXPECT_EQ(watched.fighter_size(), 4);
    EXPECT_EQ(watched.battle_key(), 0u);
}

// Both tokens are fetched before either is used, so the second login does not depend on the first
// having happened. The last Await is itself the check: it throws if the notice does not come.
TEST_F(StandIn, OfTwoWindowsThatLogInAtOnceTheEarlierHearsOfTheLater)
{
    BareClient& earlier = Connect();
    BareClient& later = Connect();
    const std::string token = TokenFor(earlier, "account");
    const std::string laterToken = TokenFor(later, "account");
    EXPECT_EQ(ResultOf(earlier, "login_req { gs_token: '" + token + "' }"), RET_OK);
    EXPECT_EQ(ResultOf(later, "login_req { gs_token: '" + laterToken + "' }"), RET_OK);
    Await(earlier, [](const Msg& msg) { return msg.head().ret() == RET_DUP_LOGIN; });
}

// Twenty strangers are more than the 16 peers the server is set up for, so the later ones get in
// only if earlier ones give way. The second twenty show that the logged-in player is not among
// those dropped.
TEST_F(StandIn, StrangersMakeRoomForPlayers)
{
    for (int i = 0; i < 20; ++i)
        Connect();
    const BareClient& player = LogIn("player");
    for (int i = 0; i < 20; ++i)
        Connect();
    EXPECT_TRUE(player.connection.IsConnected());
}

TEST_F(StandIn, GivesThoseWhoStillLoadTenSecondsMore)
{
    for (const char* account : {"a", "b"})
        Ask(LogIn(account), "make_match_req { battle_id: 1001 }");
    for (BareClient& client : clients)
    {
        Ask(client, Claim(client.uid, Notice(client, CSBody::kMakeMatchNtf).make_match_ntf().match_info()));
        Ask(client, "join_battle_req {}");
        Ask(client, "report_loading_req { loading_value: 86 }");
    }
    // Nobody has finished loading yet, so the ten seconds have not begun and even 12 seconds start
    // nothing.
    Pass(12);
    EXPECT_EQ(server.Battles().back().Frame(), 0);
    Ask(clients[0], "report_loading_req { loading_value: 100 }");
    Pass(5);
    // The ten seconds run from the first full report: at 5 + 4 = 9 the frame is still 0, at 11 the
    // battle runs. By then the first player has been cut off for 6 seconds, but for only about one
    // of them since the start.
    server.SetFaults(clients[0].uid, {.isCut = true});
    Pass(4);
    EXPECT_EQ(server.Battles().back().Frame(), 0);
    Pass(2);
    EXPECT_GT(server.Battles().back().Frame(), 0);
    EXPECT_FALSE(server.Battles().back().Seats()[0].isOffline) << "silence counts from the start";
}

TEST_F(StandIn, KeepsASeatForAFriendInTheLobby)
{
    BareClient& first = LogIn("first");
    BareClient& second = LogIn("second");
    Ask(first, "make_match_req { battle_id: 1001 }");
    // Twice the server's robotSeconds, so a robot would have taken the seat if the second player
    // were not logged in and waiting.
    Pass(2);
    Ask(second, "make_match_req { battle_id: 1001 }");
    Notice(second, CSBody::kMakeMatchNtf);
    EXPECT_EQ(server.Battles().size(), 1u);
    EXPECT_EQ(server.Battles().back().Seats()[1].uid, second.uid);
}

// Asks MatchMaker directly, without the server. One player is given, so seats 1 to 3 are robots;
// seats 0 and 1 are one team, 2 and 3 the other. Each hero from 1 to 4 is tried for the player,
// since a clash might show with one of them alone.
TEST_F(StandIn, GivesNoRobotTheHeroOfATeamMate)
{
    const MatchMaker maker;
    for (int hero = 1; hero <= 4; ++hero)
    {
        SCOPED_TRACE(hero);
        ProtoComm::PlayerInfo player = maker.MakePlayer(1, "Chef");
        ASSERT_TRUE(maker.SetHero(player, hero));
        const ProtoComm::MatchInfo match = maker.MakeMatch(1001, {&player, 1});
        const auto heroOf = [&](int seat)
        { return match.fighter(seat).player_info().fight_data_info().fight_hero_id(); };
        EXPECT_NE(heroOf(0), heroOf(1));
        EXPECT_NE(heroOf(2), heroOf(3));
    }
}

TEST_F(StandIn, RelaysNoDebugOrStatusCommands)
{
    const ServedBattle& battle = StartBattle(1);
    // Type 2 goes last on an ordered stream, so a relayed command of another type would show up
    // before it or beside it.
    for (const int type : {6, 4, 0, 7, 2})
        clients[0].Send(fmt::format("proc_battle_req {{ operate_command {{ cmds {{ command_type: {} }} }} }}", type));
    const auto hasCommands = [](const Msg& msg)
    { return msg.cs_body().battle_frame_ntf().battle_frame_data_size() > 0; };
    const auto& seat = Await(clients[0], hasCommands).cs_body().battle_frame_ntf().battle_frame_data(0);
    EXPECT_EQ(seat.operate_command().ShortDebugString(), "cmds { command_type: 2 }");
    EXPECT_EQ(battle.Seats()[0].commands.size(), 1u);
}

TEST_F(StandIn, ABurstOfPressesIsCutShortAndPushesOutNoMove)
{
    const ServedBattle& battle = StartBattle(1);
    std::string burst;
    for (int i = 0; i < 20; ++i)
        burst += "cmds { command_type: 2 } ";
    clients[0].Send("proc_battle_req { operate_command { " + burst + "cmds { command_type: 1 } } }");
    Pass(0.2);
    // `commands` counts what was accepted by command type: of 20 presses 12 are kept, and the move
    // at the end of the same message still gets through.
    EXPECT_THAT(battle.Seats()[0].commands, ElementsAre(testing::Pair(1, 1), testing::Pair(2, 12)));
}

// Neither client sends a proc_battle_req. Resting with a live connection is no reason for a robot,
// while six seconds without one are.
TEST_F(StandIn, ARobotCooksForWhoIsCutOffAndNotForWhoRests)
{
    const ServedBattle& battle = StartBattle(2);
    server.SetFaults(clients[1].uid, {.isCut = true});
    Pass(6);
    EXPECT_FALSE(battle.Seats()[0].isOffline);
    EXPECT_TRUE(battle.Seats()[1].isOffline);
}

TEST_F(StandIn, WhoRanWhenARobotTookOverLosesNoMoveAfterwards)
{
    const ServedBattle& battle = StartBattle(1);
    const auto move = [](int x, int step)
    { return fmt::format("cmds {{ command_type: 1 args: [{}, 0, {}] }} ", x, step); };
    clients[0].Send("proc_battle_req { frame_status { frame: 1 } operate_command { " + move(1000, 30) + "} }");
    // This client has reported a frame once and then says nothing more, which is enough for a
    // robot to take over although its connection is alive.
    Await([&] { return battle.Seats()[0].isOffline; });

    std::string walk;
    // Eight moves, dated 16, 14 and so on down to 2 frames back, then a stop at the current frame.
    // With the one sent before the robot came, that makes the 10 expected below.
    for (int step = 16; step > 0; step -= 2)
        walk += move(1000, battle.Frame() - step);
    clients[0].Send("proc_battle_req { operate_command { " + walk + move(0, battle.Frame()) + "} }");
    Pass(0.2);
    EXPECT_THAT(battle.Seats()[0].commands, ElementsAre(testing::Pair(1, 10)));
}

TEST_F(StandIn, WaitsForTheReportsOfAllWhoHaveNotQuitAndThenForTheirLastStep)
{
    const std::string report = "report_battle_req { battle_statistics { end_flag: true } }";
    for (const bool comesBack : {true, false})
    {
        SCOPED_TRACE(comesBack);
        // StartBattle takes the first of `clients` as its players, so the second round must begin
        // without those of the first.
        clients.clear();
        const ServedBattle& battle = StartBattle(3);
        Ask(clients[0], "quit_battle_req {}");
        clients[2].Send("proc_battle_req { frame_status { frame: 1 } }"); // is silent from now on
        Pass(4);
        Ask(clients[1], report);
        Pass(9);
        EXPECT_FALSE(battle.IsOver());

        if (comesBack)
            Ask(clients[2], report);
        const int frame = battle.Frame();
        // After the last report the battle goes on for about half a second: not over at 0.4, over
        // at 0.6. If the silent player never reports, the end comes ten seconds after the other's
        // report: not over at 9 + 0.9, over at 10.1. Frames keep coming in the meantime.
        Pass(comesBack ? 0.4 : 0.9);
        EXPECT_FALSE(battle.IsOver());
        EXPECT_GT(battle.Frame(), frame + 10);
        Pass(0.2);
        EXPECT_TRUE(battle.IsOver());
    }
}

TEST_F(StandIn, AFalseReportEndsNothingForTheOthers)
{
    const ServedBattle& battle = StartBattle(4);
    const auto report = [](int winner, const std::string& more = "")
    {
        return fmt::format("report_battle_req {{ battle_statistics {{ end_flag: true win_team_flag: {} {} }} }}",
                           winner, more);
    };
    // 4 << 20 is 4,194,304, so the text is 100 bytes short of 4 MiB. ResultOf waits for an answer,
    // so the report must be refused and not just dropped.
    const std::string filling = "ABSOLUTE_battle_uuid: '" + std::string((4 << 20) - 100, 'x') + "'";
    EXPECT_EQ(ResultOf(clients[1], report(2, filling)), RET_REQUEST_ARG_ERROR);
    clients[0].Send("proc_battle_req { frame_status { frame: 1 } }"); // is silent from now on
    EXPECT_EQ(ResultOf(clients[0], report(2)), RET_OK);

    // Sends one frame status per seat and second, which keeps those seats from counting as silent.
    // Seats left out of the list fall silent.
    const auto playOn = [&](int seconds, std::initializer_list<int> seats)
    {
        for (; seconds > 0; --seconds)
        {
            for (const int i : seats)
                clients[i].Send(fmt::format("proc_battle_req {{ frame_status {{ frame: {} }} }}", battle.Frame()));
            Pass(1);
        }
    };
    playOn(15, {1, 2, 3});
    EXPECT_FALSE(battle.IsOver());
    EXPECT_TRUE(battle.Seats()[0].isOffline) << "a robot cooks for him";
    Pass(30);
    EXPECT_FALSE(battle.IsOver()) << "the others were cut off together";

    // Nor does it shorten the ten seconds of who is cut off at the end.
    playOn(4, {1, 2});
    Ask(clients[1], report(1));
    Ask(clients[2], report(1));
    Pass(9);
    EXPECT_FALSE(battle.IsOver());
    // Seat 3 was silent during the last four seconds of play, yet its report is still awaited at
    // nine seconds. Once it comes, the battle ends within a second, and the result is that of the
    // three later reports, not the 2 that seat 0 sent first.
    Ask(clients[3], report(1));
    Pass(1);
    EXPECT_TRUE(battle.IsOver());
    EXPECT_EQ(battle.Result().win_team_flag(), 1);
}

TEST_F(StandIn, ABattleEndsThoughSomebodyGoesOnSending)
{
    const ServedBattle& battle = StartBattle(1);
    // Steps a whole second at a time and by hand, because Await would give up after about 100
    // seconds. The message in every step keeps the player from falling silent, so only the
    // battle's own time limit can end it, somewhere between 3500 and 3600 seconds.
    const auto sendFor = [&](int seconds)
    {
        for (; seconds > 0; --seconds)
        {
            clients[0].Send("proc_battle_req { frame_status { frame: 1 } }");
            clock.Advance(1000);
            server.Update();
            clients[0].connection.Update();
        }
    };
    sendFor(3500);
    EXPECT_FALSE(battle.IsOver());
    sendFor(100);
    EXPECT_TRUE(battle.IsOver());
}

TEST_F(StandIn, SendsWhatPlayersHaveFilledInPages)
{
    const ServedBattle& battle = StartBattle(4);
    std::string presses;
    // Twelve presses are as many as the burst test above sees accepted from one message. Negative
    // numbers take ten bytes each in protobuf's plain int32 encoding, which makes the frames
    // large.
    for (int i = 0; i < 12; ++i)
        presses += "cmds { command_type: 2 sub_command_type: -1 sub_command_weight: -1 start_time: -1 recv_time: -1 "
                   "ping_type: -1 args: [-2147483648, -2147483648, -2147483648] } ";
    while (battle.Frame() < 1500)
    {
        for (BareClient& client : clients)
            client.Send("proc_battle_req { operate_command { " + presses + "} }");
        Pass(0.03);
    }

    // Each page starts where the last one ended: if the first holds 1000 frames, `next` goes from
    // 1 to 1001. An empty page would leave `next` where it is and loop forever, hence the
    // exception. The format string is a parameter, so fmt needs it marked as runtime.
    const auto countPages = [&](const std::string& request, const auto& sizeOf)
    {
        int pages = 0;
        for (int next = 1; next <= 1500; ++pages)
        {
            const int size = sizeOf(Ask(clients[0], fmt::format(fmt::runtime(request), next)).cs_body());
            if (size == 0)
                throw std::runtime_error("an empty page");
            next += size;
        }
        return pages;
    };
    EXPECT_EQ(countPages("get_history_frame_req {{ start_frame: {} count: 1500 }}",
                         [](const CSBody& body) { return body.get_history_frame_rsp().battle_frame_ntf_array_size(); }),
              2);
    EXPECT_EQ(countPages("get_observer_battle_data_req {{ battle_uid: 1 start_frame: {} frame_count: 1500 }}",
                         [](const CSBody& body)
                         { return body.get_observer_battle_data_rsp().battle_frame_info_array_size(); }),
              2);
}

TEST_F(StandIn, ListsAsManyBattlesAsFit)
{
    BareClient& observer = LogIn("observer");
    ProtoComm::MatchInfo match;
    // Fifty nicknames of 100,000 bytes come to 5 MB, so the size of the list matters and not just
    // the number of battles.
    match.add_fighter()->mutable_player_info()->mutable_role_info()->set_nickname(std::string(100'000, 'x'));
    for (int i = 1; i <= 50; ++i)
    {
        match.set_battle_uid(i);
        server.Battles().emplace_back(match, 60);
    }
    const Msg& answer = Ask(observer, "get_observer_battle_data_list_req {}");
    const auto& battles = answer.cs_body().get_observer_battle_data_list_rsp().observer_battle_data_info();
    ASSERT_GT(battles.size(), 20);
    // The newest battle comes first, so it is the older ones that are left out when the list is
    // cut.
    EXPECT_EQ(battles[0].battle_uid(), 50u);
}

TEST_F(StandIn, AnswersAnyRangeOfHistory)
{
    StartBattle(1);
    const auto framesOf = [&](const std::string& range)
    {
        const Msg& answer = Ask(clients[0], "get_history_frame_req { " + range + " }");
        std::vector<int> frames;
        for (const auto& frame : answer.cs_body().get_history_frame_rsp().battle_frame_ntf_array())
            frames.push_back(frame.frame());
        return frames;
    };
    EXPECT_THAT(framesOf("start_frame: 2 count: 3"), ElementsAre(2, 3, 4));
    // Start plus count does not fit into an int here; the answer must still be all the frames
    // there are.
    EXPECT_GE(framesOf("start_frame: 1 count: 2147483647").size(), 30u);
    // A range that starts below 1 gives nothing, even though -5 and a count of 9 would reach the
    // first frames.
    for (const char* range : {"start_frame: -5 count: 9", "start_frame: 1 count: -1", "start_frame: 9999 count: 1"})
        EXPECT_THAT(framesOf(range), ElementsAre()) << range;
}

TEST_F(StandIn, TellsThoseOutsideTheMajorityOfTheirHash)
{
    const ServedBattle& battle = StartBattle(3);
    const auto wrongAfter = [&](int frame, std::array<int, 3> hashes)
    {
        std::vector<int> wrong;
        for (int seat = 0; seat < 3; ++seat)
        {
            clients[seat].Send(
                fmt::format("proc_battle_req {{ frame_status {{ frame: {} status_hash: {} }} }}", frame, hashes[seat]));
            // A frame status has no answer to wait for. The ping follows it on the same stream, so
            // its answer shows that the server has already taken the hash.
            Ask(clients[seat], "ping_req {}");
        }
        for (int seat = 0; seat < 3; ++seat)
            wrong.push_back(battle.Seats()[seat].wrongHashes);
        return wrong;
    };
    EXPECT_THAT(wrongAfter(1, {7, 7, 7}), ElementsAre(0, 0, 0));
    EXPECT_EQ(battle.Disagreements(), 0);
    EXPECT_THAT(wrongAfter(2, {9, 7, 7}), ElementsAre(1, 0, 0));
    EXPECT_THAT(wrongAfter(3, {7, 7, 9}), ElementsAre(1, 0, 1));
    // The counts add up over the calls. With three different hashes nobody has a majority, so each
    // seat gets one more: 1, 0, 1 becomes 2, 1, 2.
    EXPECT_THAT(wrongAfter(4, {7, 8, 9}), ElementsAre(2, 1, 2));
}

} // namespace
} // namespace brigade
