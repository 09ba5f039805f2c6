/*
 * Captures what cooks command in one battle and feeds it into another, with the step number as the
 * index that ties both together.
 */
#include "support/battle/Recording.h"

#include "battle/engine/LockStepActionManager.h"
#include "battle/ports/BattleFiles.h"
#include "support/battle/Cook.h"

namespace brigade
{

Recording Recording::OfFirstKitchen(const PB_MapStationData::PB_MapStations& map)
{
    // In this mode the engine hands every step's commands to the frame cache.
    struct : BattleFiles
    {
        void CacheFrame(const BattleFrame& frame) override
        {
            // Fills steps that brought no frame with empty ones, so that index and step agree:
            // with 3 frames held, step 5 first adds 3 and 4. A step that comes again cuts off
            // itself and what followed.
            recording.mFrames.resize(frame.step);
            recording.mFrames.push_back(frame);
        }

        Recording recording;
    } cache;
    const ScopedPlug<BattleFiles> plug(cache);
    LocalBattle battle(map, {.mode = LockStepMode::LocalServerTime});
    auto cooks = Cook::OfFirstKitchen(battle);
    Cook::Play(battle, cooks);
    return cache.recording;
}

BattleFrame Recording::FrameOf(int step) const
{
    BattleFrame frame = step < std::ssize(mFrames) ? mFrames[step] : BattleFrame();
    frame.step = step;
    return frame;
}

void Recording::PlayStep(LocalBattle& battle) const
{
    if (const size_t step = battle.Step(); step < mFrames.size() && mFrames[step].SeatCount() > 0)
        LockStepActionManager::Instance()->AddLockStepAction(mFrames[step]);
    battle.Run();
}

} // namespace brigade
