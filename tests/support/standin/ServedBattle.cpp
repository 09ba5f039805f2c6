/*
 * Runs one battle on the server: it gathers the players' commands, puts them into numbered frames
 * for the clients, and settles the result from their reports. The fight itself is not computed
 * here; the clients' hashes and reports are compared with each other instead. Connect ties a
 * connection to a seat, Join makes that seat a receiver of broadcasts, and Receive passes messages
 * on to the pacer, the hash votes or the report. Update drives it by the clock: it starts the
 * battle, hands over the chefs of silent players, makes the frames that are due and finally
 * settles.
 */
#include "support/standin/ServedBattle.h"

#include "core/Clock.h"

#include <algorithm>
#include <span>
#include <utility>

#include "error_code.pb.h"
#include "msg.pb.h"

namespace brigade
{

namespace
{

using ProtoPkg::CSBody;

constexpr int NoSeat = -1;
constexpr int NoAgreement = -1; // as the winning team
constexpr int MaxArguments = 3;
constexpr int MaxPageFrames = 10'000;
constexpr size_t MaxReportBytes = 64 << 10; // an honest one has less than 1 KiB
constexpr double ReportWaitSeconds = 10;
constexpr double LastStepSeconds = 0.5;
constexpr double AbandonSeconds = 120;
constexpr double MaxBattleSeconds = 3600;

/// A client obeys whatever a frame holds, so a player must not get debug or status commands into one.
bool IsPlayersCommand(const ProtoComm::SingleCommand& command)
{
    switch (command.command_type())
    {
    case ProtoComm::OPERATE_COMMAND_TYPE_JOYSTICK:
    case ProtoComm::OPERATE_COMMAND_TYPE_OPERATION:
    case ProtoComm::OPERATE_COMMAND_TYPE_SKILL:
    case ProtoComm::OPERATE_COMMAND_TYPE_SIGNAL:
        return command.args_size() <= MaxArguments;
    default:
        return false;
    }
}

bool AgreeOnResult(const ProtoComm::BattleStatistics& a, const ProtoComm::BattleStatistics& b)
{
    return a.win_team_flag() == b.win_team_flag() && a.status_hash() == b.status_hash() &&
           a.report_svr_frame() == b.report_svr_frame();
}

/// The part of the frames that a request names, as far as there is any and an answer holds it. The client asks for the
/// rest.
std::span<const ProtoPkg::BattleFrameNtf> PageOf(std::span<const ProtoPkg::BattleFrameNtf> frames, int first, int count)
{
    // Frames count from 1, so frame 101 is at index 100. With 120 frames, a request for 50 from
    // there gets 20.
    if (first < 1 || first > std::ssize(frames) || count < 1)
        return {};
    frames = frames.subspan(first - 1);
    frames = frames.first(std::min<size_t>(frames.size(), std::min(count, MaxPageFrames)));
    size_t bytes = 0;
    // Adds up the sizes as the search goes forward, so the frame that would cross the limit ends
    // the page and is left out.
    const auto isBeyondPage = [&](const auto& frame) { return (bytes += frame.ByteSizeLong()) > Peer::MaxPageBytes; };
    return {frames.begin(), std::ranges::find_if(frames, isBeyondPage)};
}

} // namespace

// mObserversMatch is made from mMatch, which must be set first. While the battle loads, mStartAt
// is the latest moment to start; from Start on it is the moment from which frames are counted.
ServedBattle::ServedBattle(ProtoComm::MatchInfo match, double loadingSeconds)
    : mMatch(std::move(match)), mObserversMatch(MatchFor(0).SerializeAsString()),
      mStartAt(Clock::RealTime() + loadingSeconds)
{
    for (const ProtoComm::FighterInfo& fighter : mMatch.fighter())
    {
        Seat& seat = mSeats.emplace_back();
        seat.uid = fighter.player_info().account_info().uid();
        // Robots count as loaded, so that the start waits for players alone.
        seat.loading = fighter.is_robot() ? 100 : 0;
    }
}

// Connect asks for the battle key and the seat's own handle, so a player's copy holds no handle
// but his. With uid 0, as for observers, no handle remains, and the key goes too.
ProtoComm::MatchInfo ServedBattle::MatchFor(uint64_t uid) const
{
    ProtoComm::MatchInfo match = mMatch;
    for (ProtoComm::FighterInfo& fighter : *match.mutable_fighter())
        if (!fighter.is_robot() && fighter.player_info().account_info().uid() == uid)
            match.set_fighter_handle(fighter.fighter_handle());
        else
            fighter.clear_fighter_handle();
    if (match.fighter_handle() == 0)
        match.clear_battle_key();
    return match;
}

bool ServedBattle::Connect(Peer peer, const ProtoPkg::ConnectBattleReq& request)
{
    if (request.battle_handle() != mMatch.battle_handle() || request.battle_key() != mMatch.battle_key() ||
        !Awaits(request.uid()))
        return false;
    // Awaits has made sure that the seat exists. A new connection replaces the old one, whose
    // later Disconnect then finds no seat and leaves this one alone.
    const auto seat = std::ranges::find(mSeats, request.uid(), &Seat::uid);
    if (request.fighter_handle() != mMatch.fighter(seat - mSeats.begin()).fighter_handle())
        return false;
    seat->peer = peer;
    return true;
}

bool ServedBattle::Receive(Peer peer, const ProtoPkg::Msg& request)
{
    const int index = SeatOf(peer);
    if (index == NoSeat)
        return false;
    Seat& seat = mSeats[index];
    const CSBody& body = request.cs_body();

    switch (body.cs_body_case())
    {
    case CSBody::kJoinBattleReq:
        peer.Answer(request);
        Join(seat);
        return true;
    case CSBody::kReportLoadingReq:
        peer.Answer(request);
        ReportLoading(seat, body.report_loading_req().loading_value());
        return true;
    case CSBody::kProcBattleReq:
        if (mState != ProtoComm::BATTLE_STATE_FIGHT || IsOver())
            return true;
        seat.heardAt = Clock::RealTime();
        for (const ProtoComm::SingleCommand& command : body.proc_battle_req().operate_command().cmds())
            Relay(index, command);
        for (const ProtoComm::FrameStatus& status : body.proc_battle_req().frame_status())
            CompareHash(index, status);
        return true;
    case CSBody::kGetHistoryFrameReq:
        SendHistory(peer, request);
        return true;
    case CSBody::kReportBattleReq:
        // Everybody gets the result, and observers those of many battles at once.
        if (body.report_battle_req().ByteSizeLong() > MaxReportBytes)
        {
            peer.Answer(request, RET_REQUEST_ARG_ERROR);
            return true;
        }
        peer.Answer(request);
        if (body.report_battle_req().battle_statistics().end_flag() && !IsOver())
        {
            // A repeated report replaces the first but does not move the time, or one client could
            // put off the end for everybody.
            if (!seat.report)
                mLastReportAt = Clock::RealTime();
            seat.report = body.report_battle_req().battle_statistics();
        }
        return true;
    default:
        return false;
    }
}

// The chef stays with his player for now. Update hands him over once the silence lasts too long,
// so a quick return changes nothing in the frames.
void ServedBattle::Disconnect(Peer peer)
{
    if (const int seat = SeatOf(peer); seat != NoSeat)
        mSeats[seat].peer = {};
}

// Takes the player out for good: Awaits refuses him from now on, his loading holds up nobody, and
// the hash votes count one player less. If the battle still loads, the offline command waits in
// mNextFrame for the first frame.
void ServedBattle::Quit(uint64_t uid)
{
    if (!Awaits(uid))
        return;
    const auto seat = std::ranges::find(mSeats, uid, &Seat::uid);
    seat->hasQuit = true;
    seat->peer = {};
    seat->loading = 100;
    SetOffline(static_cast<int>(seat - mSeats.begin()), true);
}

void ServedBattle::Update()
{
    if (IsOver())
        return;
    const double now = Clock::RealTime();
    if (mState == ProtoComm::BATTLE_STATE_LOADING)
    {
        if (now >= mStartAt || std::ranges::all_of(mSeats, [](const Seat& seat) { return seat.loading >= 100; }))
            Start();
        return;
    }

    for (int i = 0; i < std::ssize(mSeats); ++i)
    {
        Seat& seat = mSeats[i];
        // With a full trace a client reports no hashes, so a player who rests would seem to be gone.
        if (seat.peer && seat.loading == 100 && seat.hashReports == 0)
            seat.heardAt = std::max(seat.heardAt, now - seat.peer.SilentSeconds());
        // Robots have uid 0 and are left out. Once a client has reported a hash, just its battle
        // messages move heardAt, so one that stays connected but stops playing is taken over too.
        if (seat.uid != 0 && now - seat.heardAt > SilenceSeconds)
            SetOffline(i, true);
    }
    // Makes up for late calls: at 30 frames a second, 0.11 s after the start, 3.3 frames are due,
    // so it sends until there are 4.
    while (Frame() < (now - mStartAt) * mMatch.frames_per_second())
        SendFrame();
    if (IsDone())
        Settle();
}

// Goes straight into the next frame, past the pacer and IsPlayersCommand, as the server's own
// status commands must.
void ServedBattle::AddCommand(int seat, ProtoComm::OperateCommandType type, int subType)
{
    ProtoComm::SingleCommand command;
    command.set_command_type(type);
    command.set_sub_command_type(subType);
    Append(seat, command);
}

void ServedBattle::Observe(Peer peer, const ProtoPkg::Msg& request) const
{
    const ProtoPkg::GetObserverBattleDataReq& wanted = request.cs_body().get_observer_battle_data_req();
    CSBody body;
    ProtoPkg::GetObserverBattleDataRsp& page = *body.mutable_get_observer_battle_data_rsp();
    if (wanted.pull_match_info_flag())
        page.set_match_info(mObserversMatch);
    page.set_start_timestamp(mMatch.start_time());
    page.set_end_timestamp(mEndTime);

    for (const ProtoPkg::BattleFrameNtf& frame : PageOf(mFrames, wanted.start_frame(), wanted.frame_count()))
    {
        ProtoComm::BattleFrameInfo stored;
        stored.set_frame(frame.frame());
        *stored.mutable_fight_frame_data() = frame.battle_frame_data();
        page.add_battle_frame_info_array(stored.SerializeAsString());
    }
    // True once the battle is over and the next page would start past the last frame: from 101, 50
    // frames reach the end if there are 150, but not if there are 151. The 64-bit sum cannot
    // overflow for a huge start.
    page.set_frame_end(IsOver() && int64_t{wanted.start_frame()} + page.battle_frame_info_array_size() > Frame());
    peer.Answer(request, body);
}

void ServedBattle::Summarize(ProtoPkg::ObserverBattleDataInfo& summary) const
{
    summary.set_battle_uid(Uid());
    summary.set_match_info(mObserversMatch);
    summary.set_battle_statistics(mResult.SerializeAsString());
    summary.set_start_timestamp(mMatch.start_time());
    summary.set_end_timestamp(mEndTime);
    summary.set_frame_count(Frame());
}

// Uid 0 would find a robot's seat, so it is ruled out. When this is true the seat exists, on which
// Connect and Quit rely.
bool ServedBattle::Awaits(uint64_t uid) const
{
    const auto seat = std::ranges::find(mSeats, uid, &Seat::uid);
    return uid != 0 && !IsOver() && seat != mSeats.end() && !seat->hasQuit;
}

Peer ServedBattle::PeerOf(uint64_t uid) const
{
    return std::ranges::find(mSeats, uid, &Seat::uid)->peer;
}

// The peer must be a real connection: an empty one equals that of the first seat without any.
int ServedBattle::SeatOf(Peer peer) const
{
    const auto seat = std::ranges::find(mSeats, peer, &Seat::peer);
    return seat == mSeats.end() ? NoSeat : static_cast<int>(seat - mSeats.begin());
}

int ServedBattle::PlayerCount() const
{
    return static_cast<int>(
        std::ranges::count_if(mSeats, [](const Seat& seat) { return seat.uid != 0 && !seat.hasQuit; }));
}

void ServedBattle::Broadcast(const CSBody& body, Channel channel) const
{
    for (const Seat& seat : mSeats)
        if (seat.joins > 0)
            seat.peer.Notify(body, channel);
}

void ServedBattle::Join(Seat& seat)
{
    ++seat.joins;
    CSBody body;
    body.mutable_battle_state_ntf()->set_battle_state(mState);
    seat.peer.Notify(body);

    // The body holds one message at a time, so setting the next replaces the state that was just
    // sent.
    if (mState == ProtoComm::BATTLE_STATE_FIGHT)
        body.mutable_battle_start_ntf()->set_battle_start_time(mMatch.start_time());
    else
        body.mutable_battle_start_report_loading_ntf();
    seat.peer.Notify(body);
}

void ServedBattle::ReportLoading(Seat& seat, int percent)
{
    // Progress does not go back: 30 after 60 stays 60, and 250 becomes 100.
    seat.loading = std::clamp(percent, seat.loading, 100);
    // The first client that is ready shortens the wait for the rest, and the minimum keeps later
    // reports from lengthening it again.
    if (mState == ProtoComm::BATTLE_STATE_LOADING && seat.loading == 100)
        mStartAt = std::min(mStartAt, Clock::RealTime() + LateLoadingSeconds);
    CSBody body;
    for (int i = 0; i < std::ssize(mSeats); ++i)
    {
        ProtoPkg::ReportLoadingItem& item = *body.mutable_report_loading_ntf()->add_report_loading_item();
        item.set_uid(mSeats[i].uid);
        item.set_seat_index(i);
        item.set_loading_value(mSeats[i].loading);
    }
    Broadcast(body);
}

void ServedBattle::Start()
{
    mState = ProtoComm::BATTLE_STATE_FIGHT;
    mStartAt = Clock::RealTime();
    // Loading does not count as silence; otherwise Update could take seats over right after the
    // start.
    for (Seat& seat : mSeats)
        seat.heardAt = mStartAt;
    CSBody body;
    body.mutable_battle_start_ntf()->set_battle_start_time(mMatch.start_time());
    // Ahead of the frames, on their channel: a stalled stream would make its player start late, and a robot take over.
    Broadcast(body, Channel::Kcp);
}

void ServedBattle::Relay(int seat, const ProtoComm::SingleCommand& command)
{
    if (!IsPlayersCommand(command))
        return;
    // Comes before the offline check, so that the stick command which shows that a player has
    // caught up is itself queued. The other way round it would be lost.
    if (command.command_type() == ProtoComm::OPERATE_COMMAND_TYPE_JOYSTICK && command.args_size() == MaxArguments)
        NoteProgress(seat, command.args(2));

    // What a player did before the connection broke arrives long after: the chef has moved on.
    if (!mSeats[seat].isOffline)
        mSeats[seat].pacer.Add(command);
}

// Each seat has one entry in a frame, with its commands in the order they were added. A status
// command from SetOffline thus precedes what SendFrame takes from the pacer.
void ServedBattle::Append(int seat, const ProtoComm::SingleCommand& command)
{
    auto& entries = *mNextFrame.mutable_battle_frame_data();
    const auto found = std::ranges::find(entries, seat, &ProtoComm::MultiFightFrameData::seat_index);
    ProtoComm::MultiFightFrameData& entry = found == entries.end() ? *entries.Add() : *found;
    entry.set_seat_index(seat);
    ProtoComm::SingleCommand& added = *entry.mutable_operate_command()->add_cmds();
    added = command;
    added.DiscardUnknownFields();
}

void ServedBattle::CompareHash(int seat, const ProtoComm::FrameStatus& status)
{
    if (status.frame() < 1 || status.frame() > Frame())
        return;
    ++mSeats[seat].hashReports;
    mSeats[seat].lastHashFrame = status.frame();
    NoteProgress(seat, status.frame());

    std::map<int, HashReport>& reports = mHashes[status.frame()];
    reports[seat] = {status.status_hash()};
    const auto votesFor = [&](uint64_t hash)
    { return std::ranges::count_if(reports, [&](const auto& report) { return report.second.hash == hash; }); };
    if (votesFor(status.status_hash()) < std::ssize(reports))
        ++mDisagreements;

    // Whoever is outside the majority is wrong; without one everybody is, once all have spoken.
    const auto hasMajority = [&](const auto& report) { return 2 * votesFor(report.second.hash) > PlayerCount(); };
    // Of four players, hashes A, A and B decide nothing yet, as 2 * 2 is not above 4. A fourth A
    // makes B wrong; a fourth B leaves no majority, and all four are told to reconnect.
    if (std::ranges::none_of(reports, hasMajority) && std::ssize(reports) < PlayerCount())
        return;
    // The exchange marks a report even if it is right, so a late one is judged without telling the
    // others again.
    for (auto& report : reports)
        if (!std::exchange(report.second.isJudged, true) && !hasMajority(report))
        {
            CSBody body;
            body.mutable_battle_hash_inconsistent_ntf()->set_frame(status.frame());
            body.mutable_battle_hash_inconsistent_ntf()->set_reconnect(true);
            mSeats[report.first].peer.Notify(body);
            ++mSeats[report.first].wrongHashes;
        }
}

// A stick command's step and a hash's frame both tell how far the client has got. Close enough to
// the newest frame, the player gets his chef back.
void ServedBattle::NoteProgress(int seat, int frame)
{
    if (frame >= Frame() - CaughtUpFrames)
        SetOffline(seat, false);
}

void ServedBattle::SetOffline(int seat, bool isOffline)
{
    // Only a change adds a command, so Update can call this again and again for a silent seat.
    if (std::exchange(mSeats[seat].isOffline, isOffline) == isOffline)
        return;
    mSeats[seat].takeovers += isOffline;
    // What waited, and the count of the chef's steps, belong to the time before the change.
    mSeats[seat].pacer = {};
    AddCommand(seat, ProtoComm::OPERATE_COMMAND_TYPE_STATUS,
               isOffline ? ProtoComm::STATUS_COMMAND_TYPE_OFFLINE : ProtoComm::STATUS_COMMAND_TYPE_ONLINE);
}

void ServedBattle::SendHistory(Peer peer, const ProtoPkg::Msg& request) const
{
    const ProtoPkg::GetHistoryFrameReq& wanted = request.cs_body().get_history_frame_req();
    CSBody body;
    ProtoPkg::GetHistoryFrameRsp& history = *body.mutable_get_history_frame_rsp();
    for (const ProtoPkg::BattleFrameNtf& frame : PageOf(mFrames, wanted.start_frame(), wanted.count()))
        *history.add_battle_frame_ntf_array() = frame;
    peer.Answer(request, body);
}

void ServedBattle::SendFrame()
{
    // Take runs for each seat in each frame, with commands or without, because the pacer counts
    // steps by its calls.
    for (int seat = 0; seat < std::ssize(mSeats); ++seat)
        for (const ProtoComm::SingleCommand& command : mSeats[seat].pacer.Take())
        {
            ++mSeats[seat].commands[command.command_type()];
            Append(seat, command);
        }
    // The frame stays in mFrames for history and observers, and mNextFrame is left empty for the
    // commands that come until the next one.
    mNextFrame.set_frame(Frame() + 1);
    CSBody body;
    *body.mutable_battle_frame_ntf() = mFrames.emplace_back(std::exchange(mNextFrame, {}));
    Broadcast(body, Channel::Kcp);
}

bool ServedBattle::IsDone() const
{
    const double now = Clock::RealTime();
    // A live race reports before its last step, and the result would end it there.
    if (mLastReportAt && now < *mLastReportAt + LastStepSeconds)
        return false;
    // Somebody may go on sending for ever.
    if (now > mStartAt + MaxBattleSeconds)
        return true;

    // Who was cut off may still catch up to the end. But a few reports may be false while all others load, or are cut
    // off together.
    const auto isMissing = [](const Seat& seat) { return seat.uid != 0 && !seat.hasQuit && !seat.report; };
    const auto hasReported = [](const Seat& seat) { return seat.report.has_value(); };
    // Of four players, two reports against two missing count as the end, and the missing get 10
    // more seconds. One report against three does not, and they keep their 120.
    const bool isAtEnd = std::ranges::count_if(mSeats, hasReported) >= std::ranges::count_if(mSeats, isMissing);
    // mLastReportAt has a value where it is read: somebody is missing there, so isAtEnd takes at
    // least one report.
    const auto isAwaited = [&](const Seat& seat)
    {
        return isMissing(seat) && now < (isAtEnd ? std::max(*mLastReportAt, seat.heardAt) + ReportWaitSeconds
                                                 : seat.heardAt + AbandonSeconds);
    };
    return std::ranges::none_of(mSeats, isAwaited);
}

void ServedBattle::Settle()
{
    const auto reportCount = std::ranges::count_if(mSeats, [](const Seat& seat) { return seat.report.has_value(); });
    mResult.set_win_team_flag(NoAgreement);
    for (const Seat& seat : mSeats)
    {
        const auto agrees = [&](const Seat& other)
        { return other.report && AgreeOnResult(*seat.report, *other.report); };
        // Needs more than half of the reports: two of three that agree win, as 4 is above 3, while
        // two that differ leave NoAgreement. No two results can both pass, so the order of the
        // seats does not matter.
        if (seat.report && 2 * std::ranges::count_if(mSeats, agrees) > reportCount)
            mResult = *seat.report;
    }
    // Set after the loop, since adopting a report overwrites the whole message.
    mResult.set_battle_uid(Uid());
    mEndTime = mMatch.start_time() + Frame() / mMatch.frames_per_second() + 1;
    for (const Seat& seat : mSeats)
        SendResult(seat);
}

void ServedBattle::SendResult(const Seat& seat) const
{
    CSBody body;
    ProtoComm::BattleStatistics& result = *body.mutable_battle_report_ntf()->mutable_battle_statistics();
    result = mResult;
    // A client whose own report differs from the settled one is told of no winner; mResult itself
    // stays as it is.
    if (seat.report && !AgreeOnResult(*seat.report, mResult))
        result.set_win_team_flag(NoAgreement);
    seat.peer.Notify(body);
}

} // namespace brigade
