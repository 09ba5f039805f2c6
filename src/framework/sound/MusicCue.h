#pragma once

#include "framework/sound/ClipComponent.h"

namespace brigade
{

/// Music that begins when its object appears.
class MusicCue : public ClipComponent
{
protected:
    void Describe(Fields& fields) override;
    void OnEnable() override;

private:
    float mDelay = 0;
};

} // namespace brigade
