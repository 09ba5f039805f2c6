#pragma once

#include "battle/kitchen/Station.h"

namespace brigade
{

class Food;
class Order;
class UtensilPlate;

/// Where dishes are served. The customer eats for two seconds; then the plate goes home, or stays dirty for the team's
/// own chefs to wash.
class StationCustomer final : public Station
{
public:
    StationCustomer() : Station(ContainerType::CustomerTable) {}

    using Station::Reset;
    void Reset(const MapRecord& record, int resId) override;
    void Clear() override;
    void Update(FP deltaTime) override;

    /// Takes only a dish that the handler's team has an order for. Robots hear the attempt: ask only inside the step.
    bool CanPut(AbstractMoveable* content, int handler) override;
    bool CanExchange(AbstractMoveable* content, int handler) override;
    /// Only a dirty plate can be lifted; any plate can be swapped.
    bool CanTakeOut(AbstractMoveable* content, bool exchange) override;
    /// A plate that will go home anyway makes room for the next dish.
    bool CheckMultiContainer() const override;
    void PutContent(AbstractMoveable* content, int handler, bool top) override;
    void TakeContent(AbstractMoveable* content, int handler) override;
    void ClearContent() override;
    void ShowTips(AbstractContainer* other) override;

    /// The order of the team that the food fulfils at this table, or null.
    Order* CheckFood(const Food* food, Team team) const;

    /// For skills: the table takes nothing and shows no tips.
    bool NotAccept() const { return mLife.notAccept; }
    void SetNotAccept(bool notAccept) { mLife.notAccept = notAccept; }
    /// For skills: dishes are eaten, but finish no order.
    bool AcceptWithoutScore() const { return mLife.acceptWithoutScore; }
    void SetAcceptWithoutScore(bool withoutScore) { mLife.acceptWithoutScore = withoutScore; }
    /// Who sits at the table.
    int CustomerId() const { return mLife.customerId; }
    void SetCustomerId(int id) { mLife.customerId = id; }

private:
    void FinishOrder(Player* player, bool onPlate, Food* food, Order* order);
    void FinishEat();
    void EatUp(UtensilPlate& plate);
    bool TryToBornStation();
    bool Keeps(const UtensilPlate& plate) const;
    /// Whether the food would be served if it lay on a plate. At a table without a team, the chef's orders count.
    bool IsOrderedWithoutPlate(Food& food, Team chefTeam) const;
    void AnswerAtSharedTable(const AbstractContainer& other, bool needsPlate, bool hasShownOrder) const;

    struct Life
    {
        bool eating = false;
        FP waitEatingTime;
        bool notAccept = false;
        bool acceptWithoutScore = false;
        int customerId = 0;
    };

    Life mLife;
};

} // namespace brigade
