#pragma once

#include "platform/audio/AudioClip.h"
#include "platform/scene/Component.h"

#include <memory>
#include <string>

namespace brigade
{

/// A component with a sound of its own, which is loaded when the object appears.
class ClipComponent : public Component
{
public:
    const std::shared_ptr<AudioClip>& Clip() const { return mClip; }

protected:
    void Awake() override;

    std::string mClipPath;

private:
    std::shared_ptr<AudioClip> mClip;
};

} // namespace brigade
