#pragma once

#include "battle/stages/conditions/OverObserver.h"

namespace brigade
{

class Food;

/// Watches the time run, in milliseconds. As type Forcewin it never ends the battle.
class TimeOutObserver final : public OverObserver
{
public:
    explicit TimeOutObserver(const OverCondition& condition) : OverObserver(condition) {}

    void Update(FP deltaTime) override;
};

/// Adds up the milliseconds that each of the team's foods spends about to burn. Its limit is in seconds.
class WarningTimeObserver final : public OverObserver
{
public:
    explicit WarningTimeObserver(const OverCondition& condition) : OverObserver(condition) {}

    void Start() override;
    void Update(FP deltaTime) override;

private:
    int ReportedValue(int) const override { return mValue / 1000; }
    void OnFoodWarning(Team team, Food* food);

    int mWarningCount = 0; ///< in this step
};

} // namespace brigade
