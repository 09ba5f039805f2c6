#pragma once

#include "framework/AnimStateName.h"

namespace brigade
{

/// What a character's audio component does for its animation states.
class StateAudio
{
public:
    virtual ~StateAudio() = default;

    virtual void PlayStateAudio(AnimStateName state) = 0;

    /// Lets the music go on that the state's sound has paused.
    virtual void ResumeMusic() = 0;
};

} // namespace brigade
