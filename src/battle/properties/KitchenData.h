#pragma once

#include "battle/properties/PropertyData.h"

namespace brigade
{

class Order;
class Station;

/// A station's property set: cooking speeds that follow its team's abilities, and the warning values of its row.
class TableData : public PropertyData
{
public:
    /// Sets the properties of a station up.
    void Init(Station& station);
};

/// An order's property set: the prices and the countdown of its dish, and ratios that follow its team's.
class OrderData : public PropertyData
{
public:
    /// Sets the properties of an order up.
    void Init(Order& order);
};

/// A utensil's property set; it carries buffs but no properties.
class UtensilData : public PropertyData
{
};

/// A food's property set; only scripts give its base price a value.
class FoodData : public PropertyData
{
public:
    /// Scripts call this when foods are mixed; a food has nothing to pass on.
    void CombineFoodData(const FoodData& /*other*/) {}
};

} // namespace brigade
