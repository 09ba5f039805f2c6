/*
 * Tallies by team the deaths, burnt foods, long rests and long carries of a battle. Deaths and
 * burns arrive through event subscriptions, while rests and carries are found by comparing each
 * chef with what was noted of it at the last call of Observe. Both ways add to the same records in
 * teams. Observe has to run after every step, or changes of hands between two calls go unseen.
 */
#include "support/battle/MishapLog.h"

#include "battle/ai/decisions/AiComponent.h"
#include "battle/entities/MoveableManager.h"
#include "battle/entities/food/Food.h"
#include "battle/entities/player/Player.h"
#include "battle/stages/TeamController.h"
#include "battle/stages/TeamManager.h"
#include "events/EventBus.h"
#include "events/EventToLogic.h"
#include "support/battle/Cook.h"
#include "support/battle/LocalBattle.h"

#include <fmt/format.h>

namespace brigade
{

MishapLog::Record& MishapLog::Record::operator+=(const Record& other)
{
    deaths += other.deaths;
    burnt += other.burnt;
    longRests += other.longRests;
    longCarries += other.longCarries;
    return *this;
}

std::string MishapLog::Record::Text() const
{
    return fmt::format("{} | {} | {}, {}", deaths, burnt, longRests, longCarries);
}

MishapLog::MishapLog()
    : mDeaths(LogicEventManager.Subscribe(EventToLogic::EVT_PLAYER_DEATH_TO_LOGIC, Listen<&MishapLog::OnDeath>(this))),
      mBurns(LogicEventManager.Subscribe(EventToLogic::EVT_FOOD_COOK_OVER, Listen<&MishapLog::OnBurn>(this)))
{
}

void MishapLog::Observe(const LocalBattle& battle)
{
    constexpr int TooLong = Seconds(20);
    // Must come first, as RestOf below is read from what this call brings up to date.
    mRests.Observe(battle);

    const auto chefs = MoveableManager::Instance()->GetAllPlayers();
    mChefs.resize(chefs.size());
    for (size_t seat = 0; seat < chefs.size(); ++seat)
    {
        const Player& player = *chefs[seat];
        Chef& chef = mChefs[seat];
        Record& record = teams[player.GetTeam()];

        const bool rests = mRests.RestOf(seat) > TooLong;
        // Counts only when the flag rises, so one rest adds 1 however long it lasts.
        record.longRests += rests && !chef.rests;
        chef.rests = rests;

        // Any of these starts the clock anew. With food taken at step 100, the carry counts at
        // step 701, when 601 exceeds the 600 steps of TooLong.
        if (auto hands = Cook::HandsOf(player); hands != chef.hands || !player.AIComponent()->IsRobot() ||
                                                player.Failed() || !As<Food>(player.GetInsideContent()))
        {
            chef.hands = std::move(hands);
            chef.carriedSince = battle.Step();
        }
        const bool carries = battle.Step() - chef.carriedSince > TooLong;
        record.longCarries += carries && !chef.carries;
        chef.carries = carries;
    }
}

MishapLog::Record MishapLog::All() const
{
    Record sum;
    for (const auto& [team, record] : teams)
        sum += record;
    return sum;
}

void MishapLog::OnDeath(int guid)
{
    const auto* const chef = MoveableManager::Instance()->Get<Player>(guid);
    if (chef && chef->AIComponent()->IsRobot())
        ++teams[chef->GetTeam()].deaths;
}

void MishapLog::OnBurn(Team team)
{
    // A team without a controller is counted too; one that has lost is not.
    const TeamController* const controller = TeamManager::Instance()->GetTeamController(team);
    if (!controller || !controller->Lose())
        ++teams[team].burnt;
}

} // namespace brigade
