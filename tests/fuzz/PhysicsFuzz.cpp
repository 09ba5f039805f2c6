// Does all that a battle may do to its physics, and worse, in any order: between steps, and from the listeners while
// the world is locked or tells its events.

#include "golden/Digest.h"
#include "physics/dynamics/IContactListener.h"
#include "physics/dynamics/IDestructionListener.h"
#include "physics/dynamics/World.h"
#include "physics/joints/DistanceJoint.h"
#include "physics/joints/FrictionJoint.h"
#include "physics/joints/GearJoint.h"
#include "physics/joints/MotorJoint.h"
#include "physics/joints/MouseJoint.h"
#include "physics/joints/PrismaticJoint.h"
#include "physics/joints/PulleyJoint.h"
#include "physics/joints/RevoluteJoint.h"
#include "physics/joints/RopeJoint.h"
#include "physics/joints/WeldJoint.h"
#include "physics/joints/WheelJoint.h"
#include "physics/shapes/ChainShape.h"
#include "physics/shapes/CircleShape.h"
#include "physics/shapes/PolygonShape.h"
#include "support/CapturedLog.h"
#include "support/PhysicsBattle.h"

#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <random>

namespace brigade::physics
{
namespace
{

// Drives a world and is also its listener, so Act runs both between steps and from inside Step.
// Both draw from the same generator: if a callback comes at another time or in another order, all
// later choices change, which makes the digest sensitive to it.
class Fuzzer : public IContactListener, public IDestructionListener, public IPositionListener
{
public:
    /// A tame one uses no number that a kitchen could not have.
    Fuzzer(uint64_t seed, bool isTame) : mRandom(seed), mIsTame(isTame)
    {
        mWorld.SetContactListener(this);
        mWorld.DestructionListener = this;
        // The solver's settings are fixed for the life of the world. Continuous physics and warm
        // starting are each on three times in four, sub-stepping one in four.
        mWorld.ContinuousPhysics = Below(4) != 0;
        mWorld.SubStepping = Below(4) == 0;
        mWorld.WarmStarting = Below(4) != 0;
    }

    // Each step takes zero to five actions, moves the world on, checks the tree and adds the state
    // of all bodies to the digest. A digest over all steps also catches runs that differ for a
    // while and end alike.
    Digest Run(int steps)
    {
        Digest digest;
        for (int step = 0; step < steps; ++step)
        {
            for (int i = Below(6); i > 0; --i)
                Act();
            // A wild fuzzer uses an arbitrary time in one step of twenty, which may be zero,
            // negative or NaN. A tame one does not even draw, because the test stops at its first
            // part.
            mWorld.Step(mIsTame || Below(20) ? FP::One / 30 : Number(), 4, 3);
            // Done after each step, so a broken tree is noticed in the step that broke it.
            mWorld.GetBroadPhase().Tree().Validate();
            for (const Body& body : mWorld.Bodies())
                digest.Add(body.GetPosition(), body.GetAngle(), body.LinearVelocity(), body.AngularVelocity());
        }
        return digest;
    }

    void BeginContact(Contact&) override { ActNowAndThen(); }
    void EndContact(Contact&) override { ActNowAndThen(); }
    void StayContact(Contact&) override { ActNowAndThen(); }
    // The contact is used after the action, so it has to survive whatever Act does inside this
    // callback. One time in ten it is then disabled.
    void PreSolve(Contact& contact, const Manifold&) override
    {
        ActNowAndThen();
        contact.SetEnabled(Below(10) != 0);
    }
    void PostSolve(Contact&, const ContactImpulse&) override { ActNowAndThen(); }
    void LateUpdate() override { ActNowAndThen(); }
    void SayGoodbye(Joint&) override { ActNowAndThen(); }
    void SayGoodbye(Fixture&) override {}
    void OnPositionUpdated(Body&) override { ActNowAndThen(); }

private:
    int Below(int limit) { return static_cast<int>(mRandom() % static_cast<uint64_t>(limit)); }
    // The shift leaves 32 random bits, so the raw value is never negative.
    FP Fraction() { return FP::FromRaw(static_cast<int64_t>(mRandom() >> 32)); }

