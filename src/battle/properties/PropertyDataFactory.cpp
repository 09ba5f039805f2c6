/*
 * Builds the property set that fits a group and takes finished sets back into the class pool. Get
 * checks that the owner is of the kind the group needs, fetches a pooled object of the matching
 * data class and initialises it. Put releases the set's contents before it hands the object back
 * to the pool.
 */
#include "battle/properties/PropertyDataFactory.h"

#include "battle/entities/player/Player.h"
#include "battle/kitchen/Station.h"
#include "battle/orders/Order.h"
#include "battle/properties/KitchenData.h"
#include "battle/properties/PlayerData.h"
#include "battle/properties/TeamData.h"
#include "battle/stages/TeamController.h"
#include "core/ClassPoolManager.h"

#include <fmt/core.h>
#include <stdexcept>
#include <utility>

namespace brigade
{

namespace
{

// Turns a failed cast into an exception. The call sits in the argument list of PooledData, so a
// wrong owner throws before an object has been taken from the pool.
template <class Owner>
Owner& OwnerAs(AbstractGuidObject* owner)
{
    if (Owner* const typed = As<Owner>(owner))
        return *typed;
    throw std::invalid_argument("A property set's owner is of the wrong kind");
}

template <class Data, class... Arguments>
PropertyData* PooledData(Arguments&&... arguments)
{
    Data* const data = ClassPoolManager::Get<Data>();
    data->Init(arguments...);
    return data;
}

} // namespace

PropertyData* PropertyDataFactory::Get(PropGroup propGroup, Team team, AbstractGuidObject* owner)
{
    switch (propGroup)
    {
    case PropGroup::NoGroup:
        return PooledData<PropertyData>(team, propGroup, owner);
    case PropGroup::PlayerProp:
        return PooledData<PlayerData>(OwnerAs<Player>(owner));
    case PropGroup::TeamProp:
        return PooledData<TeamData>(OwnerAs<TeamController>(owner).GetTeam(), propGroup, owner);
    case PropGroup::StationProp:
        return PooledData<TableData>(OwnerAs<Station>(owner));
    case PropGroup::OrderProp:
        return PooledData<OrderData>(OwnerAs<Order>(owner));
    case PropGroup::UtensilProp:
        return PooledData<UtensilData>(OwnerAs<AbstractMoveable>(owner).GetTeam(), propGroup, owner);
    case PropGroup::FoodProp:
        return PooledData<FoodData>(OwnerAs<AbstractMoveable>(owner).GetTeam(), propGroup, owner);
    }
    // Reached by a number that matches no case, since each case above returns or throws.
    throw std::out_of_range(fmt::format("propGroup: {}", static_cast<int>(propGroup)));
}

void PropertyDataFactory::Put(PropertyData* data)
{
    // A buff that ends with the set may release the owner, which puts the set back once more.
    if (!data || std::exchange(data->mLife.releasing, true))
        return;
    // Release comes first, so that the pool cannot hand the object out while it still holds its
    // old contents.
    data->Release();
    ClassPoolManager::PutExact(data);
}

} // namespace brigade
