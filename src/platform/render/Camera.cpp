/*
 * Converts between the world, the screen and the picture for a camera, and picks the scene's main
 * one. The conversions in both directions rest on PixelSize and HalfSize, so they agree with each
 * other as long as the target and settings stay the same. Drawing itself is left to Graphics.
 */
#include "platform/render/Camera.h"

#include "platform/device/Device.h"
#include "platform/render/Graphics.h"
#include "platform/scene/VectorMath.h"

#include <cmath>
#include <numbers>

namespace brigade
{

Camera* Camera::Main()
{
    // The lowest InstanceId wins, whatever the order in which All lists the cameras.
    Camera* oldest = nullptr;
    for (Camera* const camera : All())
        if (camera->isMain && camera->IsAlive() && camera->IsActiveAndEnabled() &&
            (!oldest || camera->InstanceId() < oldest->InstanceId()))
            oldest = camera;
    return oldest;
}

Vector2 Camera::PixelSize() const
{
    if (targetTexture)
        return {static_cast<float>(targetTexture->Width()), static_cast<float>(targetTexture->Height())};

    // Without a screen, that of a usual phone.
    const Device& device = Device::Current();
    if (device.screenWidth <= 0 || device.screenHeight <= 0)
        return {1920, 1080};
    return {static_cast<float>(device.screenWidth), static_cast<float>(device.screenHeight)};
}

Vector2 Camera::HalfSize(float distance) const
{
    const Vector2 screen = PixelSize();
    const float halfAngle = fieldOfView / 2 * std::numbers::pi_v<float> / 180;
    const float aspect = screen.x / screen.y;
    const float halfHeight = isOrthographic ? orthographicSize : std::tan(halfAngle) * distance;
    // With a narrowestAspect of 1.5 and a square picture this is 1.5: the half width becomes 1.5
    // times the unwidened half height, just as at an aspect of 1.5. The default of 0 never widens.
    const float widening = aspect < narrowestAspect ? narrowestAspect / aspect : 1;
    return Vector2{halfHeight * aspect, halfHeight} * widening;
}

Vector3 Camera::WorldToScreenPoint(Vector3 point) const
{
    // The point in the camera's own axes. In perspective, a negative z also makes HalfSize
    // negative and mirrors the result, so callers have to check the returned z.
    const Vector3 seen = Inverse(GetTransform().Rotation()) * (point - GetTransform().Position());
    const Vector2 screen = PixelSize();
    const Vector2 half = HalfSize(seen.z);
    // A point in the plane of the camera itself is nowhere on the screen.
    if (half.y == 0)
        return {0, 0, 0};
    return {(seen.x / half.x + 1) / 2 * screen.x, (seen.y / half.y + 1) / 2 * screen.y, seen.z};
}

Vector3 Camera::ScreenToWorldPoint(Vector3 point) const
{
    const Vector3 part = ScreenToViewportPoint(point);
    const Vector2 half = HalfSize(point.z);
    // Reverses WorldToScreenPoint: x = 1440 of 1920 pixels is 0.75 of the picture, and so half of
    // half.x to the right of the centre.
    const Vector3 seen{(part.x * 2 - 1) * half.x, (part.y * 2 - 1) * half.y, point.z};
    return GetTransform().Position() + GetTransform().Rotation() * seen;
}

Vector3 Camera::ScreenToViewportPoint(Vector3 point) const
{
    const Vector2 screen = PixelSize();
    return {point.x / screen.x, point.y / screen.y, point.z};
}

Ray Camera::ScreenPointToRay(Vector3 point) const
{
    const Vector3 nearest = ScreenToWorldPoint({point.x, point.y, nearClipPlane});
    // Taking a point on each plane suits both projections: the rays spread in perspective and are
    // parallel in orthographic. The planes have to differ, or there is no direction.
    return {nearest, Normalized(ScreenToWorldPoint({point.x, point.y, farClipPlane}) - nearest)};
}

void Camera::CopyFrom(const Camera& other)
{
    // Assigns only the settings part, so isMain stays as it was. The target texture is shared, not
    // copied.
    static_cast<CameraSettings&>(*this) = other;
    GetTransform().SetPosition(other.GetTransform().Position());
    GetTransform().SetRotation(other.GetTransform().Rotation());
}

void Camera::RenderWithShader(const Shader& shader) const
{
    if (targetTexture)
        Graphics::Instance().Render(*this, shader);
}

void Camera::Describe(Fields& fields)
{
    fields("isMain", isMain);
    fields("fieldOfView", fieldOfView);
    fields("narrowestAspect", narrowestAspect);
    fields("isOrthographic", isOrthographic);
    fields("orthographicSize", orthographicSize);
    fields("nearClipPlane", nearClipPlane);
    fields("farClipPlane", farClipPlane);
    fields("cullingMask", cullingMask);
    fields("depth", depth);
    fields("clearFlags", clearFlags, {"color", "depth"});
    fields("backgroundColor", backgroundColor);
    fields("vignette", vignette);
    fields("targetTexture", targetTexture);
}

} // namespace brigade
