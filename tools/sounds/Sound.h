#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace brigade
{

/// A sound as the synthesiser takes it: notes in time. docs/assets.md describes the notation.
struct Sound
{
    enum class Wave
    {
        Sine,
        Triangle,
        Square,
        Saw,
        Bell,
        Wood,
        Pluck,
        Noise
    };

    struct Note
    {
        Wave wave = Wave::Sine;
        double pitch = 440;    ///< in hertz; for noise, the centre of its band
        double endPitch = 440; ///< where it has slid to by its end
        double start = 0;      ///< in seconds, as all times
        double length = 0.2;
        double gain = 1;
        double attack = 0.003;
        bool isSustained = false; ///< keeps its level instead of decaying
        double vibratoRate = 0;   ///< in hertz
        double vibratoDepth = 0;  ///< in semitones
    };

    /// The sounds of a text. Throws std::invalid_argument with the line that it cannot read.
    static std::vector<Sound> ReadAll(std::string_view text);

    std::string name;
    double loopLength = 0; ///< what sounds beyond it wraps round to the beginning; 0 for a sound that ends
    std::vector<Note> notes;
};

} // namespace brigade
