#pragma once

#include "fixedpoint/FPMatrix4x4.h"
#include "fixedpoint/FPQuaternion.h"

namespace brigade
{

/// Conversions between the simulation's fixed point and the presentation's floats. What comes from a float is not
/// deterministic: no battle may compute with it.
class EngineVectorExtension
{
public:
    static constexpr FP ToFP(float f) { return FP::FromFloat(f); }
    static FPVector2 ToFP(Vector2 v) { return FPVector2(v); }
    static FPVector ToFP(Vector3 v) { return FPVector(v); }
    static constexpr FPQuaternion ToFP(Quaternion q) { return {ToFP(q.x), ToFP(q.y), ToFP(q.z), ToFP(q.w)}; }

    static constexpr float ToFloat(FP f) { return f.AsFloat(); }
    static constexpr Quaternion ToEngine(FPQuaternion q)
    {
        return {ToFloat(q.X), ToFloat(q.Y), ToFloat(q.Z), ToFloat(q.W)};
    }
    static constexpr Matrix4x4 ToEngine(const FPMatrix4x4& m)
    {
        return {{{{ToFloat(m.M11), ToFloat(m.M12), ToFloat(m.M13), ToFloat(m.M14)},
                  {ToFloat(m.M21), ToFloat(m.M22), ToFloat(m.M23), ToFloat(m.M24)},
                  {ToFloat(m.M31), ToFloat(m.M32), ToFloat(m.M33), ToFloat(m.M34)},
                  {ToFloat(m.M41), ToFloat(m.M42), ToFloat(m.M43), ToFloat(m.M44)}}}};
    }

    /// Puts a point of the floor into space.
    static constexpr FPVector ToYZero3D(FPVector2 v) { return {v.X, 0, v.Y}; }
    static constexpr FPVector To3D(FPVector2 v, FP y) { return {v.X, y, v.Y}; }
};

} // namespace brigade
