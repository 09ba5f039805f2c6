#pragma once

#include "battle/types/Team.h"
#include "events/Subscription.h"
#include "framework/scene/ComponentSingleton.h"
#include "platform/scene/Transform.h"

#include <memory>

namespace RES
{
class PB_MapCamera;
}

namespace brigade
{

class Camera;
class MonoMoveable;
class MonoPlayer;

/// Who moves the battle camera.
enum class CameraMode : int
{
    None = 0,
    FollowPlayer = 1,
    Damping = 2,         ///< follows at a limited speed, near the edges
    DampingToFollow = 3, ///< catches up after leaving them
    Draging = 4,
    Animation = 5, ///< the opening move
    LerpMove = 6,  ///< glides to a new target
    CameraCloseUp = 7
};

/// Drives the battle's main camera, on whose object it sits: follows a target from a fixed height and pitch, stays
/// within the stage's edges, and can be dragged. Angles are in degrees.
class CameraControl : public SceneComponentSingleton<CameraControl>
{
public:
    static inline float CamSpeed = 3.5f;       ///< units a second where the slow-down band begins
    static inline float BufferMinCamSpeed = 1; ///< for scripts only
    static inline float MaxCamSpeed = 10;      ///< for catching up when the band is taken away
    static constexpr float Aspect = 16.0f / 9; ///< of the view's footprint on the ground
    static constexpr int MaxEdge = 100;

    Vector3 StartPosition;
    Quaternion StartRotation;
    bool CameraPinch = false; ///< whether a pinch may change the height
    float CameraMinHeight = 0;
    Handle<Camera> CameraComponent;
    float Height = 0;
    float CameraEulerAngleX = 0;
    float MoveDurationTime = 0.5f; ///< seconds of a glide
    Handle<Transform> TargetTransform;
    bool EnableDrag = true;                 ///< for scripts only
    CameraMode LastMode = CameraMode::None; ///< to return to after a drag
    bool CameraConfig = false;              ///< the player's edge option: limits and slow-down band are on

    // Setting up

    /// Reads the settings and the stage's row, and takes the local team's start pose.
    void InitCamera(Transform* target);
    /// Takes height and pitch from the player's choice of angle.
    void InitCameraSettingConfig();
    void InitCameraByTeam(Team team);
    void Clear() override {}

    // Following

    CameraMode Mode() const { return mMode; }
    /// Also ends a running glide.
    void SetMode(CameraMode mode);
    /// The chef last given to AttachNoLerp; null when that was no chef, its view is gone, or AttachLerp came after.
    MonoPlayer* TargetMono() const;
    /// Glides to a target, then follows it.
    void AttachLerp(Transform* target);
    /// Follows a view at once.
    void AttachNoLerp(MonoMoveable* view);
    void Stop();
    /// Where the camera must be to look at its target; where it is, without one.
    Vector3 GetPos() const;
    void SetPos(Vector3 position) { GetTransform().SetPosition(position); }
    void SetHeight(float height);
    void LookAtFocus();
    /// Follows with edges off; runs every frame.
    void LateUpdate() override;
    /// Follows with edges on; runs after the chefs' models have moved.
    void SelfUpdate();
    /// Clamps the goal, and slows each axis by how deep the goal lies in the band.
    void CalcuPosAndSpeed();
    /// Switches damping on at the band, and off after it.
    void CheckCameraEdge();

    // Edges

    /// Derives the view's footprint and the limits anew; for after a change of height, pitch or field of view.
    void InitCameraSceneEdge();
    void CalcuCameraSceneEdge();
    void CalcuCameraPosEdge();
    void InitCameraDragEdge();
    /// Confines an observer to a team's side.
    void ObserverResetCameraEdge(Team team);
    /// Takes the slow-down band away, and brings it back.
    void ClearEdgeBuffer();
    void ResetEdgeBuffer();

    // Gestures

    void StartDrag();
    void Drag(Vector2 offset);
    void Drag(float xx, float yy) { Drag(Vector2{xx, yy}); }
    void EndDrag();
    /// A pinch; only in an observer's god view.
    void SetCameraHeight(float deltaPinch);

    /// Turns a direction on the screen by the camera's yaw into world space, and back.
    Vector3 CalcuCameraSpaceVector(Vector3 direction) const { return mCameraYAxesQuaternion * direction; }
    Vector3 InvertCameraSpaceVector(Vector3 direction) const { return Inverse(mCameraYAxesQuaternion) * direction; }

protected:
    void OnEnable() override;
    void OnDisable() override { mGameEnd.Cancel(); }

private:
    /// A rectangle of the ground plane.
    struct Box
    {
        float minX = 0;
        float maxX = 0;
        float minZ = 0;
        float maxZ = 0;

        static Box Spanning(Vector3 a, Vector3 b);
        Box MovedBy(Vector3 offset) const;
        /// Unlike std::clamp it tolerates bounds in the wrong order, which a table may hold.
        Vector3 Clamp(Vector3 point) const;
    };

    void InitCameraPosition(Vector3 position, Vector3 eulerAngles);
    /// From what the camera looks at to the camera itself, when that is so high.
    Vector3 OffsetAt(float height) const;
    Vector3 EdgeCheck(Vector3 position) const;
    /// The camera positions from which the footprint stays within a rectangle.
    Box PositionsWithin(const Box& ground) const;
    /// The ground that the kitchen covers.
    static Box Kitchen();
    void InitFollowEdge();
    bool IsFollowing() const;
    void CameraMove();
    Routine<> CoAttatchLerp();
    void EndGame();

    static inline float PlayerHeight = 1.5f; ///< above the target, where the line of sight passes

    CameraMode mMode = CameraMode::None;
    int mTargetGuid = 0;
    int mGlide = 0; ///< the routine
    std::shared_ptr<const RES::PB_MapCamera> mMapCameraData;
    Quaternion mCameraYAxesQuaternion;
    Quaternion mCameraQuaternion;
    Vector3 mCameraTargetPos;
    float mCameraVerticalSpeed = CamSpeed;
    float mCameraHorizontalSpeed = CamSpeed;

    Box mEdge;             ///< clamps goals and drags
    Box mFreeGround;       ///< what an observer may bring to the middle of the picture in god view
    Box mSceneEdge;        ///< the ground that the view must not leave
    Box mSceneEdgeBuffer;  ///< the ground outside of which the camera slows down
    Box mCameraPos;        ///< the camera positions for mSceneEdge
    Box mCameraPosBuffer;  ///< and for mSceneEdgeBuffer
    Box mCameraEdge;       ///< the view's footprint
    float mFarGround = 0;  ///< from the camera to the footprint's far edge
    float mNearGround = 0; ///< and to its near edge

    Subscription mGameEnd;
};

} // namespace brigade
