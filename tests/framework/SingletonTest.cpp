#include "core/Singleton.h"
#include "framework/scene/ComponentSingleton.h"
#include "platform/scene/Blueprint.h"
#include "support/Scene.h"

#include <gtest/gtest.h>

namespace brigade
{
namespace
{

struct Cellar : Singleton<Cellar>
{
    Cellar() { ++sCreated; }
    void Clear() override { IsInit = false; }
    static inline int sCreated = 0;
};

TEST(Singleton, IsCreatedOnceAndNeverAgainAfterDestroy)
{
    // A destroyed singleton is never freed; a pointer that stays tells the leak checker so.
    static Cellar* volatile cellar = Cellar::Instance();
    ASSERT_TRUE(cellar != nullptr);
    EXPECT_TRUE(Cellar::Instance() == cellar);
    Cellar::Destroy();
    EXPECT_EQ(Cellar::Instance(), nullptr);
    EXPECT_EQ(Cellar::sCreated, 1);
}

struct Steward : PersistentComponentSingleton<Steward>
{
    void Clear() override {}
};

struct Stage : SceneComponentSingleton<Stage>
{
    void Clear() override {}
};

class ComponentSingletonTest : public SceneTest
{
protected:
    static void ChangeScene()
    {
        const auto scene = Blueprint::Parse("{}");
        SceneManager::AddScene("empty", scene);
        SceneManager::LoadScene("empty");
    }
};

TEST_F(ComponentSingletonTest, IsFoundOrCreatedAndEndsWithItsObject)
{
    const Handle<Steward> steward = Steward::Instance();
    const Handle<Stage> stage = Stage::Instance();
    EXPECT_EQ(steward->Object().Name(), "Steward");
    EXPECT_EQ(Steward::Instance(), steward.Get());

    ChangeScene();
    EXPECT_TRUE(steward);
    EXPECT_FALSE(stage);

    // One that waits in the scene is taken before a new one is made; a second one changes nothing.
    Stage& waiting = SceneObject::Create("theatre").AddComponent<Stage>();
    EXPECT_EQ(Stage::Instance(), &waiting);
    SceneObject::Create("other").AddComponent<Stage>().Destroy();
    EXPECT_EQ(Stage::Instance(), &waiting);

    steward->Object().Destroy();
    Steward* const fresh = Steward::Instance();
    EXPECT_TRUE(fresh->IsAlive());
    EXPECT_NE(fresh, nullptr);
    EXPECT_FALSE(steward);
}

} // namespace
} // namespace brigade
