#pragma once

#include "battle/engine/LockStepMode.h"
#include "battle/types/FightMode.h"
#include "data/SingleCommand.h"
#include "fixedpoint/FPVector.h"

#include <array>
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

namespace PB_MapStationData
{
class PB_MapStations;
}

namespace brigade
{

class Player;
class Station;

/// The sample stages. The first kitchen is a score race, and the river a stage of the school.
struct Stages
{
    static constexpr int ScoreRace = 1001;
    static constexpr int CustomerRace = 1002;
    static constexpr int LiveRace = 1003;
    static constexpr int Endless = 1004;
    static constexpr int SlotMachine = 1005;
    static constexpr int Pve = 1006;
    static constexpr int School = 1007;

    static constexpr std::array All{ScoreRace, CustomerRace, LiveRace, Endless, SlotMachine, Pve, School};

    // What the tables say of a stage, for tests of all: others may be of the same mode.
    static FightMode ModeOf(int stage);
    static bool IsSchool(int stage);
};

/// So many seconds in steps.
constexpr int Seconds(double seconds)
{
    return static_cast<int>(seconds * 30);
}

/// How a room is filled. It has one member for each chef of the map, team by team; seat n is player n + 1.
struct RoomSetup
{
    int stage = Stages::ScoreRace;
    int seed = 1;
    std::string robots = {}; ///< the seats that robots take: "13"
    int ownSeat = 0;
    LockStepMode mode = LockStepMode::Local;
    bool viewEvents = false;
    bool randomEvents = false;
    std::function<void()> beforeInit = {}; ///< runs when the room is filled, to change it further
};

/// A battle without a client, stepped by hand, on the tables that are plugged in. It is cleared when this ends.
class LocalBattle
{
public:
    LocalBattle(const PB_MapStationData::PB_MapStations& map, const RoomSetup& setup);
    ~LocalBattle();
    LocalBattle(const LocalBattle&) = delete;
    LocalBattle& operator=(const LocalBattle&) = delete;

    /// False when the engine refused the battle.
    bool Started() const { return mStarted; }

    bool IsOver() const;
    uint64_t Hash() const;

    /// The number of the next step.
    int Step() const;

    /// The chef of a seat; throws when there is none.
    Player& Chef(int seat = 0) const;

    /// The station of a key, such as "K2"; throws when there is none.
    static Station& StationOf(std::string_view key);

    /// Runs so many steps, or fewer when the battle ends.
    void Run(int steps = 1);

    /// Runs until a condition holds; false when it does not within the limit.
    bool RunUntil(const std::function<bool()>& condition, int limit = Seconds(60));

    /// Runs until the battle is over; false when it is not within the limit.
    bool RunToEnd(int limit = Seconds(900));

    /// Queue a command of a seat for the next step.
    void Send(int seat, const SingleCommand& command);
    void Stick(int seat, FPVector direction);
    void Click(int seat, int targetGuid = 0);

private:
    bool mStarted = false;
};

} // namespace brigade
