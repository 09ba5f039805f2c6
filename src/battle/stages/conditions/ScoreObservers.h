#pragma once

#include "battle/stages/conditions/OverObserver.h"

#include <optional>

namespace brigade
{

/// Watches the team's score, its score in the last minute, or its lead over the other side. With the outcomes Quit and
/// Continue its stars follow the value both ways.
class ScoreObserver final : public OverObserver
{
public:
    explicit ScoreObserver(const OverCondition& condition) : OverObserver(condition) {}

    void Start() override;

private:
    void CountStars() override;
    void ChangeScore(int score, Team team);
    int Lead() const;
};

/// Gives the team a score to start with, drains it faster and faster, and is done when nothing is left.
class ScoreReductionObserver final : public OverObserver
{
public:
    explicit ScoreReductionObserver(const OverCondition& condition);

    void Start() override;
    void Update(FP deltaTime) override;

private:
    void ChangeScore(int score, Team team);

    std::optional<int> mInitScore;
    FP mTimer;       ///< milliseconds since the last reduction
    FP mAttenuation; ///< the points lost each second, at first
    FP mGrowing;     ///< what each second of battle adds to that
};

} // namespace brigade
