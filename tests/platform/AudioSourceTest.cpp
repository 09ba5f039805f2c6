/*
 * Checks when a source counts as playing and how loud it is heard, without any sound being judged
 * by ear. The tests move time on with Clock::NextFrame and compare IsPlaying with the length of a
 * generated tone. Loudness combines the source's own volume, its mixer group and the presence of a
 * listener.
 */
#include "platform/audio/AudioSource.h"
#include "platform/audio/AudioListener.h"
#include "support/Scene.h"
#include "support/Tone.h"

namespace brigade
{
namespace
{

class AudioSourceTest : public SceneTest
{
protected:
    // The object has to stay declared above the source, whose initialiser uses it.
    SceneObject& object = SceneObject::Create("Radio");
    AudioSource& source = object.AddComponent<AudioSource>();
};

TEST_F(AudioSourceTest, PlaysAsLongAsItsClip)
{
    source.SetClip(AudioClip::Parse(Tone(2)));
    EXPECT_NEAR(source.Clip()->Length(), 2, 0.01);
    source.Play();

    Clock::NextFrame(1.5);
    EXPECT_TRUE(source.IsPlaying());
    source.Pause();
    EXPECT_FALSE(source.IsPlaying());
    // Paused time does not count: 1.5 s before the pause and 0.6 s after it make 2.1 s, just past
    // the end of the clip.
    Clock::NextFrame(10);
    source.UnPause();
    EXPECT_TRUE(source.IsPlaying());
    Clock::NextFrame(0.6);
    EXPECT_FALSE(source.IsPlaying());

    source.SetLoop(true);
    source.Play();
    Clock::NextFrame(100);
    EXPECT_TRUE(source.IsPlaying());
    object.SetActive(false);
    EXPECT_FALSE(source.IsPlaying());
}

TEST(AudioSource, PlaysToItsEndWhenItBeginsLateInASlowFrame)
{
    // In a process of its own, where no other test has taken the clock in hand.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const auto play = []
    {
        // The frame is set 500 s into the past. If the start were counted from the beginning of
        // the frame, the 100 s clip would be over by the next one, so it has to count from the
        // call of Play.
        constexpr double SinceFrameBegan = 500;
        Clock::NextFrame(-SinceFrameBegan);
        auto& source = SceneObject::Create("Radio").AddComponent<AudioSource>();
        source.SetClip(AudioClip::Parse(Tone(100)));
        source.Play();
        Clock::NextFrame();
        std::exit(source.IsPlaying() ? 0 : 1);
    };
    EXPECT_EXIT(play(), testing::ExitedWithCode(0), "");
}

TEST_F(AudioSourceTest, IsHeardThroughItsGroupWhenSomebodyListens)
{
    AudioMixer mixer({"VolumeMusic/Music", "VolumeEffect/Effect"});
    source.SetOutputGroup(mixer.FindGroup("VolumeEffect/Effect"));
    EXPECT_EQ(source.Loudness(), 0);
    object.AddComponent<AudioListener>();
    EXPECT_EQ(source.Loudness(), 1);

    mixer.SetFloat("VolumeMusic", -80);
    EXPECT_EQ(source.Loudness(), 1);
    mixer.SetFloat("VolumeEffect", -20);
    source.SetVolume(0.5f);
    // A level of -20 dB is a factor of 0.1, and 0.1 * 0.5 = 0.05.
    EXPECT_NEAR(source.Loudness(), 0.05f, 1e-6f);
}

TEST_F(AudioSourceTest, RefusesWhatIsNoSound)
{
    EXPECT_THROW(AudioClip::Parse("not a sound"), std::runtime_error);
    EXPECT_THROW(AudioClip::Parse(""), std::runtime_error);
}

} // namespace
} // namespace brigade
