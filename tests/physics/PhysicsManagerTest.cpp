/*
 * Drives PhysicsManager through small battles and checks what the components hear and where their
 * bodies end up. Each test gets its own battle, whose dummies are numbered from 10000 in the order
 * they are added; the expected texts rely on that. Commands go to the manager (joints, drags,
 * falls, removal) or straight to a dummy's body, and Battle.Step then moves the world on. Handlers
 * write into Events, and some of them remove an object or clear the manager while a notice is
 * still being delivered.
 */
#include "physics/joints/WeldJoint.h"
#include "support/CapturedLog.h"
#include "support/FixedPoint.h"
#include "support/PhysicsBattle.h"

#include <gmock/gmock.h>

using namespace brigade;
using testing::ElementsAre;

namespace
{

struct PhysicsManagerTest : testing::Test
{
    // Declared before Battle, so it also hears what is logged while the battle is built and torn
    // down.
    CapturedLog Log;
    PhysicsBattle Battle;
    PhysicsManager& Manager = *PhysicsManager::Instance();
    std::vector<std::string> Events;

    /// Writes down "10000 enter 10001".
    void Listen(PhysicsDummy& dummy)
    {
        dummy.OnContact = [this, guid = dummy.GUID()](std::string_view what, int other)
        { Events.push_back(std::to_string(guid) + " " + std::string(what) + " " + std::to_string(other)); };
    }
    static FP Speed(const PhysicsDummy& dummy) { return dummy.Body()->LinearVelocity().Magnitude(); }
};

} // namespace

TEST_F(PhysicsManagerTest, TellsBothSidesWhatTheyTouch)
{
    PhysicsDummy& chef = Battle.AddChef({0, 0});
    PhysicsDummy& station = Battle.AddFixed({FP::Ratio(9, 10), 0});
    PhysicsDummy& ground = Battle.AddGround({0, 0}, 10, 10);
    for (PhysicsDummy* dummy : {&chef, &station, &ground})
        Listen(*dummy);
    Battle.Step();
    // The station lies on the ground too, yet no notice pairs 10001 with 10002. The order of the
    // four is left open.
    EXPECT_THAT(Events, testing::UnorderedElementsAre("10001 enter 10000", "10000 enter 10001", "10002 enter 10000",
                                                      "10000 enter 10002"));
}

TEST_F(PhysicsManagerTest, CallsAComponentInTheOrderThatTheBattleReliesOn)
{
    PhysicsDummy& chef = Battle.AddChef({0, 0});
    PhysicsDummy& ground = Battle.AddGround({50, 0}, 10, 10);
    Listen(chef);
    chef.IsNeedLateUpdate = true;
    chef.OnNotice = ground.OnNotice = [&](std::string_view what) { Events.emplace_back(what); };
    const auto heardInOneStep = [&]
    {
        Battle.Step();
        // Emptying Events here lets each check see one step alone.
        return std::exchange(Events, {});
    };
    EXPECT_THAT(heardInOneStep(), ElementsAre("late"));

    // The refresh finds the new contact before the step, not after it.
    chef.SetPosition({50, 0, 0});
    Manager.NotifyRefreshContact();
    EXPECT_THAT(heardInOneStep(), ElementsAre("10000 enter 10001", "late"));
    EXPECT_THAT(heardInOneStep(), ElementsAre("10000 stay 10001", "late"));

    // The end of a destroyed contact does not wait for a step.
    Manager.RemovePhysicsComponent(ground);
    // Exit comes before unbind, and both arrive within the removal itself, which is why Events is
    // read without another step.
    EXPECT_THAT(Events, ElementsAre("10000 exit 10001", "unbind"));
}

