#pragma once

#include <array>
#include <cstddef>
#include <iterator>

namespace brigade
{

/// What the picture may cost.
struct Quality
{
    int samples;       ///< of the anti-aliasing; 0 for none
    bool smoothsEdges; ///< in the finished picture, which costs far less than samples
    int shadowTaps;    ///< of soft shadows
    int shadowSize;    ///< texels along a side of the shadow map
    float resolution;  ///< of the 3D pass, as a part of the screen's
    bool hasLowDetail; ///< LOD: for the meshes of what is far away
};

/// Lowers the quality while frames take too long, and tries a higher one as soon as that may fit.
class QualityGovernor
{
public:
    /// From the full look down.
    static constexpr std::array<Quality, 5> Levels{{{4, false, 12, 2048, 1, false},
                                                    {0, true, 4, 1024, 1, true},
                                                    {0, false, 1, 1024, 1, true},
                                                    {0, false, 1, 1024, 0.75f, true},
                                                    {0, false, 1, 1024, 0.5f, true}}};

    /// Seconds of drawing that leave a frame at 30 Hz some time for the game.
    static constexpr double Budget = 0.030;

    /// Starts at the full look, or at the least.
    explicit QualityGovernor(bool startsLow = false) : mLevel(startsLow ? std::ssize(Levels) - 1 : 0) {}

    /// An index of Levels.
    int Level() const { return mLevel; }

    /// Takes the seconds that drawing a frame took, and the best level that is allowed.
    void Report(double seconds, int best = 0);

private:
    int mLevel;
    std::array<double, 7> mTimes{}; ///< judged by their median: a frame that loads or compiles does not count
    std::size_t mCount = 0;
    int mEasyRounds = 0;
    int mPatience = 1;    ///< easy rounds before a higher level is tried
    int mTrialRounds = 0; ///< until the level that was tried last has proved itself
};

} // namespace brigade
