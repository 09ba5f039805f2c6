#pragma once

#include "battle/ai/decisions/AiComponent.h"

namespace brigade
{

/// Decides for the keeper of the bonfires.
class NpcAiComponent : public AiComponent
{
public:
    static constexpr std::string_view ADAM_BEHAVIOR_TREE = "BT_Adam";

    using AiComponent::AiComponent;

    bool Init() override;

    /// Ticks the tree, but only while the component is switched on.
    void Update() override;
};

} // namespace brigade
