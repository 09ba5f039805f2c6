#pragma once

#include "battle/types/Team.h"

#include <vector>

namespace brigade
{

class AbstractContainer;
class AbstractMoveable;
class Order;
class Player;

/// Questions about dishes, plates and washing, for hints. They only read the battle.
class LogicInterface
{
public:
    /// Whether the chef carries a raw food that the stage's recipes cut.
    static bool PlayerHasFoodSourceToCut(const Player& chef);

    /// The order that the carried plate completes, or null.
    static Order* GetServeDish(const Player& chef);

    /// Whether any plate, of any team, completes an order of the chef's team.
    static bool GetCanServePlate(const Player& chef);

    /// Keeps the plates with something on them that are neither dirty, burnt nor served.
    static void FilterPlates(std::vector<AbstractMoveable*>& plates);

    static bool PlayerHasDirtyPlate(const Player& chef);

    /// Replaces `target` by the team's dirty plates that lie on stations other than sinks; false when there is none.
    static bool NeedWashPlate(const Player& chef, std::vector<AbstractMoveable*>& target);

    /// Removes the plates that other teams hold. With `isGet`, those on their plain stations stay.
    static void GetSelfTeamPlates(Team team, std::vector<AbstractContainer*>& plates, bool isGet);
};

} // namespace brigade
