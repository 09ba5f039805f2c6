/*
 * Takes instances from the pool manager, changes them, puts them back and checks what the next
 * caller receives. An instance handed back is switched off and parked under the manager's own
 * transform, and it is reset by the time it is handed out again. Further tests cover instances
 * made in advance, the release of idle ones, and instances the manager has no pool for. Object
 * identity matters throughout: many checks hold only because the same instance comes back.
 */
#include "framework/resources/InstancePoolManager.h"
#include "platform/scene/RectTransform.h"
#include "platform/scene/VectorMath.h"
#include "support/CapturedLog.h"
#include "support/PackedAssets.h"
#include "support/Scene.h"

#include <gtest/gtest.h>

namespace brigade
{
namespace
{

class InstancePoolTest : public SceneTest
{
protected:
    InstancePoolTest()
    {
        // Inactive and away from the origin, so a test can see that Get switches the instance on
        // and that a reset returns to the model's position, not to zero.
        assets.Add(
            "food/rice.model",
            R"({"name": "Rice", "active": false, "components": [{"type": "Transform", "position": [1, 2, 3]}]})");
        assets.Add("effect/smoke.model", R"({"children": [{"components": [{"type": "ParticleSystem"}]},
                                                          {"components": [{"type": "ParticleSystem"}]}]})");
        assets.Add("ui/item.model",
                   R"({"components": [{"type": "RectTransform", "sizeDelta": [30, 40], "rotation": [0, 0, 10]}]})");
        assets.Open();
    }

    CapturedLog log;
    PackedAssets assets;
    InstancePoolManager& manager = *InstancePoolManager::Instance();
    Transform& root = SceneObject::Create("root").GetTransform();
};

TEST_F(InstancePoolTest, HandsOutTheLatestIdleInstanceLikeANewOne)
{
    SceneObject* const a = manager.Get("food/rice.model", &root);
    SceneObject* const b = manager.Get("food/rice.model", &root);
    ASSERT_NE(a, nullptr);
    EXPECT_NE(a, b);
    EXPECT_TRUE(a->ActiveInHierarchy());

    a->GetTransform().SetLocalPosition({9, 9, 9});
    a->GetTransform().SetLocalScale({2, 2, 2});
    manager.Put(a);
    manager.Put(b);
    EXPECT_FALSE(a->ActiveSelf());
    // Idle instances hang under the manager, so the parent they were used under no longer holds
    // them.
    EXPECT_EQ(a->GetTransform().Parent(), &manager.GetTransform());

    // The pool works as a stack: b was put back after a and therefore comes out first.
    EXPECT_EQ(manager.Get("food/rice.model", &root), b);
    EXPECT_EQ(manager.Get("food/rice.model", nullptr), a);
    EXPECT_TRUE(a->ActiveInHierarchy());
    // A null parent puts the instance at the top of the scene instead of leaving it under the
    // manager.
    EXPECT_EQ(a->GetTransform().Parent(), nullptr);
    EXPECT_EQ(a->GetTransform().LocalPosition(), (Vector3{1, 2, 3}));
    EXPECT_EQ(a->GetTransform().LocalScale(), (Vector3{1, 1, 1}));
}

TEST_F(InstancePoolTest, ResetsEffectsAndRectangles)
{
    SceneObject* const smoke = manager.Get("effect/smoke.model", &root);
    for (ParticleSystem* const system : smoke->GetComponentsInChildren<ParticleSystem>())
        system->Emit(5);
    manager.Put(smoke);
    // The particle counts below prove a reset only if this is the very instance that emitted,
    // hence the assertion.
    ASSERT_EQ(manager.Get("effect/smoke.model", &root), smoke);
    for (const ParticleSystem* const system : smoke->GetComponentsInChildren<ParticleSystem>())
        EXPECT_EQ(system->ParticleCount(), 0);

    SceneObject* const item = manager.Get("ui/item.model", &root);
    // The cast is valid because the model lists a RectTransform as the object's transform.
    auto& rect = static_cast<RectTransform&>(item->GetTransform());
    rect.sizeDelta = {1, 1};
    rect.pivot = {0, 0};
    rect.SetLocalEulerAngles({0, 0, 90});
    manager.Put(item);
    // The result is not needed: the pool hands the one idle item out again, so rect still refers
    // to it.
    manager.Get("ui/item.model", &root);
    EXPECT_EQ(rect.sizeDelta, (Vector2{30, 40}));
    EXPECT_EQ(rect.pivot, (Vector2{0.5f, 0.5f}));
    // The model says 10, yet the 90 set before Put remains, unlike the size and the pivot.
    EXPECT_NEAR(rect.LocalEulerAngles().z, 90, 1e-3f) << "a UI element keeps its rotation";
}

