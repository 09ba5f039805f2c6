/*
 * Renders the notes of a sound to samples and packs samples as a WAV file. Synthesise sizes the
 * buffer, and MixNote adds each note to it as a sum of sines or as filtered noise, shaped by
 * EnvelopeAt. The noise notes of a sound share one generator, which starts from its default seed,
 * so the same notes in the same order give the same samples. The sum is bent into the range that
 * EncodeWav needs.
 */
#include "sounds/Synthesiser.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <numbers>
#include <random>

namespace brigade
{

namespace
{

constexpr double Tau = 2 * std::numbers::pi;
constexpr double Headroom = 0.3; ///< the level of a note of gain 1, so that a kitchen full of sounds does not clip
// Below half the sample rate, above which tones fold back and the tangent in BandNoise turns
// negative.
constexpr double HighestPitch = SampleRate * 0.45;

/// One sine of a timbre.
struct Partial
{
    double ratio; ///< to the note's pitch
    double level;
    double decay = 0; ///< per second, besides the note's envelope
};

std::vector<Partial> PartialsOf(Sound::Wave wave)
{
    switch (wave)
    {
    case Sound::Wave::Triangle:
        // Odd harmonics that fall with the square of their ratio and change sign: 0.9 / 9 = 0.1
        // and 0.9 / 25 = 0.036.
        return {{1, 0.9}, {3, -0.1}, {5, 0.036}};
    case Sound::Wave::Square:
        return {{1, 0.7}, {3, 0.23}, {5, 0.13}, {7, 0.08}, {9, 0.04}};
    case Sound::Wave::Saw:
        return {{1, 0.6}, {2, -0.3}, {3, 0.2}, {4, -0.14}, {5, 0.1}, {6, -0.07}, {7, 0.04}};
    case Sound::Wave::Bell:
        // Ratios that are not whole sound metallic, and the higher partials die sooner: at 18 per
        // second, a sixth is left after 0.1 s.
        return {{1, 0.7}, {2, 0.15, 3}, {2.76, 0.22, 8}, {5.4, 0.12, 18}};
    case Sound::Wave::Wood:
        return {{1, 0.9}, {3.93, 0.35, 35}, {9.2, 0.12, 90}};
    case Sound::Wave::Pluck:
        return {{1, 0.65}, {2, 0.35, 5}, {3, 0.2, 11}, {4, 0.12, 18}, {5, 0.07, 28}};
    default:
        return {{1, 1}};
    }
}

/// White noise through a state-variable band-pass filter, about equally loud at any pitch.
class BandNoise
{
public:
    double Next(double pitch)
    {
        constexpr double Damping = 0.9;
        const double white = static_cast<double>(mRandom()) / std::minstd_rand::max() * 2 - 1;
        // The pitch must be above 0 and below half the sample rate. The filter's state does not
        // depend on it, so it may change with each sample.
        const double g = std::tan(std::numbers::pi * pitch / SampleRate);
        const double band = (g * (white - mLow) + mBand) / (1 + g * (g + Damping));
        mBand = 2 * band - mBand;
        mLow += 2 * g * band;
        // Makes up for the narrower band at low pitches: the factor is about 6 at g = 0.01 and
        // about 1 at g = 1.
        return band * 0.6 * std::sqrt(Damping + (1 + g * g) / g);
    }

private:
    std::minstd_rand mRandom;
    double mBand = 0;
    double mLow = 0;
};

/// Begins and ends at 0, since a step would click.
double EnvelopeAt(const Sound::Note& note, double time)
{
    // The lower limit also avoids a division by 0 for an attack of 0.
    const double rise = std::min(time / std::max(note.attack, 0.001), 1.0);
    const double left = note.length - time;
    if (note.isSustained)
    {
        // Where a loop's end fades into its beginning, the amplitudes of tones add up, but of noise the powers.
        const double level = rise * std::min(left / std::max(note.attack, 0.02), 1.0);
        // Halfway through equal fades both levels are 0.5. Tones add up to 1, and noise at 0.71
        // each has squares that do. The fades are equal from an attack of 0.02 upwards.
        return note.wave == Sound::Wave::Noise ? std::sqrt(level) : level;
    }
    // The decay alone would leave 5% at the end, so the last quarter also falls to 0 in a straight
    // line.
    return rise * std::exp(-3 * time / note.length) * std::min(4 * left / note.length, 1.0);
}

std::size_t SamplesIn(double seconds)
{
    return static_cast<std::size_t>(std::lround(seconds * SampleRate));
}

void MixNote(const Sound::Note& note, BandNoise& noise, std::vector<float>& samples)
{
    const std::vector<Partial> partials = PartialsOf(note.wave);
    const std::size_t first = SamplesIn(note.start);
    double phase = 0;
    for (std::size_t index = 0, count = SamplesIn(note.length); index < count; ++index)
    {
        const double time = static_cast<double>(index) / SampleRate;
        // Slides evenly in semitones: from 220 to 880 it passes 440 halfway. Both pitches must be
        // above 0, which PitchOf ensures.
        const double pitch = note.pitch * std::pow(note.endPitch / note.pitch, time / note.length) *
                             std::exp2(note.vibratoDepth / 12 * std::sin(Tau * note.vibratoRate * time));
        // Summed up step by step, since pitch times time would jump when the pitch changes. It is
        // not wrapped at Tau, which would break partials such as 2.76.
        phase += Tau * pitch / SampleRate;

        double value = 0;
        if (note.wave == Sound::Wave::Noise)
            value = noise.Next(std::min(pitch, HighestPitch));
        else
            for (const Partial& partial : partials)
                if (partial.ratio * pitch < HighestPitch) // a higher one would alias
                    value += partial.level * std::exp(-partial.decay * time) * std::sin(phase * partial.ratio);
        // In a loop, what runs past the end is added to the beginning. Without one the buffer is
        // long enough for each note.
        samples[(first + index) % samples.size()] +=
            static_cast<float>(value * note.gain * Headroom * EnvelopeAt(note, time));
    }
}

} // namespace

std::vector<float> Synthesise(const Sound& sound)
{
    std::size_t count = SamplesIn(sound.loopLength);
    if (count == 0)
        for (const Sound::Note& note : sound.notes)
            count = std::max(count, SamplesIn(note.start) + SamplesIn(note.length));

    std::vector<float> samples(count);
    BandNoise noise;
    for (const Sound::Note& note : sound.notes)
        MixNote(note, noise, samples);
    for (float& sample : samples)
        sample = std::tanh(sample); // soft clipping
    return samples;
}

std::string EncodeWav(const std::vector<float>& samples)
{
    // The lowest byte comes first, as WAV demands: number(1, 2) gives the bytes 1 and 0.
    const auto number = [](std::int64_t value, int bytes)
    {
        std::string text;
        for (; bytes > 0; --bytes, value >>= 8)
            text += static_cast<char>(value);
        return text;
    };
    const std::int64_t size = std::ssize(samples) * 2;
    // PCM, one channel, samples per second, bytes per second, bytes per sample and bits per
    // sample: the 16 bytes announced after "fmt ".
    const std::string monoPcm16 =
        number(1, 2) + number(1, 2) + number(SampleRate, 4) + number(SampleRate * 2, 4) + number(2, 2) + number(16, 2);
    // The 36 bytes are "WAVE" with 4, the format chunk with 8 + 16, and the head of the data chunk
    // with 8.
    std::string file =
        "RIFF" + number(36 + size, 4) + "WAVEfmt " + number(16, 4) + monoPcm16 + "data" + number(size, 4);
    for (const float sample : samples)
        file += number(std::lround(sample * 32767), 2);
    return file;
}

} // namespace brigade
