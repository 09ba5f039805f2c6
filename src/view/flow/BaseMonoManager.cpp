#include "view/flow/BaseMonoManager.h"

#include "core/Debugger.h"
#include "platform/animation/Animator.h"
#include "platform/render/ParticleSystem.h"
#include "platform/scene/SceneManager.h"
#include "view/flow/MonoViewUpdate.h"

namespace brigade
{

void BaseMonoManager::Init()
{
    SceneRoot = SceneManager::Find("SceneRoot");
    if (!SceneRoot)
    {
        Debugger::LogError("The battle scene has no SceneRoot");
        SceneRoot = SceneObject::Create("SceneRoot");
    }
    if (!SceneRoot->GetComponent<MonoViewUpdate>())
        SceneRoot->AddComponent<MonoViewUpdate>();
}

void BaseMonoManager::Clear()
{
    mParticles.clear();
    mAnimators.clear();
    SceneRoot = nullptr;
}

void BaseMonoManager::StopWorld()
{
    StopAllParticleSystem();
    StopAllAnimation();
}

void BaseMonoManager::Resume()
{
    ResumeParticleSystem();
    ResumeAllAnimation();
}

void BaseMonoManager::StopAllParticleSystem()
{
    if (!SceneRoot)
        return;
    const auto systems = SceneRoot->GetComponentsInChildren<ParticleSystem>(true);
    mParticles.assign(systems.begin(), systems.end());
    for (ParticleSystem* const system : systems)
        if (system->IsPlaying())
            system->Pause();
}

void BaseMonoManager::StopAllAnimation()
{
    if (!SceneRoot)
        return;
    const auto animators = SceneRoot->GetComponentsInChildren<Animator>(true);
    mAnimators.assign(animators.begin(), animators.end());
    for (Animator* const animator : animators)
        animator->speed = 0;
}

void BaseMonoManager::ResumeParticleSystem()
{
    for (const auto& system : mParticles)
        if (system && system->IsPaused())
            system->Play();
}

void BaseMonoManager::ResumeAllAnimation()
{
    for (const auto& animator : mAnimators)
        if (animator)
            animator->speed = 1;
}

} // namespace brigade
