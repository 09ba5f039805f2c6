#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>

namespace ProtoComm
{
class MatchInfo;
class PlayerInfo;
} // namespace ProtoComm

namespace brigade
{

/// Makes the records of players and matches from the sample's tables. It reads them itself, so that a client in the
/// same process keeps its own.
class MatchMaker
{
public:
    /// Throws std::runtime_error when a table cannot be read.
    MatchMaker();
    ~MatchMaker();

    /// How many chefs a stage has; 0 when there is no such stage.
    int SeatCount(int stage) const;

    /// A new player, with the first hero and the ordinary abilities.
    ProtoComm::PlayerInfo MakePlayer(uint64_t uid, const std::string& nickname) const;

    /// Gives the player a hero in its default skin; false when there is no such hero.
    bool SetHero(ProtoComm::PlayerInfo& player, int hero) const;

    /// The stage and the fighters of a match: the players take the first seats, robots the others.
    ProtoComm::MatchInfo MakeMatch(int stage, std::span<const ProtoComm::PlayerInfo> players) const;

private:
    struct Tables;
    const std::unique_ptr<const Tables> mTables;
};

} // namespace brigade
