/*
 * Checks the components a kitchen is authored with: curves and splines, collider sizes, plane
 * areas with their generated points, and the reading of map data files. Tests of plain functions
 * need no scene; the others use a fixture that registers the component types and puts components
 * on new objects. With no editor running, a test sets fields directly and then calls the editor's
 * hooks itself, such as Reset, OnValidate and OnBeforeSerialize, or runs scene steps. The last
 * test goes the other way and loads a whole scene from JSON.
 */
#include "authoring/Bezier.h"
#include "authoring/BezierCurve.h"
#include "authoring/FixBezierCurve.h"
#include "authoring/MapDataColliders.h"
#include "authoring/MapDataMovers.h"
#include "authoring/MapDataSlimeArea.h"
#include "authoring/MapDataStations.h"
#include "authoring/MapDataUtil.h"
#include "platform/scene/Blueprint.h"
#include "support/CapturedLog.h"
#include "support/PackedAssets.h"
#include "support/Scene.h"

#include <gmock/gmock.h>

#include "PB_MapStationData.pb.h"

namespace brigade
{
namespace
{

using testing::ElementsAre;
using testing::FloatNear;

// The arguments are cast to float one by one, so a call may mix whole numbers and doubles without
// a narrowing error.
MATCHER_P3(IsAt, x, y, z, "")
{
    *result_listener << "is " << arg.x << ", " << arg.y << ", " << arg.z;
    // The bound is on the distance between the two points, not on each coordinate.
    return Length(arg - Vector3{static_cast<float>(x), static_cast<float>(y), static_cast<float>(z)}) < 1e-4F;
}

class Authoring : public SceneTest
{
protected:
    Authoring() { RegisterAuthoringComponents(); }

