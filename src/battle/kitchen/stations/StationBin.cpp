/*
 * Destroys whatever is put in, after a short fall. Content put in directly starts to fall at once,
 * while content from PutMoveContent first slides to the centre, and mConveyAction then calls
 * OnMoveFinishedHandle to start the same fall. mDropping times the falling contents, and Update
 * releases each when its time is up. Until its own fall begins, the top content can still be taken
 * out.
 */
#include "battle/kitchen/stations/StationBin.h"

#include "battle/engine/EvolutionManager.h"
#include "battle/statistics/GameInfoRecorder.h"
#include "events/EventToLogic.h"
#include "events/EventToView.h"

namespace brigade
{

void StationBin::Reset(const MapRecord& record, int resId)
{
    EvolutionManager::LogTrack(TraceId::BinReset, resId);
    Station::Reset(record, resId);
    mConveyAction.Reset(this, ConveyActionType::Center,
                        [this](AbstractMoveable* content) { OnMoveFinishedHandle(content); });
}

void StationBin::Clear()
{
    EvolutionManager::LogTrack(TraceId::BinClear);
    mConveyAction.Clear();
    mDropping.Clear();
    Station::Clear();
}

void StationBin::Update(FP deltaTime)
{
    Station::Update(deltaTime);
    mConveyAction.Update(deltaTime);
    mDropping.Update(deltaTime,
                     [this](AbstractMoveable* content)
                     {
                         // The countdown goes first, so that mDropping keeps no entry for a
                         // released content.
                         mDropping.Stop(content);
                         content->Release();
                     });
}

bool StationBin::CanTakeOut(AbstractMoveable* content, bool /*exchange*/)
{
    const AbstractMoveable* const top = GetTopContent();
    // A null content asks about whatever is on top. Once the fall has begun, nothing can be saved.
    return top && (!content || content == top) && !mDropping.IsRunning(top);
}

void StationBin::PutContent(AbstractMoveable* content, int handler, bool top)
{
    EvolutionManager::LogTrack(TraceId::BinPutContent, handler, top);
    // At the bottom, so that what still slides in stays within reach.
    Station::PutContent(content, handler, false);
    OnMoveFinishedHandle(content);
    GameInfoRecorder::Instance()->PourGarbage(handler, content);
}

void StationBin::PutMoveContent(AbstractMoveable* content, int handler)
{
    EvolutionManager::LogTrack(TraceId::BinPutMoveContent, handler);
    // Calls the base directly: this class's own PutContent would start the fall before the slide
    // and record the content as poured by the handler.
    Station::PutContent(content, handler, true);
    mConveyAction.StartMoveToCenter(content);
}

void StationBin::TakeContent(AbstractMoveable* content, int handler)
{
    EvolutionManager::LogTrack(TraceId::BinTakeContent, handler);
    Station::TakeContent(content, handler);
    mConveyAction.TakeContent(content);
    mDropping.Stop(content);
}

void StationBin::OnMoveFinishedHandle(AbstractMoveable* content)
{
    // The countdown runs on the 800 itself, while the view is given 800 / 1000 = 0.8.
    constexpr int DropTime = 800;
    DispatchEvent(EventToView::EVT_ENTITY_DROP, GetGuid(), content->GetGuid(), FP::Ratio(DropTime, 1000));
    LogicEventManager.DispatchEvent(EventToLogic::EVT_ENTITY_TO_BIN, GetTeam());
    mDropping.Start(content, DropTime);
}

void StationBin::ShowTips(AbstractContainer* other)
{
    if (!CheckInsideSameTeam(other, other->GetGuid()))
        DispatchEvent(EventToView::EVT_SHOW_CAN_NOT_PICK_UP_UI, other->GetGuid(), GetGuid());
    else if (other->HasContent() && !TryContentTips(other->GetInsideContent(), other, true))
        ShowTip(other, "Battle_Error_Prompt_4");
}

} // namespace brigade
