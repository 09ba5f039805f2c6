/*
 * Keeps count of the enabled listeners and has the audio output update its volumes after the count
 * has changed.
 */
#include "platform/AudioListener.h"

#include "platform/AudioOutput.h"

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
