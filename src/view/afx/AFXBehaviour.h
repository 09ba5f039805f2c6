#pragma once

#include "platform/render/Renderer.h"
#include "platform/scene/AnimationCurve.h"
#include "platform/scene/SceneObject.h"
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace PB_AFXData
{
class PB_AFXActive;
class PB_AFXAnimation;
class PB_AFXAudio;
class PB_AFXChangeMaterial;
class PB_AFXEffect;
class PB_AFXKeyframe;
class PB_AFXRandomAudio;
class PB_AFXScale;
} // namespace PB_AFXData

namespace brigade
{

class AFXBehaviourClip;
class Animator;
class AudioClip;
class AudioSource;

/// One entry of a renderer's material stack.
struct ChangeMaterialInfo
{
    int Priority = 0;
    float Time = 0; ///< of the engine, when it was made
    Renderer::Materials Materials;
};

/// Plays an animation together with its timed effects, node switches, material changes, scale curves and sounds. Clips
/// reach resources only through the hooks, which a subclass implements.
class AFXBehaviour : public Component
{
public:
    Handle<Animator> AfxAnimator; ///< the first one on the object or below it

    /// Plays the record's animation and all its clips but the random sounds.
    void PlayAnimation(const PB_AFXData::PB_AFXAnimation& animation);
    /// Ends all clips and sets the trigger of that name; when forced, jumps to the state. Nothing without an animator.
    void PlayOnlyAnimation(const std::string& name, bool force);

    void PlayActive(const PB_AFXData::PB_AFXActive& record);
    void PlayFx(const PB_AFXData::PB_AFXEffect& record);
    void PlayScale(const PB_AFXData::PB_AFXScale& record);
    void PlayAudio(const PB_AFXData::PB_AFXAudio& record);
    void PlayAudio(const PB_AFXData::PB_AFXRandomAudio& record);
    /// Answers the id for RevertMaterial.
    int PlayChangeMaterial(const PB_AFXData::PB_AFXChangeMaterial& record, int priority);
    /// Changes a node's material until it is reverted or the player is cleared; -1 when there is no such node.
    int ChangeMaterial(const std::string& node, bool changeChild, const std::string& materialName, int priority);
    /// False when there is no such change.
    bool RevertMaterial(int changeId);

    /// Schedules a clip. One without a duration or with a negative start never starts.
    void AddClip(std::shared_ptr<AFXBehaviourClip> clip);
    /// Stops all clips and resets the clock.
    virtual void Clear();
    /// End the clips that are flagged to end with the animation's stop, and with its end.
    virtual void AnimationStop(const std::string& name);
    virtual void OnAnimationEnd(const std::string& name);

    /// A renderer shows the entry of the highest priority, and among equals the latest; its own materials have 0.
    void ChangeMaterial(Renderer& renderer, std::shared_ptr<const ChangeMaterialInfo> info);
    bool RevertMaterial(Renderer& renderer, const ChangeMaterialInfo& info);

    /// The length in seconds of the clip that overrides the one of that name; 0 when there is none.
    static float GetAnimationLength(const Animator& animator, std::string_view name);
    float GetBindAnimLength(std::string_view name) const;
    static PB_AFXData::PB_AFXKeyframe KeyframeToPB(const Keyframe& key);
    static Keyframe KeyframeToEngine(const PB_AFXData::PB_AFXKeyframe& key);

    // The hooks. Those that create or release an object, a material or a sound clip throw std::logic_error here.

    virtual SceneObject* CreateSceneObject(const std::string& name);
    virtual void ReleaseSceneObject(SceneObject& object);
    virtual std::shared_ptr<Material> CreateMaterial(const std::string& name);
    virtual std::shared_ptr<AudioClip> CreateAudioClip(const std::string& name);
    virtual AudioSource* PlayAudioClip(const std::shared_ptr<AudioClip>& clip, float volume, float fadeInTime);
    virtual void StopAudioClip(AudioSource& /*source*/, float /*fadeOutTime*/) {}
    /// From `min` up to, but without, `max`; never from the battle's streams.
    virtual int RandomRange(int min, int max);

protected:
    void Awake() override;
    void Update() override;
    void OnDisable() override { Clear(); }

private:
    using Clips = std::vector<std::shared_ptr<AFXBehaviourClip>>;

    struct MaterialStack
    {
        Handle<Renderer> renderer;
        std::vector<std::shared_ptr<const ChangeMaterialInfo>> entries; ///< the shown one first
    };

    void ClearAnimation();
    void StartClip(std::shared_ptr<AFXBehaviourClip> clip);
    void EndClips(bool AFXBehaviourClip::*flag);
    MaterialStack* FindStack(const Renderer& renderer);

    float mElapsedTime = 0;
    std::shared_ptr<AFXBehaviourClip> mCurAnimClip;
    std::string mAnimName;
    Clips mWaitPlayClips; ///< by start time
    Clips mPlayingClips;
    Clips mFxAll;          ///< every clip since the clock was reset
    Clips mLastingChanges; ///< the material changes made by node name, which outlast animations
    std::vector<MaterialStack> mMaterialStacks;
};

} // namespace brigade
