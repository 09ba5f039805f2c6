/*
 * Checks where the battle camera stands and which mode it is in after following, dragging,
 * pinching, gliding and shaking. Tests of following use a battle with a movable marker and chosen
 * settings, and step frames and the camera together through Follow. Tests of watching start an
 * observer's battle and call the camera directly or post touches through Input. What is in the
 * picture is judged by projecting world points, so the expectations do not depend on the camera's
 * exact angle.
 */
#include "platform/render/Camera.h"
#include "battle/entities/MoveableManager.h"
#include "battle/entities/player/Player.h"
#include "battle/kitchen/Station.h"
#include "battle/map/LatticeManager.h"
#include "events/EventViewToView.h"
#include "framework/ports/StoredSettings.h"
#include "platform/FrameLoop.h"
#include "platform/input/Input.h"
#include "support/Plugged.h"
#include "support/battle/LoggedBattle.h"
#include "view/camera/CameraControl.h"
#include "view/camera/CameraShake.h"
#include "view/characters/MonoPlayer.h"
#include "view/flow/MonoMoveableManager.h"

#include <gtest/gtest.h>

namespace brigade
{
namespace
{

// Answers for the stored settings while it exists. Whatever is asked for besides the camera angle
// gets the edge switch, as 0 or 1.
struct CameraChoice : Plugged<StoredSettings>
{
    CameraChoice(int cameraAngle, bool withEdges) : angle(cameraAngle), edges(withEdges) {}
    int Setting(SettingItem item) override { return item == SettingItem::CameraAngle ? angle : edges; }

    int angle;
    bool edges;
};

/// A battle whose camera follows a marker, with the player's settings.
struct FilmedBattle : LoggedBattle
{
    // The base builds the battle before the members look up its camera. InitCamera comes after the
    // settings are in place, and the one update at the end brings the camera to the marker, which
    // is where the tests start from.
    FilmedBattle(int angle, bool edges, const RoomSetup& setup = {}, TablesOf whose = TablesOf::Tests)
        : LoggedBattle(setup, whose), settings(angle, edges)
    {
        marker.SetPosition({9, 0, 3});
        camera.InitCamera(&marker);
        camera.SetMode(CameraMode::FollowPlayer);
        Follow(1);
    }

    // One round is a tenth of a second of frame time and then one camera update, so a count of 5
    // stands for half a second.
    void Follow(int frames)
    {
        for (int frame = 0; frame < frames; ++frame)
        {
            FrameLoop::Run(0.1);
            camera.SelfUpdate();
        }
    }

    Vector3 Eye() const { return camera.GetTransform().Position(); }

    /// From -1 to 1 across a picture of 16:9.
    Vector2 Seen(Vector3 point) const
    {
        // In the camera's own space z is the depth, and half the picture's height at that depth
        // scales both axes. A point at local x = halfHeight * Aspect therefore gives 1, the right
        // border.
        const Vector3 local = camera.GetTransform().InverseTransformPoint(point);
        const float halfHeight = Camera::Main()->HalfSize(local.z).y;
        return {local.x / halfHeight / CameraControl::Aspect, local.y / halfHeight};
    }

