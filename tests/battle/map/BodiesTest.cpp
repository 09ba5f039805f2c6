/*
 * Checks the physical bodies of the map, first alone and then under a chef in a whole kitchen. The
 * bare tests make a body, initialize it, step a small physics world and read back place, angle,
 * contacts and callbacks. The kitchen tests move a chef or hand contacts straight to the crushing
 * data of his body, and then ask for his state. Bodies are told apart by their GUIDs, and the
 * lattice is shared by the whole process, so each bare test has to leave it empty.
 */
#include "MapTesting.h"
#include "battle/map/bodies/PhysicsCharacterComponent.h"
#include "battle/map/bodies/PhysicsCroushedData.h"
#include "battle/map/bodies/PhysicsGroundData.h"
#include "battle/map/bodies/PhysicsPlaneComponent.h"
#include "battle/map/bodies/PhysicsSphereComponent.h"
#include "support/PhysicsBattle.h"

namespace brigade
{
namespace
{

using testing::ElementsAre;

/// Bodies without battle objects.
class BareBodies : public testing::Test
{
protected:
    // The body of a destructor runs before the members are destroyed, so the lattice is emptied
    // while the world and its bodies still exist.
    ~BareBodies() override { TheLattice().Clear(); }

    // GUIDs count up from 1 within one test. ContactsBlockUnlessTheyAreSensedOrFiltered relies on
    // that: it notes an exit as the negated GUID, which a GUID of 0 would make ambiguous.
    std::shared_ptr<PhysicsCharacterComponent> AddCharacter(FPVector position)
    {
        const auto body = std::make_shared<PhysicsCharacterComponent>(mNextGuid++);
        body->Initialize(position, 1, FP::Half, 1, {});
        return body;
    }

    std::shared_ptr<PhysicsBoxComponent> AddBox(FPVector position, FP angle = 0)
    {
        const auto body = std::make_shared<PhysicsBoxComponent>(mNextGuid++);
        body->Initialize(position, angle, {1, 1, 1}, EnumGroup::Kinematic, false, false);
        return body;
    }

