#pragma once

#include "battle/types/Team.h"
#include "core/PooledList.h"

#include <span>
#include <vector>

namespace RES
{
class PB_Element;
}

namespace brigade
{

class Food;
class Player;

/// One computer chef's guess at the recipe of the customer race's hidden order. It starts from all recipes that the
/// stage may hide, and narrows them by the revealed elements and by every dish that a customer table refuses.
class AiGuessOrderData
{
public:
    explicit AiGuessOrderData(Player* aiPlayer) : mAiPlayer(aiPlayer) {}

    /// Waits for the hidden order to be listed, and then narrows the guess once by what the team has seen of it.
    void Update();
    /// Hears that a customer table has judged a dish, which may be null.
    void PlayerServeHandle(Team team, Food* food, bool success);
    /// Passes that news on to the guess of every chef that has one.
    static void OnPlayerServer(Team team, Food* food, bool success);

    /// The first recipe left; empty when there is none, or no hidden order yet.
    std::span<const RES::PB_Element* const> GetGuessElementList() const;
    /// Appends the ids of its elements.
    void AddGuessElements(std::vector<int>& list) const;
    /// Appends their food sources.
    void AddGuessSources(std::vector<int>& list) const;

private:
    /// A candidate: a stretch of mElements.
    struct Recipe
    {
        size_t first;
        size_t count;
    };

    void AddStageRecipes();
    void AddRecipe(std::span<const int> elementIds);
    std::span<const RES::PB_Element* const> ElementsOf(Recipe recipe) const;
    bool Matches(Recipe recipe, size_t elementCount, std::span<const int> knownIds) const;

    Player* mAiPlayer;
    bool mFoundFinalOrder = false;
    PooledList<Recipe> mGuessOrderList;
    PooledList<const RES::PB_Element*> mElements;
};

} // namespace brigade
