#pragma once

namespace brigade
{

/// Changes to the running battle that bypass the command stream. No other client would make them, so they do nothing
/// in a battle that a server drives; nor without a battle.
class Cheats
{
public:
    /// Whether they act now.
    static bool AreAllowed();

    /// Shows a time bonus for team A, and gives it a customer or a point where the fight mode has such a thing.
    static void AddScoreToTeamA();

    /// Sets the stage's clock to 24 hours.
    static void StretchRace();

    /// Charges the first chef's skill.
    static void ChargeSkill();

    /// Makes the own chef so much faster than it would be.
    static void SpeedUp(int percent);

    static void EndBattle();
};

} // namespace brigade
