#pragma once

#include "platform/AudioSource.h"
#include "platform/Handle.h"

#include <memory>
#include <string>

namespace brigade
{

/// A sound that goes round for as long as a script leaves it on.
class LoopAudioCue : public Component
{
public:
    void SetEnable(bool status);
    void Play();
    void Stop();

protected:
    void Describe(Fields& fields) override;
    void Awake() override;
    void OnDisable() override { Stop(); }

private:
    std::string mClipPath;
    std::shared_ptr<AudioClip> mClip;
    Handle<AudioSource> mLoopSource;
};

} // namespace brigade
