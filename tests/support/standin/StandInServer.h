#pragma once

#include "support/net/WireServer.h"
#include "support/standin/MatchMaker.h"
#include "support/standin/ServedBattle.h"

#include <functional>
#include <list>
#include <map>
#include <random>
#include <set>
#include <span>
#include <string>
#include <string_view>

namespace brigade
{

/// Stands in for the gateway, the game server and the battle server, on one port. It believes whatever account a client
/// names and stores nothing, so it is for tests and for a table of friends only.
class StandInServer
{
public:
    struct Settings
    {
        WireServer::Settings wire;
        double robotSeconds = 10;   ///< after so long a wait, robots take a match's empty seats
        double loadingSeconds = 60; ///< after so long a battle starts without those who still load
        int seed = 0;               ///< of every battle; 0 draws one for each
        bool offersFastPath = false;
    };

    /// A line about a login, a match or a result.
    std::function<void(const std::string&)> OnNews = [](const std::string&) {};

    /// Listens at once. Throws std::runtime_error when it cannot.
    explicit StandInServer(Settings settings);

    int Port() const { return mWire.Port(); }

    /// Call it every few milliseconds of Clock::RealTime.
    void Update();

    /// Changes the network of a player's connections as they are now.
    void SetFaults(uint64_t uid, const LinkFaults& faults);

    /// Changes only that of the game session.
    void SetGameFaults(uint64_t uid, const LinkFaults& faults);

    /// Ends a player's connections from the server's side.
    void Kick(uint64_t uid);

    /// The last that ended, in that order, and then those that run, oldest first.
    std::list<ServedBattle>& Battles() { return mBattles; }

private:
    struct Account
    {
        ProtoComm::PlayerInfo player;
        std::string token;
        Peer peer;           ///< of the game session
        int wantedStage = 0; ///< 0 unless it waits for a match
        double wantedSince = 0;

        uint64_t Uid() const { return player.account_info().uid(); }

        /// Only those with the same one can play each other.
        int64_t Version() const { return player.account_info().fight_check_num(); }
    };

    struct Visitor
    {
        uint64_t uid = 0; ///< 0 until it has shown a token or a battle's key
        std::set<uint64_t> answered;
    };

    void Receive(Peer peer, std::string_view packet);
    void Close(Peer peer);
    /// When the server is full, the peer goes that has been there longest without a login.
    void MakeRoom();
    void Disconnect(Peer peer);
    void QueryGameServer(Peer peer, const ProtoPkg::Msg& request);
    void Login(Peer peer, const ProtoPkg::Msg& request);
    void ConnectBattle(Peer peer, const ProtoPkg::Msg& request);
    void ServePlayer(Account& account, Peer peer, const ProtoPkg::Msg& request);
    /// Gives the player's seat up, and sends away another device that plays there.
    void QuitBattle(uint64_t uid, Peer peer);
    void WaitForMatch(Account& account, Peer peer, const ProtoPkg::Msg& request);
    void TellOfOtherVersions(const Account& newcomer) const;
    void ListBattles(Peer peer, const ProtoPkg::Msg& request) const;
    /// Whether the player's game session works.
    bool IsPresent(const Account& account) const;
    /// How long a match waits for further players. One who has yet to choose is worth a longer wait.
    double Patience();
    void MakeMatches();
    void StartBattle(int stage, std::span<Account* const> players);
    void UpdateBattles();
    ServedBattle* BattleOf(uint64_t uid);
    std::string Address() const;
    uint32_t DrawSecret();

    const Settings mSettings;
    WireServer mWire;
    MatchMaker mMatchMaker;
    std::random_device mRandom;
    std::map<std::string, uint64_t> mUids; ///< by the account's name
    std::map<uint64_t, Account> mAccounts;
    std::map<WireServer::PeerId, Visitor> mVisitors;
    std::list<ServedBattle> mBattles;
    int mBattleCount = 0;
};

} // namespace brigade
