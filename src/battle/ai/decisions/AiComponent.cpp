/*
 * Manages the life of a component's agent: trusteeship creates and drops it, and a reset puts it
 * back on its root tree.
 */
#include "battle/ai/decisions/AiComponent.h"

#include "battle/ai/decisions/AiManager.h"
#include "battle/ai/decisions/CommonCharacterAgent.h"
#include "battle/engine/EngineBattle.h"
#include "battle/engine/EvolutionManager.h"
#include "battle/entities/AbstractMoveable.h"

namespace brigade
{

AiComponent::~AiComponent()
{
    // The manager may already be gone when the component is destroyed.
    if (AiManager* const manager = AiManager::Instance())
        manager->ForgetAiComponent(this);
}

void AiComponent::BeginAiTrusteeship()
{
    mAiTrusteeship = true;
    Init();
    // Init leaves the component switched off, so the switch is set after it.
    SetAiEnable(AiManager::Instance()->HasStarted());
    EvolutionManager::LogTrack(TraceId::AiTrusteeshipBegin);
}

void AiComponent::StopAiTrusteeship()
{
    mAiTrusteeship = false;
    // Must precede Clear, which drops the agent.
    EndTrustedActions();
    Clear();
    EvolutionManager::LogTrack(TraceId::AiTrusteeshipStop);
}

void AiComponent::Reset()
{
    // Aborting an event's tree runs its effector, which comes here again.
    if (mReseting || !mAgent)
        return;

    mReseting = true;
    // The copy keeps the agent alive if the change of tree clears this component.
    const auto agent = mAgent;
    agent->SetCurrentTree(mRootTree);
    mReseting = false;
}

void AiComponent::CleanupPlayer()
{
    AiManager::Instance()->RemoveAiComponent(this);
    mAgent.reset();
    mAiActionCount.clear();
}

void AiComponent::RecordAiAction()
{
    const int step = EngineBattle::Instance()->StepCountClient();
    // Comparing with the last entry is enough because steps only grow.
    if (mAiActionCount.empty() || mAiActionCount.back() != step)
        mAiActionCount.push_back(step);
}

bool AiComponent::StartAgent(std::string_view rootTree)
{
    mAgent = std::make_shared<CommonCharacterAgent>(mOwner->GetGuid());
    // Only a view is stored: the name's characters must outlive the component.
    mRootTree = rootTree;
    return mAgent->SetCurrentTree(rootTree);
}

} // namespace brigade
