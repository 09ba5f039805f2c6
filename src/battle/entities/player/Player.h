#pragma once

#include "battle/entities/Character.h"
#include "battle/entities/player/HighlightSelector.h"
#include "battle/entities/player/MoveQueue.h"
#include "battle/entities/player/PlayerStateData.h"
#include "battle/types/PlayerStateType.h"

#include <string>

namespace PB_MapStationData
{
class PB_MapPlayer;
}

namespace brigade
{

class PhysicsCharacterComponent;
class PlayerAiComponent;
class PlayerData;
class PlayerStateMachine;
class RoomPlayer;

/// The chef of one member of the room, human or robot. Its sources are split by concern: Player.cpp (life cycle and
/// body), PlayerMovement.cpp, PlayerActions.cpp (aim, click, work), PlayerSkill.cpp and PlayerStatus.cpp.
class Player final : public Character
{
public:
    explicit Player(ContainerType type = ContainerType::Player);
    ~Player() override;

    // Life cycle

    using Character::Reset;
    /// Makes the chef ready for a battle. Both records must outlive it.
    void Reset(const PB_MapStationData::PB_MapPlayer* pbPlayer, RoomPlayer* roomPlayer);
    void ResetPropertyData() override;
    /// Back to the start for a new round, with empty hands and no buffs.
    void RoundReset();
    void Rebuild() override;
    void Rebuild2() override;
    void AfterInit() override;
    void Update(FP deltaTime) override;
    void Release() override;
    void Clear() override;
    std::string ToString() const;

    /// The map's slot and the room's member; null after the release.
    const PB_MapStationData::PB_MapPlayer* PBMapPlayer() const { return mChef.slot; }
    RoomPlayer* GetRoomPlayer() const { return mChef.member; }
    /// The member's id.
    uint64_t PlayerId() const;
    std::span<const int> PotentialIds() const { return mPotentialIds; }
    /// The chef's parts under their own types; null after the release.
    PlayerData* GetPlayerData() const;
    PlayerAiComponent* GetPlayerAiComponent() const;
    PhysicsCharacterComponent* GetPhysicsCharacterComponent() const;

    /// Out of the battle: its commands are not run.
    bool Failed() const { return mChef.failed; }
    void SetFailed(bool failed) { mChef.failed = failed; }
    /// Suspends input, work and states.
    bool StopPlayerUpdate() const { return mChef.stopPlayerUpdate; }
    void SetStopPlayerUpdate(bool stop) { mChef.stopPlayerUpdate = stop; }
    /// Suspends work and states; set by scripts.
    bool RoundWin() const { return mChef.roundWin; }
    void SetRoundWin(bool win) { mChef.roundWin = win; }

    // Body and model

    /// Where the chef starts and is reborn: its slot, or the object that the slot is bound to.
    FPVector RebornPosition() const;
    /// That object, which may travel; null for a chef with a place of its own.
    const AbstractMoveable* RebornCarrier() const;
    /// The starting angle: towards its team's camera.
    FP GetInitY() const;
    FP Radius() const override;
    FP Height() const;
    /// The collision layer group of the body.
    int PhysicsGroup() const;
    void SetPhysicsGroup(int group);
    /// The guids of the grounds that the body touches.
    std::span<const int> GetContactGroundIDs() const;
    /// Of the model only.
    FPVector Scale() const { return mChef.scale; }
    void SetScale(FPVector scale);
    void AdjustModelScale(float value);
    void ShowPlayerPing(int playerGuid, int stationGuid);
    /// The animator type 3 takes a float and 4 an int, whichever form is called.
    using Character::PlayAnimator;
    void PlayAnimator(std::string_view name, int animatorType, int arg);
    void PlayAnimator(std::string_view name, int animatorType, float arg);

    // Movement

