#pragma once

#include "support/standin/CommandPacer.h"
#include "support/standin/Peer.h"

#include <cstdint>
#include <map>
#include <optional>
#include <vector>

#include "cs_fight.pb.h"
#include "cs_observer.pb.h"

namespace brigade
{

/// The battle server of one match. It simulates nothing: it relays commands in frames, keeps the frames, and compares
/// what the clients report. Its time is Clock::RealTime.
class ServedBattle
{
public:
    /// A player who sends neither hash nor command for so many seconds is replaced by a robot. A client that has never
    /// sent a hash only has to keep its connection.
    static constexpr double SilenceSeconds = 3;

    /// A replaced player gets the chef back once their client is within so many frames of the newest.
    static constexpr int CaughtUpFrames = 45;

    /// Once a player has loaded, the others get so many seconds. Who is late catches up.
    static constexpr double LateLoadingSeconds = 10;

    /// One chef, and what was counted of its player.
    struct Seat
    {
        uint64_t uid = 0; ///< 0 for a robot
        Peer peer;
        bool isOffline = false;
        bool hasQuit = false;
        int loading = 0; ///< percent
        double heardAt = 0;
        CommandPacer pacer;
        std::optional<ProtoComm::BattleStatistics> report;

        int joins = 0;
        int takeovers = 0;
        int hashReports = 0;
        int lastHashFrame = 0;
        int wrongHashes = 0;         ///< those that the seat was told to differ
        std::map<int, int> commands; ///< those relayed, by OperateCommandType
    };

    /// Waits so many seconds at most for the players to join and load.
    ServedBattle(ProtoComm::MatchInfo match, double loadingSeconds);

    /// The match as the player of that uid is told it; for anybody else, without the key and the handles.
    ProtoComm::MatchInfo MatchFor(uint64_t uid) const;

    /// Gives the peer the seat whose handles and key it shows; false when there is none.
    bool Connect(Peer peer, const ProtoPkg::ConnectBattleReq& request);

    /// Handles a message of a connected peer; false when it is no business of the battle.
    bool Receive(Peer peer, const ProtoPkg::Msg& request);

    /// The peer's connection has ended for good.
    void Disconnect(Peer peer);

    /// The player leaves the chef to a robot and will not be back.
    void Quit(uint64_t uid);

    /// Starts the battle, sends the frames that are due, and ends it.
    void Update();

    /// Puts a command of the server's own into the next frame.
    void AddCommand(int seat, ProtoComm::OperateCommandType type, int subType);

    /// Answers an observer with the match record or with a page of frames.
    void Observe(Peer peer, const ProtoPkg::Msg& request) const;

    /// Describes the battle in the observers' list.
    void Summarize(ProtoPkg::ObserverBattleDataInfo& summary) const;

    /// Whether that player has a seat to return to.
    bool Awaits(uint64_t uid) const;

    /// The connection that plays for a player whom the battle awaits; an empty one before it has come.
    Peer PeerOf(uint64_t uid) const;

    uint64_t Uid() const { return mMatch.battle_uid(); }
    bool IsOver() const { return mEndTime != 0; }
    const std::vector<Seat>& Seats() const { return mSeats; }

    /// All frames sent; the first has the number 1.
    const std::vector<ProtoPkg::BattleFrameNtf>& Frames() const { return mFrames; }
    int Frame() const { return static_cast<int>(mFrames.size()); }

    /// How many hash reports differed from another seat's of the same frame.
    int Disagreements() const { return mDisagreements; }

    /// The report of most players; its win_team_flag is -1 when there is no majority. Empty until the end.
    const ProtoComm::BattleStatistics& Result() const { return mResult; }

private:
    struct HashReport
    {
        uint64_t hash = 0;
        bool isJudged = false;
    };

    int SeatOf(Peer peer) const;
    int PlayerCount() const;
    void Broadcast(const ProtoPkg::CSBody& body, Channel channel = Channel::Stream) const;
    void Join(Seat& seat);
    void ReportLoading(Seat& seat, int percent);
    void Start();
    void Relay(int seat, const ProtoComm::SingleCommand& command);
    void Append(int seat, const ProtoComm::SingleCommand& command);
    void CompareHash(int seat, const ProtoComm::FrameStatus& status);
    void NoteProgress(int seat, int frame);
    void SetOffline(int seat, bool isOffline);
    void SendHistory(Peer peer, const ProtoPkg::Msg& request) const;
    void SendFrame();
    bool IsDone() const;
    void Settle();
    void SendResult(const Seat& seat) const;

    ProtoComm::MatchInfo mMatch;
    std::string mObserversMatch; ///< serialised once, since a player's heroes come in another order each time
    std::vector<Seat> mSeats;
    ProtoComm::BattleServerState mState = ProtoComm::BATTLE_STATE_LOADING;
    double mStartAt;                     ///< at the latest while it loads; afterwards when it did
    std::optional<double> mLastReportAt; ///< not counting those that repeat a seat's
    ProtoPkg::BattleFrameNtf mNextFrame;
    std::vector<ProtoPkg::BattleFrameNtf> mFrames;
    std::map<int, std::map<int, HashReport>> mHashes; ///< by frame and seat
    int mDisagreements = 0;
    ProtoComm::BattleStatistics mResult;
    int64_t mEndTime = 0; ///< seconds since 1970
};

} // namespace brigade
