/*
 * Reads short sound texts, synthesises them and measures the samples. Play turns the first sound
 * of a text into samples, and HertzBetween estimates the pitch of a stretch by counting how often
 * the signal rises through zero. The tests cover timing, loops, loudness, the WAV form that
 * AudioClip reads, and texts that must be refused.
 */
#include "sounds/Synthesiser.h"

#include "platform/audio/AudioClip.h"

#include <algorithm>
#include <cmath>
#include <gtest/gtest.h>
#include <numeric>

namespace brigade
{

namespace
{

std::vector<float> Play(const std::string& text)
{
    return Synthesise(Sound::ReadAll(text).at(0));
}

// Starts one sample late because each is compared with the one before. The result moves in steps
// of 1 / (to - from), so a window of 0.1 s is exact to 10 Hz at best and needs a wide tolerance.
double HertzBetween(const std::vector<float>& samples, double from, double to)
{
    int rises = 0;
    for (auto index = static_cast<std::size_t>(from * SampleRate) + 1; index < to * SampleRate; ++index)
        rises += samples.at(index - 1) < 0 && samples.at(index) >= 0;
    return rises / (to - from);
}

TEST(Synthesiser, PlaysNotesRestsTiesAndSlidesInTime)
{
    // Starts at 1 s in steps of 0.5 s: A4, a rest, C#5 held by the tie for two steps, then the
    // slide, which ends at 3.5 s. Halfway, at 3.25 s, the slide is at 400 Hz, the geometric mean
    // of 200 and 800, and not at 500.
    const auto samples = Play("Tune // of one voice\n  sine A4 . | C#5 - 200>800 every 0.5 at 1 hold");
    ASSERT_EQ(samples.size(), 3.5 * SampleRate);
    EXPECT_EQ(HertzBetween(samples, 0, 1), 0);
    EXPECT_NEAR(HertzBetween(samples, 1, 1.5), 440, 3);
    EXPECT_EQ(HertzBetween(samples, 1.5, 2), 0);
    EXPECT_NEAR(HertzBetween(samples, 2, 3), 554, 3);
    EXPECT_NEAR(HertzBetween(samples, 3.2, 3.3), 400, 15);
}

TEST(Synthesiser, WrapsTheTailOfALoopRound)
{
    // The tone runs from 0.75 to 1.25 s in a loop of one second, so its last quarter sounds at the
    // start.
    const auto samples = Play("Hum loop 1\n  sine 300 at 0.75 for 0.5 hold");
    ASSERT_EQ(samples.size(), SampleRate);
    EXPECT_NEAR(HertzBetween(samples, 0, 0.25), 300, 8);
    EXPECT_EQ(HertzBetween(samples, 0.3, 0.7), 0);
}

TEST(Synthesiser, ALoopOfHeldNoiseIsEvenlyLoud)
{
    // The last 0.3 s of the noise overlap its attack at the start of the loop. The first window
    // lies within that overlap and must be about as loud as the middle.
    const auto samples = Play("Wind loop 1\n  noise 3000 for 1.3 hold attack 0.3");
    const auto loudness = [&](double from, double to)
    {
        const auto at = [&](double time) { return samples.begin() + std::lround(time * SampleRate); };
        return std::sqrt(std::inner_product(at(from), at(to), at(from), 0.0) / (to - from));
    };
    EXPECT_NEAR(loudness(0.08, 0.22) / loudness(0.4, 0.9), 1, 0.15);
}

TEST(Synthesiser, MakesEveryWaveAudibleWithoutClicksInAFileThatTheGameReads)
{
    for (const std::string wave : {"sine", "triangle", "square", "saw", "bell", "wood", "pluck", "noise"})
        for (const std::string pitch : {"80", "8000"})
        {
            SCOPED_TRACE(wave + " " + pitch);
            const auto samples = Play("Note\n  " + wave + " " + pitch + " for 0.4");
            EXPECT_GT(std::ranges::max(samples), 0.1);
            EXPECT_LT(std::ranges::max(samples), 0.7);
            // A click would come from a first or last sample far from zero.
            EXPECT_LT(std::abs(samples.front()) + std::abs(samples.back()), 0.001);
            EXPECT_NEAR(AudioClip::Parse(EncodeWav(samples))->Length(), 0.4, 0.001);
        }
}

TEST(Synthesiser, RefusesWhatItCannotRead)
{
    // Each text breaks a different rule, such as a missing name, an unknown wave or a negative
    // start. A slide from 0 has no ratio to follow. ReadAll itself must throw, before anything is
    // synthesised.
    for (const char* text : {"  sine 440", "A\n  flute 440", "A\n  sine", "A\n  sine H4", "A\n  sine 440Hz",
                             "A\n  sine 0>440", "A\n  sine 440 for", "A\n  sine 440 at -1", "A lop 2"})
        EXPECT_THROW(Sound::ReadAll(text), std::invalid_argument) << text;
}

} // namespace

} // namespace brigade
