#pragma once

#include "battle/types/ContainerType.h"

namespace RES
{
class PB_KitchenUtensil;
class PB_Station;
} // namespace RES

namespace brigade
{

/// The rows of stations and utensils by kind. A kind without a row gives null and is not logged; of two, the first.
class StationUtensilData
{
public:
    static const RES::PB_Station* GetStation(ContainerType type);
    static const RES::PB_KitchenUtensil* GetUtensil(ContainerType type);
};

} // namespace brigade
