/*
 * Passes the three prediction events on to the registered views and finishes the movement of the
 * frame. Begin and revise reach the views only while the engine has prediction enabled, but the
 * end event does its work in both cases. It resets the chefs, then either squeezes them apart and
 * lets the views end the axis, or clears what the views have queued. Initialize connects the
 * handlers, and Clear gives up the subscriptions together with both lists.
 */
#include "view/prediction/MonoPredictableManager.h"

#include "battle/engine/EngineBattle.h"
#include "events/EventToView.h"
#include "view/camera/CameraControl.h"
#include "view/characters/MonoPlayer.h"
#include "view/flow/MonoMoveableManager.h"

namespace brigade
{

void MonoPredictableManager::Initialize()
{
    using Self = MonoPredictableManager;
    mSubscriptions = {
        EventManager.Subscribe(EventToView::EVT_BATTLE_PREDICTION_BEGIN,
                               Listen<&Self::OnAxisViewPredictionBegin>(this)),
        EventManager.Subscribe(EventToView::EVT_BATTLE_PREDICTION_REVISE,
                               Listen<&Self::OnAxisViewPredictionRevise>(this)),
        EventManager.Subscribe(EventToView::EVT_BATTLE_PREDICTION_END, Listen<&Self::OnAxisViewPredictionEnd>(this))};
}

void MonoPredictableManager::Clear()
{
    mSubscriptions = {};
    mPredictions.clear();
    mPlayerPredictions.clear();
}

void MonoPredictableManager::OnAxisViewPredictionBegin()
{
    if (EngineBattle::Instance()->CheckPredictionEnable())
        for (MonoPredictable* const view : mPredictions)
            view->OnPredictionAxisBegin();
}

void MonoPredictableManager::OnAxisViewPredictionRevise()
{
    if (EngineBattle::Instance()->CheckPredictionEnable())
        for (MonoPredictable* const view : mPredictions)
            view->OnPredictionAxisRevise();
}

void MonoPredictableManager::OnAxisViewPredictionEnd()
{
    // Every frame replays all unconfirmed moves from where the simulation has the chefs.
    for (MonoPlayer* const chef : mPlayerPredictions)
        chef->OnResetLogicPosition();
    if (EngineBattle::Instance()->CheckPredictionEnable())
    {
        // Starts from the positions that the reset above has restored, and comes before the views
        // replay their moves.
        PushChefsApart();
        for (MonoPredictable* const view : mPredictions)
            view->OnPredictionAxisEnd();
    }
    else
    {
        // Switched off in mid-battle: nothing would confirm the queued moves, and they hold back turns and positions.
        for (MonoPredictable* const view : mPredictions)
            view->ClearPredictionData();
    }

    for (MonoPlayer* const chef : mPlayerPredictions)
        chef->OnFlowTransform();
    for (const auto& [guid, view] : MonoMoveableManager::Instance()->All())
        view->Glide();
    // Last, so that the camera sees the chefs and the gliding models where this frame has put
    // them.
    CameraControl::Instance()->SelfUpdate();
}

void MonoPredictableManager::PushChefsApart()
{
    constexpr int Rounds = 10;

    // Pushing one pair apart can press a chef against a third, so the pairs are gone through
    // repeatedly. The second chef starts one after the first, so none meets itself and each pair
    // comes once a round: four chefs give 6 pairs, 60 calls in all.
    for (int round = 0; round < Rounds; ++round)
        for (auto first = mPlayerPredictions.begin(); first != mPlayerPredictions.end(); ++first)
            for (auto second = first + 1; second != mPlayerPredictions.end(); ++second)
                (*first)->OnSqueeze(**second);
}

} // namespace brigade
