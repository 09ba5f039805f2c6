#pragma once

#include "battle/stages/conditions/OverObserver.h"

namespace brigade
{

/// Base of the end conditions with rules of their own for their team's serves.
class ServingObserver : public OverObserver
{
public:
    void Start() override;

protected:
    using OverObserver::OverObserver;

    struct Serve
    {
        bool inOrder; ///< it was the team's oldest open order
        int time;     ///< on the stage clock
        int formulaId;
    };

    virtual void OnServe(const Serve& serve) = 0;

private:
    void FinishOrder(Team team, bool inOrder, int time, int formulaId);
};

/// Watches the longest streak of serving the oldest order first.
class FinishOrderInOrderObserver final : public ServingObserver
{
public:
    explicit FinishOrderInOrderObserver(const OverCondition& condition) : ServingObserver(condition) {}

private:
    void OnServe(const Serve& serve) override;

    int mStreak = 0;
};

/// Is done when the team lets its limit, in seconds, pass without a serve; the limit is 0 from then on. The value is
/// the time of the last serve. It has no stars.
class FinishOrderTimeIntervalObserver final : public ServingObserver
{
public:
    explicit FinishOrderTimeIntervalObserver(const OverCondition& condition) : ServingObserver(condition) {}

    void Start() override;

private:
    void OnServe(const Serve& serve) override;
    int ReportedValue(int battleTime) const override;
    void StartTimer();
    void OnTimer();
    void ObserverEnd();

    int mPendingTimers = 0;
};

/// Its thresholds are dishes to serve one after the other, and its limit is the last of them.
class FinishSpecificOrderObserver final : public ServingObserver
{
public:
    explicit FinishSpecificOrderObserver(const OverCondition& condition) : ServingObserver(condition) {}

private:
    void OnServe(const Serve& serve) override;
};

} // namespace brigade