    /// Queues a stick command that its sender predicted for a frame.
    void SetAxisMove(FPVector direction, int frame);
    /// Drops the stick entries of earlier frames.
    void SetAxisMoveInvalid(int frame) { mMoves.InvalidateBefore(frame); }
    /// Replaces all waiting input by a direction that holds until the next.
    void MoveInDirection(FPVector direction) override { mMoves.Replace(direction); }
    void StopMove() override;
    /// The entry of this step, or null, and those that wait.
    PredictionLogicData* GetPredictionLogicData() { return mMoves.Current(); }
    std::span<const PredictionLogicData> PredictionLogicQueue() const { return mMoves.Waiting(); }
    /// Consumes this step's entry.
    void UpdateAxisMove();
    /// Starts and stops running as that entry asks.
    void CheckPlayerMove();
    bool CheckCanMove() const;
    FPVector MoveDirection() const override;
    FPVector PhyMoveDirection() const override;
    FP MaxSpeed() const;
    /// The angle to face for a direction; while pushing, that of the pushed station.
    FP GetDegree(FPVector direction) const;
    /// Turns towards an angle.
    void OnPlayerRotation(FP degreeY);
    void SetPlayerDegree(FP degree) { SetAngle(degree); }
    /// Turns of at least this angle are scaled by 100 / RotateSpeed.
    int MinRotateDegree() const { return mChef.minRotateDegree; }
    void SetMinRotateDegree(int degree) { mChef.minRotateDegree = degree; }
    FP RotateSpeed() const { return mChef.rotateSpeed; }
    void SetRotateSpeed(FP speed) { mChef.rotateSpeed = speed; }
    void PlayerDash();
    void PlayerStopDash();

    // Highlight target

    /// The station that the chef faces. The simulation's first answer holds for the step; an onlooker's is not kept.
    Station* GetHighLightTarget() override;
    /// The target for any place, by the member's variant; never cached.
    Station* GetHighLightTarget(FPVector position, FP angle);
    bool IsHighLightTarget(Station* target) override { return target == GetHighLightTarget(); }
    /// The three variants, and the choosers of the last two.
    Station* GetHighLightTarget_1(FPVector position, FP angle) { return mHighlight.ByScore(position, angle); }
    Station* GetHighLightTarget_2(FPVector position, FP angle) { return mHighlight.BySideCells(position, angle); }
    Station* GetHighLightTarget_3(FPVector position, FP angle) { return mHighlight.ByLookAhead(position, angle); }
    Station* HighLightStrategy_2(std::span<Station* const> targets, FPVector position, FP angle) const;
    Station* HighLightStrategy_3(std::span<Station* const> targets, FPVector position, FP angle) const;
    /// What kind of station the target is.
    bool CheckHighLightIsChoppingBoard();
    bool CheckHighLightIsSink();
    bool CheckHighLightIsSpray();
    /// The weights and limits of the choice.
    HighlightOptions& GetHighlightOptions() { return mHighlight.options; }

    // The action button

    /// Whether a click may be sent.
    bool CheckButtonAClick() const;
    /// Acts on the station of a touched object; for 0, on the highlight target. True when it did something.
    bool DealClick(int operationGuid) { return DoDealClick(operationGuid); }
    bool DoDealClick(int operationGuid);
    /// Puts a carried station down; false when the chef carries none.
    bool TryPutGround();

    // Hands

    /// What a chef holds looks as it does on a table.
    ContainerType GetVirtualType() const override { return ContainerType::Table; }
    void PutContent(AbstractMoveable* content, int handler, bool top) override;
    void HideHandObj();
    void ShowHandObj();

    // Work

    /// The station that the chef works at, or null.
    Station* OperationStation() const { return mChef.operationStation; }
    void SetOperationStation(Station* station) { mChef.operationStation = station; }
    /// Ignored while the chef works somewhere.
    void WorkStart(Station* station, PlayerStateType stateType, const OptionalStateData& stateData = {});
    /// What a station scores more as the highlight target since the chef has begun to work there, or is about to.
    FP WorkplaceBonus(const Station& station) const;
    /// Leaves the work and tells the station.
    void WorkStop();
    /// Leaves the work without telling the station.
    void WorkEnd();
    /// A station ends the work state, with PlayerStateData::StopWork or EndWork.
    void StopWorkState(PlayerStateType stateType, int type);
    /// Stops cutting or washing at a station that the chef no longer faces.
    void CheckWorkStation();
    /// The value of one chop; draws for a critical hit.
    FP CalculateChopValue();

    // Pushing

    /// The station that the chef pushes, or null.
    Station* PushStation() const { return mChef.pushStation; }
    void SetPushStation(Station* station) { mChef.pushStation = station; }
    void StartPush(Station* station);
    /// Leaves the push state; false when the chef pushes nothing.
    bool TryStopPush();
    /// The push state was left: lets go of the station.
    void OnStopPush();

    // Skill

