#pragma once

#include "battle/types/ContainerType.h"

#include <algorithm>
#include <array>
#include <initializer_list>
#include <string_view>

/// What a kind of container is to those who ask for any such kind, in one table. Its rules are in its class.
namespace brigade::KindTraits
{

enum Trait : int
{
    CooksItself = 1,    ///< a station that cooks a food without a utensil
    CooksInside = 2,    ///< a utensil in which food cooks
    Cuts = 4,           ///< a board to cut food on
    UsedByRobots = 8,   ///< a station that computer chefs walk to
    InTableArea = 16,   ///< belongs to the table area in which it stands
    ExchangesFood = 32, ///< where chefs of both sides can hand food over
    HoldsCustom = 64,   ///< takes custom objects
    CountsUses = 128,   ///< its uses are counted for the battle's report
    KeepsFood = 256,    ///< holds food that no computer chef takes
};

/// Whatever performs the CookingFoodAction of its number.
constexpr int AnyTool = CooksItself | CooksInside | Cuts;

struct Kind
{
    ContainerType type;
    int traits = 0;
    std::string_view tip = {}; ///< the text that sends a chef to this tool with a food
};

using enum ContainerType;

constexpr Kind Kinds[] = {
    {FoodBasket, UsedByRobots | InTableArea},
    {FoodCreator},
    {FoodSlotMachine, UsedByRobots},
    {Table, UsedByRobots | InTableArea | ExchangesFood | HoldsCustom},
    {FoodBox, UsedByRobots | InTableArea | HoldsCustom},
    {Convey, UsedByRobots | InTableArea | ExchangesFood | HoldsCustom},
    {Plate},
    {Pot, CooksInside, "Battle_Error_Prompt_8"},
    {ChoppingBoard, Cuts | UsedByRobots | InTableArea | ExchangesFood | HoldsCustom | CountsUses,
     "Battle_Error_Prompt_5"},
    {PlateTable, UsedByRobots},
    {Player, HoldsCustom},
    {Bin, UsedByRobots | InTableArea | HoldsCustom},
    {Blender, UsedByRobots | InTableArea | CountsUses},
    {MixingBowl, CooksInside, "Battle_Error_Prompt_10"},
    {Fridge, CooksItself | UsedByRobots | InTableArea | CountsUses, "Battle_Error_Prompt_12"},
    {Stove, UsedByRobots | InTableArea | CountsUses},
    {Sink, UsedByRobots | InTableArea | CountsUses},
    {CustomerTable, UsedByRobots | InTableArea},
    {FoodSteamer, CooksItself | UsedByRobots | InTableArea | CountsUses, "Battle_Error_Prompt_11"},
    {RiceCooker, UsedByRobots | InTableArea | CountsUses},
    {RiceCookerInner, CooksInside, "Battle_Error_Prompt_13"},
    {Pan, CooksInside, "Battle_Error_Prompt_7"},
    {Oil, UsedByRobots | InTableArea | CountsUses},
    {FryingBasket, CooksInside, "Battle_Error_Prompt_6"},
    {Oven, CooksItself | UsedByRobots | InTableArea | CountsUses, "Battle_Error_Prompt_9"},
    {PortalEnter},
    {PortalExit},
    {StationGroup},
    {StationCustom},
    {FishingRod, UsedByRobots},
    {Bonfire, UsedByRobots},
    {Sakura},
    {Npc},
    {HugeFood, UsedByRobots},
    {Flowerpot, KeepsFood},
    {DeciduousFlowerpot, KeepsFood},
    {LuckyCat, UsedByRobots},
    {Slime, KeepsFood},
    {Spray},
};

/// The highest number that a kind has.
constexpr int LastType = static_cast<int>(
    std::max_element(std::begin(Kinds), std::end(Kinds), [](const Kind& a, const Kind& b) { return a.type < b.type; })
        ->type);

constexpr const Kind* Find(ContainerType type)
{
    const auto* const kind =
        std::find_if(std::begin(Kinds), std::end(Kinds), [=](const Kind& k) { return k.type == type; });
    return kind == std::end(Kinds) ? nullptr : kind;
}

/// Whether a kind has any of the traits.
constexpr bool Has(ContainerType type, int traits)
{
    const Kind* const kind = Find(type);
    return kind && (kind->traits & traits) != 0;
}

/// All kinds that have any of the traits: `head` in its order, then the others in the table's.
///
/// Robots take the first of equals, so battles depend on the order: a head stays as it is, and new kinds follow it.
template <int Traits>
consteval auto With(std::initializer_list<ContainerType> head)
{
    // A kind in the head that lacks the traits finds no room, and does not compile.
    constexpr auto count =
        std::count_if(std::begin(Kinds), std::end(Kinds), [](const Kind& k) { return Has(k.type, Traits); });
    std::array<ContainerType, count> types{};
    auto* end = std::copy(head.begin(), head.end(), types.begin());
    for (const Kind& kind : Kinds)
    {
        if (Has(kind.type, Traits) && std::find(head.begin(), head.end(), kind.type) == head.end())
            *end++ = kind.type;
    }
    return types;
}

} // namespace brigade::KindTraits
