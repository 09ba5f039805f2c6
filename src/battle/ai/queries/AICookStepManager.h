#pragma once

#include "battle/types/AIContainerType.h"
#include "battle/types/Team.h"
#include "core/Singleton.h"

#include <span>
#include <vector>

namespace brigade
{

/// The kinds of container in which the dishes of this battle's orders are assembled.
class AICookStepManager : public Singleton<AICookStepManager>
{
public:
    /// Both forget all kinds.
    void Init() { Clear(); }
    void Clear() override { mContainers.clear(); }

    /// Notes the kind of a new order, once.
    void AddAssemblyContainer(AIContainerType container);
    /// Whether some order has had that kind.
    bool HasAssemblyContainer(AIContainerType type) const;
    /// The kinds in the order of their first use.
    std::span<const AIContainerType> GetAssemblyContainers() const { return mContainers; }

    /// Fills in the kinds of those of the team's orders that have an intermediate step; true when there is one.
    bool CheckIntermediate(Team team, std::vector<AIContainerType>& containers) const;

private:
    std::vector<AIContainerType> mContainers;
};

} // namespace brigade
