/*
 * Starts the tree BT_Adam and registers the component with the AI manager, switched off; ticks
 * reach the agent only once it is enabled.
 */
#include "battle/ai/decisions/NpcAiComponent.h"

#include "battle/ai/decisions/AiManager.h"
#include "battle/ai/decisions/CommonCharacterAgent.h"

namespace brigade
{

bool NpcAiComponent::Init()
{
    const bool loaded = StartAgent(ADAM_BEHAVIOR_TREE);
    AiManager::Instance()->AddAiComponent(this);
    SetAiEnable(false);
    return loaded;
}

void NpcAiComponent::Update()
{
    if (const auto agent = mAgent; agent && AiEnable())
        agent->Tick();
}

} // namespace brigade
