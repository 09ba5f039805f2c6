/*
 * Ties an animation state to the PlayerStateAudio of the animated object, and passes over objects
 * that have none. Entering plays the sound of AnimName; leaving resumes the music.
 */
#pragma once

#include "framework/sound/PlayerStateAudio.h"
#include "platform/animation/StateMachineBehaviour.h"
#include "platform/scene/Fields.h"

namespace brigade
{

/// Plays a character's sound when its animation enters a state.
class StateMachineTrigger : public StateMachineBehaviour
{
public:
    AnimStateName AnimName = AnimStateName::TouchHead;

    void Describe(Fields& fields) override { fields("AnimName", AnimName); }

    void OnStateEnter(SceneObject& animated) override
    {
        if (auto* const audio = animated.GetComponent<PlayerStateAudio>())
            audio->PlayStateAudio(AnimName);
    }

    void OnStateExit(SceneObject& animated) override
    {
        // A clip still playing is not stopped here, so it may run on into the next state.
        if (auto* const audio = animated.GetComponent<PlayerStateAudio>())
            audio->ResumeMusic();
    }
};

} // namespace brigade