    FP Number()
    {
        // The ordinary case: always for a tame fuzzer, seven times in eight for a wild one. A tame
        // fuzzer skips the second draw, so tame and wild runs of one seed soon part.
        if (mIsTame || Below(8))
            return 8 * Fraction() - 4;
        // Filled on each visit, so its last entry takes a draw from the generator even when
        // another is returned.
        const FP odd[] = {0,
                          FP::FromRaw(1),
                          FP::FromRaw(-1),
                          FP::FromRaw(1 << 12),
                          200,
                          46341,
                          65536,
                          -100000,
                          FP::MaxValue,
                          FP::MinValue,
                          FP::NaN,
                          FP::FromRaw(static_cast<int64_t>(mRandom()))};
        return odd[Below(std::size(odd))];
    }
    FP Positive() { return FP::Abs(Number()); }
    FPVector2 Place()
    {
        // Drawn in a statement of its own, which makes the order of the two draws plain.
        const FP x = Number();
        return {x, Number()};
    }

    template <typename T>
    T* Any(const IntrusiveList<T>& list)
    {
        // Below cannot take zero, so an empty list is answered here and callers must expect null.
        if (list.Count() == 0)
            return nullptr;
        T* found = list.First();
        // With three entries it takes 0, 1 or 2 steps, so Next never leads past the last one.
        for (int i = Below(list.Count()); i > 0; --i)
            found = found->Next;
        return found;
    }

    // An action may itself set off a callback and so come back here. Odds of one in twenty let
    // such chains die out.
    void ActNowAndThen()
    {
        if (Below(20) == 0)
            Act();
    }

    // One random change to the world. It may run while the world is locked, so each call below
    // must either work then or turn the request down.
    void Act()
    {
        Body* const body = Any(mWorld.Bodies());
        const int action = Below(24);
        // Without a body there is nothing else to do. Actions 0 to 3 add one too while there are
        // fewer than 60; beyond that they have no case and end in the default.
        if (!body || (action < 4 && mWorld.BodyCount() < 60))
            return AddBody();
        // Null for a body without fixtures, which action 20 can bring about, so the cases that use
        // it test it first.
        Fixture* const fixture = Any(body->Fixtures());
        switch (action)
        {
        case 4:
            mWorld.DestroyBody(*body);
            break;
        case 5:
        case 6:
            // The limit is tested before adding, and a gear adds up to three joints, so 29 can
            // become 32. The other body may be the same one; it cannot be null, since one was
            // found above.
            if (mWorld.JointCount() < 30)
                AddJoint(*body, *Any(mWorld.Bodies()));
            break;
        case 7:
            // May pick a joint on which a gear is built.
            if (Joint* const joint = Any(mWorld.Joints()))
                mWorld.DestroyJoint(*joint);
            break;
        case 8:
            body->SetTransform(Place(), Number());
            break;
        case 9:
            // UserData marks a body with a chain, which has to remain static.
            if (body->UserData == nullptr)
                body->SetBodyType(static_cast<BodyType>(Below(3)));
            break;
        case 10:
            body->SetActive(Below(2));
            break;
        case 11:
            body->SetAwake(Below(2));
            break;
        case 12:
            body->SetMassData({Positive(), Below(2) ? Place() : FPVector2::Zero, Positive()});
            break;
        case 13:
            body->ApplyLinearImpulse(Place(), Place(), Below(2));
            break;
        case 14:
            body->ApplyForce(Place(), Place(), Below(2));
            break;
        case 15:
            body->SetFixedRotation(Below(2));
            break;
        case 16:
            body->SetBullet(Below(2));
            break;
        case 17:
            if (fixture)
                fixture->SetSpecialSensor(Below(10), Below(2));
            break;
        case 18:
            if (fixture)
                fixture->SetSensor(Below(2));
            break;
        case 19:
            if (fixture)
                fixture->SetFilter({static_cast<int16_t>(Below(3) - 1), 4});
            break;
        case 20:
            // The body stays, possibly without a fixture.
            if (fixture)
                body->DestroyFixture(*fixture);
            break;
        case 21:
            // A marked body keeps only its chain. Any other may collect several fixtures.
            if (body->UserData == nullptr)
                AddFixture(*body);
            break;
        case 22:
            mWorld.NotifyNewFixture();
            break;
        // Takes action 23, and 0 to 3 when the world is full. Fresh speed keeps the bodies meeting
        // one another.
        default:
            body->SetLinearVelocity(2 * Place());
            body->SetAngularVelocity(Number());
        }
    }