TEST_F(PhysicsManagerTest, ChefWhoLetsGoOfAStationCannotWalkIntoIt)
{
    PhysicsDummy& chef = Battle.AddChef({0, 0});
    PhysicsDummy& station = Battle.AddPushedStation({FP::Ratio(9, 10), 0});
    // The two have to be in contact before the weld takes that contact away; after DestroyJoint it
    // must come back.
    Battle.Step(2);
    physics::WeldJointDef weld;
    weld.Initialize(*chef.Body(), *station.Body(), chef.Body()->GetPosition());
    const auto joint = Manager.CreateJoint(weld);
    Battle.Step(2);
    Manager.DestroyJoint(*joint);

    for (int i = 0; i < 30; ++i)
    {
        chef.Body()->SetLinearVelocity({FP::Half, 0});
        Battle.Step();
        // They began 0.9 apart, so the renewed push may press them together by no more than 0.02.
        ASSERT_GT(station.Position().X - chef.Position().X, FP::Ratio(88, 100)) << "step " << i;
    }
}

TEST_F(PhysicsManagerTest, ComponentsMayRefuseToTouch)
{
    PhysicsDummy& chef = Battle.AddChef({0, 0});
    PhysicsDummy& barrier = Battle.AddFixed({FP::Ratio(9, 10), 0});
    // Only the barrier refuses; the chef has no objection of its own, so one side is enough.
    barrier.Avoided = chef.GUID();
    chef.Body()->SetLinearVelocity({3, 0});
    Battle.Step(30);
    EXPECT_GT(chef.Position().X, 2);
}

TEST_F(PhysicsManagerTest, WeldedStationFollowsTheChefAndStopsWithoutHim)
{
    PhysicsDummy& chef = Battle.AddChef({0, 0});
    PhysicsDummy& station = Battle.AddPushedStation({FP::Ratio(9, 10), 0});
    Listen(chef);
    Battle.Step(2);
    // Drops the notices of the first contact, leaving only what the weld causes.
    Events.clear();

    physics::WeldJointDef weld;
    weld.Initialize(*chef.Body(), *station.Body(), chef.Body()->GetPosition());
    const auto joint = Manager.CreateJoint(weld);
    const FP apart = station.Position().X - chef.Position().X;
    for (int i = 0; i < 60; ++i)
    {
        // Thirty steps along X, then thirty along the second axis, which is Z in a dummy's
        // position.
        chef.Body()->SetLinearVelocity({i < 30 ? 3 : 0, i < 30 ? 0 : 3});
        Battle.Step();
    }
    EXPECT_THAT(Events, ElementsAre("10000 exit 10001")) << "welded bodies do not touch";
    EXPECT_GT(station.Position().X, 2);
    EXPECT_GT(station.Position().Z, 1);
    // Compares the whole offset, not just its length: if the pair had turned on the way, the
    // difference would no longer lie along X.
    EXPECT_LT(FPVector::Distance(station.Position() - chef.Position(), {apart, 0, 0}), FP::EN2);

    Manager.DestroyJoint(*joint);
    chef.Body()->SetLinearVelocity({0, 0});
    Battle.Step(60);
    EXPECT_EQ(Speed(station), 0);
    const FPVector resting = station.Position();
    // With the joint gone, a chef who walks away must not pull the station along, not even by a
    // rounding step.
    chef.Body()->SetLinearVelocity({-3, 0});
    Battle.Step(10);
    EXPECT_EQ(station.Position(), resting);
}

TEST_F(PhysicsManagerTest, JointMayOutliveItsBodies)
{
    PhysicsDummy& chef = Battle.AddChef({0, 0});
    PhysicsDummy& station = Battle.AddPushedStation({1, 0});
    physics::WeldJointDef weld;
    weld.Initialize(*chef.Body(), *station.Body(), {0, 0});
    const auto joint = Manager.CreateJoint(weld);
    Manager.RemovePhysicsComponent(chef);
    // The joint is still dereferenced after one of its bodies has left, so DestroyJoint has to
    // cope with a joint that has lost an end.
    Manager.DestroyJoint(*joint);
    Battle.Step();
    EXPECT_EQ(Manager.WorldSpace()->JointCount(), 0);
}

