#pragma once

#include "framework/scene/AnimStateName.h"
#include "platform/animation/Tween.h"
#include "platform/audio/AudioSource.h"
#include "platform/scene/Handle.h"

#include <memory>
#include <string>
#include <vector>

namespace brigade
{

/// The sounds of one animation state.
struct AnimAudioItem
{
    AnimStateName animationName = AnimStateName::StateName_Start;
    bool pauseMusic = false; ///< whether the background music waits until the state is over
    std::vector<std::string> audios;
    std::vector<std::shared_ptr<AudioClip>> clips;

    void Describe(Fields& fields);
};

/// A character's voice lines: a random one whenever its animation enters a state.
class PlayerStateAudio : public Component
{
public:
    /// Silent until it is switched on, and again each time the object appears.
    void SetEnable(bool status) { mEnableAudio = status; }

    /// The sounds of a state; null for a state that has none.
    const AnimAudioItem* GetAudioItem(AnimStateName state) const;
    bool IsNeedPauseMusic(AnimStateName state) const;
    std::shared_ptr<AudioClip> GetAudioClip(AnimStateName state) const;

    void PlayStateAudio(AnimStateName state);
    void StopAudio();
    void PauseMusic();
    void ResumeMusic();

protected:
    void Describe(Fields& fields) override;
    void Awake() override;
    void OnEnable() override { mEnableAudio = false; }
    void OnDisable() override;

private:
    std::vector<AnimAudioItem> mAudios;
    bool mEnableAudio = false;
    bool mIsPauseMusic = false; ///< whether the music waits for this component
    Handle<AudioSource> mPlayingAudio;
    std::shared_ptr<Tween> mTimer; ///< forgets the source when its clip has ended, since others may use it then
};

} // namespace brigade
