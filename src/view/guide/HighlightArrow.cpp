#include "view/guide/HighlightArrow.h"

#include "battle/entities/MoveableManager.h"
#include "battle/kitchen/Station.h"
#include "battle/ports/BattleTexts.h"
#include "events/EventToView.h"
#include "events/EventViewToView.h"
#include "view/characters/MonoPlayer.h"
#include "view/flow/MonoMoveableManager.h"
#include "view/guide/TutorialLine.h"

namespace brigade
{
namespace
{

constexpr int PlainArrowId = 30004008;
constexpr int BubbleArrowId = 10007053;
constexpr int GuideLineId = 10007040;
constexpr float ArrowHeight = 1.8f;

void SetArrowPartActive(const PooledObject& part, bool active)
{
    if (part)
        part->SetActive(active);
}

} // namespace

void HighlightArrow::SetTarget(int guid, int arrowId, bool showLine)
{
    LoadArrow(arrowId);
    mTargetGuid = guid;
    UpdatePos();

    if (!showLine)
        return mLineGo.Reset();
    if (mLineGo)
        return;
    mLineGo = PooledObject(GuideLineId);
    if (!mLineGo)
        return;
    TutorialLine* const line = mLineGo->GetComponent<TutorialLine>();
    (line ? *line : mLineGo->AddComponent<TutorialLine>()).SetTarget(guid);
}

void HighlightArrow::LoadArrow(int arrowId)
{
    if (!mHintGo)
        mHintGo = PooledObject(arrowId > 0 ? BubbleArrowId : PlainArrowId);
    mHintContentGo.Reset();
    if (arrowId > 0 && mHintGo)
    {
        Transform* const bubble = mHintGo->GetTransform().Find(GuideBubbleAttachPoint);
        mHintContentGo = PooledObject(arrowId, bubble ? bubble : &mHintGo->GetTransform());
    }
    mOffset = {};
}

void HighlightArrow::UpdatePos()
{
    const MonoMoveable* const target = MonoMoveableManager::Instance()->Find(mTargetGuid);
    if (!mHintGo || !target)
        return;
    mHintGo->GetTransform().SetPosition(Vector3{target->Position().x, ArrowHeight, target->Position().z} + mOffset);
    mHintGo->GetTransform().SetLocalScale({1, 1, 1});
}

void HighlightArrow::EnableUpdate()
{
    if (!mUpdateTimer)
        mUpdateTimer = Follow();
}

Routine<> HighlightArrow::Follow()
{
    for (;;)
    {
        co_await NextFrame();
        UpdatePos();
    }
}

void HighlightArrow::SetOffset(Vector3 offset)
{
    mOffset = offset;
    UpdatePos();
}

void HighlightArrow::SetShowTime(float bubbleTime, float lineTime)
{
    SetArrowPartActive(mHintGo, false);
    SetArrowPartActive(mLineGo, false);
    mShowHint.Start(bubbleTime, [this] { SetArrowPartActive(mHintGo, true); });
    mShowLine.Start(bubbleTime + lineTime, [this] { SetArrowPartActive(mLineGo, true); });
}

void HighlightArrow::SetJoystickTips(std::string_view joystickType, std::string_view tipsKey)
{
    mJoystickPos = joystickType;
    mJoystickTipsKey = BattleTexts::Instance().GetString(tipsKey, true);
    mHighlightChanges = EventManager.Subscribe(EventToView::EVT_PLAYER_HIGH_LIGHT_OBJ,
                                               Listen<&HighlightArrow::OnHighLightTarget>(this));

    // The chef may face the target already, and then nothing changes that would tell.
    const MonoMoveableManager& views = *MonoMoveableManager::Instance();
    const MonoPlayer* const chef = views.Find<MonoPlayer>(views.LookGuid);
    if (const MonoMoveable* const faced = chef ? chef->GetSelectedStation() : nullptr)
        OnHighLightTarget(chef->GetBindGUID(), faced->GetBindGUID());
}

void HighlightArrow::OnHighLightTarget(int playerGuid, int stationGuid)
{
    if (!MonoMoveableManager::Instance()->CheckLookPlayer(playerGuid))
        return;
    const bool isFaced = stationGuid == mTargetGuid && MoveableManager::Instance()->Get<Station>(stationGuid);
    if (std::exchange(mIsHighLightTarget, isFaced) || isFaced)
        ShowJoystickHint(isFaced);
}

void HighlightArrow::ShowJoystickHint(bool show)
{
    if (mJoystickPos.empty())
        return;
    if (show)
        EventManager.DispatchEvent(EventViewToView::EVT_SHOW_TUTORIAL_JOYSTICK_TIPS, mJoystickPos, mJoystickTipsKey);
    else
        EventManager.DispatchEvent(EventViewToView::EVT_HIDE_TUTORIAL_JOYSTICK_TIPS);
}

void HighlightArrow::Destroy()
{
    mHighlightChanges.Cancel();
    if (std::exchange(mIsHighLightTarget, false))
        ShowJoystickHint(false);
    mUpdateTimer.reset();
    mShowHint.Cancel();
    mShowLine.Cancel();
    mHintContentGo.Reset();
    mHintGo.Reset();
    mLineGo.Reset();
    mTargetGuid = 0;
    mOffset = {};
    mJoystickPos.clear();
}

} // namespace brigade
