/*
 * Keeps a shrinking list of recipes that the hidden order may have. A judged dish fills the empty
 * list with the stage's recipes; Update then waits for the special order and filters the list once
 * by its revealed elements, and later refusals strike out further recipes. The first one left
 * serves as the guess. Recipes are stretches of the shared mElements, held as offset and count so
 * that they stay valid when that list grows.
 */
#include "battle/ai/queries/AiGuessOrderData.h"

#include "battle/ai/decisions/PlayerAiComponent.h"
#include "battle/ai/queries/AiOrder.h"
#include "battle/engine/EngineBattle.h"
#include "battle/entities/MoveableManager.h"
#include "battle/entities/food/Food.h"
#include "battle/entities/player/Player.h"
#include "battle/orders/Order.h"
#include "battle/stages/LogicStageManager.h"
#include "battle/tables/BattleTables.h"
#include "battle/tables/DataFormula.h"
#include "config/DataManager.h"

#include <algorithm>

#include "battle_mode_info.pb.h"
#include "battleinfo.pb.h"
#include "element.pb.h"

namespace brigade
{

void AiGuessOrderData::Update()
{
    if (mFoundFinalOrder || LogicStageManager::Instance()->BattleMode() != FightMode::CustomerRace)
        return;
    const auto orders = AiOrder::GetOrderList(mAiPlayer);
    const auto found = std::ranges::find_if(orders, &Order::Special);
    if (found == orders.end())
        return;

    // From here on Update returns at once, so elements revealed later no longer change the guess.
    mFoundFinalOrder = true;
    const Order& finalOrder = **found;
    PooledList<int> revealed;
    finalOrder.GetFinalElementIds(mAiPlayer->GetTeam(), revealed);
    const size_t elementCount = finalOrder.GetDataElements().size();
    // When all elements are known, the guess is certain and replaces every candidate.
    if (revealed.size() == elementCount)
    {
        mGuessOrderList.clear();
        AddRecipe(revealed);
        return;
    }
    // If the order has 4 elements and 1 is revealed, only recipes with 4 elements that include
    // that one remain.
    std::erase_if(mGuessOrderList, [&](Recipe recipe) { return !Matches(recipe, elementCount, revealed); });
}

void AiGuessOrderData::PlayerServeHandle(Team /*team*/, Food* food, bool success)
{
    // This happens for any judged dish, even before the hidden order appears, and again when
    // refusals have emptied the list.
    if (mGuessOrderList.empty())
        AddStageRecipes();
    if (!mFoundFinalOrder || success || !food)
        return;

    const std::vector<int>& refused = food->ElementIds();
    // A refused dish of 3 elements strikes recipes with just these 3; one with a fourth element
    // stays. The team does not matter, so rivals' failures narrow the guess too.
    std::erase_if(mGuessOrderList, [&](Recipe recipe) { return Matches(recipe, refused.size(), refused); });
}

void AiGuessOrderData::OnPlayerServer(Team team, Food* food, bool success)
{
    for (const Player* const chef : MoveableManager::Instance()->GetAllPlayers())
    {
        const PlayerAiComponent* const component = PlayerAiComponent::Of(chef);
        if (component && component->GuessOrderData())
            component->GuessOrderData()->PlayerServeHandle(team, food, success);
    }
}

std::span<const RES::PB_Element* const> AiGuessOrderData::GetGuessElementList() const
{
    if (!mFoundFinalOrder || mGuessOrderList.empty())
        return {};
    return ElementsOf(mGuessOrderList.front());
}

void AiGuessOrderData::AddGuessElements(std::vector<int>& list) const
{
    AiTool::AddIds(GetGuessElementList(), list);
}

void AiGuessOrderData::AddGuessSources(std::vector<int>& list) const
{
    AiTool::AddSourceIds(GetGuessElementList(), list);
}

void AiGuessOrderData::AddStageRecipes()
{
    const RES::PB_BattleInfo* const stage = EngineBattle::Instance()->DataStage();
    const DataCustomerRace* const race = stage ? BattleTables::GetDataCustomerRace(stage->id()) : nullptr;
    if (!race)
        return;

    // Clearing is only possible because the caller has found no recipes left; any remaining one
    // would point into elements that are gone.
    mElements.clear();
    for (const auto& config : race->PBOrder().spec_order_group().single_order_config_array())
    {
        if (const auto* const formula = DataManager::Instance()->Get<RES::PB_Formula>(config.order_id()))
            AddRecipe({formula->element_ids().data(), static_cast<size_t>(formula->element_ids_size())});
    }
}

void AiGuessOrderData::AddRecipe(std::span<const int> elementIds)
{
    const size_t first = mElements.size();
    for (const int id : elementIds)
    {
        if (const auto* const element = DataManager::Instance()->Get<RES::PB_Element>(id))
            mElements.push_back(element);
    }
    // The count is what was really added, so an id without a table entry shortens the recipe
    // instead of leaving a null in it.
    mGuessOrderList.push_back({first, mElements.size() - first});
}

std::span<const RES::PB_Element* const> AiGuessOrderData::ElementsOf(Recipe recipe) const
{
    // The span points into mElements and must not be kept across a call that adds recipes.
    return std::span(mElements).subspan(recipe.first, recipe.count);
}

bool AiGuessOrderData::Matches(Recipe recipe, size_t elementCount, std::span<const int> knownIds) const
{
    PooledList<int> ids;
    AiTool::AddIds(ElementsOf(recipe), ids);
    return ids.size() == elementCount && AiTool::ContainAll(ids, knownIds);
}

} // namespace brigade
