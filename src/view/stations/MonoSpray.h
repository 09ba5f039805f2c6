#pragma once

#include "view/guide/HighlightArrow.h"
#include "view/stations/MonoStation.h"

#include <memory>
#include <vector>

namespace brigade
{

/// A pump that waters flowerpots. An arrow points at it while one of them has wilted.
class MonoSpray final : public MonoStation
{
public:
    MonoSpray() : MonoStation(ContainerType::Spray) {}

    void MonoRebind(SceneObject& object) override;
    void MonoClear() override;
    void Update() override;

    /// Working is pumping, and Complete is spraying.
    bool ChangeState(KitchenUtensilState state) override;

    /// One of its flowerpots has changed.
    void OnFlowerpotChangeState(int guid, int state);

private:
    Handle<Animator> mRootAnimator;
    std::vector<int> mDroppedFlowerpotId;
    std::unique_ptr<HighlightArrow> mHighlightArrow;
};

} // namespace brigade
