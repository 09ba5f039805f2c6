/*
 * Turns touches or the mouse into moves of the rig and changes of the camera's field of view, once
 * a frame in LateUpdate. Both kinds of input go through PanCamera and ZoomCamera, which end in
 * SetPosition, where the rig is held within bounds that shrink as the view widens. The last
 * pointer position and pinch distance carry over between frames, so each step is a difference from
 * the one before.
 */
#include "frontend/restaurant/CameraMoveHandler.h"

#include "frontend/helpers/Utils.h"
#include "frontend/ui/LuaUtils.h"
#include "platform/input/Input.h"
#include "platform/scene/Fields.h"
#include "platform/scene/Transform.h"
#include "platform/scene/VectorMath.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace brigade
{

void CameraMoveHandler::Describe(Fields& fields)
{
    fields("PanSpeed", PanSpeed);
    fields("ZoomSpeedTouch", ZoomSpeedTouch);
    fields("ZoomSpeedMouse", ZoomSpeedMouse);
    fields("BoundsX", BoundsX);
    fields("BoundsZ", BoundsZ);
    fields("ZoomBounds", ZoomBounds);
    fields("AblePanMove", AblePanMove);
    fields("AbleZoom", AbleZoom);
}

void CameraMoveHandler::Start()
{
    mMainCamera = Camera::Main();
    mCentre = {(BoundsX.at(0) + BoundsX.at(1)) / 2, (BoundsZ.at(0) + BoundsZ.at(1)) / 2};
}

void CameraMoveHandler::SetCameraCapacity(int ableMove, int ableZoom)
{
    AblePanMove = ableMove == 1;
    AbleZoom = ableZoom == 1;
}

void CameraMoveHandler::SetPosition(Vector3 pos)
{
    // The restaurant's script may start first.
    if (!mMainCamera)
        Start();
    if (!mMainCamera)
        return;
    // The restaurant lies at negative x and positive z, so the reach along x comes out negative.
    const float share = ZoomBounds.at(0) / mMainCamera->fieldOfView;
    // With the default bounds and a field of view of 10, share is 0.5 and reachX is 0.5 * (36 -
    // 56) / 2 = -5, so x stays between -51 and -41.
    const float reachX = share * (std::abs(BoundsX.at(1)) - std::abs(BoundsX.at(0))) / 2;
    const float reachZ = share * (std::abs(BoundsZ.at(1)) - std::abs(BoundsZ.at(0))) / 2;
    GetTransform().SetPosition({Utils::Limit(pos.x, mCentre.x + reachX, mCentre.x - reachX), pos.y,
                                Utils::Limit(pos.z, mCentre.y - reachZ, mCentre.y + reachZ)});
}

void CameraMoveHandler::LateUpdate()
{
    if (Input::TouchSupported)
    {
        HandleTouch();
        // This must follow HandleTouch: run first, it would overwrite the old position, and
        // PanCamera would find no difference.
        FollowPanFinger();
        // Wherever the fingers were lifted, a button included.
        if (mIsPanMove && std::ranges::none_of(Input::Touches(), &Touch::IsDown))
            EndPan();
    }
    else
        HandleMouse();
}

/// A drag that goes on after a pinch, or from behind a button, begins where the finger is by then.
void CameraMoveHandler::FollowPanFinger()
{
    for (const Touch& touch : Input::Touches())
        if (touch.fingerId == mPanFingerId)
            mLastPanPosition = touch.position;
}

void CameraMoveHandler::HandleTouch()
{
    const auto touches = Input::Touches();
    if (touches.empty() || !LuaUtils::IsMobilePointer(touches[0].fingerId))
        return;
    const Touch first = touches[0];
    if (touches.size() == 1)
    {
        // A finger that rests is neither Began nor Moved, so it ends the pan too; its next move
        // starts another.
        if (first.phase == TouchPhase::Began)
        {
            mLastPanPosition = first.position;
            mPanFingerId = first.fingerId;
        }
        else if (first.phase != TouchPhase::Moved)
            EndPan();
        else if (first.fingerId == mPanFingerId)
            PanCamera(first.position);
        return;
    }

    const Touch second = touches[1];
    if (!LuaUtils::IsMobilePointer(second.fingerId))
        return;
    const float distance = std::hypot(first.position.x - second.position.x, first.position.y - second.position.y);
    if (first.phase == TouchPhase::Began || second.phase == TouchPhase::Began)
        mLastPinchDistance = distance;
    // Fingers that go from 200 to 250 pixels apart give 50, which at the default speed narrows the
    // view by half a degree.
    if (first.phase == TouchPhase::Moved || second.phase == TouchPhase::Moved)
        ZoomCamera(distance - std::exchange(mLastPinchDistance, distance), ZoomSpeedTouch);
}

void CameraMoveHandler::HandleMouse()
{
    if (Input::GetMouseButtonDown(0) && LuaUtils::IsScenePointer())
    {
        mLastPanPosition = Input::MousePosition();
        mMouseDown = true;
    }
    // Also when the press came within the same frame, or the release while the camera was off.
    if (!Input::GetMouseButton(0) && (mMouseDown || Input::GetMouseButtonUp(0)))
    {
        mMouseDown = false;
        EndPan();
    }
    if (mMouseDown)
        PanCamera(Input::MousePosition());
    ZoomCamera(Input::ScrollWheel(), ZoomSpeedMouse);
}

void CameraMoveHandler::PanCamera(Vector2 pointer)
{
    // Old minus new, so the rig moves against the drag and the scene follows the pointer. The
    // position is stored even while panning is forbidden, which avoids a jump once it is allowed.
    const Vector2 pixels = std::exchange(mLastPanPosition, pointer) - pointer;
    if (!AblePanMove)
        return;
    if (pixels != Vector2() && !std::exchange(mIsPanMove, true))
        PanMoveAction(true);
    if (!mMainCamera)
        return;
    const Vector3 delta = mMainCamera->ScreenToViewportPoint({pixels.x, pixels.y, 0});
    const Vector3 move = GetTransform().Rotation() * Vector3{delta.x * PanSpeed, 0, delta.y * PanSpeed};
    // Only x and z of the turned move are used, so a tilted rig keeps its height.
    SetPosition(GetTransform().Position() + Vector3{move.x, 0, move.z});
}

void CameraMoveHandler::EndPan()
{
    mIsPanMove = false;
    PanMoveAction(false);
}

void CameraMoveHandler::ZoomCamera(float offset, float speed)
{
    if (offset == 0 || !AbleZoom || !mMainCamera)
        return;
    mMainCamera->fieldOfView =
        Utils::Limit(mMainCamera->fieldOfView - offset * speed, ZoomBounds.at(0), ZoomBounds.at(1));
    // The reach depends on the field of view, so zooming out near an edge pulls the rig back
    // inside.
    SetPosition(GetTransform().Position());
}

} // namespace brigade
