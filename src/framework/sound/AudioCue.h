#pragma once

#include "framework/sound/AudioSourceType.h"
#include "framework/sound/ClipComponent.h"

namespace brigade
{

/// A sound that plays when its object appears, or when a control of the user interface asks for it.
class AudioCue : public ClipComponent
{
public:
    AudioSourceType Type() const { return mType; }

protected:
    void Describe(Fields& fields) override;
    void OnEnable() override;

private:
    float mDelay = 0;
    bool mAutoPlay = false;
    AudioSourceType mType = AudioSourceType::START;
};

} // namespace brigade
