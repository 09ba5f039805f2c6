#pragma once

#include "core/Port.h"

namespace brigade
{

/// The client's state machine.
class GameStates : public Port<GameStates>
{
public:
    enum class State
    {
        None,
        Login,
        Main,
        Play,
        Restaurant,
        Loading
    };

    virtual State Current() { return State::None; }

    /// The lobby's flag that every logout and relogin sets again.
    virtual bool FirstGameMain() { return false; }

    /// Changes to the lobby through the loading state.
    virtual void LoadLobby() {}
};

} // namespace brigade
