/*
 * Counts the enabled listeners, then has the volumes worked out anew, since Loudness depends on
 * that count.
 */
#include "platform/audio/AudioListener.h"

#include "platform/audio/AudioOutput.h"

namespace brigade
{

void AudioListener::OnEnable()
{
    ++sListening;
    AudioOutput::Open()->UpdateVolumes();
}

void AudioListener::OnDisable()
{
    --sListening;
    AudioOutput::Open()->UpdateVolumes();
}

} // namespace brigade