TEST_F(InstancePoolTest, MakesInstancesInAdvanceOnce)
{
    manager.PreLoad("food/rice.model", 3);
    manager.StartPreLoad();
    // The pool already holds 3, and a second request for 5 neither tops it up to 5 nor adds 5
    // more.
    manager.PreLoad("food/rice.model", 5);
    manager.StartPreLoad();
    const InstancePool& pool = manager.TryGetInstancePool("food/rice.model");
    EXPECT_EQ(pool.TotalCount(), 3);
    EXPECT_EQ(pool.ActiveCount(), 0);
    EXPECT_EQ(manager.GetTransform().ChildCount(), 3);
    EXPECT_FALSE(manager.GetTransform().GetChild(0)->Object().ActiveSelf());
}

TEST_F(InstancePoolTest, ReleasesWhatIsIdle)
{
    manager.PreLoad("food/rice.model", 5);
    manager.StartPreLoad();
    SceneObject* const a = manager.Get("food/rice.model", &root);
    SceneObject* const b = manager.Get("food/rice.model", &root);
    manager.ReleaseAllUnused();
    const InstancePool& pool = manager.TryGetInstancePool("food/rice.model");
    // Of 5 instances 2 are in use, so the 3 idle ones go and the total equals the active count.
    EXPECT_EQ(pool.TotalCount(), 2);
    EXPECT_EQ(pool.ActiveCount(), 2);
    // The pool's count is right at once, but the children of the manager are counted after the
    // scene has run.
    Run();
    EXPECT_EQ(manager.GetTransform().ChildCount(), 0);

    manager.Put(a);
    manager.Put(b);
    manager.ReleaseAllUnused();
    EXPECT_FALSE(a->IsAlive());
    // Asking for a pool that has been emptied still gives a usable pool with a count of 0.
    EXPECT_EQ(manager.TryGetInstancePool("food/rice.model").TotalCount(), 0);
}

TEST_F(InstancePoolTest, DestroysWhatItDoesNotKnow)
{
    // Null is accepted and ignored.
    manager.Put(nullptr);
    SceneObject& stranger = SceneObject::Create("stranger");
    // No pool made this object, so Put destroys it instead of parking it.
    manager.Put(&stranger);
    EXPECT_FALSE(stranger.IsAlive());

    SceneObject* const late = manager.Get("food/rice.model", &root);
    manager.Clear();
    // Clear dropped the pool while this instance was in use, so on its return it is treated like a
    // stranger.
    manager.Put(late);
    EXPECT_FALSE(late->IsAlive());

    EXPECT_EQ(manager.Get("food/missing.model", &root), nullptr);
    EXPECT_TRUE(log.Has(LogLevel::Error, "预设资源出错2：food/missing.model"));

    // One that was destroyed while it lay in the pool is not handed out again.
    SceneObject* const parked = manager.Get("food/rice.model", &root);
    manager.Put(parked);
    parked->Destroy();
    SceneObject* const fresh = manager.Get("food/rice.model", &root);
    EXPECT_TRUE(fresh->IsAlive());
    // The destroyed instance no longer counts; the total is the fresh one alone.
    EXPECT_EQ(manager.TryGetInstancePool("food/rice.model").TotalCount(), 1);
}

/// Clears the pools when it is disabled, as a script may.
class PoolClearer : public Component
{
    // Put switches the instance off, which brings control here, so the pools vanish while Put is
    // still working with one of them.
    void OnDisable() override { InstancePoolManager::Instance()->Clear(); }
};

TEST_F(InstancePoolTest, MayBeClearedDuringAPut)
{
    // A handle instead of a plain pointer, because it can still be asked about the object after
    // that is destroyed.
    const Handle<SceneObject> rice = manager.Get("food/rice.model", &root);
    rice->AddComponent<PoolClearer>();
    manager.Put(rice.Get());
    EXPECT_FALSE(rice) << "it went with its pool";
    EXPECT_NE(manager.Get("ui/item.model", &root)->Name(), "Rice");
}

} // namespace
} // namespace brigade
