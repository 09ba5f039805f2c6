/*
 * Stores callbacks by station guid and looks up the selected station whenever the button event
 * arrives. Init has to run before presses are noticed, and Clear drops the callbacks and the
 * subscription together.
 */
#include "tutorial/StationCheckManager.h"

#include "events/EventBus.h"
#include "events/EventToView.h"
#include "view/characters/MonoPlayer.h"
#include "view/flow/MonoMoveableManager.h"

namespace brigade
{

void StationCheckManager::Init()
{
    mButton = EventManager.Subscribe(EventToView::EVT_PLAYER_BUTTON_A_DOWN,
                                     Listen<&StationCheckManager::OnPlayerOption>(this));
}

void StationCheckManager::Clear()
{
    RemoveAllTrigger();
    mButton.Cancel();
}

void StationCheckManager::OnPlayerOption()
{
    const MonoPlayer* const chef = MonoMoveableManager::Instance()->GetSelfPlayer();
    const MonoMoveable* const station = chef ? chef->GetSelectedStation() : nullptr;
    // No local player, no selected station and a station without triggers all lead to end(), and
    // the press is ignored.
    const auto found = station ? mDict.find(station->GetBindGUID()) : mDict.end();
    if (found == mDict.end())
        return;

    // A copy, since a trigger may remove triggers.
    for (const Trigger& trigger : std::vector(found->second))
        if (trigger)
            trigger();
}

} // namespace brigade
