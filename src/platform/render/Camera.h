#pragma once

#include "platform/scene/Fields.h"
#include "platform/scene/Transform.h"

namespace brigade
{

/// Looks at the scene along its +Z. Screen points are in pixels from the lower left corner; their z is the distance in
/// front of the camera.
class Camera : public Component
{
public:
    bool isMain = false;    ///< whether it shows the scene, not the UI
    float fieldOfView = 60; ///< from bottom to top, in degrees
    bool isOrthographic = false;
    float orthographicSize = 5; ///< half the height of what it sees, when it is orthographic

    /// The scene's main camera; null when none is active.
    static Camera* Main();

    Vector3 WorldToScreenPoint(Vector3 point) const;
    Vector3 ScreenToWorldPoint(Vector3 point) const;

protected:
    void Describe(Fields& fields) override;

private:
    /// Half the width and height of what it sees at that distance.
    Vector2 HalfSize(float distance) const;
};

} // namespace brigade
