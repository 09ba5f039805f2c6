/*
 * Plays one seat as a cook who works off the orders of its team. On every second step Play picks a
 * station afresh from what the chef holds and what stands in the kitchen, walks there and clicks
 * it, with a pause for thought between presses. No plan is kept, so work done by other chefs is
 * taken into account at the next choice. Compare and NextTool decide what a food is good for, and
 * Nearest turns a condition into a station that can be used. A null station means there is nothing
 * to do now, and on the school stage it lets Cross take the ferry.
 */
#include "support/battle/OrderCook.h"

#include "battle/engine/room/GameRoom.h"
#include "battle/entities/MoveableManager.h"
#include "battle/entities/food/ElementData.h"
#include "battle/entities/food/Food.h"
#include "battle/entities/player/Player.h"
#include "battle/kitchen/Station.h"
#include "battle/kitchen/utensils/UtensilPlate.h"
#include "battle/orders/Order.h"
#include "battle/orders/OrderManager.h"
#include "battle/types/AIContainerType.h"
#include "battle/types/KindTraits.h"
#include "support/battle/Cook.h"

#include <algorithm>
#include <utility>

#include "element.pb.h"

namespace brigade
{

namespace
{

using Elements = std::vector<int>;
using Kind = ContainerType;

// The order matters: NextTool returns the first of these that leads to a wanted element, so the
// chopping board wins over a pot when both would do.
constexpr ContainerType Tools[] = {Kind::ChoppingBoard, Kind::Pot, Kind::MixingBowl, Kind::Fridge,
                                   Kind::FoodSteamer,   Kind::Pan, Kind::Oven,       Kind::RiceCookerInner,
                                   Kind::FryingBasket};

/// The tool that brings an element nearer to one that is wanted; none when it is one or can never be.
ContainerType NextTool(int element, const Elements& wanted)
{
    // Searches in depth: a tool counts when its result is wanted or when further tools lead on
    // from there. The transforms must not run in a circle that misses every wanted element, or the
    // recursion would not end.
    for (const ContainerType tool : Tools)
        if (const auto* const change = ElementData::GetElementsTransform(element, tool))
            if (const int result = change->result_element_id();
                std::ranges::count(wanted, result) || NextTool(result, wanted) != Kind::NoType)
                return tool;
    return Kind::NoType;
}

/// What is still wanted beside what is there; nothing at all fits when one of those is of no use.
struct Match
{
    Elements missing;
    bool fits = true;
    bool isDone = true; ///< all that is there has its final form
};

Match Compare(Elements wanted, const Elements& present)
{
    // All wanted elements begin as missing, and each one present strikes out one of them. With 5,
    // 5 and 7 wanted and a single 5 present, 5 and 7 stay missing. With nothing present, it fits,
    // is done, and all stays missing.
    Match match{std::move(wanted)};
    for (const int element : present)
    {
        auto found = std::ranges::find(match.missing, element);
        if (found == match.missing.end())
        {
            // No exact match is left, so the element may take the place of the first goal that
            // tools can still turn it into. It fits then, but is not done.
            match.isDone = false;
            found = std::ranges::find_if(match.missing,
                                         [&](int goal) { return NextTool(element, {goal}) != Kind::NoType; });
        }
        // One useless element spoils the whole food. The list returned here is only what was left
        // at that point, so look at fits before using missing.
        if (found == match.missing.end())
            return {match.missing, false, false};
        match.missing.erase(found);
    }
    return match;
}

Elements Wanted(const Order& order)
{
    return {order.ElementIds().begin(), order.ElementIds().end()};
}

const Food* FoodOn(const Station& station)
{
    return As<Food>(station.GetInsideContent());
}

const UtensilPlate* PlateOn(const AbstractContainer& holder)
{
    return As<UtensilPlate>(holder.GetTopContent());
}

/// Foods are put together in a utensil or on a base of dough before they are cooked.
bool IsMixedFirst(const Order& order)
{
    return order.AssContainer() != AIContainerType::Plate && order.GetElementsCount() > 1;
}

constexpr int Dough = 91;

/// Whether a part of such a dish is ready to be put together with the others.
bool WaitsForTheRest(const Order& order, const Food& food)
{
    // Chopping has to come before the parts are joined, so a part that still needs the board does
    // not count. Neither does food that is already made of several materials.
    return order.AssContainer() == AIContainerType::Dough && food.GetFoodMaterialCount() == 1 &&
           NextTool(food.ElementIds().front(), Wanted(order)) != Kind::ChoppingBoard;
}

bool Holds(const Food& food, int element)
{
    return std::ranges::count(food.ElementIds(), element) > 0;
}

} // namespace

OrderCook::OrderCook(LocalBattle& battle, int seat, int thinkingSteps, unsigned seed)
    : mBattle(battle), mSeat(seat), mWalker(battle, seat), mThinkingSteps(thinkingSteps), mRandom(seed)
{
}

void OrderCook::Play()
{
    // Odd steps are skipped altogether, so choices, walking commands and presses are made on even
    // steps.
    const int step = mBattle.Step();
    if (step % 2 != 0)
        return;

    Player& chef = mBattle.Chef(mSeat);
    // The pause is between one and two times mThinkingSteps: with 10 at step 100, the next press
    // comes at step 110 to 120. With 0 the remainder is taken by 1, and there is no pause.
    const auto think = [&] { mNextPress = step + mThinkingSteps + static_cast<int>(mRandom() % (mThinkingSteps + 1)); };
    // The pause is set anew as long as the chef is busy, so it really begins when the cutting or
    // fishing ends. Until then nothing may interrupt the chef.
    if (chef.CheckInState(PlayerStateType::Cut, PlayerStateType::Fishing))
        return think();
    // Whatever changed the hands, the cook needs time to take it in before pressing again.
    if (auto hands = Cook::HandsOf(chef); hands != mHandsBefore)
    {
        mHandsBefore = std::move(hands);
        think();
    }
    if (step < mNextPress)
    {
        // The chef's own place as the goal keeps it where it is during the pause.
        mWalker.Approach(chef.Position());
        return;
    }

    const Station* const station = NextStation();
    if (Cross(station))
        return;
    if (!station)
        mWalker.Approach(chef.Position());
    else if (mWalker.Approach(*station))
    {
        // Approach must return true before the click is sent. The pause that follows keeps the
        // cook from pressing again at once on the basis of a kitchen that has not changed yet.
        mBattle.Click(mSeat, station->GetGuid());
        think();
    }
}

bool OrderCook::Cross(const Station* next)
{
    // The river school's ferry: where it docks on either side, and where one waits for it.
    constexpr float Docks[] = {7.5f, 10.5f}, Quays[] = {6, 12};
    const AbstractMoveable* const ferry = MoveableManager::Instance()->GetMoveableByKey("=1");
    if (!ferry || GameRoom::Instance()->StageId != Stages::School)
        return false;

    const Player& chef = mBattle.Chef(mSeat);
    const FPVector place = chef.Position(), deck = ferry->Position();
    const auto isNear = [](FP value, float other, float distance)
    { return std::abs(value.AsFloat() - other) < distance; };
    // The middle between the two docks, 7.5 and 10.5, parts the sides.
    const bool isAcross = place.X > 9;
    if (isNear(place.X, deck.X.AsFloat(), 1) && isNear(place.Z, deck.Z.AsFloat(), 1))
    {
        // On deck the goal comes from mGoesAcross, set on the quay, as isAcross flips half way
        // over. The chef stands still until the ferry is within 0.05 of the dock it is bound for:
        // going across, it steps off at 10.5 towards 12.
        mWalker.Approach(isNear(deck.X, Docks[mGoesAcross], 0.05f)
                             ? FPVector(FP(static_cast<int>(Quays[mGoesAcross])), 0, deck.Z)
                             : place);
        return true;
    }
    // The chef stays while there is work on its side. Without any, it crosses only with something
    // in hand, but comes back even with empty hands.
    if (next || (!isAcross && !chef.HasContent()))
        return false;

    mGoesAcross = !isAcross;
    const FPVector quay(FP(static_cast<int>(Quays[isAcross])), 0, deck.Z);
    const bool waits = isNear(place.X, Quays[isAcross], 0.4f) && isNear(place.Z, deck.Z.AsFloat(), 0.8f);
    // Stepping on needs both: the chef at the quay and the ferry docked on the same side.
    // Otherwise it walks to the quay or waits there.
    mWalker.Approach(waits && isNear(deck.X, Docks[isAcross], 0.05f) ? deck : quay);
    return true;
}

const Station* OrderCook::NextStation()
{
    Player& chef = mBattle.Chef(mSeat);
    const Order* const order = ChooseOrder();
    const UtensilPlate* const plate = PlateOn(chef);
    // Dirty plates, garbage and empty utensils are dealt with before the order is looked at, since
    // they have to go whatever is ordered.
    if (plate && plate->GetPlateState() == PlateState::Dirty)
        return Nearest([](const Station& s) { return s.GetContainerType() == Kind::Sink; });
    const auto* const food = As<Food>(chef.GetInsideContent());
    if (food && food->CheckGarbage())
        return Nearest([](const Station& s) { return s.GetContainerType() == Kind::Bin; });
    if (!plate && chef.HasContent() && !food)
        return Nearest([&](const Station& s)
                       { return !s.HasContent() && s.CanPutUtensil(As<Utensil>(chef.GetTopContent())); });
    if (!order)
        return chef.HasContent()
                   ? EmptyTable()
                   : Nearest([](const Station& s) { return s.GetContainerType() == Kind::FoodSlotMachine; });
    // The plate is tested before the food, as a dish on a plate gives both.
    if (plate)
        return WithPlate(*order, food);
    return food ? WithFood(*order, *food) : WithEmptyHands(*order);
}

const Order* OrderCook::ChooseOrder() const
{
    const Team team = mBattle.Chef(mSeat).GetTeam();
    // The first order that can be cooked wins. A special one is passed over while it has unknown
    // elements, unless the normal order of its table is finished. Null when no order qualifies.
    for (const Order* const order : OrderManager::Instance()->GetOrders(team))
        if (!order->Special() || order->UnKnowElementsCount(team) == 0 ||
            OrderManager::Instance()->isNormalOrderinished(order->TableGuid()))
            return order;
    return nullptr;
}

const Station* OrderCook::WithEmptyHands(const Order& order)
{
    // Burnt food blocks its cooker.
    if (const Station* const burnt =
            Nearest([](const Station& s)
                    { return FoodOn(s) && FoodOn(s)->CheckGarbage() && s.GetContainerType() != Kind::Bin; }))
        return burnt;

    // What one tool has finished may need another: its utensil goes there.
    const Elements wanted = Wanted(order);
    if (const Station* const half = Nearest(
            [&](const Station& s)
            {
                const Food* const food = FoodOn(s);
                // Only food whose tool has finished but whose elements still need another one: a
                // done dish stays for the plate, and food still working is left alone.
                return food && !PlateOn(s) && As<Utensil>(s.GetTopContent()) &&
                       food->WorkingState() >= KitchenUtensilState::Complete &&
                       Compare(wanted, food->ElementIds()).fits && !Compare(wanted, food->ElementIds()).isDone;
            }))
        return half;

    // A dish that somebody has begun on a plate is the base of this one.
    Elements missing = Wanted(order);
    const Station* const begun = Nearest(
        [&](const Station& s)
        {
            return s.GetContainerType() != Kind::CustomerTable && !IsGiven(s) && PlateOn(s) && FoodOn(s) &&
                   Compare(missing, FoodOn(s)->ElementIds()).fits;
        });
    // From here on only what the begun plate lacks has to be found.
    if (begun)
        missing = Compare(missing, FoodOn(*begun)->ElementIds()).missing;

    // Strikes out what is ready or on its way elsewhere, so that it is not prepared twice. Plates
    // are left out, as the begun one has been counted above.
    for (const Station* const station : MoveableManager::Instance()->GetAllStation())
    {
        const Food* const food = FoodOn(*station);
        if (!food || PlateOn(*station) || !IsOurs(*station) || !CanReach(*station) ||
            station->GetContainerType() == Kind::Slime)
            continue;
        // Compared with what is still missing, not with the whole order, so surplus does no harm:
        // with one 5 missing and two stations holding a 5, the first takes it off and the second
        // no longer fits.
        const Match match = Compare(missing, food->ElementIds());
        const bool isCooking = KindTraits::Has(station->GetContainerType(), KindTraits::CooksItself) &&
                               food->WorkingState() == KitchenUtensilState::Working;
        const bool isInUtensil = As<Utensil>(station->GetTopContent()) != nullptr;
        // Food that lies half done on a table is not struck out, so Prepare can pick it up.
        if (match.fits &&
            (match.isDone || isCooking || isInUtensil || IsGiven(*station) || WaitsForTheRest(order, *food)))
            missing = match.missing;
    }
    // Plating waits until every part is accounted for. Prepare may return null, and then the chef
    // does nothing for now.
    if (!missing.empty())
        return Prepare(order, missing);

    // All parts are there now, and for a dish on dough the toppings are to be carried to the base.
    // The dough is left out because it stays where it is and the others come to it.
    const Station* const topping = Nearest(
        [&](const Station& s)
        {
            const Food* const food = FoodOn(s);
            return food && !PlateOn(s) && !IsGiven(s) && WaitsForTheRest(order, *food) && !Holds(*food, Dough) &&
                   Compare(wanted, food->ElementIds()).fits;
        });
    if (topping || begun)
        return topping ? topping : begun;
    // A begun plate has been returned above, so a new one is needed: a clean one first, else a
    // dirty one to wash.
    if (const Station* const plate = CleanPlate() ? CleanPlate() : ToWash())
        return plate;

    // Without any plates on this side, the other one serves.
    return Nearest(
        [&](const Station& s)
        {
            const Food* const food = FoodOn(s);
            return food && !IsGiven(s) && !As<Utensil>(s.GetTopContent()) && s.GetContainerType() != Kind::Slime &&
                   Compare(wanted, food->ElementIds()).fits;
        });
}

const Station* OrderCook::Prepare(const Order& order, const Elements& missing)
{
    // What lies about half done, then what lies in the crates.
    const Station* next = Nearest(
        [&](const Station& s)
        {
            const Food* const food = FoodOn(s);
            // Food in a utensil, on a plate, handed over to the other side or waiting for dough
            // must stay where it is.
            if (!food || PlateOn(s) || As<Utensil>(s.GetTopContent()) || IsGiven(s) ||
                s.GetContainerType() == Kind::CustomerTable || WaitsForTheRest(order, *food))
                return false;
            const Match match = Compare(missing, food->ElementIds());
            return match.fits && !match.isDone;
        });
    // The element that a tool would have to work on next; it decides below whether a free chopping
    // board is needed.
    int raw = next ? FoodOn(*next)->ElementIds().front() : 0;
    // Goes through the missing parts in their order and stops at the first that has a source, so a
    // part without a crate in reach does not block the others.
    for (size_t i = 0; !next && i < missing.size(); ++i)
    {
        next = Nearest(
            [&](const Station& s)
            {
                const Kind type = s.GetContainerType();
                return (type == Kind::FoodBox || type == Kind::FoodBasket || type == Kind::FishingRod ||
                        type == Kind::HugeFood) &&
                       (s.ElementId() == missing[i] || NextTool(s.ElementId(), {missing[i]}) != Kind::NoType);
            });
        raw = next ? next->ElementId() : 0;
    }

    // What has been cut makes room for what comes next.
    if (next && next->GetContainerType() != Kind::ChoppingBoard && NextTool(raw, missing) == Kind::ChoppingBoard &&
        !ToolFor(order, raw, Kind::ChoppingBoard))
        return Nearest(
            [&](const Station& s) {
                // Every board is taken, so fetching more would only fill the hands. The chef
                // clears a board whose food can be cut no further, or gets null and waits when all
                // are still in use.
                return s.GetContainerType() == Kind::ChoppingBoard && FoodOn(s) &&
                       !FoodOn(s)->CanAction(Kind::ChoppingBoard);
            });
    return next;
}

const Station* OrderCook::WithFood(const Order& order, const Food& food)
{
    // Null when the food is held without a utensil. Otherwise the utensil has to find its way back
    // to a station that takes it.
    const auto* const utensil = As<Utensil>(mBattle.Chef(mSeat).GetTopContent());
    const auto putBack = [&]
    { return Nearest([&](const Station& s) { return !s.HasContent() && s.CanPutUtensil(utensil); }); };
    const Elements wanted = Wanted(order);
    const Match match = Compare(wanted, food.ElementIds());
    if (utensil && (!match.fits || match.isDone))
        return putBack();
    // Food of no use for this order is kept on a table if one is free, and thrown away only when
    // none is.
    if (!match.fits)
        return EmptyTable() ? EmptyTable()
                            : Nearest([](const Station& s) { return s.GetContainerType() == Kind::Bin; });
    if (match.isDone)
    {
        const Station* const plate = Nearest(
            [&](const Station& s)
            {
                // The plate may already hold other parts, but only ones wanted beside the food in
                // hand. With 5, 7 and 7 wanted and a 7 in hand, a plate with a 5 will do, but one
                // with two 7s will not.
                return s.GetContainerType() == Kind::Table && PlateOn(s) &&
                       PlateOn(s)->GetPlateState() == PlateState::Clean &&
                       (!FoodOn(s) || Compare(match.missing, FoodOn(s)->ElementIds()).fits);
            });
        return plate ? plate : EmptyTable();
    }

    // The element that still needs work is the last one that is not wanted as it is. The front one
    // serves when there is no such element.
    int raw = food.ElementIds().front();
    for (const int element : food.ElementIds())
        if (std::ranges::count(wanted, element) == 0)
            raw = element;
    const ContainerType tool = NextTool(raw, wanted);
    // A single part for a dough dish goes onto the bare dough, not into its tool by itself. The
    // dough itself, or a part without a base, waits on a table.
    if (tool != Kind::ChoppingBoard && order.AssContainer() == AIContainerType::Dough &&
        food.GetFoodMaterialCount() == 1)
    {
        const Station* const base =
            Nearest([&](const Station& s)
                    { return !PlateOn(s) && FoodOn(s) && raw != Dough && FoodOn(s)->ElementIds() == Elements{Dough}; });
        return base ? base : EmptyTable();
    }
    const Station* const free = ToolFor(order, raw, tool);
    // With no tool free, a utensil goes back to its place and loose food to a table, so the hands
    // are free for other work.
    return free ? free : utensil ? putBack() : EmptyTable();
}

const Station* OrderCook::WithPlate(const Order& order, const Food* dish)
{
    // An empty plate counts as a dish without elements, so the whole order is missing from it.
    const Match match = Compare(Wanted(order), dish ? dish->ElementIds() : Elements{});
    if (!match.fits)
        return EmptyTable() ? EmptyTable()
                            : Nearest([](const Station& s) { return s.GetContainerType() == Kind::Bin; });
    if (match.missing.empty())
    {
        const Station* const guest = Nearest(
            [&](const Station& s) {
                // An order without a table guid may go to any customer table, another only to its
                // own.
                return s.GetContainerType() == Kind::CustomerTable &&
                       (!order.TableGuid() || s.GetGuid() == order.TableGuid());
            });
        // On the school stage the guest may be out of reach across the river. Null is returned
        // then instead of a table, as Cross takes the ferry only when there is no next station.
        return guest || GameRoom::Instance()->StageId == Stages::School ? guest : EmptyTable();
    }

    const auto holdsPart = [&](const Station& s, bool mustBeDone)
    {
        const Food* const food = FoodOn(s);
        if (!food || s.GetContainerType() == Kind::CustomerTable)
            return false;
        const Match part = Compare(match.missing, food->ElementIds());
        return part.fits && (part.isDone || (!mustBeDone && food->WorkingState() == KitchenUtensilState::Working));
    };
    // Finished parts come first. Failing those, the plate is taken to a part that is still
    // cooking, and it is put down only when there is neither.
    if (const Station* const done = Nearest([&](const Station& s) { return holdsPart(s, true); }))
        return done;
    const Station* const cooking = Nearest([&](const Station& s) { return holdsPart(s, false); });
    return cooking ? cooking : EmptyTable();
}

const Station* OrderCook::ToolFor(const Order& order, int element, ContainerType tool) const
{
    const auto isTool = [&](const Station& s)
    {
        const auto* const utensil = As<Utensil>(s.GetTopContent());
        // A tool is either the station itself or a utensil standing on it, such as a pot on a
        // cooker.
        return s.GetContainerType() == tool || (utensil && utensil->GetContainerType() == tool);
    };
    // First the one that holds the rest of the dish.
    const Station* const begun = !IsMixedFirst(order) || tool == Kind::ChoppingBoard
                                     ? nullptr
                                     : Nearest(
                                           [&](const Station& s)
                                           {
                                               const Food* const food = isTool(s) ? FoodOn(s) : nullptr;
                                               const Match match =
                                                   Compare(Wanted(order), food ? food->ElementIds() : Elements{});
                                               // The new element must fit what the tool's food
                                               // still lacks. With 5 and 7 wanted and a 5 in the
                                               // pot, a 7 may be added, but not a second 5.
                                               return food && match.fits && Compare(match.missing, {element}).fits;
                                           });
    // Otherwise a tool without food. It must have a utensil on it or be quite empty, so that a
    // station blocked by something else is not chosen.
    return begun ? begun
                 : Nearest([&](const Station& s)
                           { return isTool(s) && !FoodOn(s) && (As<Utensil>(s.GetTopContent()) || !s.HasContent()); });
}

const Station* OrderCook::CleanPlate() const
{
    return Nearest(
        [](const Station& s)
        {
            const auto* const plate = PlateOn(s);
            return plate && plate->GetPlateState() == PlateState::Clean && !plate->HasContent() &&
                   s.GetContainerType() != Kind::CustomerTable;
        });
}

const Station* OrderCook::ToWash() const
{
    return Nearest(
        [](const Station& s) {
            // A dirty plate in the sink is already where it has to be, and picking it up again
            // would undo that.
            return PlateOn(s) && PlateOn(s)->GetPlateState() == PlateState::Dirty && s.GetContainerType() != Kind::Sink;
        });
}

bool OrderCook::IsOurs(const Station& station) const
{
    // Stations without a team are shared by all.
    return station.GetTeam() == mBattle.Chef(mSeat).GetTeam() || station.GetTeam() == Team::NoTeam;
}

bool OrderCook::CanReach(const Station& station) const
{
    const Cell here = Walker::CellOf(mBattle.Chef(mSeat).Position());
    const Cell there = Walker::CellOf(station.Position());
    // The same cell or one right beside it needs no way at all; for others there must be a next
    // cell on a way there.
    return std::abs(here.x - there.x) + std::abs(here.z - there.z) <= 1 || Walker::NextCell(here, there);
}

bool OrderCook::IsGiven(const Station& station) const
{
    const Cell here = Walker::CellOf(mBattle.Chef(mSeat).Position());
    const Cell table = Walker::CellOf(station.Position());
    // A table is given when floor beside it cannot be reached from here, so what lies on it is for
    // a chef on the other side. The answer depends on where this chef stands.
    return station.GetContainerType() == Kind::Table &&
           std::ranges::any_of(Sides, [&](Cell side)
                               { return Walker::IsFloor(table + side) && !Walker::NextCell(here, table + side); });
}

const Station* OrderCook::EmptyTable() const
{
    // In a parted kitchen, the other side goes on with it.
    if (const Station* const between = Nearest([&](const Station& s) { return !s.HasContent() && IsGiven(s); }))
        return between;
    // Null when no table is free, so callers that must empty the hands have to think of something
    // else, such as the bin.
    return Nearest([](const Station& s) { return s.GetContainerType() == Kind::Table && !s.HasContent(); });
}

template <class Condition>
const Station* OrderCook::Nearest(const Condition& isWanted) const
{
    const Player& chef = mBattle.Chef(mSeat);
    const Station* nearest = nullptr;
    FP least = 0;
    for (const Station* const station : MoveableManager::Instance()->GetAllStation())
    {
        // The condition is asked before the way is known, so it may be called for stations that
        // cannot be reached.
        if (!IsOurs(*station) || !station->CanSelected() || !isWanted(*station))
            continue;
        const FP distance = (station->Position() - chef.Position()).Magnitude();
        // The distance is a straight line, not the length of the way. CanReach comes last so that
        // a way is sought only for a station that would win, and of two equally near the first in
        // the list stays.
        if ((!nearest || distance < least) && CanReach(*station))
        {
            nearest = station;
            least = distance;
        }
    }
    return nearest;
}

} // namespace brigade
