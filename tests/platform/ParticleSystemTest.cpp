/*
 * Runs particle effects built from JSON for a number of frames and checks how many particles live,
 * where they are and how they look. The expected numbers fit frames of 0.125 seconds and particles
 * that live for one second. Effects stay in the scene, so those of earlier cases keep running
 * beside later ones.
 */
#include "platform/render/ParticleSystem.h"
#include "platform/scene/Blueprint.h"
#include "platform/scene/Transform.h"
#include "support/Scene.h"

#include <string>

namespace brigade
{
namespace
{

class ParticleSystemTest : public SceneTest
{
protected:
    static ParticleSystem& Effect(const std::string& fields, Transform* parent = nullptr)
    {
        return *Blueprint::Parse(R"({"ParticleSystem": {)" + fields + "}}")
                    ->Instantiate(parent)
                    .GetComponent<ParticleSystem>();
    }

    // Takes the first quad that is appended. With no particle alive, at() throws and the test
    // fails.
    static ParticleQuad Oldest(const ParticleSystem& system)
    {
        std::vector<ParticleQuad> quads;
        system.AppendQuads(quads);
        return quads.at(0);
    }
};

TEST_F(ParticleSystemTest, EmitsAsItIsTold)
{
    // A rate of 4 gives 2.5 particles in 5 frames, of which 2 are out. At 16 a second, 40 frames
    // emit 80, but only the last second's 16 still live. An effect that does not loop counts as
    // playing until its last particle is gone, here in frame 9.
    const struct
    {
        const char* fields;
        int frames;
        int count;
        bool isPlaying;
    } cases[] = {
        {R"("rate": 4)", 5, 2, true},
        {R"("rate": 16)", 40, 16, true},
        {R"("rate": 1e30, "maxParticles": 9)", 2, 9, true},
        {R"("rate": 80, "loop": false, "duration": 0.2)", 4, 16, true},
        {R"("burst": 5, "loop": false, "duration": 0)", 8, 5, true},
        {R"("burst": 5, "loop": false, "duration": 0)", 9, 0, false},
        {R"("burst": 5, "duration": 0.25)", 5, 15, true},
        {R"("burst": 5, "playOnAwake": false)", 2, 0, false},
    };
    for (const auto& [fields, frames, count, isPlaying] : cases)
    {
        ParticleSystem& system = Effect(fields);
        Run(frames);
        EXPECT_EQ(system.ParticleCount(), count) << fields;
        EXPECT_EQ(system.IsPlaying(), isPlaying) << fields;
    }
}

TEST_F(ParticleSystemTest, ParticlesFlyGrowAndFadeInTheirSpace)
{
    for (const bool isLocal : {false, true})
    {
        ParticleSystem& original = Effect(R"("burst": 1, "size": [1, 1], "sizeOverLife": [1, 3],
            "color": "#FF0000", "colorOverLife": ["#FFFFFF", "#FFFFFF00"])");
        original.isLocal = isLocal;
        auto& system = *Blueprint::Of(original.Object())->Instantiate().GetComponent<ParticleSystem>();
        system.GetTransform().SetPosition({0, 0, 5});
        system.GetTransform().SetEulerAngles({0, 0, -90});
        system.GetTransform().SetLocalScale({2, 2, 2});
        Run(5);
        // Moved after the last frame, so only local particles may follow, to z = 7. The particle
        // is at half its life: its size is 1 * 2 * 2 = 4 with the scale, and its alpha 0.5.
        system.GetTransform().SetPosition({0, 0, 7});

        const ParticleQuad quad = Oldest(system);
        EXPECT_LT(Length(quad.position - Vector3{1, 0, isLocal ? 7.0f : 5.0f}), 1e-3);
        EXPECT_NEAR(quad.size, 4, 1e-4);
        EXPECT_EQ(quad.color, (Color{1, 0, 0, 0.5f}));
    }
}

TEST_F(ParticleSystemTest, APauseHoldsTheWholeEffectAndResumingStartsNothingNew)
{
    ParticleSystem& steam = Effect(R"("rate": 8)");
    ParticleSystem& bubbles = Effect(R"("rate": 8)", &steam.GetTransform());
    ParticleSystem& sparks = Effect(R"("burst": 3, "loop": false, "playOnAwake": false)", &steam.GetTransform());
    Run(3);
    steam.Pause();
    const Vector3 held = Oldest(bubbles).position;
    Run(20);
    EXPECT_EQ(Oldest(bubbles).position, held);
    EXPECT_FALSE(sparks.IsPaused());

    steam.Play();
    Run();
    EXPECT_EQ(bubbles.ParticleCount(), 4);
    EXPECT_EQ(sparks.ParticleCount(), 0);

    // The first Play only resumed what was paused. This one finds the effect running and so starts
    // the sparks as well.
    steam.Play();
    Run();
    steam.Stop();
    Run();
    EXPECT_EQ(bubbles.ParticleCount(), 5);
    EXPECT_EQ(sparks.ParticleCount(), 3);

    steam.Object().SetActive(false);
    EXPECT_EQ(bubbles.ParticleCount(), 0);
}

} // namespace
} // namespace brigade
