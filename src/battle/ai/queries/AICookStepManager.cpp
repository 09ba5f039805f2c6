/*
 * Remembers the container kinds of orders as they are added, and separately searches the team's
 * current orders for those that need an intermediate step. The first answer lasts until Clear, the
 * second is worked out anew on each call.
 */
#include "battle/ai/queries/AICookStepManager.h"

#include "battle/orders/Order.h"
#include "battle/orders/OrderManager.h"

#include <algorithm>

namespace brigade
{
namespace
{

bool HasIntermediateStep(const Order& order)
{
    return order.AssContainer() == AIContainerType::Hamburg ||
           std::ranges::any_of(order.ElementIds(), [&](int id) { return order.GetElementIntermediatedId(id) != id; });
}

} // namespace

void AICookStepManager::AddAssemblyContainer(AIContainerType container)
{
    if (!HasAssemblyContainer(container))
        mContainers.push_back(container);
}

bool AICookStepManager::HasAssemblyContainer(AIContainerType type) const
{
    return std::ranges::count(mContainers, type) > 0;
}

bool AICookStepManager::CheckIntermediate(Team team, std::vector<AIContainerType>& containers) const
{
    containers.clear();
    for (const Order* const order : OrderManager::Instance()->GetOrders(team))
    {
        // Two orders of the same kind yield one entry, in the sequence of the orders.
        if (HasIntermediateStep(*order) && std::ranges::count(containers, order->AssContainer()) == 0)
            containers.push_back(order->AssContainer());
    }
    return !containers.empty();
}

} // namespace brigade
