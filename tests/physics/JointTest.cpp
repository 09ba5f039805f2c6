/*
 * Checks each kind of joint by a small mechanism whose motion follows from elementary mechanics. A
 * test fills a joint definition, creates the joint through Create, steps the world and compares
 * speeds, positions and reaction forces with the worked-out values. The fixture supplies gravity
 * of 10 and a static ceiling to hang things from. A step lasts a thirtieth of a second, which is
 * why GetReactionForce is given 30, the inverse of the step.
 */
#include "physics/PhysicsWorld.h"
#include "physics/joints/DistanceJoint.h"
#include "physics/joints/FrictionJoint.h"
#include "physics/joints/GearJoint.h"
#include "physics/joints/MotorJoint.h"
#include "physics/joints/MouseJoint.h"
#include "physics/joints/PrismaticJoint.h"
#include "physics/joints/PulleyJoint.h"
#include "physics/joints/RevoluteJoint.h"
#include "physics/joints/RopeJoint.h"
#include "physics/joints/WheelJoint.h"

#include <gmock/gmock.h>

using namespace brigade;
using namespace brigade::physics;

namespace
{

/// A fixed ceiling, and gravity. Boxes have mass 1.
class Joints : public testing::Test
{
protected:
    Joints() { World.World.Gravity = {0, -10}; }

    Body& AddBox(FPVector2 position) { return World.AddBox(FP::Half, FP::Half, position); }
    // The cast is unchecked, so Kind must be the joint class that belongs to the definition. The
    // world owns the joint, and the reference ends with DestroyJoint or with the destruction of
    // one of its bodies.
    template <typename Kind>
    Kind& Create(const JointDef& def)
    {
        return static_cast<Kind&>(*World.World.CreateJoint(def));
    }
    void StepFor(int seconds) { World.Step(30 * seconds); }

    // Must stay declared before Ceiling, whose initializer already adds a body to it.
    PhysicsWorld World;
    Body& Ceiling = World.AddBox(1, 1, {0, 20}, BodyType::StaticBody);
};

// How far the joint's two anchors have drifted apart in world space; 0 for a perfect hinge.
FP Gap(const Joint& joint)
{
    return FPVector2::Distance(joint.GetAnchorA(), joint.GetAnchorB());
}

} // namespace

TEST_F(Joints, HingeTurnsAboutItsPoint)
{
    Body& box = AddBox({2, 10});
    RevoluteJointDef def;
    def.Initialize(Ceiling, box, {0, 10});
    auto& hinge = Create<RevoluteJoint>(def);
    FP lowest = 0;
    FP farthest = 0;
    // Released level with the hinge at a distance of 2, the box falls to 2 below it and rises to
    // the same height on the far side. Half a swing takes about 1.7 seconds, so 3 seconds are
    // enough to see both extremes.
    for (int i = 0; i < 90; ++i)
    {
        World.Step();
        EXPECT_LT(Gap(hinge), FP::EN2);
        lowest = FPMath::Min(lowest, box.GetPosition().Y - 10);
        farthest = FPMath::Min(farthest, box.GetPosition().X);
    }
    EXPECT_TRUE(IsNear(lowest, -2, FP::EN2));
    EXPECT_TRUE(IsNear(farthest, -2, FP::EN1)) << "swings to the other side";

    hinge.SetLimits({true, -FP::Half, FP::Half});
    // Back to the start and at rest, so that the box falls from angle 0 onto the lower limit,
    // clockwise being negative.
    box.SetTransform({2, 10}, 0);
    box.SetLinearVelocity({0, 0});
    box.SetAngularVelocity(0);
    StepFor(2);
    EXPECT_TRUE(IsNear(hinge.Coordinate(), -FP::Half, PhysicsSettings::AngularSlop));
    EXPECT_EQ(hinge.GetLimitState(), LimitState::AtLowerLimit);

    // The weight of 10 at an arm of up to 2 needs a torque of 20.
    hinge.SetLimits({});
    // With 10, the motor can hold the box no more than 30 degrees from the lowest point, where the
    // weight's torque is 20 times one half. With 25 it gets past the level position and keeps its
    // speed of 2.
    for (const auto& [effort, isTurning] : {std::pair<FP, bool>{10, false}, {25, true}})
    {
        hinge.SetMotor({true, 2, effort});
        StepFor(5);
        EXPECT_EQ(IsNear(box.AngularVelocity(), 2, FP::EN1), isTurning) << effort.ToString();
    }
}

