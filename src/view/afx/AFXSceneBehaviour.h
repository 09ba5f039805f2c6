#pragma once

#include "view/afx/AFXBehaviour.h"

namespace PB_AFXData
{
class PB_AFX;
} // namespace PB_AFXData

namespace brigade
{

/// The effect player of a game object: reads the object's effect file, and takes its resources from the game's
/// managers.
class AFXSceneBehaviour : public AFXBehaviour
{
public:
    using AFXBehaviour::PlayAnimation;
    /// Plays the file's animation of that key; without one, the bare animation.
    void PlayAnimation(const std::string& name, bool force);

    SceneObject* CreateSceneObject(const std::string& name) override;
    void ReleaseSceneObject(SceneObject& object) override;
    std::shared_ptr<Material> CreateMaterial(const std::string& name) override;
    std::shared_ptr<AudioClip> CreateAudioClip(const std::string& name) override;
    /// Plays at the volume of the effect channel, whatever `volume` says.
    AudioSource* PlayAudioClip(const std::shared_ptr<AudioClip>& clip, float volume, float fadeInTime) override;
    void StopAudioClip(AudioSource& source, float fadeOutTime) override;

protected:
    void Awake() override;

private:
    std::shared_ptr<const PB_AFXData::PB_AFX> mPbAfx; ///< null without a valid file
};

} // namespace brigade
