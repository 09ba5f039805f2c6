#pragma once

#include "view/afx/AFXBehaviour.h"
#include "view/afx/AFXBehaviourClip.h"
#include <PB_AFXData.pb.h>
#include <optional>
#include <utility>

namespace brigade
{

// The kinds of clip, which only the player makes.

/// The animation itself.
class AFXBehaviourClipAnim : public AFXBehaviourClip
{
public:
    AFXBehaviourClipAnim(AFXBehaviour& player, std::string animName, bool force);
    void Start() override;

private:
    void OnStop() override { Afx.AnimationStop(mAnimName); }

    const std::string mAnimName;
    const bool mIsForce;
};

/// Switches a node on or off, and the other way at its end.
class AFXBehaviourClipActive : public AFXBehaviourClip
{
public:
    AFXBehaviourClipActive(AFXBehaviour& player, const PB_AFXData::PB_AFXActive& record);
    void Start() override { Switch(mActive); }

private:
    void OnStop() override { Switch(!mActive); }
    void Switch(bool active);

    const Handle<Transform> mTransform;
    const bool mActive;
};

/// Shows an effect instance, on a bone or following it.
class AFXBehaviourClipFx : public AFXBehaviourClip
{
public:
    AFXBehaviourClipFx(AFXBehaviour& player, const PB_AFXData::PB_AFXEffect& record)
        : AFXBehaviourClip(player, record), mPb(record)
    {
    }
    void Start() override;

private:
    void OnStop() override;

    const PB_AFXData::PB_AFXEffect mPb;
    Handle<SceneObject> mFx;
    Handle<Component> mFollower;
};

/// Puts materials on the stacks of a node's renderers.
class AFXBehaviourClipChangeMaterial : public AFXBehaviourClip
{
public:
    AFXBehaviourClipChangeMaterial(AFXBehaviour& player, const PB_AFXData::PB_AFXChangeMaterial& record, int priority)
        : AFXBehaviourClip(player, record), mPb(record), mPriority(priority)
    {
    }
    void Start() override;

private:
    void OnStop() override;

    const PB_AFXData::PB_AFXChangeMaterial mPb;
    const int mPriority;
    std::shared_ptr<ChangeMaterialInfo> mEntry;
    std::vector<Handle<Renderer>> mRenderers;
};

/// Sets a node's scale from curves over the clip's normalised time, and restores it at the end.
class AFXBehaviourClipScale : public AFXBehaviourClip
{
public:
    AFXBehaviourClipScale(AFXBehaviour& player, const PB_AFXData::PB_AFXScale& record);
    void Start() override;
    void Update(float deltaTime) override;

private:
    void OnStop() override;

    const std::string mNodeName;
    const AnimationCurve mCurveX;
    const AnimationCurve mCurveY;
    const AnimationCurve mCurveZ;
    Handle<Transform> mTransform; ///< null until it starts
    Vector3 mPreScale;
    float mDelta = 0;
};

/// Plays a sound.
class AFXBehaviourClipAudio : public AFXBehaviourClip
{
public:
    AFXBehaviourClipAudio(AFXBehaviour& player, const PB_AFXData::PB_AFXAudio& record);
    void Start() override;

protected:
    AFXBehaviourClipAudio(AFXBehaviour& player, const PB_AFXData::PB_AFXRandomAudio& record);

    std::shared_ptr<AudioClip> mClip;

private:
    void OnStop() override;

    const float mVolume;
    const float mFadeInTime;
    const float mFadeOutTime;
    Handle<AudioSource> mSource;
};

/// Plays one of several sounds, drawn when it starts.
class AFXBehaviourClipRandomAudio : public AFXBehaviourClipAudio
{
public:
    AFXBehaviourClipRandomAudio(AFXBehaviour& player, const PB_AFXData::PB_AFXRandomAudio& record)
        : AFXBehaviourClipAudio(player, record), mPaths(record.audiopaths().begin(), record.audiopaths().end())
    {
    }
    void Start() override;

private:
    const std::vector<std::string> mPaths;
};

} // namespace brigade