    CameraChoice settings;
    CameraControl& camera = *CameraControl::Instance();
    Transform& marker = SceneObject::Create("Marker").GetTransform();
};

TEST(BattleCamera, ShowsEveryStationOfEveryStageBelowTheOrderBar)
{
    for (const int stage : Stages::All)
    {
        FilmedBattle battle(0, true, {.stage = stage}, TablesOf::Sample);
        // The two corners pull the camera to opposite ends of its range, and thirty updates let it
        // settle there. A station has to be visible from both.
        for (const Vector3 corner : {Vector3{0, 0, 0}, {20, 0, 9}})
        {
            battle.marker.SetPosition(corner);
            battle.Follow(30);
            for (const Station* const station : MoveableManager::Instance()->GetAllStation())
            {
                // Measured one unit above the station's position. The upper limit of 0.6 is
                // tighter than the others because the order bar covers the top of the picture.
                const Vector2 seen = battle.Seen(station->Position().GetVector() + Vector3{0, 1, 0});
                ASSERT_TRUE(std::abs(seen.x) < 0.97f && seen.y > -0.85f && seen.y < 0.6f)
                    << "map_camera " << stage << " shows station " << station->Key() << " at " << seen.x << " "
                    << seen.y;
            }
        }
    }
}

TEST(BattleCamera, WithoutEdgesItKeepsItsTargetInTheMiddleAndSnapsBackAfterADrag)
{
    for (const int angle : {0, 1, 2})
    {
        FilmedBattle battle(angle, false);
        battle.marker.SetPosition({-30, 0, 12});
        battle.Follow(1);
        // The camera aims 1.5 above the marker's position, so that point, not the marker itself,
        // is in the middle.
        const Vector2 seen = battle.Seen({-30, 1.5f, 12});
        EXPECT_NEAR(std::hypot(seen.x, seen.y), 0, 1e-4);

        battle.camera.StartDrag();
        // Far more than the kitchen's width: the drag is cut off near x 19 instead of running on
        // to 470. EndDrag then goes back to the marker at once, without another update.
        battle.camera.Drag(-500, 0);
        battle.Follow(1);
        EXPECT_NEAR(battle.Eye().x, 19, 1);
        battle.camera.EndDrag();
        EXPECT_NEAR(battle.Eye().x, -30, 1e-4);
    }
}

TEST(BattleCamera, SlowsDownTowardsAnEdgeAndCatchesUpAfterIt)
{
    FilmedBattle battle(1, true);
    EXPECT_EQ(battle.camera.Mode(), CameraMode::FollowPlayer);

    battle.marker.SetPosition({30, 0, 3});
    battle.Follow(1);
    // The marker went to x 30, but the edge holds the camera back before 12. This resting place is
    // the reference for the steps below.
    const float edge = battle.Eye().x;
    EXPECT_LT(edge, 12);
    EXPECT_EQ(battle.camera.Mode(), CameraMode::Damping);

    battle.marker.SetPosition({9, 0, 3});
    battle.Follow(1);
    // Returning from the edge moves 0.35 in a tenth of a second. Heading outwards again then
    // covers just 0.1, which leaves 0.25 between the camera and the edge.
    EXPECT_NEAR(battle.Eye().x, edge - 3.5f / 10, 0.005);
    battle.marker.SetPosition({30, 0, 3});
    battle.Follow(1);
    EXPECT_NEAR(battle.Eye().x, edge - 2.5f / 10, 0.005);

    battle.marker.SetPosition({9, 0, 3});
    // Ends the slow zone at the edge. The camera does not jump to the marker but passes through
    // DampingToFollow, and within eight more updates it follows normally.
    battle.camera.ClearEdgeBuffer();
    battle.Follow(1);
    EXPECT_EQ(battle.camera.Mode(), CameraMode::DampingToFollow);
    battle.Follow(8);
    EXPECT_EQ(battle.camera.Mode(), CameraMode::FollowPlayer);
}

TEST(BattleCamera, AGlideTakesHalfASecondUnlessSomethingElseTakesOver)
{
    FilmedBattle battle(0, false);
    battle.marker.SetPosition({19, 0, 3});
    battle.camera.AttachLerp(&battle.marker);
    battle.Follow(2);
    // After two updates 6 of the 10 units from x 9 to 19 are covered. Four more take it past half
    // a second, so the glide is over and following resumes.
    EXPECT_NEAR(battle.Eye().x, 15, 1e-3);
    battle.Follow(4);
    EXPECT_NEAR(battle.Eye().x, 19, 1e-3);
    EXPECT_EQ(battle.camera.Mode(), CameraMode::FollowPlayer);

    battle.marker.SetPosition({9, 0, 3});
    // Two glides are started in a row and then a mode is set. Neither may go on moving the camera,
    // so ten updates later the eye is exactly where it was.
    battle.camera.AttachLerp(&battle.marker);
    battle.camera.AttachLerp(&battle.marker);
    battle.camera.SetMode(CameraMode::CameraCloseUp);
    const Vector3 eye = battle.Eye();
    battle.Follow(10);
    EXPECT_EQ(battle.Eye(), eye);
    EXPECT_EQ(battle.camera.Mode(), CameraMode::CameraCloseUp);
}

TEST(BattleCamera, ItsYawTurnsTheStickAndTheDrag)
{
    const CapturedLog log;
    SampleGame game;
    // The row has to be changed before the battle is built, since that is when the camera gets its
    // yaw.
    game.Tables().Set("map_camera", "id_key: 1001 teama_roty: 90");
    ShownBattle battle(game, {});
    CameraControl& camera = *CameraControl::Instance();
    // With a yaw of 90 degrees, forward on the stick is +x in the world, and the inverse turns +x
    // back into forward. The drag below obeys the same turn: -1 on its second axis moves the
    // camera by +1 in x.
    EXPECT_NEAR(camera.CalcuCameraSpaceVector({0, 0, 1}).x, 1, 1e-4);
    EXPECT_NEAR(camera.InvertCameraSpaceVector({1, 0, 0}).z, 1, 1e-4);

    camera.AttachNoLerp(MonoMoveableManager::Instance()->GetSelfPlayer());
    const Vector3 eye = camera.GetTransform().Position();
    camera.StartDrag();
    camera.Drag(0, -1);
    EXPECT_NEAR(Length(camera.GetTransform().Position() - eye - Vector3{1, 0, 0}), 0, 1e-3);
}

TEST(BattleCamera, InGodViewItStaysFreeAndAPinchStaysInRange)
{
    LoggedBattle battle({.mode = LockStepMode::Observer});
    CameraControl& camera = *CameraControl::Instance();
    ASSERT_TRUE(MonoMoveableManager::Instance()->CheckGodView());
    camera.StartDrag();
    camera.EndDrag();
    // Neither the end of a drag nor the end of the game may take the free view away and make the
    // camera follow somebody.
    EventManager.DispatchEvent(EventViewToView::EVT_END_GAME);
    EXPECT_EQ(camera.Mode(), CameraMode::Draging);

    // The heights do not add up, or the result would be 101 below the start. The 1 and the
    // out-of-range -100 leave no trace after the -2.
    for (const float pinch : {1.0f, -100.0f, -2.0f})
        camera.SetCameraHeight(pinch);
    EXPECT_EQ(camera.GetTransform().Position().y, camera.StartPosition.y - 2);
}

/// The point at the height of a chef's chest that is in the middle of the picture.
Vector3 MiddleOfPicture()
{
    const Transform& eye = CameraControl::Instance()->GetTransform();
    // Follows the line of sight down to height 1.5. With the eye at y 10.5 and a forward y of -0.6
    // the factor is (1.5 - 10.5) / -0.6 = 15. The camera must not look level, as that would divide
    // by zero.
    return eye.Position() + eye.Forward() * ((1.5f - eye.Position().y) / eye.Forward().y);
}

TEST(BattleCamera, WhoeverWatchesAWholeKitchenMovesThePictureAndBringsAnyPartCloser)
{
    for (const int stage : Stages::All)
    {
        SCOPED_TRACE(stage);
        LoggedBattle battle({.stage = stage, .mode = LockStepMode::Observer});
        CameraControl& camera = *CameraControl::Instance();
        const Vector3 start = MiddleOfPicture();
        const float lastColumn = LatticeManager::Instance()->InitMaxPos().x;
        // At the starting height the picture may move 4 units to the right, or less where the last
        // column comes first.
        const float distance = std::min(4.0f, lastColumn - start.x);
        camera.Drag(-100, 0);
        EXPECT_NEAR(MiddleOfPicture().x, start.x + distance, 1e-3);
        camera.Drag(distance, 0);
        // Zooming in runs along the line of sight, so the point in the middle stays the same.
        camera.SetCameraHeight(-14);
        EXPECT_LT(Length(MiddleOfPicture() - start), 1e-3);

        for (const Station* const station : MoveableManager::Instance()->GetAllStation())
        {
            const Vector3 place = station->Position().GetVector();
            const Vector3 way = place - MiddleOfPicture();
            // The picture moves against the drag, hence the minus signs. Close up, the range is
            // wide enough to centre each station in turn.
            camera.Drag(-way.x, -way.z);
            ASSERT_NEAR(MiddleOfPicture().x, place.x, 1e-3);
            ASSERT_NEAR(MiddleOfPicture().z, place.z, 1e-3);
        }
        // Zooming out narrows the range again and pulls the picture back from the last station
        // visited.
        camera.SetCameraHeight(14);
        EXPECT_LE(std::abs(MiddleOfPicture().x - start.x), 4.001);
    }
}

TEST(BattleCamera, WhatIsFollowedAfterAZoomIsInThePicture)
{
    LoggedBattle battle({.mode = LockStepMode::Observer});
    MonoMoveableManager& views = *MonoMoveableManager::Instance();
    CameraControl& camera = *CameraControl::Instance();
    for (const float pinch : {-14.9f, 14.8f})
    {
        // The height is changed in the free view, and leaving that view is what lets the camera
        // follow a station afterwards. One zoom is close to the kitchen, the other far from it.
        views.ChangeGodView(true);
        camera.SetCameraHeight(pinch);
        views.ChangeGodView(false);
        for (const Station* const station : MoveableManager::Instance()->GetAllStation())
        {
            camera.AttachNoLerp(views.Find(station->GetGuid()));
            const Vector3 seen = Camera::Main()->WorldToScreenPoint(station->Position().GetVector());
            const Vector2 picture = Camera::Main()->PixelSize();
            ASSERT_TRUE(seen.x > 0 && seen.x < picture.x && seen.y > 0 && seen.y < picture.y)
                << pinch << ": " << seen.x << " " << seen.y;
        }
    }
}

void Touch(InputEvent::Kind kind, Vector2 position, int finger = 0)
{
    // The frame that follows delivers the event, so a test can look at the camera straight after
    // the call.
    Input::Post({.kind = kind, .position = position, .pointerId = finger});
    FrameLoop::Run(0.1);
}

TEST(BattleCamera, OnlyAWatchersFingersMoveIt)
{
    using enum InputEvent::Kind;
    struct Role
    {
        LockStepMode mode;
        bool isOut;
        bool watches;
    };
    for (const auto& [mode, isOut, watches] : {Role{LockStepMode::Observer, false, true},
                                               {LockStepMode::Replay, false, true},
                                               {LockStepMode::Local, true, true},
                                               {LockStepMode::Local, false, false}})
    {
        FilmedBattle battle(1, false, {.mode = mode});
        // Starts each role from a following camera, so that a drag has something to return to when
        // the finger is lifted.
        MonoMoveableManager::Instance()->ChangeGodView(false);
        MonoMoveableManager::Instance()->GetSelfPlayer()->LiveRaceSelfGameOver = isOut;
        const Vector3 eye = battle.Eye();
        Touch(PointerDown, {500, 300});
        Touch(PointerMove, {400, 300});
        // The bool counts as 0 or 1: a finger moving 100 pixels left shifts a watcher's camera one
        // unit right, and an active player's not at all.
        EXPECT_NEAR(battle.Eye().x, eye.x + watches, 1e-3) << int(mode) << isOut;
        Touch(PointerUp, {400, 300});
        EXPECT_EQ(battle.Eye(), eye) << "it returns to whom it follows";
    }

    LoggedBattle battle({.mode = LockStepMode::Observer});
    CameraControl& camera = *CameraControl::Instance();
    const auto height = [&] { return camera.GetTransform().Position().y; };
    Touch(PointerDown, {500, 300});
    Touch(PointerDown, {600, 300}, 1);
    Touch(PointerMove, {900, 300}, 1);
    // The fingers go from 100 to 400 pixels apart, and the 300 gained lower the camera by 3. With
    // CameraPinch off, the further spread to 500 changes nothing.
    EXPECT_NEAR(height(), camera.StartPosition.y - 3, 1e-3) << "fingers that part bring the kitchen closer";
    camera.CameraPinch = false;
    Touch(PointerMove, {1000, 300}, 1);
    EXPECT_NEAR(height(), camera.StartPosition.y - 3, 1e-3);
    Touch(PointerUp, {1000, 300}, 1);
    Touch(PointerUp, {500, 300});
}

TEST(BattleCamera, AShakeEndsWhereTheFirstOneBeganAndGivesTheModeBack)
{
    FilmedBattle battle(0, false);
    // Without a mode that follows, any movement of the eye comes from the shake alone.
    battle.camera.SetMode(CameraMode::None);
    const Vector3 eye = battle.Eye();
    auto& shake = battle.camera.Object().AddComponent<CameraShake>();
    shake.m_testShake = true;
    shake._cameraMode = CameraMode::Draging;
    battle.Follow(1);
    const Vector3 offset = battle.Eye() - eye;
    EXPECT_TRUE(offset != Vector3() && std::abs(offset.x) <= 0.301f && std::abs(offset.y) <= 0.301f);

    // Starts while the first shake still has the camera displaced. The end position must be the
    // eye from before both shakes, not the displaced one. After 0.7 of the 0.75 seconds the mode
    // is still None; the next update ends the shake and sets _cameraMode.
    shake.shake(0.75f, 200, 0, 1);
    battle.Follow(7);
    EXPECT_EQ(battle.camera.Mode(), CameraMode::None);
    battle.Follow(1);
    EXPECT_EQ(battle.camera.Mode(), CameraMode::Draging);
    EXPECT_EQ(battle.Eye(), eye);
}

} // namespace
} // namespace brigade
