#pragma once

#include "fixedpoint/FP.h"

namespace brigade::physics
{

/// The tuning constants of the world, in units, seconds and radians.
struct PhysicsSettings
{
    static constexpr FP MaxFloat = FP::MaxValue;
    static constexpr FP Epsilon = FP::FromRaw(1);
    static constexpr FP Pi = FP::Pi;

    static constexpr int MaxManifoldPoints = 2;
    static constexpr int MaxPolygonVertices = 8;

    static constexpr FP AABBExtension = FP::FromRaw(0x1999999A); ///< 0.1, the margin of a fat AABB
    static constexpr FP AABBMultiplier = 2;                      ///< how many steps of motion a fat AABB predicts

    static constexpr FP LinearSlop = FP::FromRaw(0x147AE13);    ///< 0.005, the allowed penetration
    static constexpr FP AngularSlop = FP::FromRaw(0x8EFA354);   ///< 2 degrees
    static constexpr FP PolygonRadius = FP::FromRaw(0x28F5C26); ///< 0.01, the skin of polygons and edges

    static constexpr int MaxSubSteps = 8;     ///< times of impact of one contact in one step
    static constexpr int MaxToiContacts = 32; ///< contacts of one sub-step

    static constexpr FP VelocityThreshold = 1;                          ///< slower impacts are inelastic
    static constexpr FP MaxLinearCorrection = FP::FromRaw(0x33333334);  ///< 0.2
    static constexpr FP MaxAngularCorrection = FP::FromRaw(0x23BE8D53); ///< 8 degrees
    static constexpr FP MaxTranslation = 2; ///< the longest translation of a body in one step
    static constexpr FP MaxTranslationSquared = 4;
    static constexpr FP MaxRotation = FP::FromRaw(0x1921FB54A); ///< a quarter turn
    static constexpr FP MaxRotationSquared = FP::FromRaw(0x277A79949);
    static constexpr FP Baumgarte =
        FP::FromRaw(0x33333334); ///< 0.2, the fraction of a penetration that one iteration corrects
    static constexpr FP ToiBaugarte = FP::FromRaw(0xC0000003); ///< 0.75, the same in a sub-step

    static constexpr FP TimeToSleep = FP::FromRaw(0x80000002);          ///< half a second
    static constexpr FP LinearSleepTolerance = FP::FromRaw(0x28F5C29);  ///< 0.01
    static constexpr FP AngularSleepTolerance = FP::FromRaw(0x8EFA354); ///< 2 degrees
};

} // namespace brigade::physics
