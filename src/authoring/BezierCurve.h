#pragma once

#include "authoring/AuthoringComponent.h"

namespace brigade
{

/// A quadratic curve of three points in the object's space, whose end swings to and fro along X.
class BezierCurve final : public AuthoringComponent
{
public:
    std::vector<Vector3> points;
    int inverse = 1; ///< which way the end swings

    /// In the scene. These throw std::out_of_range with fewer than three points.
    Vector3 GetPoint(float t) const;
    Vector3 GetVelocity(float t) const;
    Vector3 GetDirection(float t) const;

    void Reset() override { points = {{0, 1.2F, 0}, {0, 0.6F, 0}, {0, 0, 0}}; }

private:
    void Describe(Fields& fields) override;
    void Update() override;
};

/// The two ends of a line.
class Line final : public AuthoringComponent
{
public:
    Vector3 p0, p1;

private:
    void Describe(Fields& fields) override
    {
        fields("p0", p0);
        fields("p1", p1);
    }
};

} // namespace brigade
