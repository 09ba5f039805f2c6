/*
 * Puts the frame loop under load for 100,000 frames to show that objects, pools, timers, tweens
 * and queued calls leave nothing behind. One component starts work in every system and keeps
 * cutting part of it off by destroying its owner, clearing the pools or changing the scene. At the
 * end the test compares the finished callbacks, the living objects and the log with fixed bounds.
 */
#include "framework/resources/InstancePoolManager.h"
#include "framework/scene/FrameActionRunner.h"
#include "framework/scene/RoutineTimer.h"
#include "framework/ui/TweenUtil.h"
#include "platform/scene/Blueprint.h"
#include "platform/scene/MainThread.h"
#include "support/CapturedLog.h"
#include "support/PackedAssets.h"
#include "support/Scene.h"

#include <gtest/gtest.h>

namespace brigade
{
namespace
{

/// Keeps every part of the engine busy: effects come and go, objects live briefly, routines and tweens end and are cut
/// off.
class Bustle : public Component
{
public:
    static inline int sFinished = 0;

protected:
    void Update() override
    {
        const int frame = Clock::FrameCount();
        const auto finish = [] { ++sFinished; };
        auto& pools = *InstancePoolManager::Instance();
        // Even frames take the effect from the pool and odd frames give it back, so the same few
        // instances should be used over and over.
        if (frame % 2 == 0)
            mSmoke = pools.Get("effect/smoke.model", &GetTransform());
        else
            pools.Put(mSmoke.Get());

        if (frame % 10 == 0)
        {
            if (mGuest)
                mGuest->Destroy(); // in the middle of its walk and its wait
            SceneObject& guest = SceneObject::Create("guest", &GetTransform());
            mGuest = guest;
            // The duration runs from 0 to 1.5 seconds, so some walks end at once and others are
            // cut off by the next guest.
            TweenUtil::DoMove(guest.GetTransform(), 1, 2, 3, 0.25f * static_cast<float>(frame % 7), finish, 0,
                              Ease::InOutSine);
            RoutineTimer::StartTimer(guest.AddComponent<Bystander>(), 0.2f * static_cast<float>(frame % 9), {}, finish);
            TweenUtil::DelayCallBack("guest", 0.3f, finish, frame % 20 == 0);
            MainThread::Post(finish);
            FrameActionRunner::Instance()->ActionQueue.push_back(finish);
            FrameActionRunner::Instance()->StartAction();
        }
        if (frame % 1000 == 0)
        {
            // Switches between the two ways of killing tweens every 1000 frames.
            TweenUtil::KillAll(frame % 2000 == 0);
            pools.Clear();
            ClassPoolManager::Instance()->Clear();
            SceneManager::LoadScene("kitchen");
        }
    }

private:
    struct Bystander : Component
    {
    };

    Handle<SceneObject> mSmoke;
    Handle<SceneObject> mGuest;
};

class FrameLoopTest : public SceneTest
{
};

// The sanitizers tell whether anything is lost or touched after its end.
TEST_F(FrameLoopTest, RunsForLongWithoutGrowing)
{
    CapturedLog log;
    PackedAssets assets;
    assets.Add("effect/smoke.model", R"({"children": [{"components": [{"type": "ParticleSystem"}]}]})");
    assets.Open();
    const auto kitchen = Blueprint::Parse(R"({"children": [{"name": "Stove", "children": [{"name": "Pot"}]}]})");
    SceneManager::AddScene("kitchen", kitchen);

    SceneObject& object = SceneObject::Create("bustle");
    // Without this the first change of scene would remove the component, and the rest of the run
    // would test an idle loop.
    object.KeepAcrossScenes();
    object.AddComponent<Bustle>();
    Run(100'000);

    // Every tenth frame starts five callbacks, about 50,000 in all. Destroyed guests and killed
    // tweens lose some of them, so the bound is lower.
    EXPECT_GT(Bustle::sFinished, 30'000);
    // The scene changes about 100 times, so even one object lost at each change would break this
    // limit.
    EXPECT_LT(SceneManager::ObjectCount(), 20u);
    // front() is only reached if the check fails, when there is at least one line; gtest does not
    // evaluate the message otherwise.
    EXPECT_TRUE(log.lines.empty()) << log.lines.front().text;
}

} // namespace
} // namespace brigade
