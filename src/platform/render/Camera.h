#pragma once

#include "platform/render/RenderTexture.h"
#include "platform/render/Shader.h"
#include "platform/scene/Fields.h"
#include "platform/scene/Instances.h"
#include "platform/scene/Ray.h"
#include "platform/scene/Transform.h"

#include <memory>

namespace brigade
{

/// What a camera clears before it draws.
enum class CameraClearFlags
{
    Color, ///< everything, to its background colour
    Depth  ///< only the depth: it draws over what is there
};

/// Everything about a camera but its place.
struct CameraSettings
{
    float fieldOfView = 60; ///< from bottom to top, in degrees
    /// On a picture with less width per height than this, it sees more above and below instead of less at the sides.
    float narrowestAspect = 0;
    bool isOrthographic = false;
    float orthographicSize = 5; ///< half the height of what it sees, when it is orthographic
    float nearClipPlane = 0.3f;
    float farClipPlane = 200;
    int cullingMask = -1; ///< a bit for each layer that it sees
    float depth = 0;      ///< cameras draw from the lowest to the highest
    CameraClearFlags clearFlags = CameraClearFlags::Color;
    Color backgroundColor{0, 0, 0, 0};
    float vignette = 0; ///< by how much the corners of the screen are darkened, from 0 to 1

    /// Where it draws; null for the screen.
    std::shared_ptr<RenderTexture> targetTexture;
};

/// Looks at the scene along its +Z. Screen points are in pixels from the lower left corner; their z is the distance in
/// front of the camera.
class Camera : public Component, public CameraSettings, public Instances<Camera>
{
public:
    bool isMain = false; ///< whether it shows the scene, not the UI

    Camera() : Instances(this) {}

    /// The scene's main camera; null when none is active.
    static Camera* Main();

    /// The size of its target, or of the screen.
    Vector2 PixelSize() const;

    /// Half the width and height of what it sees at that distance.
    Vector2 HalfSize(float distance) const;

    Vector3 WorldToScreenPoint(Vector3 point) const;
    Vector3 ScreenToWorldPoint(Vector3 point) const;

    /// From 0 to 1 across the picture.
    Vector3 ScreenToViewportPoint(Vector3 point) const;

    /// The ray through a screen point, from the near plane on.
    Ray ScreenPointToRay(Vector3 point) const;

    /// Takes the settings and the place of another camera.
    void CopyFrom(const Camera& other);

    /// Draws into its target texture now, enabled or not, with the surface of that shader in place of every other.
    void RenderWithShader(const Shader& shader) const;

protected:
    void Describe(Fields& fields) override;
};

} // namespace brigade
