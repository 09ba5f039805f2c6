/*
 * Answers questions about a battle from what was recorded, mostly by counting, adding up or
 * searching the lists in a player's or chef's record. The skill and serve times are kept as lists
 * instead of counters, so that windows of time can be examined afterwards. Two queries look beyond
 * the records: the sum of skill hits walks the room's members, and the late win compares the team
 * controllers' scores.
 */
#include "battle/statistics/GameInfoRecorder.h"

#include "battle/engine/room/GameRoom.h"
#include "battle/stages/TeamExtension.h"
#include "battle/stages/TeamManager.h"

#include <algorithm>

namespace brigade
{

int GameInfoRecorder::GetMaxIn10S(std::span<const int> times)
{
    // A window slides over the times, and both of its ends just move forward, so one pass is
    // enough. For 0, 4000, 10000 and 10001 the first three fit together; the fourth pushes out 0,
    // and the answer stays 3. Unsorted times would break this.
    size_t most = 0;
    for (size_t first = 0, last = 0; last < times.size(); ++last)
    {
        while (times[last] - times[first] > 10000)
            ++first;
        most = std::max(most, last - first + 1);
    }
    return static_cast<int>(most);
}

int GameInfoRecorder::GetFinishedOrderCount(uint64_t playerId) const
{
    return static_cast<int>(mPlayers.Of(playerId).finishedOrders.size());
}

int GameInfoRecorder::GetServeOrderTips(uint64_t playerId) const
{
    int tips = 0;
    for (const OrderInfo& order : mPlayers.Of(playerId).finishedOrders)
        tips += order.tipValue.AsInt();
    return tips;
}

const SkillTimes* GameInfoRecorder::GetUseSkillInfo(uint64_t playerId) const
{
    const SkillTimes& skill = mPlayers.Of(playerId).skill;
    // Casts decide, not hits, which works because a hit that starts a record also notes a cast.
    return skill.castTimes.empty() ? nullptr : &skill;
}

int GameInfoRecorder::GetUseSkillCount(uint64_t playerId) const
{
    return static_cast<int>(mPlayers.Of(playerId).skill.castTimes.size());
}

int GameInfoRecorder::GetUseSkillCountInLast75Seconds(uint64_t playerId) const
{
    // Cast times are seconds left on the clock, so a small number is a late cast.
    const auto isLate = [](int secondsLeft) { return secondsLeft <= 75; };
    return static_cast<int>(std::ranges::count_if(mPlayers.Of(playerId).skill.castTimes, isLate));
}

int GameInfoRecorder::GetPlayerSkillHit(uint64_t playerId) const
{
    return static_cast<int>(mPlayers.Of(playerId).skill.hitTimes.size());
}

int GameInfoRecorder::GetAllSkillHit() const
{
    int hits = 0;
    for (const std::shared_ptr<RoomPlayer>& member : GameRoom::Instance()->GetPlayer())
        hits += GetPlayerSkillHit(member->playerId);
    return hits;
}

int GameInfoRecorder::GetDeathCountTotal(uint64_t playerId) const
{
    int total = 0;
    for (const auto& [type, count] : mPlayers.Of(playerId).deaths)
        total += count;
    return total;
}

int GameInfoRecorder::GetDeathCountByDeathType(uint64_t playerId, DeathTriggerType deathType) const
{
    return CountOf(mPlayers.Of(playerId).deaths, deathType);
}

int GameInfoRecorder::GetPlayerMaxHangUp(uint64_t playerId) const
{
    int longest = 0;
    for (const int period : GetPlayerHangUp(playerId))
        longest = std::max(longest, period);
    return longest;
}

int GameInfoRecorder::GetPutToStationFailedCount(int guid, ContainerType containerType) const
{
    return CountOf(mChefs.Of(guid).failedToPut, containerType);
}

int GameInfoRecorder::GetTakeFromStationFailedCount(int guid, ContainerType containerType) const
{
    return CountOf(mChefs.Of(guid).failedToTake, containerType);
}

bool GameInfoRecorder::WinInLast10s(Team team)
{
    const TeamController* own = TeamManager::Instance()->GetTeamController(team);
    const TeamController* opponent = TeamManager::Instance()->GetTeamController(TeamExtension::Opponent(team));
    // Both comparisons are strict: 40 to 50 turning into 70 to 60 counts, but a tie at either
    // moment does not.
    return own && opponent && own->ScoreLeft10s() < opponent->ScoreLeft10s() && own->Score() > opponent->Score();
}

} // namespace brigade
