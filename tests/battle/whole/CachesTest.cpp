/*
 * Runs a battle on each stage in Stages::All, with robots and Cook objects side by side, and holds
 * cached reachability, paths and highlighted targets against fresh results. Ways are checked
 * between steps, targets in the middle of one, through an event. One CacheCheck serves all the
 * battles, so its two counters add up over the stages, and the closing checks make sure that
 * enough was really compared.
 */
#include "battle/ai/decisions/AiManager.h"
#include "battle/ai/navigation/PolyPathFindingManager.h"
#include "battle/entities/MoveableManager.h"
#include "events/EventBus.h"
#include "events/EventToView.h"
#include "support/battle/Cook.h"
#include "support/battle/Kitchen.h"

#include <gtest/gtest.h>

namespace brigade
{

namespace
{

/// Compares what the battle has cached with fresh answers.
class CacheCheck
{
public:
    /// Between steps: who reaches which station, and where the paths from about here end.
    void CheckWays()
    {
        AiManager& robots = *AiManager::Instance();
        const PolyPathFindingManager& finder = *PolyPathFindingManager::Instance();
        for (Player* const chef : MoveableManager::Instance()->GetAllPlayers())
        {
            for (Station* const station : MoveableManager::Instance()->GetAllStation())
            {
                EXPECT_EQ(robots.CheckCanReach(chef, station), robots.ComputeCanReach(*chef, *station))
                    << station->Key();
                const auto path = finder.GetPath(station->GetGuid(), chef->Position().ToXZ());
                // A path that is empty or ends on a link has no end at the station to compare, so
                // it is skipped and not counted.
                if (path.empty() || path.back().isOnLink)
                    continue;
                ++paths;
                EXPECT_EQ(path.back().node, station->Position().ToXZ()) << station->Key();
            }
        }
    }

    int paths = 0;
    int targets = 0;

private:
    /// In the middle of a step, when a chef has acted on the highlighted target.
    void OnAction(int /*guid*/)
    {
        for (Player* const chef : MoveableManager::Instance()->GetAllPlayers())
        {
            Station* const target = chef->GetHighLightTarget();
            targets += target != nullptr;
            EXPECT_EQ(target, chef->GetHighLightTarget(chef->Position(), chef->Angle()));
        }
    }

    // The listener is bound to `this`, so the object has to stay in place for as long as the
    // subscription lives.
    Subscription mActions = EventManager.Subscribe(EventToView::EVT_PLAYER_OPTION, Listen<&CacheCheck::OnAction>(this));
};

TEST(Caches, HoldWhatAFreshAnswerWouldBe)
{
    CacheCheck check;
    for (const int stage : Stages::All)
    {
        SCOPED_TRACE(stage);
        // View events must be on, because OnAction listens for one; without them no target would
        // ever be compared.
        Kitchen kitchen(
            {.stage = stage, .robots = "13", .mode = LockStepMode::Replay, .viewEvents = true, .randomEvents = true});
        std::vector<Cook> cooks;
        // Cooks take the even seats, since robots have 1 and 3. Adding the seat to the stage gives
        // each cook in a battle a different number.
        for (int seat = 0; seat < std::ssize(MoveableManager::Instance()->GetAllPlayers()); seat += 2)
            cooks.emplace_back(kitchen, seat, static_cast<unsigned>(stage + seat));
        while (!kitchen.IsOver())
        {
            Cook::Play(kitchen, cooks, 7);
            check.CheckWays();
        }
    }
    EXPECT_GT(check.paths, 100);
    EXPECT_GT(check.targets, 100);
}

} // namespace

} // namespace brigade
