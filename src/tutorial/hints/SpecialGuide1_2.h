#pragma once

#include "tutorial/hints/GuideTarget.h"

#include <optional>

namespace brigade
{

class Brain;
class Player;

/// Decides where the cooking hint points: serve, cut, make the order, fetch, wash, put down.
class SpecialGuide1_2
{
public:
    /// For the local chef, as the kitchen is now. A hint may lack its object.
    static std::optional<GuideTarget> GetTarget();

private:
    static std::optional<GuideTarget> ForFullHands(Player& chef, const Brain& brain);
    static std::optional<GuideTarget> ForEmptyHands(Player& chef, const Brain& brain);
    static std::optional<GuideTarget> CheckMakeOrder(Player& chef, const Brain& brain);
    static AbstractMoveable* GetPutDownTarget(Player& chef, const Brain& brain);
};

} // namespace brigade
