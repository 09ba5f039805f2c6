/*
 * Plays a random clip for an animation state and pauses the background music for states that ask
 * for it. Awake loads the clips that PlayStateAudio later chooses from, and a timer of the clip's
 * length forgets the source afterwards. The music is not resumed when the clip ends but by
 * ResumeMusic, or when the component is disabled.
 */
#include "framework/sound/PlayerStateAudio.h"

#include "framework/resources/ResManager.h"
#include "framework/sound/AudioManager.h"
#include "framework/sound/MusicManager.h"
#include "framework/ui/TweenUtil.h"
#include "platform/scene/Fields.h"

#include <random>
#include <utility>

namespace brigade
{

void AnimAudioItem::Describe(Fields& fields)
{
    fields("AnimationName", animationName);
    fields("PauseMusic", pauseMusic);
    fields("Audios", audios);
}

void PlayerStateAudio::Describe(Fields& fields)
{
    fields("Audios", mAudios);
}

void PlayerStateAudio::Awake()
{
    // Clips that fail to load are left out, so an index into clips need not match one into audios.
    for (AnimAudioItem& item : mAudios)
        for (const std::string& path : item.audios)
            if (auto clip = ResManager::Load<AudioClip>(path, ResLoaderType::Add))
                item.clips.push_back(std::move(clip));
}

void PlayerStateAudio::OnDisable()
{
    mEnableAudio = false;
    StopAudio();
    ResumeMusic();
}

const AnimAudioItem* PlayerStateAudio::GetAudioItem(AnimStateName state) const
{
    for (const AnimAudioItem& item : mAudios)
        if (item.animationName == state)
            return &item;
    return nullptr;
}

bool PlayerStateAudio::IsNeedPauseMusic(AnimStateName state) const
{
    const AnimAudioItem* const item = GetAudioItem(state);
    return item && item->pauseMusic;
}

std::shared_ptr<AudioClip> PlayerStateAudio::GetAudioClip(AnimStateName state) const
{
    // One generator for all components, seeded on first use.
    static std::minstd_rand random(std::random_device{}());
    const AnimAudioItem* const item = GetAudioItem(state);
    // The check for an empty list also keeps the remainder from dividing by zero.
    return item && !item->clips.empty() ? item->clips[random() % item->clips.size()] : nullptr;
}

void PlayerStateAudio::PlayStateAudio(AnimStateName state)
{
    if (!mEnableAudio)
        return;
    StopAudio();
    const auto clip = GetAudioClip(state);
    if (!clip)
        return;
    // Comes after the check of the clip, so a state without a sound does not silence the music.
    if (IsNeedPauseMusic(state))
        PauseMusic();

    mPlayingAudio = AudioManager::Instance()->PlaySound(clip, AudioSourceType::OS, false, 0);
    // The timer can outlast the component, hence the handle instead of this.
    const auto forget = [self = Handle<PlayerStateAudio>(this)]
    {
        if (self)
            self->mPlayingAudio = nullptr;
    };
    mTimer = TweenUtil::DelayCallBack("PlayerStateAudio", clip->Length(), forget, false);
}

void PlayerStateAudio::StopAudio()
{
    if (const auto source = std::exchange(mPlayingAudio, nullptr))
        AudioManager::Instance()->StopSound(source, 0);
    // The old clip's timer has to go as well; it would otherwise fire during the next clip and
    // forget that one's source.
    TweenUtil::ClearCallBack(std::exchange(mTimer, nullptr));
}

void PlayerStateAudio::PauseMusic()
{
    if (!std::exchange(mIsPauseMusic, true))
        MusicManager::Instance()->Pause();
}

void PlayerStateAudio::ResumeMusic()
{
    // Resumes only what this component paused, so a state that left the music alone does not touch
    // it on its way out.
    if (std::exchange(mIsPauseMusic, false))
        MusicManager::Instance()->Resume();
}

} // namespace brigade
