#pragma once

#include "platform/AudioClip.h"
#include "platform/Component.h"

#include <memory>
#include <string>

namespace brigade
{

/// Music that begins when its object appears.
class MusicCue : public Component
{
protected:
    void Describe(Fields& fields) override;
    void Awake() override;
    void OnEnable() override;

private:
    std::string mClipPath;
    std::shared_ptr<AudioClip> mClip;
    float mDelay = 0;
};

} // namespace brigade