    // Makes a body with one shape: one time in ten a chain, otherwise a circle or a polygon.
    void AddBody()
    {
        BodyDef def;
        def.BodyType = static_cast<BodyType>(Below(3));
        def.Position = Place();
        def.Angle = Below(2) ? Number() : FP::Zero;
        def.LinearVelocity = Place();
        def.LinearDamping = Below(4) ? FP::Zero : Positive();
        def.AngularDamping = Below(4) ? FP::Zero : Positive();
        def.GravityScale = Number();
        def.Bullet = Below(4) == 0;
        def.FixedRotation = Below(2);
        // What has edges must not meet its like, and stays static.
        const bool isLine = Below(10) == 0;
        // Overrides the type drawn above.
        if (isLine)
            def.BodyType = BodyType::StaticBody;
        // Serves only as a mark: Act tests it for null and does not look at what it points to.
        def.UserData = isLine ? this : nullptr;
        Body* const body = mWorld.CreateBody(def);
        // The world may give no body, for instance when asked from a callback.
        if (!body)
            return;
        // Only ten numbers for up to 60 bodies, so duplicates are normal here.
        body->GUID = Below(10);
        // Each move reported for this body can lead to another action.
        body->PositionUpdated = this;
        if (!isLine)
            return AddFixture(*body);
        ChainShape chain;
        // Corners are independent of each other, so edges may cross or be very short.
        const FPVector2 corners[] = {Place(), Place(), Place(), Place()};
        if (Below(2))
            chain.CreateLoop(corners);
        else
            chain.CreateChain(corners);
        Add(*body, chain);
    }

    // Half circles, half polygons, and half of the polygons are boxes. The sizes come from
    // Positive, so in a wild run they may be zero or enormous.
    void AddFixture(Body& body)
    {
        if (Below(2))
            return Add(body, CircleShape(Positive() / 4, Below(2) ? FPVector2::Zero : Place()));
        PolygonShape polygon;
        if (Below(2))
            polygon.SetAsBox(Positive() / 4, Positive() / 4);
        else
        {
            // Five points in no particular order. Some may lie inside the others or nearly
            // coincide, which Set has to sort out.
            const FPVector2 points[] = {Place(), Place(), Place(), Place(), Place()};
            polygon.Set(points);
        }
        Add(body, polygon);
    }

    void Add(Body& body, const Shape& shape)
    {
        FixtureDef def;
        // The shape is a local or temporary object of the caller, so the pointer is good only
        // until this method returns.
        def.Shape = &shape;
        def.Density = Below(3) ? FP::One : Positive();
        def.Friction = 2 * Fraction();
        def.Restitution = Fraction();
        def.IsSensor = Below(10) == 0;
        // The comparison becomes 1 or 0: nine fixtures in ten share group 1, the rest have group
        // 0.
        def.Filter.GroupIndex = static_cast<int16_t>(Below(10) != 0);
        body.CreateFixture(def);
    }

