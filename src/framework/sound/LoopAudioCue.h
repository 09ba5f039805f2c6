#pragma once

#include "framework/sound/ClipComponent.h"
#include "platform/audio/AudioSource.h"
#include "platform/scene/Handle.h"

namespace brigade
{

/// A sound that loops while a script leaves it on.
class LoopAudioCue : public ClipComponent
{
public:
    void SetEnable(bool status);
    void Play();
    void Stop();

protected:
    void Describe(Fields& fields) override;
    void OnDisable() override { Stop(); }

private:
    Handle<AudioSource> mLoopSource;
};

} // namespace brigade
