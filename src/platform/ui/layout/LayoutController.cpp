/*
 * Collects the active controllers, sorts them by depth and runs them all along x, then all along
 * y, so that heights can depend on finished widths.
 */
#include "platform/ui/layout/LayoutController.h"

#include <algorithm>
#include <tuple>
#include <vector>

namespace brigade
{

void LayoutController::Rebuild(const Transform* top)
{
    // Shared by all calls, so Arrange must not call Rebuild: that would clear the list during the
    // loop over it.
    static std::vector<std::tuple<int, int, LayoutController*>> order;
    order.clear();
    for (LayoutController* const controller : All())
    {
        const Transform& element = controller->GetTransform();
        if (!controller->IsAlive() || !controller->IsActiveAndEnabled() ||
            (top && top != &element && !element.IsBelow(*top)))
            continue;
        // Each ancestor adds 2, which leaves room for this step: below two ancestors a fitter has
        // 4 and a group 5, both before the 6 of a child's fitter.
        int rank = controller->SizesItself() ? 0 : 1;
        for (const Transform* above = element.Parent(); above; above = above->Parent())
            rank += 2;
        order.emplace_back(rank, controller->InstanceId(), controller);
    }
    std::ranges::sort(order);

    for (const int axis : {0, 1})
        for (const auto& [rank, id, controller] : order)
            controller->Arrange(axis);
}

} // namespace brigade
