/*
 * Decides whether a mission's goal is met, from the current team scores. The overload with an id
 * reads the condition from the mission table and passes it to the one with a key.
 */
#include "frontend/helpers/MissionHelper.h"

#include "battle/engine/DbManager.h"
#include "battle/stages/TeamManager.h"

#include "mission.pb.h"

namespace brigade
{

namespace
{

using MissionKey = MissionHelper::MissionKey;

// A condition may be given by name or by number, compared as exact text: "2" is known, "02" is not
// and counts as Zero, which never succeeds.
MissionKey ParseMissionKey(std::string_view key)
{
    if (key == "CondKey_Finish_Training" || key == "1")
        return MissionKey::CondKey_Finish_Training;
    if (key == "CondKey_Training_Win" || key == "2")
        return MissionKey::CondKey_Training_Win;
    if (key == "CondKey_Training_Win_ScoreMoreX" || key == "3")
        return MissionKey::CondKey_Training_Win_ScoreMoreX;
    return MissionKey::Zero;
}

int LeadOverTeamB(Team team)
{
    return TeamManager::Instance()->GetScore(team) - TeamManager::Instance()->GetScore(Team::TeamB);
}

} // namespace

bool MissionHelper::IsMissionSuccess(std::string_view missionKey, int /*targetId*/, int targetNum)
{
    switch (ParseMissionKey(missionKey))
    {
    case MissionKey::CondKey_Finish_Training:
        return true;
    case MissionKey::CondKey_Training_Win:
        return LeadOverTeamB(Team::TeamA) > 0;
    case MissionKey::CondKey_Training_Win_ScoreMoreX:
        // A lead equal to the target is enough: 5 to 3 meets a targetNum of 2.
        return LeadOverTeamB(Team::TeamA) >= targetNum;
    default:
        return false;
    }
}

bool MissionHelper::IsMissionSuccess(int missionId)
{
    if (const RES::PB_MissionProp* const row = DbManager::Instance()->GetMission(missionId))
        return IsMissionSuccess(row->condition(), row->win_condition_param(), row->win_condition_param_num());
    // A mission without a row is judged by the lead of the player's own team.
    return LeadOverTeamB(TeamManager::Instance()->SelfTeam()) > 0;
}

} // namespace brigade
