/*
 * Reads a text of sounds into notes with absolute times. ReadAll goes line by line: a line that
 * starts without white space opens a sound, and an indented one adds a voice to the sound opened
 * last. A Voice gathers its whole line before AppendNotes lays out the steps, so a setting holds
 * for all of them wherever it stands. Errors are thrown with the bare reason, and ReadAll adds the
 * line.
 */
#include "sounds/Sound.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <cmath>
#include <sstream>
#include <stdexcept>

namespace brigade
{

namespace
{

// In the order of Sound::Wave, since ReadLine casts the index: "bell" is at 4, as is Wave::Bell.
constexpr std::array<std::string_view, 8> WaveNames{"sine", "triangle", "square", "saw",
                                                    "bell", "wood",     "pluck",  "noise"};

double ReadNumber(std::istream& words)
{
    double number = 0;
    if (!(words >> number) || number < 0)
        throw std::invalid_argument("expected a number that is not negative");
    return number;
}

/// Hertz of "440", "A4", "F#3" or "Bb2".
double PitchOf(const std::string& text)
{
    std::istringstream word(text);
    // The index in the string is the number of semitones above C, with blanks for the black keys:
    // C is 0, E 4, F 5, A 9. Anything else is read as hertz.
    const std::size_t letter = std::string_view("C D EF G A B").find(static_cast<char>(word.peek()));
    double pitch = 0;
    if (letter == std::string_view::npos)
        pitch = ReadNumber(word);
    else
    {
        word.ignore();
        double semitone = static_cast<double>(letter);
        if (word.peek() == '#' || word.peek() == 'b')
            semitone += word.get() == '#' ? 1 : -1;
        // A4 is the reference, with octaves counted from C. For "Bb2" the semitone is 10, so 440 *
        // 2^(-2 + 1/12) gives about 116.5.
        pitch = 440 * std::exp2(ReadNumber(word) - 4 + (semitone - 9) / 12);
    }
    // The end is reached only if the number was the last thing in the text, so "440x" is refused.
    if (pitch <= 0 || !word.eof())
        throw std::invalid_argument("'" + text + "' is no pitch");
    return pitch;
}

/// One line of a sound: an instrument and what it plays, step by step.
class Voice
{
public:
    Voice(Sound::Wave wave, std::istream& words)
    {
        mNote.wave = wave;
        for (std::string word; words >> word;)
            ReadWord(word, words);
        if (mSteps.empty())
            throw std::invalid_argument("expected a pitch");
    }

    void AppendNotes(std::vector<Sound::Note>& notes) const
    {
        // A time of 0 counts as not given. "every 0.25" alone gives notes of 0.25 that touch, and
        // "for 0.1 every 0.25" leaves gaps.
        const double length = mLength > 0 ? mLength : mInterval > 0 ? mInterval : mNote.length;
        const double interval = mInterval > 0 ? mInterval : length;
        // Starts past the notes of earlier voices, so a leading "-" lengthens none of them.
        std::size_t lastChord = notes.size();
        // The index runs on through the repeats, and time with it: of three steps played twice,
        // index 4 is the second step, four intervals in.
        for (std::size_t index = 0; index < mSteps.size() * mTimes; ++index)
        {
            const std::string& step = mSteps[index % mSteps.size()];
            if (step == "-")
            {
                // Holds the whole last chord for another step: "C4 - -" at "every 0.5" lasts 1.5.
                for (std::size_t tied = lastChord; tied < notes.size(); ++tied)
                    notes[tied].length += interval;
                continue;
            }
            // Also set for a rest, whose empty chord adds no notes, so a "-" after it lengthens
            // nothing.
            lastChord = notes.size();
            std::istringstream chord(step == "." ? "" : step);
            for (std::string pitch; std::getline(chord, pitch, '+');)
            {
                // "C4>G4" slides from one to the other. Without a '>' the position is npos, and
                // substr takes the whole text.
                const std::size_t slide = pitch.find('>');
                Sound::Note& note = notes.emplace_back(mNote);
                note.pitch = PitchOf(pitch.substr(0, slide));
                note.endPitch = slide == std::string::npos ? note.pitch : PitchOf(pitch.substr(slide + 1));
                note.start += static_cast<double>(index) * interval;
                note.length = length;
            }
        }
    }

private:
    void ReadWord(const std::string& word, std::istream& words)
    {
        // A word that is no setting becomes a step, so a misspelt one is refused only when PitchOf
        // reads it. "|" is skipped and may divide the steps at will.
        if (word == "for")
            mLength = ReadNumber(words);
        else if (word == "every")
            mInterval = ReadNumber(words);
        else if (word == "times")
            mTimes = static_cast<std::size_t>(ReadNumber(words));
        else if (word == "at")
            mNote.start = ReadNumber(words);
        else if (word == "gain")
            mNote.gain = ReadNumber(words);
        else if (word == "attack")
            mNote.attack = ReadNumber(words);
        else if (word == "hold")
            mNote.isSustained = true;
        else if (word == "vibrato")
        {
            mNote.vibratoRate = ReadNumber(words);
            mNote.vibratoDepth = ReadNumber(words);
        }
        else if (word != "|")
            mSteps.push_back(word);
    }

    Sound::Note mNote; ///< what its notes have in common
    std::vector<std::string> mSteps;
    double mLength = 0;
    double mInterval = 0;
    std::size_t mTimes = 1;
};

void ReadLine(const std::string& line, std::vector<Sound>& sounds)
{
    std::istringstream words(line.substr(0, line.find("//")));
    std::string word;
    if (!(words >> word))
        return;

    // A word was found, so the line is not empty and front() exists.
    if (!std::isspace(static_cast<unsigned char>(line.front())))
    {
        Sound& sound = sounds.emplace_back();
        sound.name = word;
        if (!(words >> word))
            return;
        if (word != "loop")
            throw std::invalid_argument("expected 'loop'");
        sound.loopLength = ReadNumber(words);
        return;
    }

    const auto wave = std::ranges::find(WaveNames, word);
    if (sounds.empty() || wave == WaveNames.end())
        throw std::invalid_argument("expected a wave below the name of a sound");
    Voice(static_cast<Sound::Wave>(wave - WaveNames.begin()), words).AppendNotes(sounds.back().notes);
}

} // namespace

std::vector<Sound> Sound::ReadAll(std::string_view text)
{
    std::vector<Sound> sounds;
    std::istringstream lines{std::string(text)};
    for (std::string line; std::getline(lines, line);)
        try
        {
            ReadLine(line, sounds);
        }
        catch (const std::invalid_argument& error)
        {
            // The brackets make a std::string first, as two C strings cannot be added.
            throw std::invalid_argument(error.what() + (": " + line));
        }
    return sounds;
}

} // namespace brigade
