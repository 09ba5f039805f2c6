/*
 * Finds or creates the root of the battle scene, and freezes and resumes the particles and
 * animations below it. A stop records handles to what it found, and the matching resume works from
 * those lists rather than from the scene, so it also reaches objects that have since moved
 * elsewhere. Init must come first, as stops do nothing without a root.
 */
#include "view/flow/BaseMonoManager.h"

#include "core/Debugger.h"
#include "platform/animation/Animation.h"
#include "platform/animation/Animator.h"
#include "platform/render/ParticleSystem.h"
#include "platform/scene/SceneManager.h"
#include "view/flow/MonoViewUpdate.h"

namespace brigade
{

namespace
{

/// Adds to what an earlier stop holds: that may have left the scene since, for a pool.
template <class Kind>
void HoldStill(SceneObject& root, std::vector<Handle<Kind>>& held)
{
    for (Kind* const animation : root.GetComponentsInChildren<Kind>(true))
    {
        animation->speed = 0;
        held.emplace_back(animation);
    }
}

template <class Kind>
void LetGo(std::vector<Handle<Kind>>& held)
{
    // The exchange empties the list first, so a second resume finds nothing to do. Handles whose
    // object is gone are skipped. After two stops an animation is listed twice, which merely sets
    // its speed to 1 twice.
    for (const auto& animation : std::exchange(held, {}))
        if (animation)
            animation->speed = 1;
}

} // namespace

void BaseMonoManager::Init()
{
    SceneRoot = SceneManager::Find("SceneRoot");
    if (!SceneRoot)
    {
        Debugger::LogError("The battle scene has no SceneRoot");
        SceneRoot = SceneObject::Create("SceneRoot");
    }
    // The check keeps a repeated Init from adding a second updater to the same root.
    if (!SceneRoot->GetComponent<MonoViewUpdate>())
        SceneRoot->AddComponent<MonoViewUpdate>();
}

void BaseMonoManager::Clear()
{
    mParticles.clear();
    mAnimators.clear();
    mAnimations.clear();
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
    for (ParticleSystem* const system : SceneRoot->GetComponentsInChildren<ParticleSystem>(true))
    {
        if (system->IsPlaying())
            system->Pause();
        // Systems that were not playing are listed as well; the check for a paused state on resume
        // passes over those that are simply stopped.
        mParticles.emplace_back(system);
    }
}

void BaseMonoManager::StopAllAnimation()
{
    if (!SceneRoot)
        return;
    HoldStill(*SceneRoot, mAnimators);
    HoldStill(*SceneRoot, mAnimations);
}

void BaseMonoManager::ResumeParticleSystem()
{
    for (const auto& system : std::exchange(mParticles, {}))
        if (system && system->IsPaused())
            system->Play();
}

void BaseMonoManager::ResumeAllAnimation()
{
    LetGo(mAnimators);
    LetGo(mAnimations);
}

} // namespace brigade
