#pragma once

#include "fixedpoint/FPVector.h"

#include <map>
#include <set>
#include <string>

namespace brigade
{

class AbstractMoveable;
class MoveComponent;
class PhysicsComponent;
class Player;

/// What holds between any two steps of a battle, whoever plays it and however badly.
class BattleRules
{
public:
    /// Names the first object that breaks a rule, and the rule; empty when all hold. To be asked after each step.
    std::string FirstBreach();

private:
    /// What is known of a chef since his last rebirth.
    struct Life
    {
        bool isDead = false;
        bool hasCause = false; ///< to drown: he has walked, or somebody may have pushed him
    };

    std::string BreachOfLife(const Player& chef);
    std::string BreachOfRides();
    bool HasMovedAtRest(const AbstractMoveable& object);

    std::map<int, Life> mLives;                                                 ///< by guid
    std::set<std::pair<const MoveComponent*, const PhysicsComponent*>> mAstray; ///< in the last step
    std::map<int, FPVector> mResting; ///< by guid: where each object rests that must not move
};

} // namespace brigade
