/*
 * Checks curves, read from short JSON texts, and colour gradients against values worked out by
 * hand. Bare numbers in a text are spread evenly over the curve's length, while inner arrays carry
 * their own times. CurveOf builds a curve, which the tests then evaluate at chosen times.
 */
#include "platform/scene/AnimationCurve.h"
#include "platform/scene/Gradient.h"

#include <gtest/gtest.h>

namespace brigade
{
namespace
{

AnimationCurve CurveOf(const char* text, const AnimationCurve::Layout& layout = {})
{
    return AnimationCurve::FromJson(*Json::Parse(text), layout);
}

TEST(AnimationCurve, EvaluatesWhatIsWritten)
{
    // Keys may come unsorted, times outside them give the nearest key's value, and of two keys at
    // one time the later one wins. In the first weighted row both control points sit at 0.9 * 2 =
    // 2 - 0.1 * 2 = 1.8, so parameter 0.5 falls at time (3 * 1.8 + 3 * 1.8 + 2) / 8 = 1.6. A
    // seventh number of 2 or 1 keeps only the outgoing or the incoming weight, and the other
    // control point moves to a third of the span.
    const struct
    {
        const char* text;
        float time;
        float value;
    } cases[] = {
        {"[]", 0.5f, 0},
        {"3", -1, 3},
        {"[0, 1]", 0.25f, 0.15625f},
        {"[2, 5, 4]", 0.5f, 5},
        {"[[3, 7], [1, 2]]", 0, 2},
        {"[[3, 7], [1, 2]]", 9, 7},
        {"[[0, 0], [1, 1], [1, 5], [2, 5]]", 1, 5},
        {"[[1, 1, 0, 2], [3, 4, -1, 0]]", 1.5f, 2.125f},                // Hermite: .84375 + .5625 + .625 + .09375
        {"[[0, 0, 0, 1, 0, 0.9], [2, 0, 0, 0, 0.1, 0]]", 1.6f, 0.675f}, // Bezier, at its parameter 0.5
        {"[[0, 0, 0, 1, 0, 0.9, 2], [2, 0, 0, 0, 0.1, 0, 2]]", 1.425f, 0.675f},
        {"[[0, 0, 0, 1, 0, 0.9, 1], [2, 0, 0, 0, 0.1, 0, 1]]", 1.175f, 0.25f},
    };
    for (const auto& [text, time, value] : cases)
        EXPECT_NEAR(CurveOf(text).Evaluate(time), value, 1e-4) << text << " at " << time;

    for (const char* broken : {"{}", "[[1]]", "[[0, 1, 2]]", R"([[0, "a"]])"})
        EXPECT_THROW(CurveOf(broken), std::runtime_error) << broken;
}

TEST(AnimationCurve, ChoosesTangentsThatNeitherOvershootNorJerkInALoop)
{
    const AnimationCurve ramp = CurveOf("[[0, 0], [0.1, 0.95], [1, 1]]");
    for (float time = 0; time < 1; time += 0.01f)
        ASSERT_LE(ramp.Evaluate(time), ramp.Evaluate(time + 0.01f)) << time;

    // In a loop the four values stand at 0, 0.5, 1 and 1.5 and the curve is back at the first by
    // 2, so the slope runs on across the seam instead of going flat.
    const AnimationCurve swing = CurveOf("[0, 1, 0, -1]", {.length = 2, .isLooping = true});
    EXPECT_EQ(swing.Evaluate(1.5f), -1);
    EXPECT_GT(swing.Evaluate(0.01f), 0.015f);
    EXPECT_NEAR(swing.Evaluate(1.99f), -swing.Evaluate(0.01f), 1e-4);

    using enum AnimationCurve::Interpolation;
    EXPECT_NEAR(CurveOf("[0, 4, 0]", {.interpolation = Linear}).Evaluate(0.125f), 1, 1e-5);
    EXPECT_EQ(CurveOf("[1, 4, 0]", {.interpolation = Step}).Evaluate(0.49f), 1);
}

TEST(Gradient, BlendsBetweenItsKeys)
{
    const std::vector<Color> colors{{1, 0, 0, 1}, {0, 1, 0, 1}, {0, 0, 1, 0}};
    EXPECT_EQ(Gradient().Evaluate(0.5f), Color());
    EXPECT_EQ(Gradient(colors).Evaluate(0.75f), (Color{0, 0.5f, 0.5f, 0.5f}));
    EXPECT_EQ(Gradient(colors, {0.25f, 0.5f, 0.5f}).Evaluate(0), colors[0]);
    EXPECT_EQ(Gradient(colors, {0.25f, 0.5f, 0.5f}).Evaluate(0.5f), colors[2]);
    EXPECT_THROW(Gradient(colors, {0, 1}), std::invalid_argument);
}

} // namespace
} // namespace brigade
