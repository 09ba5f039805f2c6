/*
 * Runs a timed sequence: Play starts the animations, OnUpdate adds up the time, shows the results
 * and later reports the team through the callback. Init supplies the duration and callback, so it
 * comes before Play.
 */
#include "view/art/SlotMachineControl.h"

#include "platform/animation/Animator.h"
#include "platform/render/SpriteRenderer.h"
#include "platform/scene/Fields.h"

namespace brigade
{

void SlotMachineControl::Describe(Fields& fields)
{
    fields("aimationName", aimationName);
    fields("changeTime", changeTime);
    fields("animator", animator);
    fields("animatorLamp", animatorLamp);
    fields("renderA", renderA);
    fields("renderB", renderB);
    fields("renderC", renderC);
}

void SlotMachineControl::Init(FP duration, std::function<void(Team)> callback)
{
    durationTime = duration - 700;
    finishCallback = std::move(callback);
}

void SlotMachineControl::Play(std::vector<std::shared_ptr<Sprite>> results, Team player)
{
    if (enableUpdate || aimationName.empty())
        return;
    team = player;
    sprites = std::move(results);
    // Pads with null sprites, so the walk over three reels in OnUpdate stays in range.
    sprites.resize(3);
    enableUpdate = true;
    waitTime = 0;
    targetTime = changeTime;
    if (animator)
        animator->SetTrigger(aimationName);
    if (animatorLamp)
        animatorLamp->Play("KW_SlotMachine_L", 0, 0.0F);
}

void SlotMachineControl::OnUpdate(FP time)
{
    if (!enableUpdate)
        return;
    waitTime += time;
    if (waitTime < targetTime)
        return;

    if (waitTime < durationTime)
    {
        // With a duration of 5000, the reels change at 2000 and the callback comes at 4300.
        targetTime = durationTime;
        auto sprite = sprites.begin();
        for (const auto& reel : {renderA, renderB, renderC})
            if (const auto& result = *sprite++; reel)
                reel->sprite = result;
        return;
    }
    // Cleared before the callback, so that the callback can call Play again.
    enableUpdate = false;
    if (finishCallback)
        finishCallback(team);
}

} // namespace brigade
