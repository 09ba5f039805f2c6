/*
 * Starts the component's clip as background music each time it is enabled, after its delay.
 */
#include "framework/sound/MusicCue.h"

#include "framework/sound/MusicManager.h"
#include "framework/ui/TweenUtil.h"
#include "platform/scene/Fields.h"

namespace brigade
{

void MusicCue::Describe(Fields& fields)
{
    fields("clip", mClipPath);
    fields("delay", mDelay);
}

void MusicCue::OnEnable()
{
    // Captures the clip and not this, so the callback does not depend on the component still
    // existing. With a delay of 0 it runs before OnEnable returns.
    TweenUtil::DelayCallBack(
        "MusicCue", mDelay, [clip = Clip()] { MusicManager::Instance()->Play(clip); }, false);
}

} // namespace brigade
