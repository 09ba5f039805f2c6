#pragma once

#include "battle/ai/decisions/AiComponent.h"
#include "battle/ai/decisions/RobotPersonality.h"
#include "battle/ai/navigation/StrayedWalker.h"
#include "battle/ai/trees/TreeEvent.h"
#include "battle/types/Team.h"
#include "events/Subscription.h"
#include "fixedpoint/FPVector.h"

#include <optional>

namespace brigade
{

class AiGuessOrderData;
class Food;
class Player;

/// Decides for a chef. Every chef has one; it is dormant unless the chef is a robot, or a human who is offline. It
/// ticks the trees, turns what happens in the battle into their events, and holds the robot's personality.
class PlayerAiComponent : public AiComponent
{
public:
    static constexpr std::string_view COMMON_CHARACTER_BEHAVIOR_TREE = "CommonCharacter";

    /// What the wandering action remembers between its ticks.
    struct Wander
    {
        std::optional<int> startTime; ///< stage time; none while the chef does not wander
        int lastTurnTime = 0;
        int turnInterval = 0;
        FPVector direction;
    };

    /// The chef has its guid and its room member by now.
    explicit PlayerAiComponent(Player* player);
    ~PlayerAiComponent() override;

    /// The component of a battle object, if that is a chef; else null.
    static PlayerAiComponent* Of(const AbstractMoveable* moveable);

    /// The chef.
    Player* GetPlayer() const { return mPlayer; }

    PlayerAiComponent* AsPlayerAi() override { return this; }
    bool IsRobot() const override;
    int CurrentStandInWorkArea() const override;
    bool Init() override;
    void CleanupPlayer() override;
    void SetAiEnable(bool enable) override;
    void SetTutorialAiEnable(bool enable) override;
    void SetGotoTargetId(int target) override;
    void OnRoundReset() override;

    /// Ticks the tree, also while switched off, then fires what waits: skill events and one guide command.
    void Update() override;

    // Personality

    /// The room member's intelligence level; 1 in place of 0.
    int IqLevel() const { return mIqLevel; }

    /// How cleverly the trees use the skill.
    int SkillIqLevel() const { return mPersonality.skillIqLevel; }

    /// The serve handicap: whether the weakest opponent is far enough ahead.
    bool CanServe() const;

    /// The current chance, from 0 to 10000, of wandering at such a moment, and for how long.
    RobotPersonality::Idle GetIdleProbability(IdleType type) const;

    /// The factor by which the score moves the idle chances; `difference` is the team's lead.
    FP GetScoreRangeCorrection(int& difference) const;

    /// Whether the chef may wander at all.
    bool IdleEnable() const { return mIdleEnable; }
    void SetIdleEnable(bool enable) { mIdleEnable = enable; }

    /// Whether the moment to wander at the start of the round has passed.
    bool GameStartIdle() const { return mGameStartIdle; }
    void SetGameStartIdle(bool passed) { mGameStartIdle = passed; }

    // Working memory

    /// The chef's guess of the hidden order; null while dormant.
    AiGuessOrderData* GuessOrderData() const { return mGuessOrderData.get(); }

    /// Whether electrically charged stations count as unusable.
    bool AvoidThorStation() const { return mAvoidThorStation; }
    void SetAvoidThorStation(bool avoid) { mAvoidThorStation = avoid; }

    /// The state of the wandering action.
    Wander& Wandering() { return mWander; }

    /// The step in which the casting action released the skill; none while no cast is under way.
    std::optional<int>& CastBeginFrame() { return mCastBeginFrame; }

    /// Fires the event that casts the skill, after the current tick.
    void TriggerSkill() { mTriggerCallSkill = true; }

    /// Fires the event that deals with another chef's skill, after the current tick.
    void TriggerDealSkillInfluence() { mTriggerDealSkillInfluence = true; }

    // What happens in the battle

    /// Sends the nearest computer chef of the team to a cooker that is about to burn its food.
    void OnPotWarning(Team team, Food* food);

    /// Any chef's rebirth brings every robot back to its root tree.
    void OnPlayerReborn(int guid, FPVector position);

    /// Also stops the walk of a chef whose component is dormant.
    void OnPlayerDie();

    /// The AI manager has found the chef stuck.
    void OnAiStupid();

    /// Contacts with another chef; at every third report of a lasting one, the chef may step aside.
    void PlayerCollisionEnter(Player* other);
    void PlayerCollisionStay(Player* other, FPVector position, FPVector normal);
    void PlayerCollisionExit(Player* other);

    // Orders of a tutorial: they wait in a queue until a tree takes them

    void GuideCommandMoveToStationClick(int targetTable);
    void GuideCommandMoveToPosition(FPVector2 position);
    void GuideCommandReleaseSkill(int degree);

private:
    void EndTrustedActions() override;
    bool Fire(const TreeEvent& event);
    void FireSkillEvents();
    void OfferGuideCommand();
    void CorrectIdleProbabilities();
    void ResetIdleProbabilities();
    void PublishSwitches();
    void DealPlayerCollision(Player& other, FPVector normal);
    bool GivesWayTo(Player& other) const;
    FPVector GetRetreatPos(Player& other) const;

    Player* mPlayer;
    int mIqLevel = 1;
    RobotPersonality mPersonality;
    std::array<FP, IdleTypeCount> mIdleProbability;
    int mLastProbabilityCorrectTime = 0;
    bool mIdleEnable = true;
    bool mGameStartIdle = false;

    std::unique_ptr<AiGuessOrderData> mGuessOrderData;
    bool mAvoidThorStation = false;
    bool mTriggerCallSkill = false;
    bool mTriggerDealSkillInfluence = false;
    Wander mWander;
    StrayedWalker mStrayed;
    std::optional<int> mCastBeginFrame;
    int mCollisionFrameCount = 0;
    int mRetreatsInPlace = 0; ///< in a row, during this contact

    std::vector<TreeEvent> mGuidCommands; ///< oldest first
    int mLastExecuteEventFrame = 0;

    Subscription mPotWarnings;
    Subscription mRebirths;
};

} // namespace brigade