TEST_F(Joints, DrawerSlidesAlongItsAxis)
{
    // With fixed rotation the box has no turning inertia, so the joint has to hold without being
    // able to turn it.
    for (const bool isFixed : {false, true})
    {
        Body& box = AddBox({2, 10});
        box.SetFixedRotation(isFixed);
        PrismaticJointDef def;
        def.Initialize(Ceiling, box, {3, 9}, {1, 1});
        def.EnableLimit = true;
        def.LowerTranslation = -4;
        def.UpperTranslation = 1;
        auto& drawer = Create<PrismaticJoint>(def);
        World.Step(20);
        EXPECT_TRUE(IsNear(box.LinearVelocity().X, box.LinearVelocity().Y, FP::EN2)) << "down the slope";
        // On a slope of 45 degrees half of gravity acts downwards, which makes 5 * 20 / 30 after
        // 20 steps. The box has slid about 1.6 by then and is still clear of the limit at -4.
        EXPECT_TRUE(IsNear(box.LinearVelocity().Y, -FP::Ratio(10, 3), FP::EN1));
        StepFor(2);
        EXPECT_TRUE(IsNear(drawer.Coordinate(), -4, FP::EN2));
        EXPECT_TRUE(IsNear(box.GetAngle(), 0, FP::EN2));
        // It bears the box against the slope and against the end.
        EXPECT_LT(FPVector2::Distance(drawer.GetReactionForce(30), {0, 10}), FP::Half);

        // The force of 20 exceeds the weight's share along the axis, about 7.1. At speed 1 the way
        // from -4 to 1 takes 5 of the 6 seconds.
        drawer.SetMotor({true, 1, 20});
        StepFor(6);
        EXPECT_TRUE(IsNear(drawer.Coordinate(), 1, FP::EN2));
        EXPECT_EQ(drawer.GetLimitState(), LimitState::AtUpperLimit);
        // Takes the joint with it and leaves the ceiling free for the next round.
        World.World.DestroyBody(box);
    }
}

TEST_F(Joints, RodRopeAndSpringHoldAWeight)
{
    struct Case
    {
        FP length, frequency, expected;
        bool isRope;
    };
    // A weight of 10 stretches a spring by 10 / (2 * pi * frequency)^2.
    const FP stretched = 10 / (4 * FP::Pi * FP::Pi);
    // A frequency of 0 makes the distance joint a rigid rod. At 1 it is a spring, which sinks by
    // about 0.25.
    for (const Case& c : {Case{3, 0, 3, false}, Case{3, 0, 3, true}, Case{3, 1, 3 + stretched, false}})
    {
        Body& box = AddBox({0, 17});
        if (c.isRope)
        {
            RopeJointDef def;
            def.BodyA = &Ceiling;
            def.BodyB = &box;
            def.LocalAnchorA = def.LocalAnchorB = {0, 0};
            def.MaxLength = c.length;
            Create<RopeJoint>(def);
            // One below the ceiling's centre, the rope of 3 has slack. Five steps of free fall
            // give a speed of about -1.7; a rod would not let the box go.
            box.SetTransform({0, 19}, 0);
            World.Step(5);
            EXPECT_LT(box.LinearVelocity().Y, FP::NegativeOne) << "falls until the rope is taut";
        }
        else
        {
            DistanceJointDef def;
            def.Initialize(Ceiling, box, {0, 20}, {0, 17});
            EXPECT_EQ(def.Length, 3);
            def.FrequencyHz = c.frequency;
            def.DampingRatio = FP::Half;
            Create<DistanceJoint>(def);
        }
        StepFor(4);
        EXPECT_TRUE(IsNear(20 - box.GetPosition().Y, c.expected, FP::EN2)) << box.GetPosition().ToString();
        World.World.DestroyBody(box);
    }
}

