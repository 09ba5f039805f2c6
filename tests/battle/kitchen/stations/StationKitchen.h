#pragma once

#include "battle/entities/MoveableManager.h"
#include "battle/kitchen/utensils/UtensilPlate.h"
#include "battle/orders/OrderManager.h"
#include "config/DataManager.h"
#include "events/EventBus.h"
#include "events/EventToLogic.h"
#include "events/EventToView.h"
#include "support/FixedPoint.h"
#include "support/battle/Kitchen.h"
#include "support/battle/TracedBy.h"

#include <gmock/gmock.h>
#include <tuple>

#include "element.pb.h"

namespace brigade
{

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

/// Keeps the arguments of every event of a number on the view bus.
template <class... Arguments>
class HeardEvents
{
public:
    explicit HeardEvents(ListenerKey<Arguments...> event)
        : mSubscription(EventManager.Subscribe(event, Listen<&HeardEvents::Hear>(this)))
    {
    }

    /// One argument of each event.
    template <size_t Index>
    auto Column() const
    {
        std::vector<std::tuple_element_t<Index, std::tuple<Arguments...>>> column;
        for (const auto& event : events)
            column.push_back(std::get<Index>(event));
        return column;
    }

    std::vector<std::tuple<Arguments...>> events;

private:
    void Hear(Arguments... arguments) { events.emplace_back(arguments...); }

    Subscription mSubscription;
};

/// The steps that pass until a condition holds; -1 when it does not within a minute.
inline int StepsUntil(Kitchen& kitchen, const std::function<bool()>& condition)
{
    const int start = kitchen.Step();
    return kitchen.RunUntil(condition) ? kitchen.Step() - start : -1;
}

/// Hands a chef a salad that his team has an order for, on a plate that was born on a station.
inline UtensilPlate& HandOrderedSalad(Kitchen& kitchen, Station* bornOn, int seat = 0)
{
    const auto* const salad = DataManager::Instance()->Get<RES::PB_Formula>(2);
    OrderManager::Instance()->GenerateOrder(salad, kitchen.Chef(seat).GetTeam(), nullptr, false);
    Utensil& plate = kitchen.PutUtensil(kitchen.Chef(seat), ContainerType::Plate, {SlicedTomato, SlicedCucumber});
    plate.SetBornStation(bornOn);
    return static_cast<UtensilPlate&>(plate);
}

/// A row of the client's battle options.
inline std::pair<std::string, std::string> OptionRow(const std::string& name, int value)
{
    return {"battle_option_client",
            "id_key: BATTLE_OPTION_CLIENT_TYPE_" + name + " arg2: 1 arg1: " + std::to_string(value)};
}

} // namespace brigade