TEST_F(PhysicsManagerTest, CarriedStationIsHeldByAWall)
{
    PhysicsDummy& station = Battle.AddCarriedStation({0, 0});
    PhysicsDummy& chef = Battle.AddChef({-1, 0});
    Battle.AddFixed({FP::Ratio(101, 100), 0});
    for (int i = 0; i < 300; ++i)
    {
        // Unhindered, 300 moves of 0.05 would carry the station 15 units. The wall at 1.01 has to
        // hold it within 0.1 of the origin although SetPosition shifts it anew before each step.
        station.SetPosition(station.Position() + FPVector(FP::Ratio(5, 100), 0, 0));
        chef.Body()->SetLinearVelocity({5, 0});
        Battle.Step();
    }
    EXPECT_LT(FPVector::Distance(station.Position(), {0, 0, 0}), FP::EN1);
    // The chef presses from the other side and starts at -1, so he may gain less than 0.2 against
    // the held station.
    EXPECT_LT(chef.Position().X, -FP::Ratio(8, 10));
}

TEST_F(PhysicsManagerTest, DragsEachObjectOnceAlongTheSum)
{
    PhysicsDummy& chef = Battle.AddChef({0, 0});
    PhysicsDummy& torn = Battle.AddChef({5, 0});
    PhysicsDummy& gone = Battle.AddChef({9, 0});
    // Two rounds give the chef a sum of (2, 0, 0) and torn a sum of zero, while gone is removed
    // with its entries still waiting.
    for (int i = 0; i < 2; ++i)
    {
        Manager.AppendDragDirection(gone.GUID(), {1, 0, 0});
        Manager.AppendDragDirection(chef.GUID(), {1, 0, 0});
        Manager.AppendDragDirection(torn.GUID(), {i == 0 ? 1 : -1, 0, 0});
    }
    Manager.RemovePhysicsComponent(gone);
    Battle.Step();
    // The sum is 2 long, yet the expected way is 0.05 in all.
    EXPECT_LT(FPVector::Distance(chef.Position(), {FP::Ratio(5, 100), 0, 0}), FP::EN6);
    // Opposite directions cancel out, and a sum without direction must leave the position exactly
    // as it was.
    EXPECT_EQ(torn.Position(), FPVector(5, 0, 0));
    EXPECT_TRUE(Log.Has(LogLevel::Error, "Not found PhysicsComponent, guid = 10002"));

    const FPVector stopped = chef.Position();
    Battle.Step();
    EXPECT_EQ(chef.Position(), stopped) << "directions last for one step";
}

TEST_F(PhysicsManagerTest, KeepsTheFirstComponentOfAGuid)
{
    PhysicsDummy& chef = Battle.AddChef({0, 0});
    // Built by hand, because the battle gives out the guids of its own dummies and would not
    // repeat one.
    const auto second = std::make_shared<PhysicsDummy>(chef.GUID(), physics::BodyDef(), physics::FixtureDef(),
                                                       physics::CircleShape(1), 4);
    Manager.AddPhysicsComponent(*second);
    EXPECT_EQ(Manager.GetPhysicsComponent(chef.GUID()), &chef);
    EXPECT_TRUE(Log.Has(LogLevel::Error, "PhysicsComponent已经添加过了, guid = 10000"));
}

TEST_F(PhysicsManagerTest, ObjectMayGoWhileItIsTold)
{
    PhysicsDummy& chef = Battle.AddChef({0, 0});
    PhysicsDummy& other = Battle.AddChef({FP::Half, 0});
    Listen(other);
    chef.OnContact = [&](std::string_view, int) { Manager.RemovePhysicsComponent(chef); };
    Battle.Step(2);
    EXPECT_EQ(Manager.GetPhysicsComponent(10000), nullptr);
    EXPECT_EQ(Manager.WorldSpace()->BodyCount(), 1);
    // The chef is told first and removes itself at once. That ends the contact before the other
    // side's turn, so 10001 hears an exit without an enter.
    EXPECT_THAT(Events, ElementsAre("10001 exit 10000")) << "it never heard of the beginning";
}