    void AddJoint(Body& a, Body& b)
    {
        const FPVector2 anchor = Place();
        // Fills a definition for the two bodies, lets them collide half the time and returns the
        // new joint, which may be null. The definition is taken by value, so values set
        // beforehand, such as a largest force, are kept unless Initialize changes them.
        const auto add = [&](auto def, auto... arguments)
        {
            def.Initialize(a, b, arguments...);
            def.CollideConnected = Below(2);
            return mWorld.CreateJoint(def);
        };
        switch (Below(11))
        {
        case 0:
            add(RevoluteJointDef(), anchor);
            break;
        case 1:
            add(PrismaticJointDef(), anchor, Place());
            break;
        case 2:
            add(DistanceJointDef(), anchor, Place());
            break;
        case 3:
            add(PulleyJointDef(), Place(), Place(), anchor, Place(), Number());
            break;
        case 4:
        {
            // Filled by hand and not through add, so CollideConnected keeps its default.
            MouseJointDef def;
            def.BodyA = &a;
            def.BodyB = &b;
            def.Target = anchor;
            def.MaxForce = Positive();
            mWorld.CreateJoint(def);
            break;
        }
        case 5:
        {
            GearJointDef def;
            // A gear needs two joints, which are made here between the same two bodies. If one of
            // them is refused the gear is left out, but the other joint stays in the world.
            def.Joint1 = add(RevoluteJointDef(), anchor);
            def.Joint2 = add(PrismaticJointDef(), anchor, Place());
            def.Ratio = Number();
            if (def.Joint1 && def.Joint2)
                mWorld.CreateJoint(def);
            break;
        }
        case 6:
            add(WheelJointDef(), anchor, Place());
            break;
        case 7:
        {
            FrictionJointDef def;
            def.MaxForce = def.MaxTorque = Positive();
            add(def, anchor);
            break;
        }
        case 8:
        {
            RopeJointDef def;
            def.BodyA = &a;
            def.BodyB = &b;
            def.MaxLength = Positive();
            mWorld.CreateJoint(def);
            break;
        }
        case 9:
            // The only joint here that takes no arguments beyond the two bodies.
            add(MotorJointDef());
            break;
        default:
        {
            WeldJointDef def;
            // Zero two times in three, so both values of this setting are tried: none and some
            // frequency.
            def.FrequencyHz = Below(3) ? FP::Zero : Positive();
            def.DampingRatio = Positive();
            add(def, anchor);
        }
        }
    }

    std::mt19937_64 mRandom;
    bool mIsTame;
    // Declared last, so it is destroyed first, while the generator that the callbacks use still
    // exists.
    World mWorld{{0, -10}};
};

/// The same for the objects of a battle.
class BattleFuzzer
{
public:
    explicit BattleFuzzer(uint64_t seed) : mRandom(seed) {}

    // Works like the run above, but adds only the positions of objects that still exist. If an
    // object goes in one run and stays in the other, the digests take different input.
    Digest Run(int steps)
    {
        Digest digest;
        for (int step = 0; step < steps; ++step)
        {
            for (int i = Below(6); i > 0; --i)
                Act();
            mBattle.Step();
            for (const auto& object : mObjects)
                if (const auto dummy = object.lock())
                    digest.Add(dummy->Position());
        }
        return digest;
    }

private:
    int Below(int limit) { return static_cast<int>(mRandom() % static_cast<uint64_t>(limit)); }
    // Hundredths from -4.00 to 3.99.
    FP Number() { return FP::Ratio(Below(800) - 400, 100); }

    std::shared_ptr<PhysicsDummy> Any()
    {
        // Null may mean no objects, or that the one picked is gone or destroyed. The list is never
        // pruned, so the dead ones make null more frequent as a run goes on, and Act then tries to
        // add.
        const auto found = mObjects.empty() ? nullptr : mObjects[Below(static_cast<int>(mObjects.size()))].lock();
        return found && !found->IsDestroyed() ? found : nullptr;
    }

    void Add()
    {
        // Drawn beforehand because the order in which arguments of a call in parentheses are
        // evaluated is not fixed.
        const FP x = Number();
        const FPVector2 place(x, Number());
        // A lambda called on the spot, so that the six ways to create an object can set one
        // reference.
        PhysicsDummy& dummy = [&]() -> PhysicsDummy&
        {
            switch (Below(6))
            {
            case 0:
                return mBattle.AddFixed(place);
            case 1:
                return mBattle.AddGround(place, 3, 2);
            case 2:
                return mBattle.AddItem(place);
            case 3:
                return mBattle.AddPushedStation(place);
            case 4:
                return mBattle.AddCarriedStation(place);
            default:
                return mBattle.AddChef(place);
            }
        }();
        dummy.IsNeedLateUpdate = true;
        // A contact may set off another action in the middle of a step. The callback holds this
        // fuzzer, which must therefore outlive the object.
        dummy.OnContact = [this](std::string_view, int)
        {
            if (Below(10) == 0)
                Act();
        };
        // Held weakly, so the list does not keep removed objects alive and Run can tell that they
        // are gone.
        mObjects.push_back(std::static_pointer_cast<PhysicsDummy>(dummy.shared_from_this()));
    }

