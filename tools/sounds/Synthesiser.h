#pragma once

#include "sounds/Sound.h"

#include <string>
#include <vector>

namespace brigade
{

/// That of the game's sound output, which would else convert each sound at its load.
inline constexpr int SampleRate = 44100;

/// The mono samples of a sound, between -1 and 1. The same sound always gives the same samples.
std::vector<float> Synthesise(const Sound& sound);

/// The content of a 16-bit WAV file.
std::string EncodeWav(const std::vector<float>& samples);

} // namespace brigade
