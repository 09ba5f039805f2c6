/*
 * Runs a spin as a timed animation and puts the drawn pictures on the reels when it ends. Spin
 * stores the pictures and starts the animation, Update counts the time, and StopReels shows what
 * was stored. MonoReset takes the same path in one go, so that a view made after a draw shows its
 * result at once.
 */
#include "view/stations/MonoSlotMachine.h"

#include "battle/kitchen/stations/StationSlotMachine.h"
#include "battleinfo.pb.h"
#include "core/Clock.h"
#include "framework/resources/ResManager.h"
#include "platform/animation/Animator.h"
#include "platform/render/SpriteRenderer.h"

#include <algorithm>

namespace brigade
{

void MonoSlotMachine::MonoRebind(SceneObject& object)
{
    MonoStation::MonoRebind(object);
    const Transform* const lamp = transform->Find("VFX/open_eff");
    mLampAnimator = lamp ? lamp->GetComponent<Animator>() : nullptr;
    for (SpriteRenderer* const renderer : object.GetComponentsInChildren<SpriteRenderer>(true))
    {
        // Reels are matched by the name of the renderer's object. One that the model lacks keeps a
        // null renderer, which StopReels passes over.
        if (const auto reel = std::ranges::find(mReels, renderer->Object().Name(), &Reel::name); reel != mReels.end())
            reel->renderer = renderer;
    }
}

void MonoSlotMachine::MonoReset(KitchenUtensilState state)
{
    MonoStation::MonoReset(state);
    const auto* const machine = dynamic_cast<const StationSlotMachine*>(LogicSelf());
    if (!machine || machine->LastDraw().empty())
        return;

    // The spin that led to it takes the drums away.
    Spin(machine->LastDraw());
    // Skips the whole length of a spin, so the animation agrees with the pictures that StopReels
    // sets right after.
    if (mAnimator)
        mAnimator->RunAhead(CHANGE_TIME);
    StopReels();
}

void MonoSlotMachine::Update()
{
    MonoStation::Update();
    if (!mIsSpinning)
        return;

    mSpinTime += Clock::DeltaTime();
    if (mSpinTime >= CHANGE_TIME)
        StopReels();
}

void MonoSlotMachine::StopReels()
{
    mIsSpinning = false;
    mSpinTime = 0;
    for (const Reel& reel : mReels)
    {
        if (reel.renderer)
            reel.renderer->sprite = reel.sprite;
    }
}

void MonoSlotMachine::BeginSlotMachine(std::span<const int> spriteNames)
{
    Spin(spriteNames);
    if (mLampAnimator)
        mLampAnimator->Play(ANIMATION_NAME2, 0, 0.0F);
    if (PBStation)
        PlaySound(WorkingState, PBStation->start_work_audio());
}

void MonoSlotMachine::Spin(std::span<const int> spriteNames)
{
    // The time is not set back here: a second call 1.5 seconds into a spin stops 0.5 seconds
    // later, with the new pictures.
    mIsSpinning = true;
    ChangeAnimation(ANIMATION_NAME1);
    // The shorter list sets the bound. With two ids the third reel keeps its stored sprite, and a
    // fourth id is ignored.
    for (std::size_t i = 0; i < std::min(spriteNames.size(), mReels.size()); ++i)
        mReels[i].sprite = spriteNames[i] > 0 ? ResManager::LoadAtlasSprite(spriteNames[i]) : nullptr;
}

} // namespace brigade
