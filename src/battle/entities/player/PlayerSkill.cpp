/*
 * Releases, cancels and ends the chef's skill, and answers questions about its cooldown, length
 * and level. ReleaseSkill notes the workplace, enters the Skill state and prepares the release;
 * CancelSkill and OnSkillReleaseEnd leave that state again. Length and level are cached in mChef,
 * which is written only inside the simulation.
 */
#include "battle/entities/player/Player.h"

#include "battle/engine/SimulationScope.h"
#include "battle/engine/room/RoomPlayer.h"
#include "battle/kitchen/Station.h"
#include "battle/ports/ISkill.h"
#include "battle/statistics/GameInfoRecorder.h"
#include "events/EventToView.h"

#include "battleinfo.pb.h"
#include "chef.pb.h"

namespace brigade
{
namespace
{

/// The cooldown type of a skill that has no charges.
constexpr int PlainCooldown = 1;
/// The answer of a skill after which the queued stick movement is void.
constexpr int VoidsMovement = 1;

// Falls back to the default row, so callers can read its fields without a null test.
const RES::PB_Skill& SkillRowOf(const RoomPlayer* member)
{
    return member && member->PbSkill ? *member->PbSkill : RES::PB_Skill::default_instance();
}

} // namespace

bool Player::CheckReleaseCondition(bool showTips)
{
    return !CheckInState(PlayerStateType::Death) && Character::CheckReleaseCondition(showTips);
}

bool Player::ReleaseSkill(int frame)
{
    if (!CheckReleaseCondition(true))
        return false;
    // Noted before the transition, since entering Skill makes the state machine leave Cut or Wash,
    // and that may clear operationStation.
    mChef.skillWorkplaceGuid = mChef.operationStation ? mChef.operationStation->GetGuid() : 0;
    mChef.slidesToWorkplace |= mChef.operationStation != nullptr;
    Transition2State(PlayerStateType::Skill);
    SetPrepareReleaseSkill(true);

    const auto& hero = mChef.member->HeroData;
    GameInfoRecorder::Instance()->RecordUseSkill(PlayerId(), hero ? hero->skillid() : 0);
    if (TalentSkill()->click_down_action() == VoidsMovement)
        SetAxisMoveInvalid(frame);
    return true;
}

void Player::CancelSkill()
{
    Character::CancelSkill();
    ExitState(PlayerStateType::Skill);
}

void Player::OnSkillReleaseEnd()
{
    Character::OnSkillReleaseEnd();
    ExitState(PlayerStateType::Skill);
    EvolutionManager::LogTrack(TraceId::PlayerSkillReleaseEnd);
}

void Player::BeforeSkillAnim()
{
    DispatchEvent(EventToView::EVT_SET_UPPER_BODY, GetGuid(), false);
}

void Player::EndSkill()
{
    if (!HasContent())
        return;
    EvolutionManager::LogTrack(TraceId::PlayerEndSkill);
    DispatchEvent(EventToView::EVT_SET_UPPER_BODY, GetGuid(), true);
}

void Player::WolfCut(bool start)
{
    DispatchEvent(EventToView::EVT_WOLF_CUT, GetGuid(), start);
}

// Having no skill counts as being on cooldown. Once no time is left, a skill with charges is still
// on cooldown at a count of 0, while the plain type ignores the count.
bool Player::IsSkillInCD() const
{
    const ISkill* const skill = TalentSkill();
    if (!skill || skill->_left_cd() > 0)
        return true;
    return SkillRowOf(mChef.member).skill_cd_type() != PlainCooldown && skill->_curr_charge_point_count() == 0;
}

std::string_view Player::GetSkillId() const
{
    return SkillRowOf(mChef.member).skill();
}

int Player::GetSkillIdKey() const
{
    return SkillRowOf(mChef.member).skill_id_key();
}

FP Player::GetSkillLength()
{
    // Zero stands for not yet known, so a missing property is looked up again on the next call.
    if (mChef.skillLength > 0 || !TalentSkill())
        return mChef.skillLength;

    const std::optional<FP> duration = TalentSkill()->_read_prop("_missiles._extra_prop.duration");
    const std::optional<FP> speed = TalentSkill()->_read_prop("_missiles._extra_prop.speed");
    if (!duration || !speed)
        return mChef.skillLength;

    // A duration of 0.5 and a speed of 12 give a length of 6.
    const FP length = *duration * *speed;
    if (SimulationScope::IsActive())
        mChef.skillLength = length;
    return length;
}

int Player::GetSkillMaxLevel()
{
    if (mChef.skillMaxLevel >= 1 || !TalentSkill())
        return mChef.skillMaxLevel;

    // A missing property counts as 0, which the test above does not accept as cached.
    const int level = TalentSkill()->_read_prop("_max_level").value_or(0).AsInt();
    if (SimulationScope::IsActive())
        mChef.skillMaxLevel = level;
    return level;
}

} // namespace brigade
