#pragma once

namespace brigade
{

class Player;
struct SingleCommand;

/// What each kind of command does inside the step.
class StepAction
{
public:
    /// Traces a command and applies it to the chef of its seat; false, and neither, for an unknown kind.
    static bool Action(const SingleCommand& command, Player& chef);
};

} // namespace brigade
