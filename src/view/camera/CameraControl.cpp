/*
 * Places the battle camera over a target or a dragged point, within the bounds of the stage.
 * InitCamera has to run first: it sets the height, the start pose and the rectangles that the
 * other methods clamp to. The mode then decides what moves the camera: the routine of AttachLerp,
 * the dragging methods, or the follow step, which runs in LateUpdate without CameraConfig and in
 * SelfUpdate with it. The goal comes from GetPos, which sets the camera back from the target along
 * its line of sight.
 */
#include "view/camera/CameraControl.h"

#include "battle/engine/EngineBattle.h"
#include "battle/engine/room/GameRoom.h"
#include "battle/map/LatticeManager.h"
#include "battle/stages/TeamManager.h"
#include "config/DataManager.h"
#include "core/Clock.h"
#include "core/Debugger.h"
#include "events/EventBus.h"
#include "events/EventViewToView.h"
#include "framework/ports/StoredSettings.h"
#include "platform/render/Camera.h"
#include "view/characters/MonoPlayer.h"
#include "view/flow/MonoMoveableManager.h"

#include "battleinfo.pb.h"
#include "keywords.pb.h"
#include "keywords_client.pb.h"

#include <algorithm>
#include <numbers>

namespace brigade
{
namespace
{

constexpr float CameraRadians = std::numbers::pi_v<float> / 180;

float CameraOption(RES::BattleOptionClientType option)
{
    return DataManager::Instance()->GetBattleOptionValue(option).AsFloat();
}

/// A copy, so that it outlives the tables; null for a stage without a row.
std::shared_ptr<const RES::PB_MapCamera> CameraRowOf(int stageId)
{
    const auto* const row = DataManager::Instance()->Get<RES::PB_MapCamera>(stageId);
    return row ? std::make_shared<RES::PB_MapCamera>(*row) : nullptr;
}

bool IsCameraOfObserver()
{
    return EngineBattle::Instance()->GetLockStepMode() == LockStepMode::Observer;
}

bool IsCameraFree()
{
    return IsCameraOfObserver() && MonoMoveableManager::Instance()->CheckGodView();
}

/// Falls from CamSpeed at the inner bound of the band to 1 at the outer; inside the band's bounds it stays as it is.
float SpeedInBand(float speed, float goal, float outerMin, float innerMin, float innerMax, float outerMax)
{
    // With an outer bound of 0, an inner bound of 4 and a goal at 1, the speed is a quarter of
    // CamSpeed, but at least 1. Equal bounds leave no band and would divide by zero.
    const auto towards = [goal](float outer, float inner)
    { return outer == inner ? 1 : std::max(CameraControl::CamSpeed * (outer - goal) / (outer - inner), 1.0f); };
    if (goal < innerMin)
        return towards(outerMin, innerMin);
    return goal > innerMax ? towards(outerMax, innerMax) : speed;
}

} // namespace

CameraControl::Box CameraControl::Box::Spanning(Vector3 a, Vector3 b)
{
    return {std::min(a.x, b.x), std::max(a.x, b.x), std::min(a.z, b.z), std::max(a.z, b.z)};
}

CameraControl::Box CameraControl::Box::MovedBy(Vector3 offset) const
{
    return {minX + offset.x, maxX + offset.x, minZ + offset.z, maxZ + offset.z};
}

Vector3 CameraControl::Box::Clamp(Vector3 point) const
{
    return {point.x < minX ? minX : std::min(point.x, maxX), point.y, point.z > maxZ ? maxZ : std::max(point.z, minZ)};
}

void CameraControl::OnEnable()
{
    mGameEnd = EventManager.Subscribe(EventViewToView::EVT_END_GAME, Listen<&CameraControl::EndGame>(this));
}

void CameraControl::EndGame()
{
    if (!MonoMoveableManager::Instance()->CheckGodView())
        SetMode(CameraMode::FollowPlayer);
}

void CameraControl::InitCamera(Transform* target)
{
    IsInit = true;
    PlayerHeight = CameraOption(RES::BATTLE_OPTION_CLIENT_TYPE_CAMERA_FOLLOW_PLAYER_HEIGHT);
    mMapCameraData = CameraRowOf(GameRoom::Instance()->StageId);
    // CameraConfig is true only when there is a row, which is why the code under it may read
    // mMapCameraData without a check.
    CameraConfig = mMapCameraData && StoredSettings::Instance().Setting(SettingItem::CameraEdge) == 1;
    Height = CameraMinHeight = CameraOption(RES::BATTLE_OPTION_CLIENT_TYPE_CAMERA_HEIGHT);
    const auto* const pinch =
        DataManager::Instance()->Get<RES::PB_BattleOption>(RES::BATTLE_OPTION_TYPE_RAND_BATTLE_SCALE);
    CameraPinch = pinch && pinch->value() == 1;
    CameraComponent = GetComponent<Camera>();
    TargetTransform = target;

    // The order matters: the settings give the pitch that the start pose uses, and the rectangles
    // are computed from the pose. ResetEdgeBuffer also derives camera rectangles, but they count
    // only after InitCameraSceneEdge has found the footprint and computed them again.
    InitCameraSettingConfig();
    InitCameraByTeam(TeamManager::Instance()->SelfTeam());
    if (CameraConfig)
    {
        const RES::PB_MapCamera& row = *mMapCameraData;
        mSceneEdge = {row.scene_edge_min_x(), row.scene_edge_max_x(), row.scene_edge_min_z(), row.scene_edge_max_z()};
        ResetEdgeBuffer();
        InitCameraSceneEdge();
    }
    InitCameraDragEdge();
    SetMode(MonoMoveableManager::Instance()->CheckGodView() ? CameraMode::Draging : CameraMode::Animation);
}

void CameraControl::InitCameraSettingConfig()
{
    // The options of the three angles follow each other in pairs: height, pitch.
    const int angle = StoredSettings::Instance().Setting(SettingItem::CameraAngle);
    // Another value keeps the height that InitCamera has just read and the present pitch. Angle 2
    // reads the options 4 and 5 places after the first.
    if (angle < 0 || angle > 2)
        return;
    const int first = RES::BATTLE_OPTION_CLIENT_TYPE_CAMERA_HEIGHT_CONFIG_0 + 2 * angle;
    Height = CameraOption(static_cast<RES::BattleOptionClientType>(first));
    CameraEulerAngleX = CameraOption(static_cast<RES::BattleOptionClientType>(first + 1));
}

void CameraControl::InitCameraByTeam(Team team)
{
    // Without a row the camera starts where the scene has it.
    if (!mMapCameraData)
        return InitCameraPosition(GetTransform().Position(), {CameraEulerAngleX, 0, 0});

    const RES::PB_MapCamera& row = *mMapCameraData;
    // An observer's pitch comes from the stage, in place of the one from the settings.
    if (IsCameraOfObserver())
        CameraEulerAngleX = row.ob_rotx();
    const auto start = [this](Vector3 position, float yaw) {
        InitCameraPosition(position, {CameraEulerAngleX, yaw, 0});
    };
    switch (team)
    {
    case Team::TeamA:
        return start({row.teama_posx(), row.teama_posy(), row.teama_posz()}, row.teama_roty());
    case Team::TeamB:
        return start({row.teamb_posx(), row.teamb_posy(), row.teamb_posz()}, row.teamb_roty());
    case Team::TeamC:
        return start({row.teamc_posx(), row.teamc_posy(), row.teamc_posz()}, row.teamc_roty());
    case Team::TeamD:
        return start({row.teamd_posx(), row.teamd_posy(), row.teamd_posz()}, row.teamd_roty());
    default:
        Debugger::LogError("Undefined team.");
    }
}

void CameraControl::InitCameraPosition(Vector3 position, Vector3 eulerAngles)
{
    Transform& transform = GetTransform();
    transform.SetPosition(position);
    transform.SetLocalEulerAngles(eulerAngles);
    StartPosition = position;
    // CoAttatchLerp turns the camera back to this rotation.
    StartRotation = mCameraQuaternion = transform.Rotation();
    // Only the yaw is taken, so that a level vector turned by it stays level.
    mCameraYAxesQuaternion = FromEuler({0, transform.EulerAngles().y, 0});
}

// Gives the way from the point looked at, at PlayerHeight, to a camera at this height. For a sight
// of (0, -0.8, 0.6), a height of 10 and a PlayerHeight of 2 it is (0, 8, -6): 8 up and 6 back. A
// level or rising sight never meets that plane and gives zero.
Vector3 CameraControl::OffsetAt(float height) const
{
    const Vector3 sight = GetTransform().Forward();
    return sight.y < 0 ? sight * ((height - PlayerHeight) / sight.y) : Vector3();
}

void CameraControl::SetMode(CameraMode mode)
{
    StopRoutine(std::exchange(mGlide, 0));
    mMode = mode;
}

MonoPlayer* CameraControl::TargetMono() const
{
    return MonoMoveableManager::Instance()->Find<MonoPlayer>(mTargetGuid);
}

void CameraControl::AttachLerp(Transform* target)
{
    mTargetGuid = 0;
    TargetTransform = target;
    // SetMode stops the routine in mGlide, so it has to come before the new one starts.
    SetMode(CameraMode::LerpMove);
    mGlide = StartRoutine(CoAttatchLerp());
}

Routine<> CameraControl::CoAttatchLerp()
{
    const Vector3 start = GetTransform().Position();
    const Quaternion startRotation = GetTransform().Rotation();
    for (float elapsed = 0; elapsed < MoveDurationTime && TargetTransform;)
    {
        elapsed += Clock::DeltaTime();
        const float progress = std::min(elapsed / MoveDurationTime, 1.0f);
        // The goal is taken anew in each frame, so that a target that walks on is still met at the
        // end.
        SetPos(Lerp(start, GetPos(), progress));
        GetTransform().SetRotation(Lerp(startRotation, mCameraQuaternion, progress));
        co_await NextFrame();
    }
    // Set directly, because SetMode would stop the routine that is running here. This also happens
    // when the target vanishes midway.
    mGlide = 0;
    mMode = CameraMode::FollowPlayer;
}

void CameraControl::AttachNoLerp(MonoMoveable* view)
{
    if (!view)
        return;
    mTargetGuid = view->GetBindGUID();
    TargetTransform = view->transform;
    SetPos(GetPos());
    SetMode(CameraMode::FollowPlayer);
}

void CameraControl::Stop()
{
    SetMode(CameraMode::None);
    TargetTransform = nullptr;
}

Vector3 CameraControl::GetPos() const
{
    if (!TargetTransform)
        return GetTransform().Position();
    Vector3 goal = TargetTransform->Position() + OffsetAt(Height);
    // The height is fixed, so a target that rises or sinks does not lift or lower the camera.
    goal.y = Height;
    return CameraConfig ? EdgeCheck(goal) : goal;
}

void CameraControl::SetHeight(float height)
{
    const Vector3 position = GetTransform().Position();
    Height = height;
    SetPos({position.x, height, position.z});
}

void CameraControl::LookAtFocus()
{
    if (mMode == CameraMode::FollowPlayer)
        SetPos(GetPos());
}

void CameraControl::LateUpdate()
{
    if (!CameraConfig && TargetTransform)
        LookAtFocus();
}

bool CameraControl::IsFollowing() const
{
    return mMode == CameraMode::FollowPlayer || mMode == CameraMode::Damping || mMode == CameraMode::DampingToFollow;
}

void CameraControl::SelfUpdate()
{
    if (!CameraConfig || !TargetTransform || !IsFollowing())
        return;

    mCameraTargetPos = GetPos();
    const Vector3 gap = mCameraTargetPos - GetTransform().Position();
    // The gap is squared, so this ends the damping within 0.00001 of the goal, where the change to
    // exact following cannot be seen.
    if (mMode == CameraMode::DampingToFollow && Dot(gap, gap) < 1e-10f)
        mMode = CameraMode::FollowPlayer;

    if (mMode == CameraMode::FollowPlayer)
        SetPos(mCameraTargetPos);
    else
    {
        CalcuPosAndSpeed();
        CameraMove();
    }
    // Checked after the move, so the mode it sets applies from the next update on.
    CheckCameraEdge();
}

void CameraControl::CalcuPosAndSpeed()
{
    // Also called by EndDrag, which needs the clamped goal at once, since SelfUpdate leaves it
    // alone during a drag.
    mCameraTargetPos = mCameraPos.Clamp(GetPos());
    const Box& outer = mCameraPos;
    const Box& inner = mCameraPosBuffer;
    mCameraHorizontalSpeed =
        SpeedInBand(mCameraHorizontalSpeed, mCameraTargetPos.x, outer.minX, inner.minX, inner.maxX, outer.maxX);
    mCameraVerticalSpeed =
        SpeedInBand(mCameraVerticalSpeed, mCameraTargetPos.z, outer.minZ, inner.minZ, inner.maxZ, outer.maxZ);
}

void CameraControl::CameraMove()
{
    const float seconds = Clock::DeltaTime();
    const Vector3 position = GetTransform().Position();
    const float reachX = mCameraHorizontalSpeed * seconds;
    const float reachZ = mCameraVerticalSpeed * seconds;
    // The rectangle holds what can be reached in this frame. At speed 5 and 0.02 seconds it
    // extends 0.1 each way: a goal 1 away brings a move of 0.1, and one 0.04 away is met exactly,
    // without overshooting.
    const Box reach{position.x - reachX, position.x + reachX, position.z - reachZ, position.z + reachZ};
    SetPos(reach.Clamp({mCameraTargetPos.x, position.y, mCameraTargetPos.z}));
}

void CameraControl::CheckCameraEdge()
{
    const Vector3 position = GetTransform().Position();
    const Box& inner = mCameraPosBuffer;
    // Touching the inner rectangle counts as outside. The modes go from FollowPlayer to Damping
    // here, to DampingToFollow once the camera is inside again, and back to FollowPlayer in
    // SelfUpdate when the gap has closed.
    if (position.x <= inner.minX || position.x >= inner.maxX || position.z <= inner.minZ || position.z >= inner.maxZ)
        SetMode(CameraMode::Damping);
    else if (mMode == CameraMode::Damping)
        SetMode(CameraMode::DampingToFollow);
}

void CameraControl::InitCameraSceneEdge()
{
    const float pitch = GetTransform().EulerAngles().x;
    const float half = (CameraComponent ? CameraComponent->fieldOfView : CameraSettings().fieldOfView) / 2;
    // The distances at which the upper and lower edges of the picture meet the ground. For a
    // height of 10, a pitch of 50 and a half angle of 20 they are 10 / tan 30 = 17.3 and 10 * tan
    // 20 = 3.6. The pitch has to exceed the half angle, or the upper edge never meets the ground.
    mFarGround = Height / std::tan((pitch - half) * CameraRadians);
    mNearGround = Height * std::tan((90 - pitch - half) * CameraRadians);
    CalcuCameraSceneEdge();
    CalcuCameraPosEdge();
}

void CameraControl::CalcuCameraSceneEdge()
{
    const Vector3 position = GetTransform().Position();
    // The width follows from the depth of the footprint by the aspect. PositionsWithin uses only
    // the size of this rectangle, not its place.
    const float halfWidth = (mFarGround - mNearGround) * Aspect / 2;
    mCameraEdge =
        Box::Spanning(position + Vector3{-halfWidth, 0, mNearGround}, position + Vector3{halfWidth, 0, mFarGround});
}

void CameraControl::CalcuCameraPosEdge()
{
    mCameraPos = PositionsWithin(mSceneEdge);
    mCameraPosBuffer = PositionsWithin(mSceneEdgeBuffer);
}

CameraControl::Box CameraControl::PositionsWithin(const Box& ground) const
{
    const float width = mCameraEdge.maxX - mCameraEdge.minX;
    const float depth = mCameraEdge.maxZ - mCameraEdge.minZ;
    // Spanning sorts the corners, whichever way round the conversion leaves them.
    const Box seen = Box::Spanning(InvertCameraSpaceVector({ground.minX, 0, ground.minZ}),
                                   InvertCameraSpaceVector({ground.maxX, 0, ground.maxZ}));

    // Shrinks the ground by the footprint. For x from -20 to 20, z from 0 to 40, a width of 10, a
    // depth of 14 and a near distance of 4, the camera may stand at x -15 to 15 and z -4 to 22; at
    // 22 it sees the ground from 26 to 40.
    Box box{seen.minX + width / 2, seen.maxX - width / 2, seen.minZ - mNearGround, seen.maxZ - depth - mNearGround};
    // The middle of a footprint that is larger than the rectangle stays over that of the rectangle.
    if (box.maxX < box.minX)
        box.minX = box.maxX = (box.minX + box.maxX) / 2;
    if (box.maxZ < box.minZ)
        box.minZ = box.maxZ = (box.minZ + box.maxZ) / 2;
    return Box::Spanning(CalcuCameraSpaceVector({box.minX, 0, box.minZ}),
                         CalcuCameraSpaceVector({box.maxX, 0, box.maxZ}));
}

CameraControl::Box CameraControl::Kitchen()
{
    const CellIndex first = LatticeManager::Instance()->InitMinPos();
    const CellIndex last = LatticeManager::Instance()->InitMaxPos();
    return {static_cast<float>(first.x), static_cast<float>(last.x), static_cast<float>(first.z),
            static_cast<float>(last.z)};
}

void CameraControl::InitFollowEdge()
{
    // mEdge bounds the camera itself, so the kitchen is shifted by the offset. The shift depends
    // on Height, which is why SetCameraHeight calls this again.
    mEdge = CameraConfig ? mCameraPos : Kitchen().MovedBy(OffsetAt(Height));
}

void CameraControl::InitCameraDragEdge()
{
    InitFollowEdge();
    // Not shifted, because EdgeCheck compares it with the point looked at.
    mFreeGround = Kitchen();
}

void CameraControl::ObserverResetCameraEdge(Team team)
{
    if (!mMapCameraData)
        return;
    const RES::PB_MapCamera& row = *mMapCameraData;
    mEdge = team == Team::TeamA ? Box{row.ob_ax_min(), row.ob_ax_max(), row.ob_az_min(), row.ob_az_max()}
                                : Box{row.ob_bx_min(), row.ob_bx_max(), row.ob_bz_min(), row.ob_bz_max()};
    // The row bounds the camera at its start height; taking off the offset gives ground bounds
    // that hold at other heights too.
    mFreeGround = mEdge.MovedBy(OffsetAt(StartPosition.y) * -1);
}

Vector3 CameraControl::EdgeCheck(Vector3 position) const
{
    if (!IsCameraFree())
        return mEdge.Clamp(position);

    // The higher the camera, the less it may move, or the picture would show where the landscape ends.
    constexpr float RoomAtStart = 4;
    // With a start height of 20, a camera at 15 may look up to 9 away from the start point on each
    // axis, and one at 20 only 4.
    const float room = RoomAtStart + StartPosition.y - position.y;
    const Vector3 start = StartPosition - OffsetAt(StartPosition.y);
    const Vector3 corner{room, 0, room};
    const Vector3 offset = OffsetAt(position.y);
    // The point looked at is clamped to the free ground and then to the square around the start,
    // so the square wins where they differ. The offset then leads back to the camera.
    return Box::Spanning(start - corner, start + corner).Clamp(mFreeGround.Clamp(position - offset)) + offset;
}

void CameraControl::ClearEdgeBuffer()
{
    if (!IsInit)
        return;
    mSceneEdgeBuffer = {-MaxEdge, MaxEdge, -MaxEdge, MaxEdge};
    CalcuCameraPosEdge();
    // SpeedInBand keeps the speed of a goal inside the inner rectangle, so with the widened buffer
    // this top speed lasts while the camera catches up.
    if (mMode == CameraMode::Damping || mMode == CameraMode::DampingToFollow)
        mCameraHorizontalSpeed = mCameraVerticalSpeed = MaxCamSpeed;
}

void CameraControl::ResetEdgeBuffer()
{
    if (!mMapCameraData)
        return;
    const RES::PB_MapCamera& row = *mMapCameraData;
    mSceneEdgeBuffer = {row.scene_buffer_edge_min_x(), row.scene_buffer_edge_max_x(), row.scene_buffer_edge_min_z(),
                        row.scene_buffer_edge_max_z()};
    CalcuCameraPosEdge();
}

void CameraControl::StartDrag()
{
    if (!IsFollowing())
        return;
    // EndDrag goes back to this mode, so a drag that interrupts the damping does not end it.
    LastMode = mMode;
    SetMode(CameraMode::Draging);
}

void CameraControl::Drag(Vector2 offset)
{
    // The camera moves against the offset, so that the picture moves along with it.
    if (mMode == CameraMode::Draging)
        SetPos(EdgeCheck(GetTransform().Position() - CalcuCameraSpaceVector({offset.x, 0, offset.y})));
}

void CameraControl::EndDrag()
{
    // A free camera stays in the dragging mode, since StartDrag would not let it in again from
    // there.
    if (IsCameraFree() || mMode != CameraMode::Draging)
        return;
    if (CameraConfig)
        CalcuPosAndSpeed();
    SetPos(CameraConfig ? mCameraTargetPos : GetPos());
    SetMode(CameraConfig ? LastMode : CameraMode::FollowPlayer);
}

void CameraControl::SetCameraHeight(float deltaPinch)
{
    const Vector3 position = GetTransform().Position();
    const float height = position.y + deltaPinch;
    // A pinch that would leave the range is ignored, not cut short: with a start height of 20,
    // adding 1 at 19.5 does nothing.
    if (!IsCameraFree() || height < CameraMinHeight || height > StartPosition.y)
        return;

    // Along the line of sight, so that the middle of the picture stays there.
    SetPos(EdgeCheck(position + OffsetAt(height) - OffsetAt(position.y)));
    Height = height;

    // For whoever is followed next.
    if (CameraConfig)
        InitCameraSceneEdge();
    InitFollowEdge();
}

} // namespace brigade