    // One random change through the manager. It is called between steps and from contacts, so the
    // state it finds differs.
    void Act()
    {
        PhysicsManager& manager = *PhysicsManager::Instance();
        const auto object = Any();
        const int action = Below(40);
        // Tested on each call, since one of the actions clears the manager.
        if (!manager.WorldSpace())
            return;
        // A quarter of the draws, and all those without an object, at most add one. Nothing is
        // added while the world is locked or holds 50 bodies, and the turn then passes unused.
        if (!object || action < 10)
        {
            if (!manager.WorldSpace()->IsLocked() && manager.WorldSpace()->BodyCount() < 50)
                Add();
            return;
        }
        switch (action)
        {
        case 10:
        case 11:
        case 12:
            // The local shared pointer keeps the object alive until this method returns, even if
            // the manager lets go of it.
            manager.RemovePhysicsComponent(*object);
            break;
        case 13:
        case 14:
            manager.RunDropImitate(*object, Below(2));
            break;
        case 15:
            manager.EndDropImitate(*object);
            break;
        case 16:
            manager.AppendDragDirection(object->GUID(), {Number(), 0, Number()});
            break;
        case 17:
            object->Body()->SetActive(Below(2));
            manager.NotifyRefreshContact();
            break;
        case 18:
            if (mJoint)
                manager.DestroyJoint(*mJoint);
            break;
        case 19:
        case 20:
            // May be the object itself, which welds a body to itself.
            if (const auto other = Any())
            {
                WeldJointDef weld;
                weld.Initialize(*object->Body(), *other->Body(), object->Body()->GetPosition());
                // Replaces the joint kept before, so action 18 only ever reaches the latest one.
                mJoint = manager.CreateJoint(weld);
            }
            break;
        case 21:
            object->SetPosition({Number(), Number(), Number()});
            break;
        case 22:
            object->Body()->Fixtures().First()->SetSpecialSensor(10000 + Below(100), Below(2));
            break;
        case 23:
            object->Body()->SetBodyType(static_cast<BodyType>(Below(3)));
            break;
        case 24:
            // With the draw above this comes to one call in 800 at most, so most runs keep their
            // objects.
            if (Below(20) == 0)
                manager.Clear();
            break;
        // Takes 25 to 39, the largest share, so that the objects keep moving and touching.
        default:
            object->Body()->SetLinearVelocity({Number(), Number()});
        }
    }

    std::mt19937_64 mRandom;
    // Declared after the generator, which callbacks use, and before the list and the joint, which
    // are therefore released first.
    PhysicsBattle mBattle;
    std::vector<std::weak_ptr<PhysicsDummy>> mObjects;
    std::shared_ptr<Joint> mJoint;
};

} // namespace
} // namespace brigade::physics

int main(int argc, char** argv)
{
    using namespace brigade;
    // Seconds to run, then the first seed. At least one seed is played even with zero seconds.
    const std::chrono::seconds duration(argc > 1 ? std::atoi(argv[1]) : 60);
    uint64_t seed = argc > 2 ? std::strtoull(argv[2], nullptr, 10) : 1;
    // Captures the log for the whole run.
    const CapturedLog quiet;
    const auto end = std::chrono::steady_clock::now() + duration;
    do
    {
        std::printf("seed %llu\n", static_cast<unsigned long long>(seed));
        std::fflush(stdout);
        // Each call builds a new fuzzer from the same seed and returns its digest after 100 steps.
        // The remainder picks the kind: seed 1 is tame, seed 2 wild, seed 3 uses the objects of a
        // battle.
        const auto run = [seed] {
            return seed % 3 == 0 ? physics::BattleFuzzer(seed).Run(100) : physics::Fuzzer(seed, seed % 3 == 1).Run(100);
        };
        // Whatever lies in memory the second time must not matter.
        if (!(run() == run()))
        {
            // The seed was printed and flushed before the runs, so the last one shown is the one
            // to repeat.
            std::puts("The second run differs.");
            return 1;
        }
        ++seed;
    } while (std::chrono::steady_clock::now() < end);
}
