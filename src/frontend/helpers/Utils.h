#pragma once

#include "framework/scene/UtilsTime.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace brigade
{

/// Small helpers for numbers, lists and dates.
class Utils
{
public:
    static constexpr float kFloatEpsinon = 1e-6f;
    static constexpr double kDoubleEpsinon = 1e-8f;

    static bool FloatEqual(float a, float b) { return !(std::abs(a - b) > kFloatEpsinon); }
    static bool DoubleEqual(double a, double b) { return !(std::abs(a - b) > kDoubleEpsinon); }

    /// Splits at each of the separators; throws std::invalid_argument for a part that is no number.
    static std::vector<int> SplitString2Int32s(std::string_view text, std::string_view separators)
    {
        std::vector<int> numbers;
        for (size_t start = 0; start <= text.size();)
        {
            const size_t end = std::min(text.find_first_of(separators, start), text.size());
            const auto read = std::from_chars(text.data() + start, text.data() + end, numbers.emplace_back());
            if (read.ec != std::errc() || read.ptr != text.data() + end)
                throw std::invalid_argument("not a list of numbers: " + std::string(text));
            start = end + 1;
        }
        return numbers;
    }

    /// Unlike std::clamp it takes crossed bounds: the lower is tested first.
    template <class T>
    static T Limit(T value, T min, T max)
    {
        return value < min ? min : value > max ? max : value;
    }

    /// The time since a local date; throws for a text that is none.
    static double GetSeconds(std::string_view date) { return UtilsTime::GetTime(date); }
    static double GetMilliseconds(std::string_view date) { return GetSeconds(date) * 1000; }

    static bool CheckOpen() { return true; }
    static int CalcAllHeroFightCapacity() { return 0; }
};

} // namespace brigade