TEST_F(Joints, PulleyLiftsTheLighterSide)
{
    Body& light = AddBox({-3, 10});
    // Twice as wide as the other box and therefore of mass 2.
    Body& heavy = World.AddBox(1, FP::Half, {3, 10});
    PulleyJointDef def;
    def.Initialize(light, heavy, {-3, 18}, {3, 18}, {-3, 10}, {3, 10}, 1);
    auto& pulley = Create<PulleyJoint>(def);
    World.Step(30);
    // Masses 1 and 2: a third of gravity.
    EXPECT_TRUE(IsNear(light.LinearVelocity().Y, FP::Ratio(10, 3), FP::EN1)) << light.LinearVelocity().ToString();
    EXPECT_TRUE(IsNear(light.GetPosition().Y + heavy.GetPosition().Y, 20, FP::EN2));
    EXPECT_TRUE(IsNear(pulley.GetReactionForce(30).Y, FP::Ratio(40, 3), FP::EN1));

    // Both heights drop by 5, so the sum becomes 10. The pulley's fixed points are given in world
    // space and must shift too, or the rope would seem to change its length.
    World.World.ShiftOrigin({5, 5});
    World.Step(5);
    EXPECT_TRUE(IsNear(light.GetPosition().Y + heavy.GetPosition().Y, 10, FP::EN2));
}

TEST_F(Joints, MousePullsAsFarAsItsForceSuffices)
{
    Body& box = AddBox({5, 5});
    MouseJointDef def;
    def.BodyA = &Ceiling;
    def.BodyB = &box;
    // The joint grips the body at the point where the target is on creation, here its centre.
    // SetTarget then drags that point along.
    def.Target = {5, 5};
    def.MaxForce = 50;
    auto& mouse = Create<MouseJoint>(def);
    mouse.SetTarget({8, 9});
    StepFor(3);
    EXPECT_LT(FPVector2::Distance(mouse.GetAnchorB(), {8, 9}), FP::EN1);
    // At rest the joint does nothing but carry the weight of 10.
    EXPECT_LT(FPVector2::Distance(mouse.GetReactionForce(30), {0, 10}), FP::EN1);
    World.World.DestroyJoint(mouse);

    // A force of 5 against a weight of 10 leaves a fall of 5 per second squared.
    def.MaxForce = 5;
    def.Target = box.GetPosition();
    Create<MouseJoint>(def);
    box.SetLinearVelocity({0, 0});
    StepFor(1);
    EXPECT_TRUE(IsNear(box.LinearVelocity().Y, -5, FP::EN1)) << "half the weight falls";
}

TEST_F(Joints, GearCouplesATurnWithAWay)
{
    Body& wheel = World.AddCircle(1, {0, 10});
    Body& rack = AddBox({5, 10});
    RevoluteJointDef hinge;
    hinge.Initialize(Ceiling, wheel, {0, 10});
    PrismaticJointDef drawer;
    drawer.Initialize(Ceiling, rack, {5, 10}, {0, 1});
    GearJointDef def;
    def.Joint1 = World.World.CreateJoint(hinge);
    def.Joint2 = World.World.CreateJoint(drawer);
    // The gear keeps the wheel's angle plus twice the rack's travel constant. The rack's mass of 1
    // and the wheel's share of 2 * pi are moved by the rack's weight alone, so its speed after one
    // second is about -1.37, not -10.
    def.Ratio = 2;
    Create<GearJoint>(def);
    World.Step(30);
    // The wheel's inertia of pi / 2 counts four times.
    EXPECT_TRUE(IsNear(rack.LinearVelocity().Y, -10 / (1 + 2 * FP::Pi), FP::EN2)) << rack.LinearVelocity().ToString();
    EXPECT_TRUE(IsNear(wheel.GetAngle() + 2 * (rack.GetPosition().Y - 10), 0, PhysicsSettings::AngularSlop));

    // Without one of its joints, or with a body that is switched off, it does nothing.
    Ceiling.SetActive(false);
    World.Step();
    Ceiling.SetActive(true);
    // Shares ownership, so the joint object outlives its removal from the world. The definition
    // still points to it when CreateJoint is asked below and has to refuse it.
    const auto destroyed = def.Joint1->shared_from_this();
    World.World.DestroyJoint(*destroyed);
    // Starting from rest, one second of unhindered fall gives -10.
    rack.SetLinearVelocity({0, 0});
    World.Step(30);
    EXPECT_TRUE(IsNear(rack.LinearVelocity().Y, -10, FP::EN1));

    // Refused for a joint that is no longer in the world, and below for one that is missing.
    EXPECT_THROW(World.World.CreateJoint(def), std::invalid_argument);
    def.Joint1 = nullptr;
    EXPECT_THROW(World.World.CreateJoint(def), std::invalid_argument);
}

