/*
 * Decides when the battle's guide may run, from two stored flags, whether hints are wanted and
 * whether the ready signal has come, and from events that pause or resume it. Init creates the
 * guide and the subscriptions; Clear drops both. Without a guide, the calls still update the flags
 * but switch nothing.
 */
#include "tutorial/hints/WeakGuideManager.h"

#include "events/EventToLogic.h"
#include "events/EventToView.h"
#include "events/EventViewToView.h"

namespace brigade
{

void WeakGuideManager::Init()
{
    IsInit = true;
    mGuide.emplace();
    mListeners.clear();
    const auto listen = [this](auto event, const auto& listener)
    { mListeners.push_back(EventManager.Subscribe(event, listener)); };
    listen(EventViewToView::EVT_END_GAME, Listen<&WeakGuideManager::PauseGuide>(this));
    listen(EventToView::EVT_PREPARE_RESET_STAGE_STATUS, Listen<&WeakGuideManager::PauseGuide>(this));
    listen(EventToLogic::EVT_END_RESET_STAGE_STATUS, Listen<&WeakGuideManager::ResumeGuide>(this));
    listen(EventViewToView::EVT_ENABLE_PLAYER_INPUT, Listen<&WeakGuideManager::OnReadyGo>(this));
}

void WeakGuideManager::Clear()
{
    IsInit = false;
    SetEnable(false);
    if (mGuide)
        mGuide->Clear();
    mGuide.reset();
    mListeners.clear();
}

void WeakGuideManager::SetEnable(bool enable)
{
    if (std::exchange(mEnable, enable) == enable)
        return;
    if (enable && mIsReadyGo)
        ResumeGuide();
    else
        PauseGuide();
}

void WeakGuideManager::PauseGuide()
{
    if (mGuide)
        mGuide->EnableGuide(false);
}

void WeakGuideManager::ResumeGuide()
{
    // Passes mEnable rather than true, so that the end of a stage reset cannot switch on hints
    // that are not wanted.
    if (mGuide)
        mGuide->EnableGuide(mEnable);
}

void WeakGuideManager::OnReadyGo()
{
    mIsReadyGo = true;
    ResumeGuide();
}

} // namespace brigade
