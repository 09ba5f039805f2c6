/*
 * Shows pumping and spraying through two animator flags, a progress bar and a delayed loop sound,
 * all led by the station's state. Apart from that, notices about flowerpots keep a list of the
 * dropped ones, and the arrow exists just as long as that list has an entry.
 */
#include "view/stations/MonoSpray.h"

#include "battle/kitchen/stations/StationFlowerpot.h"
#include "battle/kitchen/stations/StationSpray.h"
#include "battleinfo.pb.h"
#include "platform/animation/Animator.h"
#include "view/base/DB_RES_CONST.h"
#include "view/guide/HighlightArrowFactory.h"

namespace brigade
{

void MonoSpray::MonoRebind(SceneObject& object)
{
    MonoStation::MonoRebind(object);
    mRootAnimator = object.GetComponent<Animator>();
}

void MonoSpray::MonoClear()
{
    // An id left here would bring the arrow back at the next notice about another pot.
    mDroppedFlowerpotId.clear();
    mHighlightArrow.reset();
    MonoStation::MonoClear();
}

void MonoSpray::Update()
{
    MonoStation::Update();
    const auto* const spray = dynamic_cast<const StationSpray*>(LogicSelf());
    if (WorkingState == KitchenUtensilState::Complete)
        ClearProgress();
    else if (WorkingState == KitchenUtensilState::Working && spray)
        // At 100 the bar would go a step before the water comes.
        ResetProgress(FPMath::Min(spray->RollingProgress(), FP::Ratio(9999, 100)), false);
}

bool MonoSpray::ChangeState(KitchenUtensilState state)
{
    // Success also means that PBStation is not null, which the timer's callback below relies on.
    if (!MonoStation::ChangeState(state))
        return false;

    const bool isSpraying = state == KitchenUtensilState::Complete;
    if (mRootAnimator)
    {
        // Working sets rolling alone, Complete sets both flags, and the other states clear both.
        mRootAnimator->SetBool("rolling", isSpraying || state == KitchenUtensilState::Working);
        mRootAnimator->SetBool("spray", isSpraying);
    }
    if (isSpraying)
        mWorkingAudioTimer.Start(0.5F, [this, state] { ChangeLoopAudio(state, PBStation->finish_audio()); });
    return true;
}

void MonoSpray::OnFlowerpotChangeState(int guid, int state)
{
    // Erasing first keeps an id from being listed twice. If pot 7 reports DROPPED two times, one
    // later notice of another state still empties the list.
    std::erase(mDroppedFlowerpotId, guid);
    if (state == static_cast<int>(StationFlowerpot::FlowerpotState::DROPPED))
        mDroppedFlowerpotId.push_back(guid);

    if (mDroppedFlowerpotId.empty())
    {
        mHighlightArrow.reset();
    }
    else if (!mHighlightArrow)
    {
        mHighlightArrow = HighlightArrowFactory::CreateInstance(BindGuid, DB_RES_CONST::Ani_UI_SQWaterpipe_0, false);
        mHighlightArrow->SetOffset({0, 0.6F, 0});
    }
}

} // namespace brigade