TEST_F(Joints, CarDrivesOnItsSprings)
{
    World.AddBox(50, 1, {0, -1}, BodyType::StaticBody);
    // The axles are 1 below the car's centre. Wheels of radius 0.5 on the ground at 0 would hold
    // it at 1.5 with stiff springs; the weight may press them in by less than 0.1.
    Body& car = World.AddBox(2, FP::Half, {0, 2});
    std::vector<WheelJoint*> wheels;
    for (const int x : {-1, 1})
    {
        Body& wheel = World.AddCircle(FP::Half, {x, 1});
        WheelJointDef def;
        def.Initialize(car, wheel, {x, 1}, {0, 1});
        def.FrequencyHz = 4;
        wheels.push_back(&Create<WheelJoint>(def));
    }
    StepFor(3);
    EXPECT_TRUE(IsNear(car.GetAngle(), 0, FP::EN2));
    EXPECT_TRUE(car.GetPosition().Y > FP::Ratio(14, 10) && car.GetPosition().Y < FP::Ratio(3, 2))
        << car.GetPosition().ToString();

    for (WheelJoint* wheel : wheels)
        wheel->SetMotor({true, -4, 20});
    StepFor(3);
    EXPECT_TRUE(IsNear(car.LinearVelocity().X, 2, FP::EN1)) << car.LinearVelocity().ToString();
}

TEST_F(Joints, FrictionBrakesByItsForce)
{
    World.World.Gravity = {0, 0};
    Body& box = AddBox({5, 5});
    FrictionJointDef def;
    def.Initialize(Ceiling, box, {5, 5});
    def.MaxForce = 3;
    def.MaxTorque = FP::Half;
    Create<FrictionJoint>(def);
    box.SetLinearVelocity({5, 0});
    box.SetAngularVelocity(5);
    StepFor(1);
    // A force of 3 on a mass of 1 takes 3 off the speed of 5 in one second. The torque of 0.5 on
    // an inertia of 1/6 slows the turning at the same rate.
    EXPECT_TRUE(IsNear(box.LinearVelocity().X, 2, FP::EN1)) << box.LinearVelocity().ToString();
    EXPECT_TRUE(IsNear(box.AngularVelocity(), 2, FP::EN1)) << "its inertia is a sixth";
    StepFor(1);
    // Friction brings the box to a stop and does not push it back; unclamped, the speed would now
    // be -1.
    EXPECT_TRUE(IsNear(box.LinearVelocity().X, 0));
}

TEST_F(Joints, MotorBringsABodyToItsPlace)
{
    World.World.Gravity = {0, 0};
    Body& frame = AddBox({0, 0});
    Body& box = AddBox({3, 0});
    MotorJointDef def;
    // Takes the present offset of the two bodies as the target, so nothing moves until SetOffsets.
    def.Initialize(frame, box);
    def.MaxForce = def.MaxTorque = 100;
    auto& motor = Create<MotorJoint>(def);
    World.Step(5);
    EXPECT_EQ(box.GetPosition(), FPVector2(3, 0)) << "where it was";

    motor.SetOffsets({0, 2}, FP::PiOver2);
    StepFor(3);
    // The offset is given in the frame's own coordinates, and the frame moves and turns as well,
    // so the place has to be read through GetLocalPoint.
    EXPECT_LT(FPVector2::Distance(frame.GetLocalPoint(box.GetPosition()), {0, 2}), FP::EN2);
    EXPECT_TRUE(IsNear(box.GetAngle() - frame.GetAngle(), FP::PiOver2, FP::EN2));
    // Nothing from outside has pushed the two.
    EXPECT_LT(FPVector2::Distance(frame.GetPosition() + box.GetPosition(), {3, 0}), FP::EN2);
}