    /// On a new object, as the editor adds it.
    template <class T>
    static T& Add(Transform* parent = nullptr)
    {
        T& component = SceneObject::Create("Object", parent).AddComponent<T>();
        // Reset fills in the defaults that the tests count on, such as the three points of a curve
        // or the four corners of an area.
        component.Reset();
        return component;
    }
};

TEST(MapDataUtil, TellsAMapFromAnEmptyAMissingAndADamagedFile)
{
    PB_MapStations map;
    map.add_stations()->set_key("K1");
    PackedAssets assets;
    assets.Add("Data/Map/kitchen.bytes", map.SerializeAsString());
    assets.Add("Data/Map/empty.bytes", "");
    // The map takes at least six bytes: a tag and a length for the station, the same for its key,
    // and two letters. Four bytes therefore end inside the station and cannot be parsed.
    assets.Add("Data/Map/cut.bytes", map.SerializeAsString().substr(0, 4));
    assets.Open();
    CapturedLog log;

    EXPECT_EQ(MapDataUtil::GetMapData("Data/Map/kitchen.bytes")->stations(0).key(), "K1");
    // No bytes at all are a valid protobuf message without fields, so this gives an empty map,
    // whereas a missing file gives null.
    EXPECT_EQ(MapDataUtil::GetMapData("Data/Map/empty.bytes")->ByteSizeLong(), 0);
    EXPECT_EQ(MapDataUtil::GetMapData("Data/Map/none.bytes"), nullptr);
    EXPECT_EQ(MapDataUtil::GetMapData("Data/Map/cut.bytes"), nullptr);
    EXPECT_TRUE(log.Has(LogLevel::Error, "cut.bytes"));
}

TEST(Bezier, OnlyTheCubicCurveStopsAtItsEnds)
{
    const Vector3 a{0, 0, 0}, b{1, 0, 2}, c{2, 0, 2}, d{3, 0, 0};
    // The straight line runs on past its end: a + 2 * (b - a) = (2, 0, 4).
    EXPECT_THAT(Bezier::GetPoint(a, b, 2), IsAt(2, 0, 4));
    // The weights at 2 are 1, -4 and 4, so x is -4 * 1 + 4 * 2 = 4 and z is -4 * 2 + 4 * 2 = 0.
    EXPECT_THAT(Bezier::GetPoint(a, b, c, 2), IsAt(4, 0, 0));
    // Here 2 is taken as 1, which gives the last point.
    EXPECT_THAT(Bezier::GetPoint(a, b, c, d, 2), IsAt(3, 0, 0));
    // 2 * 0.75 * (b - a) + 2 * 0.25 * (c - b) = (1.5, 0, 3) + (0.5, 0, 0).
    EXPECT_THAT(Bezier::GetFirstDerivative(a, b, c, 0.25F), IsAt(2, 0, 3));
    // Taken at 1 as well, so it is 3 * (d - c).
    EXPECT_THAT(Bezier::GetFirstDerivative(a, b, c, d, 2), IsAt(3, 0, -6));
    // Two segments make three points; the middle one is (a + 3b + 3c + d) / 8.
    EXPECT_THAT(SimpleBezier::GetPath(2, a, b, c, d), ElementsAre(IsAt(0, 0, 0), IsAt(1.5, 0, 1.5), IsAt(3, 0, 0)));
}

TEST_F(Authoring, AFixedPointCurveSamplesItsSourceWhereItStands)
{
    BezierCurve& source = Add<BezierCurve>();
    // The object is moved before the fixed-point curve is built from it, and the sampled points
    // carry the offset of 4.
    source.GetTransform().SetPosition({4, 0, 0});
    const FixBezierCurve upright(source);
    EXPECT_THAT(upright.GetPoint(0).GetVector(), IsAt(4, 1.2, 0));
    EXPECT_THAT(upright.GetPoint(FixBezierCurve::Step).GetVector(), IsAt(4, 0, 0));
    // Halfway along a quadratic curve the derivative is the last point minus the first, whatever
    // the middle one is: 0 - 1.2 on y.
    EXPECT_THAT(upright.GetVelocity(FP::Half).GetVector(), IsAt(0, -1.2, 0));
    EXPECT_THAT(source.GetVelocity(0.5F), IsAt(0, -1.2, 0));
    EXPECT_NEAR(upright.Length().AsDouble(), 1.2, 1e-4);

    // The curve ends along +X, but its last chord does not quite.
    source.points = {{0, 0, 0}, {0, 0, 1}, {1, 0, 1}};
    // Over the last twentieth of the curve the chord is (0.0975, 0, 0.0025), which lies 88.53
    // degrees from +Z; the tangent at the end would give 90.
    EXPECT_NEAR(FixBezierCurve(source).GetEndDirDegree().Y.AsDouble(), 88.53, 0.05);
}

TEST_F(Authoring, TheEndOfACurveSwingsBackWhenItHasPassedItsBound)
{
    BezierCurve& curve = Add<BezierCurve>();
    curve.points[2].x = 4.99F;
    Run(2);
    // After two steps the end is where it began, so the second step took back what the first had
    // added.
    EXPECT_THAT(curve.points[2], IsAt(4.99, 0, 0));
    // The middle point keeps to half the x of the end: 4.99 / 2 = 2.495.
    EXPECT_THAT(curve.points[1], IsAt(2.495, 3.8425, 0));
}

TEST_F(Authoring, ASplineGrowsToWholeCurvesAndMeasuresThem)
{
    auto& spline = Add<MapDataBezierSpline>();
    EXPECT_THROW(spline.GetPoint(1), std::out_of_range);
    for (int i = 0; i < 3; ++i)
        spline.AddCurve();
    // Four lengths of 1 are five points in a row, joined by straight lines.
    EXPECT_THAT(spline.PathLengths(), ElementsAre(1, 1, 1, 1));

    spline.SetSplineType(SplineType::Bezier);
    // Cubic curves that share their ends need 3n + 1 points, so the five are filled up to seven,
    // which is two curves. The next AddCurve brings three more points.
    EXPECT_EQ(spline.ControlPointCount(), 7);
    spline.AddCurve();
    const auto three = FloatNear(3, 1e-4F);
    EXPECT_THAT(spline.PathLengths(), ElementsAre(three, three, three));

    spline.GetTransform().SetPosition({0, 0, 5});
    // The ten points stand one apart from x = 1 to x = 10, so the middle is at 5.5, and z comes
    // from the object.
    EXPECT_THAT(spline.GetPoint(0.5F), IsAt(5.5, 0, 5));
    // A position past the end is held at the last point.
    EXPECT_THAT(spline.GetPoint(2), IsAt(10, 0, 5));
    EXPECT_THAT(spline.GetDirection(0.5F), IsAt(1, 0, 0));

    // A number that the enum has no name for, as a damaged asset might hold.
    spline.SetSplineType(static_cast<SplineType>(2));
    EXPECT_THROW(spline.OnValidate(), std::out_of_range);
}

TEST_F(Authoring, OnlyTheBoxOfAStationHasALeastSize)
{
    auto& box = Add<MapDataDtmBoxCollider>();
    box.size = {0.2F, 1, 0.5F};
    box.OnValidate();
    EXPECT_THAT(box.size, IsAt(0.2, 1, 0.5));
    // The portal makes the object a station. OnValidate finds it although it was added after the
    // box, and then raises 0.2 and 0.5 to 0.6.
    box.Object().AddComponent<MapDataPortal>();
    box.OnValidate();
    EXPECT_THAT(box.size, IsAt(0.6, 1, 0.6));
}

TEST_F(Authoring, CollidersFollowTheScaleOfTheirObject)
{
    auto& plane = Add<MapDataDtmPlaneCollider>();
    plane.GetTransform().SetLocalScale({1, 2, -3});
    plane.center = {1, 0, 0};
    plane.GenerateMesh();
    // The half side is 5 times the scale without its sign: 1 - 5 and 1 + 5 on x, -15 and 15 on z.
    // The centre comes last.
    EXPECT_THAT(plane.mesh.vertices,
                ElementsAre(IsAt(-4, 0, -15), IsAt(-4, 0, 15), IsAt(6, 0, -15), IsAt(6, 0, 15), IsAt(1, 0, 0)));
    EXPECT_THAT(plane.normalPoint, IsAt(1, 4, 0));
    // The negative z scale does not make the radius negative.
    EXPECT_EQ(plane.Object().AddComponent<MapDataDtmSphereCollider>().GetWorldRadius(), 3);
}

TEST_F(Authoring, SlimeAreasIgnoreEditsOfWhatIsNotThere)
{
    auto& slime = Add<MapDataSlimeArea>();
    slime.AddPlaneArea();
    slime.AddPlaneAreaPoint(0);
    slime.RemovePlaneAreaPoint(0, 0);
    slime.SetPlaneAreaPoint(0, 0, {7, 0, 7});
    // There is one area with four points by now, so -1 and 4 miss both as an area and as a point;
    // 4 is the first point index past the end.
    for (const int missing : {-1, 4})
    {
        slime.AddPlaneAreaPoint(missing);
        slime.RemovePlaneArea(missing);
        slime.SetPlaneAreaPoint(0, missing, {});
    }
    ASSERT_EQ(slime.planeArea.size(), 1);
    // The added point stood last, at (3, 0, 2). Removing index 0 moved the others down, and the
    // new index 0 was then set to 7.
    EXPECT_THAT(slime.planeArea[0].planeArea, ElementsAre(IsAt(7, 0, 7), IsAt(2, 0, 2), IsAt(2, 0, 1), IsAt(3, 0, 2)));
    // Removal treats a point index past the end differently from setting: it takes off the last
    // point.
    slime.RemovePlaneAreaPoint(0, 9);
    EXPECT_THAT(slime.planeArea[0].planeArea.back(), IsAt(2, 0, 1));
}

TEST_F(Authoring, AnAreaAvoidsTheScenesBlockAreasAndAddsItsChildren)
{
    Transform* blocks = nullptr;
    for (const char* part : {"SceneRoot", "AreaRoot", "BlockArea"})
        blocks = &SceneObject::Create(part, blocks).GetTransform();
    // The block area is found by its place in the tree, SceneRoot/AreaRoot/BlockArea, so these
    // names matter.
    auto& block = Add<MapDataArea>(blocks);
    auto& area = Add<MapDataArea>();
    // Stretches the unit square to x = 3, so that it has a second cell which the block does not
    // cover.
    area.SetPlaneAreaPoint(1, {3, 0, 1});
    area.SetPlaneAreaPoint(2, {3, 0, 2});
    auto& child = Add<MapDataArea>(&area.GetTransform());
    child.GetTransform().SetPosition({0, 0, 4});
    // Stores the edited vertices in their fixed-point form, which must be up to date before points
    // are generated or a copy is made.
    for (MapDataArea* each : {&block, &area, &child})
        each->OnBeforeSerialize();

    area.GeneratePoint();
    // The cells of the area have their centres at x = 1.5 and 2.5, and the block takes the first.
    // The child adds its own cell, moved by its position: 1.5 + 4 = 5.5 on z.
    EXPECT_THAT(area.generateEventFixPoint, ElementsAre(FPVector(FP::Ratio(5, 2), 0, FP::Ratio(3, 2)),
                                                        FPVector(FP::Ratio(3, 2), 0, FP::Ratio(11, 2))));

    // A copy gets its vertices back from their fixed-point form.
    const auto* const copy = Blueprint::Of(area.Object())->Instantiate().GetComponent<MapDataArea>();
    EXPECT_EQ(copy->planeArea, area.planeArea);
    EXPECT_EQ(copy->generateEventFixPoint, area.generateEventFixPoint);
}

TEST_F(Authoring, AKitchenSceneLoadsWithItsValuesAndReferences)
{
    CapturedLog log;
    // References are given by object name. Ferry names Path, which comes after it, so they cannot
    // be resolved while the children are read in order.
    SceneObject& top = Blueprint::Parse(R"({"children": [
        {"name": "Ferry", "components": [{"type": "Transform", "position": [1, 0, 2]},
            {"type": "MapDataMoveSplineConfig", "MoveType": 1, "pathArrays": ["Path"]},
            {"type": "MapDataHugeFood", "StationId": "7", "ElementId": 91, "Infinite": true}]},
        {"name": "Path", "components": [{"type": "MapDataBezierSpline", "selfRotation": 90}]},
        {"name": "Marker", "components": [{"type": "MapDataMovePosConfig", "BindMovePointConfig": "Ferry"}]}]})")
                           ->Instantiate();
    // One step is needed for Marker to take over the position of the object it is bound to.
    Run();

    const Transform& ferry = *top.GetTransform().Find("Ferry");
    const auto& mover = *ferry.GetComponent<MapDataMoveSplineConfig>();
    EXPECT_EQ(mover.moveType, MoveType::Plane);
    // The JSON leaves this value out, so it is the default of the component.
    EXPECT_EQ(mover.warningTime, 1500);
    EXPECT_EQ(mover.pathArrays.at(0)->SelfRotation(), 90);
    const auto& food = *ferry.GetComponent<MapDataHugeFood>();
    EXPECT_EQ(std::tuple(food.stationId, food.elementId, food.infinite), std::tuple("7", 91, true));
    EXPECT_THAT(top.GetTransform().Find("Marker")->Position(), IsAt(1, 0, 2));
    EXPECT_TRUE(log.lines.empty());
}

} // namespace
} // namespace brigade
