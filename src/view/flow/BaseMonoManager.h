#pragma once

#include "core/Singleton.h"
#include "platform/scene/SceneObject.h"
#include <vector>

namespace brigade
{

class Animation;
class Animator;
class ParticleSystem;

/// Holds the root of the kitchen's scene objects, and freezes and resumes what moves below it.
class BaseMonoManager : public Singleton<BaseMonoManager>
{
public:
    Handle<SceneObject> SceneRoot;

    /// Finds the object "SceneRoot", and lets it drive the views' updates.
    void Init();
    /// Forgets everything without resuming it.
    void Clear() override;

    /// Pauses the particle systems and animations that exist now.
    void StopWorld();
    void Resume();

    void StopAllParticleSystem();
    void StopAllAnimation();
    void ResumeParticleSystem();
    void ResumeAllAnimation();

private:
    std::vector<Handle<ParticleSystem>> mParticles;
    std::vector<Handle<Animator>> mAnimators;
    std::vector<Handle<Animation>> mAnimations;
};

} // namespace brigade