TEST_F(PhysicsManagerTest, ObjectReleasedWhileLockedStaysInTheWay)
{
    PhysicsDummy& chef = Battle.AddChef({0, 0});
    PhysicsDummy& other = Battle.AddChef({FP::Half, 0});
    Battle.Step();
    // Far apart at once, the end of the contact is told inside the locked step.
    int calls = 0;
    chef.OnContact = [&](std::string_view, int)
    {
        ++calls;
        EXPECT_TRUE(Manager.WorldSpace()->IsLocked());
        Manager.RemovePhysicsComponent(chef);
    };
    Manager.RunDropImitate(chef, false);
    other.SetPosition({5, 0, 0});
    Battle.Step();
    // The locked world refuses to destroy the body, so the component stays registered, but its
    // fall ends all the same.
    EXPECT_EQ(Manager.GetPhysicsComponent(10000), &chef);
    EXPECT_FALSE(Manager.IsDroping(chef));

    Listen(other);
    // Brought back into reach, the released body still makes a contact: the other side hears of
    // it, the chef does not.
    other.SetPosition({FP::Half, 0, 0});
    Battle.Step(2);
    EXPECT_THAT(Events, testing::Contains("10001 enter 10000"));
    EXPECT_EQ(calls, 1) << "the released object hears nothing";
}

TEST_F(PhysicsManagerTest, FallChangesTheHeightUntilFarBelowTheKitchen)
{
    PhysicsDummy& chef = Battle.AddChef({3, 4});
    Manager.DeathHeight = -5;
    Manager.RunDropImitate(chef, false);
    Manager.RunDropImitate(chef, true);
    EXPECT_TRUE(Log.Has(LogLevel::Error, "此单位已经在模拟掉落状态, guid = 10000"));
    // The second call is refused as a whole, so its true must not replace the false of the first.
    EXPECT_FALSE(Manager.GetDropImitate(chef)->CanStopImitate);

    // 75 units per second squared: 0.25 in the first three steps of a sixth, and so on.
    Battle.Step(3);
    EXPECT_EQ(chef.Position().ToXZ(), FPVector2(3, 4));
    // The fall changes only Y; X and Z must be exactly where they were.
    EXPECT_TRUE(chef.Position().Y < FP::Ratio(-45, 100) && chef.Position().Y > FP::Ratio(-55, 100));
    while (Manager.IsDroping(chef))
        Battle.Step();
    // The fall ends some way below DeathHeight, not at it: with -5 the object stops between -5.75
    // and -8. Its body stays in the world.
    EXPECT_TRUE(chef.Position().Y < FP::Ratio(-575, 100) && chef.Position().Y > -8);
    EXPECT_EQ(Manager.WorldSpace()->BodyCount(), 1);

    // Removing the object ends its fall.
    Manager.RunDropImitate(chef, false);
    Manager.RemovePhysicsComponent(chef);
    EXPECT_EQ(Manager.WorldSpace()->BodyCount(), 0);
    // One more step shows that no fall is left over that would reach for the removed object.
    Battle.Step();
}

TEST_F(PhysicsManagerTest, BattleMayEndWhileItsObjectsAreTold)
{
    Battle.AddChef({0, 0}).OnContact = [&](std::string_view, int) { Manager.Clear(); };
    Battle.AddChef({FP::Half, 0});
    Manager.DeathHeight = -5;
    // The first step clears the manager from within its own notice, so the rest of that step and
    // the whole second one must do without a world.
    Battle.Step(2);
    EXPECT_EQ(Manager.WorldSpace(), nullptr);
    EXPECT_EQ(Manager.DeathHeight, 0) << "the next stage may have none of its own";
    EXPECT_EQ(Manager.CreateJoint(physics::WeldJointDef()), nullptr);
    EXPECT_TRUE(Log.Has(LogLevel::Error, "The PhysicsManager class is not Initialize"));
}
