/*
 * Takes a client from its first query to a running battle, all over one wire. A query hands out a
 * token, the login with it ties a peer to an account, a match request puts the account in a queue,
 * and MakeMatches turns queues into battles, which the players join through ConnectBattle.
 * Messages arrive by callback, while matches and battles advance in Update, which has to be called
 * again and again. Accounts are kept by uid and visitors by peer; the uid in a visitor links its
 * connection to an account.
 */
#include "support/standin/StandInServer.h"

#include "core/Clock.h"

#include <algorithm>
#include <ctime>
#include <fmt/format.h>
#include <utility>

#include "error_code.pb.h"
#include "msg.pb.h"

namespace brigade
{

namespace
{

using ProtoPkg::CSBody;

constexpr uint64_t FirstUid = 100'001; // above the seat numbers by which robots go
constexpr int FramesPerSecond = 30;
constexpr size_t MaxNameBytes = 128;
constexpr size_t KeptBattles = 32; // of 5 MB each

/// A client that is silent for longer than its heartbeats explain has no connection now.
constexpr int LongestSilenceMs = 5'000;
constexpr double PatienceForTheUndecided = 2.5;

} // namespace

// mWire is built from mSettings, not from the parameter, which has been moved from by then. This
// relies on mSettings being declared before mWire. The callbacks hold this, so they serve only the
// object at this address.
StandInServer::StandInServer(Settings settings) : mSettings(std::move(settings)), mWire(mSettings.wire)
{
    mWire.OnMessage = [this](WireServer::PeerId id, std::string_view packet, Channel) { Receive({mWire, id}, packet); };
    mWire.OnConnect = [this](WireServer::PeerId) { MakeRoom(); };
    mWire.OnClose = [this](WireServer::PeerId id) { Disconnect({mWire, id}); };
}

void StandInServer::Update()
{
    // A battle that MakeMatches starts is in mBattles by the time UpdateBattles runs, so it gets
    // its first Update in the same round. The flush comes after both.
    mWire.Update();
    MakeMatches();
    UpdateBattles();
    mWire.Flush();
}

void StandInServer::SetFaults(uint64_t uid, const LinkFaults& faults)
{
    for (const auto& [id, visitor] : mVisitors)
        if (visitor.uid == uid)
            mWire.Faults(id) = faults;
}

void StandInServer::SetGameFaults(uint64_t uid, const LinkFaults& faults)
{
    mWire.Faults(mAccounts.at(uid).peer.Id()) = faults;
}

void StandInServer::Kick(uint64_t uid)
{
    // The loop goes over the wire's peers and not over mVisitors, because Close erases the visitor
    // and would invalidate an iterator there.
    for (const WireServer::PeerId id : mWire.Peers())
        if (mVisitors[id].uid == uid)
            Close({mWire, id});
}

void StandInServer::Close(Peer peer)
{
    mWire.Close(peer.Id());
    // The account and the battles hear of it at once. Disconnect may run twice for one peer: the
    // second time its lookup makes an empty visitor, finds no account under uid 0, and erases the
    // visitor again.
    Disconnect(peer);
}

void StandInServer::Receive(Peer peer, std::string_view packet)
{
    ProtoPkg::Msg request;
    if (!request.ParseFromArray(packet.data(), static_cast<int>(packet.size())))
        return;

    // A client repeats its open requests after a reconnection; the first answer is still on its way.
    Visitor& visitor = mVisitors[peer.Id()];
    // The check is kept per peer. Sequence 5 is served when it comes first and dropped when it
    // comes again, while messages with sequence 0 pass each time.
    const uint64_t sequence = request.head().seq();
    if (sequence != 0 && !visitor.answered.insert(sequence).second)
        return;

    switch (request.cs_body().cs_body_case())
    {
    case CSBody::kQueryGameSvrReq:
        return QueryGameServer(peer, request);
    case CSBody::kLoginReq:
        return Login(peer, request);
    case CSBody::kConnectBattleReq:
        return ConnectBattle(peer, request);
    default:
        break;
    }

    for (ServedBattle& battle : mBattles)
        if (battle.Receive(peer, request))
            return;
    if (sequence == 0)
        return;
    if (visitor.uid == 0)
        return peer.Answer(request, RET_GS_TOKEN_ERROR);
    // A peer that has shown only a battle's key has a uid too and is served like one that has
    // logged in. Accounts are never erased, so a uid stays good for as long as the server runs.
    ServePlayer(mAccounts.at(visitor.uid), peer, request);
}

void StandInServer::MakeRoom()
{
    const std::vector<WireServer::PeerId> peers = mWire.Peers();
    const auto isStranger = [&](WireServer::PeerId id)
    {
        const auto visitor = mVisitors.find(id);
        return visitor == mVisitors.end() || visitor->second.uid == 0;
    };
    if (const auto oldest = std::ranges::find_if(peers, isStranger);
        peers.size() >= mSettings.wire.maxPeers && oldest != peers.end())
    {
        mWire.Close(*oldest);
        Disconnect({mWire, *oldest});
    }
}

void StandInServer::Disconnect(Peer peer)
{
    for (ServedBattle& battle : mBattles)
        battle.Disconnect(peer);
    // A peer without a login gives uid 0, which no account has, as they start at FirstUid. The
    // comparison of peers keeps the account's session when what closes is only its battle
    // connection.
    if (const auto account = mAccounts.find(mVisitors[peer.Id()].uid);
        account != mAccounts.end() && account->second.peer == peer)
    {
        // The wanted stage goes with the session, so a player who logs in again has to ask for a
        // match anew.
        account->second.peer = {};
        account->second.wantedStage = 0;
    }
    mVisitors.erase(peer.Id());
}

/// The parameters are the account's name and the player's nickname.
void StandInServer::QueryGameServer(Peer peer, const ProtoPkg::Msg& request)
{
    const auto& names = request.cs_body().query_game_svr_req().auth_param();
    const auto isName = [](const std::string& text) { return !text.empty() && text.size() <= MaxNameBytes; };
    if (names.size() != 2 || !std::ranges::all_of(names, isName))
        return peer.Answer(request, RET_LOGIN_AUTH_PARAM_ERROR);

    // The size is read before the insertion: the first name gets 100001, the second 100002. Names
    // are never removed, so no uid is given twice. For a known name nothing is inserted and its
    // old uid comes back.
    const auto [known, isNew] = mUids.try_emplace(names[0], FirstUid + mUids.size());
    Account& account = mAccounts[known->second];
    if (isNew)
    {
        account.player = mMatchMaker.MakePlayer(known->second, names[1]);
        // It stays the same: a second window may ask before the first has logged in.
        account.token = fmt::format("{:08x}{:08x}{:08x}{:08x}", mRandom(), mRandom(), mRandom(), mRandom());
    }
    account.player.mutable_role_info()->set_nickname(names[1]);

    CSBody body;
    body.mutable_query_game_svr_rsp()->set_conn_svr_ip(Address());
    body.mutable_query_game_svr_rsp()->set_conn_svr_port(Port());
    body.mutable_query_game_svr_rsp()->set_gs_token(account.token);
    peer.Answer(request, body);
}

void StandInServer::Login(Peer peer, const ProtoPkg::Msg& request)
{
    const std::string& token = request.cs_body().login_req().gs_token();
    const auto found = std::ranges::find_if(mAccounts, [&](const auto& entry) { return entry.second.token == token; });
    if (found == mAccounts.end())
        return peer.Answer(request, RET_GS_TOKEN_ERROR);

    Account& account = found->second;
    // Closing comes before the new peer is stored, while Disconnect still recognises the earlier
    // session as the account's and clears its wanted stage. A second login over the same peer
    // closes nothing.
    if (const Peer earlier = account.peer; earlier && earlier != peer)
    {
        ProtoPkg::Msg itsLogin;
        itsLogin.mutable_cs_body()->mutable_login_req();
        earlier.Answer(itsLogin, RET_DUP_LOGIN);
        Close(earlier);
    }
    account.player.mutable_account_info()->set_fight_check_num(request.cs_body().login_req().fight_check_num());
    account.peer = peer;
    mVisitors[peer.Id()].uid = account.Uid();
    peer.Answer(request);

    CSBody body;
    body.mutable_server_time_ntf()->set_server_time(std::time(nullptr));
    peer.Notify(body);
    ProtoPkg::PlayerInfoNtf& notice = *body.mutable_player_info_ntf();
    *notice.mutable_player_info() = account.player;
    notice.set_server_region(mSettings.wire.region);
    notice.set_server_provider(mSettings.wire.provider);
    // A player whose seat still waits is told the match with its key and handles, which
    // ConnectBattle needs to let them back in.
    if (const ServedBattle* battle = BattleOf(account.Uid()))
        *notice.mutable_player_info()->mutable_match_info() = battle->MatchFor(account.Uid());
    peer.Notify(body);
    OnNews(fmt::format("{:?} logs in as {}", account.player.role_info().nickname(), account.Uid()));
}

void StandInServer::ConnectBattle(Peer peer, const ProtoPkg::Msg& request)
{
    const ProtoPkg::ConnectBattleReq& claim = request.cs_body().connect_battle_req();
    ServedBattle* const battle = BattleOf(claim.uid());
    if (!battle)
        return peer.Answer(request, RET_JOIN_BATTLE_ERROR);
    // This has to be read before Connect, which gives the seat to the new peer.
    const Peer earlier = battle->PeerOf(claim.uid());
    if (!battle->Connect(peer, claim))
        return peer.Answer(request, RET_JOIN_BATTLE_ERROR);
    // Only a successful claim drives the earlier connection out; a failed one has returned above
    // and leaves it playing.
    if (earlier && earlier != peer)
        Close(earlier);
    mVisitors[peer.Id()].uid = claim.uid();
    peer.Answer(request);
}

void StandInServer::ServePlayer(Account& account, Peer peer, const ProtoPkg::Msg& request)
{
    const CSBody& body = request.cs_body();
    switch (body.cs_body_case())
    {
    case CSBody::kSetFightHeroReq:
        return peer.Answer(request, mMatchMaker.SetHero(account.player, body.set_fight_hero_req().fight_hero_id())
                                        ? RET_OK
                                        : RET_HERO_ID_INVALID);
    case CSBody::kMakeMatchReq:
        return WaitForMatch(account, peer, request);
    case CSBody::kCancelMatchReq:
        // The exchange clears the stage and tells whether there was one, so a second cancel, or
        // one that comes after the match was made, is answered with RET_NOT_IN_MATCH_POOL.
        return peer.Answer(request, std::exchange(account.wantedStage, 0) != 0 ? RET_OK : RET_NOT_IN_MATCH_POOL);
    case CSBody::kQuitBattleReq:
        QuitBattle(account.Uid(), peer);
        return peer.Answer(request);
    case CSBody::kGetObserverBattleDataListReq:
        return ListBattles(peer, request);
    case CSBody::kGetObserverBattleDataReq:
    {
        const auto battle =
            std::ranges::find(mBattles, body.get_observer_battle_data_req().battle_uid(), &ServedBattle::Uid);
        return battle == mBattles.end() ? peer.Answer(request, RET_OB_BATTLE_DATA_NOT_EXIST)
                                        : battle->Observe(peer, request);
    }

    // What the client sends by itself; the answer takes it out of the resend cache.
    case CSBody::kPingReq:
    case CSBody::kMonitFightLatencyReq:
    case CSBody::kSchoolStageEndReq:
    case CSBody::kPveStageEndReq:
    case CSBody::kVoiceCtrlReq:
        return peer.Answer(request);
    default:
        return peer.Answer(request, RET_FUNCTION_NOT_ENABLE);
    }
}

void StandInServer::QuitBattle(uint64_t uid, Peer peer)
{
    ServedBattle* const battle = BattleOf(uid);
    if (!battle)
        return;
    // PeerOf is for a player whom the battle awaits, so it is read before Quit gives the seat up.
    // When the asking peer is the one that plays, it stays open, for ServePlayer still has to
    // answer it.
    const Peer player = battle->PeerOf(uid);
    battle->Quit(uid);
    if (player && player != peer)
        Close(player);
}

void StandInServer::WaitForMatch(Account& account, Peer peer, const ProtoPkg::Msg& request)
{
    const int stage = request.cs_body().make_match_req().battle_id();
    if (mMatchMaker.SeatCount(stage) < 1)
        return peer.Answer(request, RET_MAKE_MATCH_ARGS_ERROR);
    if (BattleOf(account.Uid()))
        return peer.Answer(request, RET_MAKE_MATCH_SOMEONE_ALREADY_IN_MATCH);
    account.wantedStage = stage;
    // A repeated request starts the wait afresh and so moves the player behind those who already
    // wait.
    account.wantedSince = Clock::RealTime();
    peer.Answer(request);

    CSBody body;
    // The client is told the plain wait, 10 seconds by default, though Patience may stretch it to
    // 25.
    body.mutable_prepare_match_ntf()->set_predict_time(static_cast<int>(mSettings.robotSeconds));
    body.mutable_prepare_match_ntf()->set_make_match_time(std::time(nullptr));
    peer.Notify(body);
    TellOfOtherVersions(account);
}

/// Who waits for the same stage with another version is not matched. Both sides hear of it.
void StandInServer::TellOfOtherVersions(const Account& newcomer) const
{
    ProtoPkg::Msg theirRequest;
    theirRequest.mutable_cs_body()->mutable_make_match_req();
    bool hasOthers = false;
    for (const auto& [uid, account] : mAccounts)
        if (account.wantedStage == newcomer.wantedStage && account.Version() != newcomer.Version())
        {
            hasOthers = true;
            account.peer.Answer(theirRequest, RET_VERSION_INCONSISTENT);
        }
    if (hasOthers)
        newcomer.peer.Answer(theirRequest, RET_VERSION_INCONSISTENT);
}

/// A request that names no battle asks for all. The newest come first, and the oldest may find no room.
void StandInServer::ListBattles(Peer peer, const ProtoPkg::Msg& request) const
{
    const auto& wanted = request.cs_body().get_observer_battle_data_list_req().battle_uid();
    CSBody body;
    ProtoPkg::GetObserverBattleDataListRsp& list = *body.mutable_get_observer_battle_data_list_rsp();
    for (auto battle = mBattles.rbegin(); battle != mBattles.rend() && list.ByteSizeLong() < Peer::MaxPageBytes;
         ++battle)
        if (wanted.empty() || std::ranges::count(wanted, battle->Uid()) > 0)
            battle->Summarize(*list.add_observer_battle_data_info());
    peer.Answer(request, body);
}

bool StandInServer::IsPresent(const Account& account) const
{
    return account.peer && mWire.SilentMs(account.peer.Id()) < LongestSilenceMs;
}

double StandInServer::Patience()
{
    const auto isUndecided = [&](const auto& entry)
    { return entry.second.wantedStage == 0 && IsPresent(entry.second) && !BattleOf(entry.first); };
    // One present player with neither a wanted stage nor a battle is enough to lengthen the wait
    // of every queue: 10 seconds become 10 * 2.5 = 25.
    return mSettings.robotSeconds * (std::ranges::any_of(mAccounts, isUndecided) ? PatienceForTheUndecided : 1);
}

void StandInServer::MakeMatches()
{
    std::map<std::pair<int, int64_t>, std::vector<Account*>> queues; // by stage and version
    // An account that has fallen silent keeps its stage and the time it began to wait, but is
    // passed over until it is heard again.
    for (auto& [uid, account] : mAccounts)
        if (account.wantedStage != 0 && IsPresent(account))
            queues[{account.wantedStage, account.Version()}].push_back(&account);
    if (queues.empty())
        return;

    const double patience = Patience();
    for (auto& [key, queue] : queues)
    {
        const int stage = key.first;
        // Whoever has waited longest comes first; equal times keep the order of the uids, in which
        // mAccounts was walked.
        std::ranges::stable_sort(queue, {}, &Account::wantedSince);
        const size_t seats = mMatchMaker.SeatCount(stage);
        // With 10 seats and 12 waiting, the first 10 start now and 2 stay for the next round. With
        // 3 waiting, nothing happens until the first of them has waited as long as patience says;
        // then the 3 start together.
        if (queue.size() >= seats || Clock::RealTime() >= queue.front()->wantedSince + patience)
            StartBattle(stage, std::span(queue).first(std::min(seats, queue.size())));
    }
}

void StandInServer::StartBattle(int stage, std::span<Account* const> players)
{
    std::vector<ProtoComm::PlayerInfo> records;
    for (const Account* account : players)
        records.push_back(account->player);

    ProtoComm::MatchInfo match = mMatchMaker.MakeMatch(stage, records);
    match.set_ip(Address());
    match.set_port(Port());
    match.set_server_region(mSettings.wire.region);
    match.set_server_provider(mSettings.wire.provider);
    match.set_battle_handle(++mBattleCount);
    match.set_battle_uid(mBattleCount);
    match.set_battle_key(DrawSecret());
    match.set_rand_seed(mSettings.seed != 0 ? mSettings.seed : DrawSecret());
    match.set_frames_per_second(FramesPerSecond);
    match.set_start_time(std::time(nullptr));
    for (ProtoComm::FighterInfo& fighter : *match.mutable_fighter())
        fighter.set_fighter_handle(DrawSecret());
    if (mSettings.offersFastPath)
    {
        ProtoComm::FastAddr& fast = *match.add_fast_addr();
        fast.set_ip(Address());
        fast.set_port(mWire.FastPort());
        for (const Account* account : players)
            match.add_enable_fast_addr_uid(account->Uid());
    }

    const ServedBattle& battle = mBattles.emplace_back(std::move(match), mSettings.loadingSeconds);
    for (Account* account : players)
    {
        // Without this the next MakeMatches would put the player into a second battle.
        account->wantedStage = 0;
        CSBody body;
        *body.mutable_make_match_ntf()->mutable_match_info() = battle.MatchFor(account->Uid());
        account->peer.Notify(body);
    }
    OnNews(fmt::format("battle {}: stage {}, {} of {} seats taken by players", battle.Uid(), stage, players.size(),
                       battle.Seats().size()));
}

void StandInServer::UpdateBattles()
{
    for (ServedBattle& battle : mBattles)
    {
        if (battle.IsOver())
            continue;
        battle.Update();
        if (battle.IsOver())
            OnNews(fmt::format("battle {}: {} frames, {} hash reports disagreed, winning team {}", battle.Uid(),
                               battle.Frame(), battle.Disagreements(), battle.Result().win_team_flag()));
    }
    // Spectators still watch the one that has ended last.
    mBattles.sort([](const ServedBattle& a, const ServedBattle& b) { return a.IsOver() && !b.IsOver(); });
    // A list's sort is stable, so a battle that has just ended lands behind those that ended
    // earlier: A ended, B running and C just ended become A, C, B. The front is thus the one that
    // ended longest ago, and it goes once there are more than 32. Running battles are never
    // dropped, however many there are.
    if (mBattles.size() > KeptBattles && mBattles.front().IsOver())
        mBattles.pop_front();
}

ServedBattle* StandInServer::BattleOf(uint64_t uid)
{
    const auto battle = std::ranges::find_if(mBattles, [&](const ServedBattle& each) { return each.Awaits(uid); });
    return battle == mBattles.end() ? nullptr : &*battle;
}

/// Empty when it listens on every interface: a client then keeps the host by which it came.
std::string StandInServer::Address() const
{
    return mSettings.wire.address == "0.0.0.0" ? "" : mSettings.wire.address;
}

/// Positive as an int32.
uint32_t StandInServer::DrawSecret()
{
    // The remainder runs from 0 to 0x7FFFFFFE, and adding 1 makes it 1 to 0x7FFFFFFF, so 0 never
    // comes out.
    return mRandom() % 0x7FFF'FFFF + 1;
}

} // namespace brigade
