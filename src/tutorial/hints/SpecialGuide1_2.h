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
    /// For the local chef, as the kitchen is now. A hint may lack its object. The last one's place to put something
    /// down is kept while it is free.
    static std::optional<GuideTarget> GetTarget(const std::optional<GuideTarget>& last = std::nullopt);

private:
    static std::optional<GuideTarget> ForFullHands(Player& chef, const Brain& brain,
                                                   const std::optional<GuideTarget>& last);
    static std::optional<GuideTarget> ForEmptyHands(Player& chef, const Brain& brain);
    static std::optional<GuideTarget> CheckMakeOrder(Player& chef, const Brain& brain);
    static AbstractMoveable* GetPutDownTarget(Player& chef, const Brain& brain, const std::optional<GuideTarget>& last);
};

} // namespace brigade
