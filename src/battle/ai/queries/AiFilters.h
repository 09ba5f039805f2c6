#pragma once

namespace brigade
{

/// Whose a candidate must be, seen from the asking chef.
enum class AI_CampType : int
{
    None = 0,
    Ally = 1,
    Enemy = 2, ///< any other team, and no team as well
    Neutral = 3,
    Ally_Neutral = 4
};

/// Where a candidate's root must stand.
enum class AI_AreaType : int
{
    None = 0,
    Exchange = 1, ///< one of the exchange tables of the chef's team
    Normal = 2,   ///< anywhere else
    Customer = 3  ///< a customer table
};

/// Whether a candidate must hold something; only direct contents count.
enum class AI_EmptyType : int
{
    None = 0,
    Empty = 1,
    Full = 2
};

/// Whether the chef must be able to walk to a candidate's root; only stations are ever reachable.
enum class AI_ReachableType : int
{
    None = 0,
    Can = 1,
    Canot = 2
};

/// What a candidate must be like. An empty filter lets everything pass.
struct ContainerFilter
{
    AI_EmptyType fill = AI_EmptyType::None;
    AI_AreaType area = AI_AreaType::None;
    AI_ReachableType reach = AI_ReachableType::None;
    AI_CampType camp = AI_CampType::None;
    bool carried = true; ///< chefs and what they carry pass too
};

/// The state that a plate must be in.
enum class AI_PlateType : int
{
    None = 0,
    Clean = 1,
    Dirty = 2
};

} // namespace brigade
