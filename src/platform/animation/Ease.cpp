/*
 * Computes easing curves from a table of slow beginnings: the other two forms of a curve are the
 * same function turned round or joined from two halves.
 */
#include "platform/animation/Ease.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace brigade
{
namespace
{

constexpr float Pi = std::numbers::pi_v<float>;

// Picks the parabola that the time falls in: 0.5 lies in the second arc, 0.0455 from its centre,
// and gives about 0.0156 + 0.75 = 0.766.
float Bounce(float time)
{
    struct Arc
    {
        float until, centre, lowest;
    };
    constexpr Arc Arcs[] = {{1 / 2.75f, 0, 0},
                            {2 / 2.75f, 1.5f / 2.75f, 0.75f},
                            {2.5f / 2.75f, 2.25f / 2.75f, 0.9375f},
                            {1, 2.625f / 2.75f, 0.984375f}};
    const Arc* arc = Arcs;
    while (time > arc->until && arc != Arcs + 3)
        ++arc;
    const float away = time - arc->centre;
    return 7.5625f * away * away + arc->lowest;
}

using Curve = float (*)(float);

/// The slow beginnings. The other two forms of each are made of them.
constexpr Curve Beginnings[] = {
    [](float t) { return 1 - std::cos(t * Pi / 2); },
    [](float t) { return t * t; },
    [](float t) { return t * t * t; },
    [](float t) { return t * t * t * t; },
    [](float t) { return t * t * t * t * t; },
    [](float t) { return t > 0 ? std::exp2(10 * (t - 1)) : 0; },
    [](float t) { return 1 - std::sqrt(1 - t * t); },
    [](float t) { return t > 0 && t < 1 ? -std::exp2(10 * (t - 1)) * std::sin((t - 1.075f) * 2 * Pi / 0.3f) : t; },
    [](float t) { return t * t * (2.70158f * t - 1.70158f); },
    [](float t) { return 1 - Bounce(1 - t); },
};

} // namespace

float Eased(Ease ease, float time)
{
    time = std::clamp(time, 0.0f, 1.0f);
    if (ease == Ease::Linear)
        return time;
    // Unset and numbers outside the enum end up here, which also keeps the index into the table
    // within bounds.
    if (ease < Ease::Linear || ease > Ease::InOutBounce)
        ease = Ease::OutQuad;

    // The enum must list its curves in threes, in the order of the table: OutCubic is number 7, so
    // entry 2 and form 1.
    const int number = static_cast<int>(ease) - static_cast<int>(Ease::InSine);
    const Curve in = Beginnings[number / 3];
    switch (number % 3)
    {
    case 0:
        return in(time);
    case 1:
        return 1 - in(1 - time);
    default:
        // Both halves meet at 0.5. InOutQuad at 0.75 is 1 - 0.25 / 2 = 0.875.
        return time < 0.5f ? in(2 * time) / 2 : 1 - in(2 - 2 * time) / 2;
    }
}

} // namespace brigade
