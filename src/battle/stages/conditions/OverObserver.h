#pragma once

#include "battle/entities/AbstractEventable.h"
#include "battle/types/OverConditionType.h"
#include "battle/types/OverConditionWinType.h"
#include "battle/types/Team.h"
#include "events/Subscription.h"
#include "fixedpoint/FP.h"

#include <memory>
#include <span>
#include <vector>

namespace brigade
{

/// What an end condition is made from.
struct OverCondition
{
    OverConditionType type = OverConditionType::Invalid;
    int limit = 0;
    int id = 0;
    OverConditionWinType outcome = OverConditionWinType::Invalid;
    std::span<const int> starParams;
    std::span<const int> specialParams;
    Team team = Team::NoTeam;
};

/// An end condition: watches one quantity of one team, gives or takes stars as it passes thresholds, and may end the
/// battle when it reaches its limit.
class OverObserver : public AbstractEventable
{
public:
    /// The observer of a condition's type, not yet started; null for an unknown type.
    static std::unique_ptr<OverObserver> Create(const OverCondition& condition);

    /// Begins to listen.
    virtual void Start() {}

    /// One step, for the kinds that measure time.
    virtual void Update(FP) {}

    /// Stops listening, and forgets all but the type and the value.
    void Clear() override;

    /// The id of the table row; 0 for the stage clock.
    int Id() const { return mId; }

    /// The value at which it is done, in the unit of its kind.
    int Limit() const { return mLimit; }
    void SetLimit(int limit) { mLimit = limit; }

    OverConditionType ObserverType() const { return mType; }
    OverConditionWinType OutcomeType() const { return mOutcome; }

    /// Whose doings it counts.
    Team GetTeam() const { return mTeam; }

    /// The quantity as it stands.
    int ObserverValue() const { return mValue; }

    /// Turns the value into the unit in which story stages report it, the first time only. The battle time is that
    /// stage's, in milliseconds.
    void ConvertForReport(int battleTime);

    /// Whether the limit was reached: stars and limit are no longer checked.
    bool IsDone() const { return mDone; }

    /// All star thresholds.
    std::span<const int> StarParams() const { return mStarParams; }

    /// The next star threshold; 0 when none is left.
    int CurStartParam() const { return StarsToCome() > 0 ? mStarParams[mStarsPassed] : 0; }

    /// Moves on to the threshold after it.
    void NextStartParam();

    /// Gives or takes a star when the value has reached the next threshold; one at most.
    void ChangeStarUnidirectional();

    /// Whether being done ends the battle.
    bool CheckNeedQuit() const;

protected:
    explicit OverObserver(const OverCondition& condition);

    /// Listens to one event of the logic bus until Clear.
    void ListenTo(auto event, const auto& listener) { mSubscription = LogicEventManager.Subscribe(event, listener); }

    /// Takes a new value and shows it; unless done, then counts stars and checks the limit.
    void ChangeValue(int value);

    /// Tells the scripts a number to show for this kind.
    void Show(int number) const;

    /// Applies the star rule of the kind to the current value.
    virtual void CountStars() { ChangeStarUnidirectional(); }

    /// The value in the unit of the report.
    virtual int ReportedValue(int /*battleTime*/) const { return mValue; }

    /// Gives or takes the star of the next threshold, as the outcome says, and moves on.
    void PassThreshold();

    /// Marks it done, and ends the battle when the outcome says so.
    void Finish();

    /// How many thresholds are not passed yet.
    size_t StarsToCome() const { return mStarParams.size() - mStarsPassed; }

    int mValue = 0;
    int mLimit;
    bool mDone = false;

private:
    OverConditionType mType;
    OverConditionWinType mOutcome;
    Team mTeam;
    int mId;
    std::vector<int> mStarParams;
    size_t mStarsPassed = 0;
    bool mConverted = false;
    Subscription mSubscription;
};

} // namespace brigade
