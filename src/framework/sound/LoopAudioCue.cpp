/*
 * Keeps at most one looping sound per component and remembers its source, so that Stop can end it.
 */
#include "framework/sound/LoopAudioCue.h"

#include "framework/sound/AudioManager.h"
#include "platform/scene/Fields.h"

#include <utility>

namespace brigade
{

void LoopAudioCue::Describe(Fields& fields)
{
    fields("Clip", mClipPath);
}

void LoopAudioCue::SetEnable(bool status)
{
    if (status)
        Play();
    else
        Stop();
}

void LoopAudioCue::Play()
{
    // Otherwise a second Play would overwrite the first source, and nothing here could end its
    // loop.
    Stop();
    mLoopSource = AudioManager::Instance()->PlaySound(Clip(), AudioSourceType::OS, true, 0);
}

void LoopAudioCue::Stop()
{
    // The handle is emptied first, so stopping twice does nothing more.
    if (const auto source = std::exchange(mLoopSource, nullptr))
        AudioManager::Instance()->StopSound(source, 0);
}

} // namespace brigade
