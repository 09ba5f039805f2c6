/*
 * Checks what guides a player through the kitchen: an arrow with its bubble, joystick tips, a
 * dashed line and a floor marker. The battle tests play simulated time, then look objects up by
 * name in the scene or collect the tip events as one string. Delays count played time, so the time
 * played between two calls decides what may be expected. The curve, the dash mesh and the marker
 * are tested on plain points.
 */
#include "battle/entities/player/Player.h"
#include "battle/kitchen/Station.h"
#include "events/EventToView.h"
#include "events/EventViewToView.h"
#include "platform/render/MeshRenderer.h"
#include "platform/scene/SceneManager.h"
#include "support/battle/LoggedBattle.h"
#include "view/flow/MonoMoveableManager.h"
#include "view/guide/HighlightArrowFactory.h"
#include "view/guide/HighlightPosGo.h"
#include "view/guide/Parabola.h"
#include "view/guide/TutorialLine.h"

#include <gtest/gtest.h>

namespace brigade
{
namespace
{

TEST(GuideArrow, FollowsItsTargetAndItsDelaysEndWithIt)
{
    constexpr int Picture = 30004002;
    LoggedBattle battle;
    HighlightArrow arrow;
    arrow.SetTarget(battle.Chef(1).GetGuid(), Picture, true);
    arrow.SetOffset({0, 0.6f, 0});
    arrow.EnableUpdate();
    const Transform& bubble = SceneManager::Find("GuideBubble")->GetTransform();
    EXPECT_EQ(bubble.Find(HighlightArrow::GuideBubbleAttachPoint)->ChildCount(), 1);
    battle.Chef(1).SetPosition({5, 0, 4});
    battle.Play(20);
    // The offset supplies 0.6 of the height of 2.4; the other 1.8 is added on top of the chef's
    // position, whose height is 0.
    EXPECT_LT(Length(bubble.Position() - Vector3{5, 2.4f, 4}), 0.01f);

    arrow.SetShowTime(1, 2);
    battle.Play(Seconds(1.5));
    EXPECT_TRUE(bubble.Object().ActiveSelf());
    EXPECT_FALSE(SceneManager::Find("GuideLine"));

    // The first use's line would be due in a second and a half.
    arrow.Destroy();
    EXPECT_EQ(bubble.Find(HighlightArrow::GuideBubbleAttachPoint)->ChildCount(), 0);
    arrow.SetTarget(battle.Chef(1).GetGuid(), 0, true);
    // The line is due 1 + 2 = 3 seconds after this call, so it is absent at 2 and present at 3.1.
    // A delay that outlived Destroy would have drawn it at 1.5, before the first check.
    arrow.SetShowTime(1, 2);
    battle.Play(Seconds(2));
    EXPECT_TRUE(SceneManager::Find("GuideArrow"));
    EXPECT_FALSE(SceneManager::Find("GuideLine"));
    battle.Play(Seconds(1.1));
    EXPECT_TRUE(SceneManager::Find("GuideLine"));
    EXPECT_EQ(battle.Errors(), "");
}

TEST(GuideArrow, ShowsItsTipWhileTheWatchedChefFacesTheTarget)
{
    struct Tips
    {
        void OnShow(std::string_view place, std::string_view text) { seen.append(place).append(text); }
        void OnHide() { seen += "-"; }
        std::string seen;
    } tips;
    LoggedBattle battle;
    // Both listeners hold a pointer to tips, which is declared before them and so is destroyed
    // after them.
    const auto shows =
        EventManager.Subscribe(EventViewToView::EVT_SHOW_TUTORIAL_JOYSTICK_TIPS, Listen<&Tips::OnShow>(&tips));
    const auto hides =
        EventManager.Subscribe(EventViewToView::EVT_HIDE_TUTORIAL_JOYSTICK_TIPS, Listen<&Tips::OnHide>(&tips));
    const int target = LocalBattle::StationOf("K1").GetGuid();
    const auto arrow = HighlightArrowFactory::CreateInstance(target, 0, "A", "chop", false);

    // Seat 1 is not the watched chef, and looking at nothing hides no tip before one is up. Facing
    // the target twice shows the tip twice, while the two looks elsewhere hide it once.
    for (const auto& [seat, station] :
         {std::pair{1, target}, {0, 0}, {0, target}, {0, target}, {0, target + 1}, {0, 0}})
        EventManager.DispatchEvent(EventToView::EVT_PLAYER_HIGH_LIGHT_OBJ, battle.Chef(seat).GetGuid(), station);
    EXPECT_EQ(tips.seen, "AchopAchop-");

    // The same with a chef who turns; an arrow that comes late asks, and one that goes takes its tip along.
    battle.Play(Seconds(4));
    tips.seen.clear();
    // The chef stands on the +X side of K1, so 270 degrees faces the station and 90 turns away
    // from it.
    const auto turn = [&](FP degrees)
    {
        battle.Chef().SetPosition(LocalBattle::StationOf("K1").Position() + FPVector(1, 0, 0));
        battle.Chef().SetPlayerDegree(degrees);
        battle.Play(Seconds(1));
    };
    turn(270);
    EXPECT_EQ(tips.seen, "Achop");
    turn(90);
    EXPECT_EQ(tips.seen, "Achop-");
    turn(270);
    EXPECT_EQ(tips.seen, "Achop-Achop");
    auto second = HighlightArrowFactory::CreateInstance(target, 0, "B", "chop", false);
    EXPECT_EQ(tips.seen, "Achop-AchopBchop");
    HighlightArrowFactory::ReleaseInstance(second);
    EXPECT_EQ(tips.seen, "Achop-AchopBchop-");
}

TEST(GuideArrow, TheLineBendsAndSpacesItsDashesEvenly)
{
    const Vector3 middle = Parabola::ParabolaAlgorithm({}, {2, 0, 2}, 1, 0.033f).SamplePosition(0.5f);
    // The straight line would pass through (1, 0, 1) halfway, so the bend shifts this point by
    // 0.264 along x and leaves it on the floor.
    EXPECT_LT(Length(middle - Vector3{1.264f, 0, 1}), 1e-5f);

    LoggedBattle battle;
    SceneObject& object = SceneObject::Create("Line");
    MeshRenderer& renderer = SceneObject::Create("Dashes", &object.GetTransform()).AddComponent<MeshRenderer>();
    auto& line = object.AddComponent<TutorialLine>();
    // A target absurdly far away must not make the number of dashes grow with the distance.
    line.Draw({}, {0, 0, 1e9f});
    EXPECT_LT(renderer.SharedMesh()->Vertices().size(), 10'000u);
    line.Draw({}, {0, 0, 2.8f});
    const auto& vertices = renderer.SharedMesh()->Vertices();
    // Six dashes of six vertices, the first at 0.25 and the last at 2.75, just short of 2.8. The
    // count also shows that the second Draw replaces the first one's mesh.
    ASSERT_EQ(vertices.size(), 36u);
    for (size_t dash = 0; dash < 6; ++dash)
        EXPECT_NEAR(vertices[6 * dash].position.z, 0.5 * static_cast<double>(dash) + 0.25, 1e-4);

    const HighlightPosGo marker({1, 0, 1});
    // The distance is 0.70 here and 0.71 below, so the limit lies between them; the height of 9
    // does not count.
    EXPECT_TRUE(marker.IsNear({FP::Ratio(170, 100), 9, 1}));
    EXPECT_FALSE(marker.IsNear({FP::Ratio(171, 100), 0, 1}));
}

} // namespace
} // namespace brigade