    PhysicsBattle world;

private:
    int mNextGuid = 1;
};

// Positions and sizes in records are tenths, and so are angles: X 15 is 1.5 and a rotation of 900
// is 90 degrees. The quarter turn swaps the sides, so a size of 2 by 1 covers 1 along X and 2
// along Z.
TEST_F(BareBodies, ABoxIsBuiltFromTenths)
{
    const auto plane = std::make_shared<PhysicsPlaneComponent>(1);
    plane->Initialize(RecordOf<PB_MapPositionInfo>("position { X: 15 Y: -10 Z: -25 } rotation { Y: 900 }"),
                      RecordOf<PB_MapDTMInfo>("dtmSize { X: 20 Y: 10 Z: 10 }"), EnumGroup::Ground, true, true);
    EXPECT_THAT(plane->Position(), IsCloseTo(1.5, 0, -2.5));
    EXPECT_THAT(plane->TransSize(), IsCloseTo(1, 1, 2));
    EXPECT_EQ(plane->WalkPriority(), 0);
    EXPECT_TRUE(plane->IsSensor());
    // Height does not count, and Z -1.6 is 0.9 from the middle, within the half length of 1. The
    // next point is as far off along X, where the half width is 0.5.
    EXPECT_TRUE(plane->ContainsPoint(Point(1.5, 9, -1.6)));
    EXPECT_FALSE(plane->ContainsPoint(Point(2.4, 0, -2.5)));
    // These points are relative to the unturned box of 2 by 1. They lie 0.1 outside the side and
    // 0.2 in from its ends: X is 1 - 0.2 and Z is 0.5 + 0.1.
    EXPECT_THAT(plane->NextAthPoint(Direction::PosZ), ElementsAre(IsCloseTo(0.8, 0, 0.6), IsCloseTo(-0.8, 0, 0.6)));
    EXPECT_THAT(plane->NextAthPoint(Direction::NegX), ElementsAre(IsCloseTo(-1.1, 0, 0.3), IsCloseTo(-1.1, 0, -0.3)));

    // A missile's height is kept in the Z of its body: a Y of 2 comes back as Z 2, and gravity
    // along Y comes back along Z.
    const auto missile = std::make_shared<PhysicsSphereComponent>(2);
    missile->Initialize({1, 2, 3}, {}, 1, EnumGroup::Missile);
    EXPECT_EQ(missile->Position(), FPVector(21, 0, 2));
    missile->SetGravity({0, -10, 0});
    EXPECT_EQ(missile->Gravity(), FPVector(0, 0, -10));
}

// Before the first step a new place is only pending, so Position() still gives the old one. After
// that step a change is reported at once, without another step.
TEST_F(BareBodies, APlaceCountsOnceTheWorldHasReportedIt)
{
    const auto box = AddBox({});
    int reports = 0;
    box->SetPositionUpdatedCallback([&](FPVector, FP) { ++reports; });
    box->SetPosition({3, 0, 0});
    EXPECT_EQ(box->Position(), FPVector());
    world.Step();
    EXPECT_EQ(box->Position(), FPVector(3, 0, 0));

    // The same place again raises no report, so the count stays at 1; a change of Y alone is
    // enough to raise the next.
    box->SetPosition({3, 0, 0});
    EXPECT_EQ(reports, 1);
    box->SetPosition({3, 1, 0});
    EXPECT_EQ(reports, 2);
    box->SetAngle(-90);
    EXPECT_NEAR(box->Angle().AsDouble(), 270, 1e-5);
}

// Setting only the position adds the same error to the angle once more: about 5e-7 degrees after
// the first placement and twice that after the second. The error is part of the expected result,
// so smoothing it away would fail here.
TEST_F(BareBodies, AnAngleDriftsWithEveryPlacementAsOnOtherClients)
{
    const auto box = AddBox({}, 90);
    world.Step();
    const FP drift = box->Angle() - 90;
    EXPECT_NEAR(drift.AsDouble(), 5e-7, 2e-7);
    box->SetPosition({1, 0, 0});
    EXPECT_NEAR((box->Angle() - 90).AsDouble(), 2 * drift.AsDouble(), 2e-8);
}

// The direction is used without being normalised and without its height: 2 × 3 gives 6 units in 30
// steps. The maximum of 2 does not slow the move, though Speed() returns it.
TEST_F(BareBodies, ACharacterMovesAsFastAsAskedWhateverItsCap)
{
    const auto chef = AddCharacter({});
    chef->SetMaxSpeed(2);
    chef->Move({2, 5, 0}, 3);
    world.Step(30);
    EXPECT_THAT(chef->Position(), IsCloseTo(6, 0, 0));
    EXPECT_EQ(chef->Speed(), 2);
    chef->Stop();
    world.Step();
    EXPECT_THAT(chef->Position(), IsCloseTo(6, 0, 0));
}

// At speed 3 the 90 steps would carry the chef 9 units, past all three boxes, if nothing stopped
// him. The sensed box reports entry and exit but lets him through, the filtered one reports
// nothing, and the solid one ends the walk.
TEST_F(BareBodies, ContactsBlockUnlessTheyAreSensedOrFiltered)
{
    const auto sensed = AddBox({2, 0, 0});
    const auto filtered = AddBox({5, 0, 0});
    const auto solid = AddBox({8, 0, 0});
    const auto chef = AddCharacter({});
    sensed->SetSpecialSensor(chef->GUID(), true);
    // A filter that returns true drops the contact with that body.
    filtered->SetContactFilter([&](int guid) { return guid == chef->GUID(); });

    std::vector<int> events;
    std::map<int, FPVector> points;
    chef->SetCollisionEnter([&](int guid) { events.push_back(guid); });
    chef->SetCollisionExit([&](int guid) { events.push_back(-guid); });
    chef->SetCollisionStay([&](int guid, FPVector point, FPVector) { points[guid] = point; });
    chef->Move(FPVector::Right, 3);
    world.Step(90);

    EXPECT_THAT(events, ElementsAre(sensed->GUID(), -sensed->GUID(), solid->GUID()));
    // A sensed contact has no contact point and passes zero vectors. The solid box at 8 is touched
    // at its near face, 8 - 0.5.
    EXPECT_EQ(points.at(sensed->GUID()), FPVector());
    EXPECT_NEAR(points.at(solid->GUID()).X.AsDouble(), 7.5, 0.05);
}

TEST_F(BareBodies, ACallbackMayRemoveItsOwnBody)
{
    const auto chef = AddCharacter({});
    chef->AddPhysicsData(std::make_unique<PhysicsGroundData>());
    chef->AddPhysicsData(std::make_unique<PhysicsCroushedData>(1));
    std::vector<std::string> deaths;
    // The word is read after the body has been removed, from within the body's own callback. With
    // 40 characters it is too long for the usual small-string buffers and lives on the heap, so a
    // callback destroyed during its own call would show up as a read of freed memory.
    chef->SetOnDeath(
        [&, word = std::string(40, 'x')](DeathTriggerType)
        {
            PhysicsManager::Instance()->RemovePhysicsComponent(*chef);
            deaths.push_back(word);
        });
    // The first step has to come before the places below, since only then does SetPosition report
    // at once and reach the ground data.
    world.Step();

    const FP depth = PhysicsManager::Instance()->DeathHeight - PhysicsGroundData::PlayerHeight;
    // The limit itself is still survived; the smallest step below it kills.
    chef->SetPosition({0, depth, 0});
    EXPECT_TRUE(deaths.empty());
    chef->SetPosition({0, depth - FP::FPrecision, 0});
    EXPECT_THAT(deaths, ElementsAre(std::string(40, 'x')));

    // The shared pointer of the test keeps the object alive after its removal. It may still be
    // moved and asked, but it reports no second death and has given up its GUID and its list of
    // grounds.
    chef->SetPosition({1, -5, 1});
    world.Step();
    EXPECT_EQ(deaths.size(), 1);
    EXPECT_EQ(chef->GUID(), -1);
    EXPECT_EQ(chef->GetContactGroundIDs(), nullptr);
}

// The floor ends at X 1.5. A centre 0.18 beyond that edge is still held, one 0.25 beyond it is
// not. Falling comes first, and death follows within a second, once he is deep enough.
TEST(Ground, AChefFallsWhenTheMiddleHalfOfItsBoxHasLeftTheFloor)
{
    Kitchen kitchen("A . ~ ~");
    Player& chef = kitchen.Chef();
    chef.SetPosition(Point(1.68, 0, 0));
    kitchen.Run(10);
    EXPECT_EQ(chef.GetPhysicsComponent()->GetContactGroundIDs()->size(), 1);
    EXPECT_EQ(chef.Position().Y, 0);

    chef.SetPosition(Point(1.75, 0, 0));
    kitchen.Run(3);
    EXPECT_LT(chef.Position().Y, 0);
    EXPECT_FALSE(chef.CheckInState(PlayerStateType::Death));
    EXPECT_TRUE(kitchen.RunUntil([&] { return chef.CheckInState(PlayerStateType::Death); }, Seconds(1)));
}

// The table is pushed 2 units to the left, onto the chef between it and the wall. He dies only if
// the table has a death trigger and rides on something that the wall does not ride on.
TEST(Crushing, NeedsACrushingStationAndTwoDifferentCarriers)
{
    const std::pair<std::string, bool> presses[] = {
        {"on =1 { deathTrigger: true }", true},
        {"on =1", false},
        {"path 0,0 -2,0 { deathTrigger: true } mover { name: 'press' }", false}, // like the wall, it rides on nothing
    };
    for (const auto& [press, crushes] : presses)
    {
        Kitchen kitchen("# A . p =\n=: Platform path 0,0 -2,0 mover { name: 'press' }\np: Table " + press, {},
                        {{"move_object_config", "id: 99 battle_info_id: 1001 object_name: 'press' "
                                                "move_time_period: '0:(1,100|0,9000)' path_using_time: '0:2000'"}});
        EXPECT_EQ(kitchen.RunUntil([&] { return kitchen.Chef().CheckInState(PlayerStateType::Death); }, Seconds(3)),
                  crushes)
            << press;
    }
}

// The chef stands at 0 between contacts at 0.2 and -0.2, one with a table that nothing carries and
// one with a table on a platform. The case without the exit proves that the two contacts would
// kill him.
TEST(Crushing, AStationThatHeHasLeftPressesNobody)
{
    for (const bool leaves : {true, false})
    {
        Kitchen kitchen("A . T p =\n=: Platform path 0,0 1,0\np: Table on =1 { deathTrigger: true }");
        Player& chef = kitchen.Chef();
        PhysicsComponent& body = *chef.GetPhysicsComponent();
        PhysicsData& crush = *body.GetPhysicsData(PhysicsDataID::Crouch);
        crush.OnCollisionStay(kitchen.At("T").GetGuid(), Point(0.2, 0, 0), FPVector::Right);
        if (leaves)
            crush.OnCollisionExit(kitchen.At("T").GetGuid());
        crush.OnCollisionStay(kitchen.At("p").GetGuid(), Point(-0.2, 0, 0), FPVector::Right);
        EXPECT_EQ(chef.CheckInState(PlayerStateType::Death), !leaves);
    }
}

TEST(Crushing, AContactWithoutPointsDoesNotPressAtTheOrigin)
{
    Kitchen kitchen("A . T p =\n=: Platform path 0,0 1,0\np: Table on =1 { deathTrigger: true }");
    Player& chef = kitchen.Chef();
    chef.SetPosition(Point(0.1, 0, 0));
    PhysicsData& crush = *chef.GetPhysicsComponent()->GetPhysicsData(PhysicsDataID::Crouch);
    crush.OnCollisionStay(kitchen.At("T").GetGuid(), Point(0.2, 0, 0), FPVector::Right);

    // No point and no normal mean that the place of the contact is unknown. Taken as a contact at
    // the origin, it would close a segment from 0.2 to 0 through the chef at 0.1. The last call
    // has a normal, is such a contact, and kills.
    crush.OnCollisionStay(kitchen.At("p").GetGuid(), {}, {});
    EXPECT_FALSE(chef.CheckInState(PlayerStateType::Death));
    crush.OnCollisionStay(kitchen.At("p").GetGuid(), {}, FPVector::Right);
    EXPECT_TRUE(chef.CheckInState(PlayerStateType::Death));
}

} // namespace
} // namespace brigade
