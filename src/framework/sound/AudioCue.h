#pragma once

#include "framework/sound/AudioSourceType.h"
#include "platform/AudioClip.h"
#include "platform/Component.h"

#include <memory>
#include <string>

namespace brigade
{

/// A sound that plays when its object appears, or when a control of the user interface asks for it.
class AudioCue : public Component
{
public:
    const std::shared_ptr<AudioClip>& Clip() const { return mClip; }
    AudioSourceType Type() const { return mType; }

protected:
    void Describe(Fields& fields) override;
    void Awake() override;
    void OnEnable() override;

private:
    std::string mClipPath;
    std::shared_ptr<AudioClip> mClip;
    float mDelay = 0;
    bool mAutoPlay = false;
    AudioSourceType mType = AudioSourceType::START;
};

} // namespace brigade
