/*
 * Reads a cue's settings and, if it plays by itself, schedules its sound each time it is enabled.
 */
#include "framework/sound/AudioCue.h"

#include "framework/sound/AudioManager.h"
#include "framework/ui/TweenUtil.h"
#include "platform/scene/Fields.h"

namespace brigade
{

void AudioCue::Describe(Fields& fields)
{
    fields("clip", mClipPath);
    fields("delay", mDelay);
    fields("autoPlay", mAutoPlay);
    fields("Type", mType);
}

void AudioCue::OnEnable()
{
    if (!mAutoPlay)
        return;
    // Holds a handle because the cue may be destroyed during the delay; PlaySound then gets null
    // and does nothing.
    const auto play = [cue = Handle<AudioCue>(this)] { AudioManager::Instance()->PlaySound(cue.Get()); };
    TweenUtil::DelayCallBack("AudioCue", mDelay, play, false);
}

} // namespace brigade
