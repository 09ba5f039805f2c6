#pragma once

#include "battle/entities/food/FoodCreatorConfig.h"
#include "battle/kitchen/Station.h"

#include <optional>

namespace brigade
{

/// Grows one ingredient at a time for chefs to pick.
class StationFlowerpot : public Station
{
public:
    enum class FlowerpotState : int
    {
        GROWTH = 0,
        MATURE = 1,
        DROPPED = 2, ///< wilted; only a deciduous pot does
    };

    explicit StationFlowerpot(ContainerType type = ContainerType::Flowerpot) : Station(type) {}

    using Station::Reset;
    void Reset(const MapRecord& record, int resId) override;
    void Clear() override;
    void Rebuild2() override;
    void Update(FP deltaTime) override;
    bool TryMix(AbstractMoveable*, int, bool, bool) override { return false; }
    bool CanPut(AbstractMoveable*, int) override { return false; }
    bool CanExchange(AbstractMoveable*, int) override { return false; }
    /// Picking starts the next growth.
    void TakeContent(AbstractMoveable* content, int handler) override;

    FlowerpotState State() const { return mLife.state; }

protected:
    virtual void ChangeFlowerState(FlowerpotState state);

private:
    int DrawGrowthTime() const;

    struct Life
    {
        std::optional<FoodCreatorConfig> config; ///< without one nothing grows
        FlowerpotState state = FlowerpotState::GROWTH;
        FP waitTime;
    };

    Life mLife;
};

} // namespace brigade