    bool CheckReleaseCondition(bool showTips) override;
    /// The frame is the one that the sender predicted; 0 for a robot.
    bool ReleaseSkill(int frame) override;
    void CancelSkill() override;
    void OnSkillReleaseEnd() override;
    void BeforeSkillAnim() override;
    void EndSkill();
    /// The guid of the station where the chef worked when he last released his skill, which ends the work; 0 for none.
    int SkillWorkplaceGuid() const { return mChef.skillWorkplaceGuid; }
    void WolfCut(bool start);
    /// True also for a chef without a skill.
    bool IsSkillInCD() const;
    /// The text key and the number of the member's skill row; empty and 0 without one.
    std::string_view GetSkillId() const;
    int GetSkillIdKey() const;
    /// The reach of the skill's missile; 0 when it has none.
    FP GetSkillLength();
    int GetSkillMaxLevel();
    bool CheckButtonBUp() const { return true; }
    void ShowSkillIndicator() {}

    // States

    /// Asks for a state; false when it is restricted or the table says to ignore it.
    bool Transition2State(PlayerStateType stateType, const OptionalStateData& stateData = {});
    void ExitState(PlayerStateType stateType);
    void UpdateStateData(PlayerStateType stateType, const OptionalStateData& data);
    /// Whether the state, or one of the two, is entered.
    bool CheckInState(PlayerStateType stateType) const;
    bool CheckInState(PlayerStateType stateType1, PlayerStateType stateType2) const;
    /// Tells the view that a state begins or ends.
    void PlayerChangeState(PlayerStateType stateType, bool show);
    PlayerStateMachine& StateMachine() { return *mStateMachine; }

    // Restrictions

    /// False while the state is restricted.
    bool AbleTransitionState(PlayerStateType stateType) const;
    /// Forbids a state, and leaves every forbidden one but Serve.
    void AddRestrictStateType(PlayerStateType stateType);
    void RemoveRestrictState(PlayerStateType stateType);
    /// The same for the six states that death forbids.
    void AddAllRestrictType();
    void RemoveAllRestrictType();
    void OnDeath(DeathTriggerType deathType) override;

    // Connection

    /// The member is disconnected and a robot plays for it.
    bool Offline() const { return mChef.offline; }
    void SetOffline();
    void SetOnline();
    /// Reports how long the member was offline.
    void RemoveMonitorOffline();
    /// Reports how long the member sent no command, and measures anew.
    void ResetMonitorOption();
    void StopAllMonitor() override;
    /// Reports both as they stand now, and nothing after that. The timers, whose changes are traced, run on.
    void CloseMonitors();

    // What the body reports

    void OnPositionUpdateCallBack(FPVector position, FP angle);
    void OnCollisionEnterCallback(int guid);
    void OnCollisionStayCallback(int guid, FPVector position, FPVector normal);
    void OnCollisionExitCallback(int guid);

private:
    /// What Clear resets.
    struct ChefState
    {
        const PB_MapStationData::PB_MapPlayer* slot = nullptr;
        RoomPlayer* member = nullptr;
        bool offline = false;
        bool stopPlayerUpdate = false;
        bool roundWin = false;
        bool failed = false;
        bool saveWorking = false; ///< work was asked for on the run, and starts if the chef stops soon
        FPVector scale = FPVector::One;
        int minRotateDegree = 360;
        FP rotateSpeed = 100;
        Station* operationStation = nullptr;
        int workplaceGuid = 0;          ///< where he last worked, or will when he stops; 0 once he has run on
        bool slidesToWorkplace = false; ///< has clicked there on the run, or has cast there: a dash shifts him
        int skillWorkplaceGuid = 0;
        Station* pushStation = nullptr;
        Station* selectStation = nullptr; ///< the highlight target of the step selectFrame
        int selectFrame = 0;
        FP skillLength;        ///< 0 until known
        int skillMaxLevel = 0; ///< 0 until known
        int hangUpSeconds = 0; ///< from here on an idle stretch counts as a hang-up
        int escapeSeconds = 0; ///< from here on an offline stretch counts as an escape
        bool monitorsClosed = false;
    };

    void CreateBody();
    void StartMonitors();
    void ReportOffline(const FixTimer& timer) const;
    void ReportNoOperation(const FixTimer& timer) const;
    void StopRunning();
    Station* ClickedStation(int operationGuid);
    bool ActOn(Station& station);
    void BeginWorkOrSaveIt(Station& station);

    ChefState mChef;
    MoveQueue mMoves;
    HighlightSelector mHighlight;
    std::unique_ptr<PlayerStateMachine> mStateMachine;
    std::vector<int> mPotentialIds;
};

} // namespace brigade
