/*
 * Translates chart arguments into places, chefs, stations and views, and carries out the locks,
 * orders, bubbles and messages that actions and scripts ask for. Look-ups ask the managers of the
 * battle anew on every call, and nothing found is cached. The state kept here is the serial number
 * of the current bubble, which ties ShowBubble, HideBubble and the blinking routine together.
 */
#include "tutorial/TutorialHelper.h"

#include "battle/engine/EngineBattle.h"
#include "battle/engine/room/GameRoom.h"
#include "battle/entities/MoveableManager.h"
#include "battle/entities/player/Player.h"
#include "battle/kitchen/Station.h"
#include "battle/map/Grid.h"
#include "battle/map/LatticeManager.h"
#include "battle/orders/Order.h"
#include "battle/orders/OrderManager.h"
#include "config/DataManager.h"
#include "core/Debugger.h"
#include "events/DynamicArguments.h"
#include "tutorial/TutorialCallLua.h"
#include "tutorial/TutorialManager.h"
#include "tutorial/chart/ChartError.h"
#include "view/characters/MonoPlayer.h"
#include "view/flow/MonoMoveableManager.h"
#include "view/model/BindPointGroup.h"

#include <element.pb.h>
#include <fmt/core.h>

namespace brigade
{

FPVector2 TutorialHelper::ParseGoal(const ChartArguments& args, int i)
{
    const LatticeManager& lattice = *LatticeManager::Instance();
    const FPVector2 place = ParseFPVector2_10(args, i);
    // The check is made on lattice indices, after scaling: arguments 15 and 20 mean the place 1.5,
    // 2.0. The error quotes the raw texts, so that it can be found in the chart.
    if (!lattice.IsInRange(lattice.GetIndexByPos(place.X), lattice.GetIndexByPos(place.Y)))
        throw ChartError(fmt::format("there is no place {0},{1}", args.Text(i), args.Text(i + 1)));
    return place;
}

Vector3 TutorialHelper::ParseVector3_10(const ChartArguments& args, int i)
{
    return {args.FloatTenths(i), args.FloatTenths(i + 1), args.FloatTenths(i + 2)};
}

Vector2 TutorialHelper::ParseVec2(const ChartArguments& args, int i)
{
    return {static_cast<float>(args.Int(i)), static_cast<float>(args.Int(i + 1))};
}

Player* TutorialHelper::GetPlayer(int index)
{
    // Charts count seats from 1 and the manager from 0, so chef 1 is index 0.
    return MoveableManager::Instance()->GetPlayerByIndex(index - 1);
}

MonoPlayer* TutorialHelper::GetMonoPlayer(int index)
{
    const Player* const chef = GetPlayer(index);
    return chef ? MonoMoveableManager::Instance()->Find<MonoPlayer>(chef->GetGuid()) : nullptr;
}

Station* TutorialHelper::GetStation(FPVector2 place)
{
    const Grid* const cell = LatticeManager::Instance()->GetGridByPos(place.X, place.Y);
    // A place without a cell and a cell without stations both answer null, which callers have to
    // expect.
    return cell && !cell->Stations().empty() ? cell->Stations().front() : nullptr;
}

MonoMoveable* TutorialHelper::GetMonoMoveable(const ChartArguments& args, int i)
{
    const Station* const station = GetStation(args, i);
    return station ? MonoMoveableManager::Instance()->GetMonoMoveable(station->GetGuid()) : nullptr;
}

Transform* TutorialHelper::GetBindPoint(const SceneObject* object, std::string_view name)
{
    const BindPointGroup* const points = object ? object->GetComponent<BindPointGroup>() : nullptr;
    return points ? points->GetPoint(name) : nullptr;
}

// The first customer table of the local chef's team decides. If that table has no view, the answer
// is null without a log; the error is reached only when no table matches, which includes the case
// that there is no local chef.
Transform* TutorialHelper::GetCustomerNpc()
{
    const MoveableManager& objects = *MoveableManager::Instance();
    const Player* const chef = objects.GetSelfPlayer();
    for (const AbstractContainer* const table : objects.GetAllContainers(ContainerType::CustomerTable))
    {
        if (!chef || table->GetTeam() != chef->GetTeam())
            continue;
        const MonoMoveable* const view = MonoMoveableManager::Instance()->GetMonoMoveable(table->GetGuid());
        return view ? GetBindPoint(view->sceneObject.Get(), "Npc") : nullptr;
    }
    Debugger::LogError("没有找到交菜口！，StageId: {0}", GameRoom::Instance()->StageId);
    return nullptr;
}

void TutorialHelper::EnableStation(Station* station)
{
    // Takes away a single lock: a station that was disabled twice stays closed to the chef after
    // one call.
    if (const Player* const chef = MoveableManager::Instance()->GetSelfPlayer(); chef && station)
        station->RemoveRestrictHandler(chef->GetGuid());
}

void TutorialHelper::EnableStations()
{
    for (Station* const station : MoveableManager::Instance()->GetAllStation())
        EnableStation(station);
}

void TutorialHelper::DisableStation(Station* station)
{
    if (const Player* const chef = MoveableManager::Instance()->GetSelfPlayer(); chef && station)
        station->AddRestrictHandler(chef->GetGuid());
}

void TutorialHelper::DisableStation(int guid)
{
    DisableStation(MoveableManager::Instance()->Get<Station>(guid));
}

void TutorialHelper::DisableStations()
{
    for (Station* const station : MoveableManager::Instance()->GetAllStation())
        DisableStation(station);
}

void TutorialHelper::UnlockStations()
{
    const Player* const chef = MoveableManager::Instance()->GetSelfPlayer();
    // Locks add up, so one removal is not enough. A station with three of them goes through this
    // loop three times.
    for (Station* const station : MoveableManager::Instance()->GetAllStation())
        while (chef && station->HasRestrictHandler(chef->GetGuid()))
            station->RemoveRestrictHandler(chef->GetGuid());
}

void TutorialHelper::RefreshTeamOrder(Team team)
{
    OrderManager::Instance()->RefreshTeamOrder(team);
}

Order* TutorialHelper::GenerateOrder(Team team, const RES::PB_Formula* formula, bool isFinal)
{
    return formula ? OrderManager::Instance()->GenerateOrder(formula, team, nullptr, isFinal) : nullptr;
}

void TutorialHelper::GenerateOrder(Team team, int formulaId, bool stopCountDown)
{
    const auto* const formula = DataManager::Instance()->Get<RES::PB_Formula>(formulaId);
    // A missing formula is logged, while an order that could not be generated is passed over
    // silently, since there is no clock to stop.
    if (!formula)
        Debugger::LogError("FormulaId Not Exist");
    else if (Order* const order = GenerateOrder(team, formula, false))
        order->ChangeStopTimeCount(stopCountDown);
}

void TutorialHelper::ShowBubble(float showTime, float hideTime, Transform* target, std::string key, bool flop,
                                Vector2 offset)
{
    static int lastBubble = 0;
    // Has to come before the new number is set, because hiding resets the number to 0 and would
    // end the new bubble.
    HideBubble();
    // The counter lives on across bubbles, so a number does not come back. If bubble 1 is replaced
    // between two frames, its routine wakes to find 2 and ends; a plain flag would look unchanged,
    // and both routines would go on blinking.
    _showBubble = ++lastBubble;
    Routines::Start(
        CoShowBubble(showTime, hideTime, target ? &target->Object() : nullptr, std::move(key), flop, offset));
}

void TutorialHelper::HideBubble()
{
    // The number becomes 0 before the script is called, so a script that hides the bubble again
    // from there finds nothing to do. With no bubble, the script is not called at all.
    if (std::exchange(_showBubble, 0) != 0)
        TutorialCallLua::TutorialHideGuideDialogue();
}

// Blinks by comparing the time passed with two deadlines. With 3 seconds shown and 2 hidden, the
// bubble appears at 0, goes at 3, returns at 5 and goes again at 8. Each deadline is set from the
// time at which the last change really happened, so a slow frame delays the rhythm instead of
// shortening the next phase.
Routine<> TutorialHelper::CoShowBubble(float showTime, float hideTime, Handle<SceneObject> anchor, std::string key,
                                       bool flop, Vector2 offset)
{
    // Any call of a script may hide or replace this bubble, even the first, before the routine could be stopped.
    const int bubble = _showBubble;
    float time = 0;
    float nextHide = showTime;
    float nextShow = showTime + hideTime;
    TutorialCallLua::TutorialShowGuideDialogue(anchor.Get(), key, flop, offset);
    while (_showBubble == bubble)
    {
        // The loop condition has just confirmed that the current bubble is this routine's own, so
        // hiding it here cannot close a newer one.
        if (EngineBattle::Instance()->GetEnginePeriod() >= EnginePeriod::End)
            co_return HideBubble();
        time += Clock::DeltaTime();
        if (time >= nextHide)
        {
            TutorialCallLua::TutorialHideGuideDialogue();
            nextShow = time + hideTime;
            // Moved beyond the next showing, or the hide branch would run again in each frame of
            // the hidden phase.
            nextHide = nextShow + showTime;
        }
        // The hide call above may have replaced the bubble, so the number is compared again before
        // showing. With a hide time of 0 both branches run in the same pass, and the bubble
        // returns at once.
        if (time >= nextShow && _showBubble == bubble)
        {
            TutorialCallLua::TutorialShowGuideDialogue(anchor.Get(), key, flop, offset);
            nextHide = time + showTime;
            nextShow = nextHide + hideTime;
        }
        co_await NextFrame();
    }
}

void TutorialHelper::SkipDialog()
{
    // Set before the talk closes, so that whatever the closing sets off already finds talks
    // skipped.
    TutorialManager::SkipDialog = true;
    TutorialCallLua::TutorialCloseNpcTalk();
}

void TutorialHelper::ReceiveMessage(int key, std::span<const MessageArgument> args)
{
    if (args.size() > 4)
        return;
    DynamicArguments arguments;
    // The visit adds each argument with the type it holds, in the order of the span, so listeners
    // must read them in that order.
    for (const MessageArgument& argument : args)
        std::visit([&](const auto& value) { arguments.Add(value); }, argument);
    EventManager.DispatchEvent(key, arguments);
}

} // namespace brigade
