#include "battle/entities/MoveableManager.h"
#include "battle/orders/Order.h"
#include "battle/orders/OrderManager.h"
#include "platform/scene/EngineRandom.h"
#include "support/battle/Kitchen.h"
#include "support/battle/ServeLog.h"
#include "tutorial/hints/SpecialGuide1_2.h"

#include <PB_MapStationData.pb.h>
#include <element.pb.h>
#include <gtest/gtest.h>

#include <set>

namespace brigade
{
namespace
{

/// The hints would serve more than salads if the sample had further dishes of cut food.
const char* const Menu = "id: 1 single_order_config_array { order_id: 2 order_weight: 1 order_group_id: 1 }"
                         " single_order_config_array { order_id: 1 order_weight: 2 order_group_id: -1 }"
                         " single_order_config_array { order_id: 2 order_weight: 3 order_group_id: -1 }"
                         " single_order_config_array { order_id: 3 order_weight: 2 order_group_id: -1 }";

/// One chef of the first kitchen goes wherever the hint points and presses there; the others stand still. Returns the
/// dishes that he serves.
int DishesByHintsAlone(int seed)
{
    constexpr int salad = 2;
    Kitchen kitchen(RoomSetup{.seed = seed}, {{"battle_order_config", Menu}});
    const ServeLog serves;
    std::set<int> salads;
    while (!kitchen.IsOver())
    {
        for (const Order* const order : OrderManager::Instance()->GetOrders(Team::TeamA))
            if (order->Formula()->id_key() == salad)
                salads.insert(order->OrderId());

        const std::optional<GuideTarget> hint = SpecialGuide1_2::GetTarget();
        AbstractMoveable* const target =
            hint ? MoveableManager::Instance()->GetMoveable(hint->GetTargetGuid()) : nullptr;
        if (const Station* const station = target ? As<Station>(target->GetRoot()) : nullptr)
            kitchen.WalkAndUse(station->PbMapStation()->key());
        kitchen.Run(Seconds(0.2));
        kitchen.RunUntil([&] { return !kitchen.Chef().CheckInState(PlayerStateType::Cut); });
    }
    EXPECT_EQ(serves.Dishes(), std::ssize(salads)) << "seed " << seed;
    return serves.Dishes();
}

TEST(FollowedHints, ServeEverySaladOfTheFirstKitchen)
{
    EngineRandom::Seed(1);
    int dishes = 0;
    for (int seed = 1; seed <= 20; ++seed)
        dishes += DishesByHintsAlone(seed);
    EXPECT_GT(dishes, 50);
}

} // namespace
} // namespace brigade
