#pragma once


namespace brigade
{

/// The ids of the resources that the code names; the table "res" gives their paths.
struct DB_RES_CONST
{
    // Any view
    static constexpr int PFB_EFF_aim_buff = 30004016;
    static constexpr int ping_point = 30003042;

    // Chefs, NPCs and map items

    // Stations, utensils and foods
};

} // namespace brigade
