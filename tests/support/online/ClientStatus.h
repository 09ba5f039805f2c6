#pragma once

#include <array>
#include <cstdint>

namespace brigade
{

/// What a client's process tells after each order. It travels as its bytes, followed by the order's answer as text.
struct ClientStatus
{
    /// The descriptor on which the process takes orders and answers them, one packet each.
    static constexpr int Socket = 3;

    enum class Place
    {
        Elsewhere, ///< the login, or a loading
        Lobby,
        Battle
    };

    Place place = Place::Elsewhere;
    uint64_t uid = 0;            ///< of the last login
    int errors = 0;              ///< unexpected lines in the log; they also go to the standard error
    bool hasPendingWork = false; ///< the program would run further frames before the next picture

    // The battle that runs.
    int step = 0;      ///< the last that has run
    int stickStep = 0; ///< the predicted step of the last stick command
    int seat = 0;
    bool canInput = false;
    std::array<bool, 4> isRobotPlaying{}; ///< by seat: in place of a player

    /// The last battle that the simulation itself ended.
    struct Result
    {
        int step = 0;
        int winner = 0;
        std::array<int, 4> scores{};
        bool operator==(const Result&) const = default;
    };
    Result result;
};

} // namespace brigade
