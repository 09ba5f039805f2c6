#include "platform/render/Camera.h"

#include "platform/device/Device.h"
#include "platform/scene/SceneManager.h"
#include "platform/scene/VectorMath.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace brigade
{
namespace
{

/// Without a screen, that of a usual phone.
Vector2 ScreenSize()
{
    const Device& device = Device::Current();
    if (device.screenWidth <= 0 || device.screenHeight <= 0)
        return {1920, 1080};
    return {static_cast<float>(device.screenWidth), static_cast<float>(device.screenHeight)};
}

} // namespace

Camera* Camera::Main()
{
    return SceneManager::FindComponent<Camera>([](const Camera& camera)
                                               { return camera.isMain && camera.IsActiveAndEnabled(); });
}

Vector2 Camera::HalfSize(float distance) const
{
    const Vector2 screen = ScreenSize();
    const float halfAngle = fieldOfView / 2 * std::numbers::pi_v<float> / 180;
    const float halfHeight = isOrthographic ? orthographicSize : std::tan(halfAngle) * distance;
    return {halfHeight * screen.x / screen.y, halfHeight};
}

Vector3 Camera::WorldToScreenPoint(Vector3 point) const
{
    const Vector3 seen = Inverse(GetTransform().Rotation()) * (point - GetTransform().Position());
    const Vector2 screen = ScreenSize();
    const Vector2 half = HalfSize(seen.z);
    // A point in the plane of the camera itself is nowhere on the screen.
    if (half.y == 0)
        return {0, 0, 0};
    return {(seen.x / half.x + 1) / 2 * screen.x, (seen.y / half.y + 1) / 2 * screen.y, seen.z};
}

Vector3 Camera::ScreenToWorldPoint(Vector3 point) const
{
    const Vector2 screen = ScreenSize();
    const Vector2 half = HalfSize(point.z);
    const Vector3 seen{(point.x / screen.x * 2 - 1) * half.x, (point.y / screen.y * 2 - 1) * half.y, point.z};
    return GetTransform().Position() + GetTransform().Rotation() * seen;
}

void Camera::Describe(Fields& fields)
{
    fields("isMain", isMain);
    fields("fieldOfView", fieldOfView);
    fields("isOrthographic", isOrthographic);
    fields("orthographicSize", orthographicSize);
}

} // namespace brigade
