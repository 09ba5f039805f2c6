/*
 * Gives names to resource ids so that view code can ask for an effect, a sound or another resource
 * without a bare number. It holds compile-time constants and no state, and as static constexpr
 * members they are implicitly inline, so the header can be included widely without a definition
 * elsewhere. The ids are grouped by the views that use them and not by number, and no two names
 * here share an id.
 */
#pragma once

namespace brigade
{

/// The ids of the resources that the code names; the table "res" gives their paths.
struct DB_RES_CONST
{
    // Utensils
    static constexpr int PutIntoUtensil = 30003024;
    static constexpr int PutIntoPot = 30003027;

    // Stage scenes
    static constexpr int PFB_Eff_battleroyale_death_start = 29001012;
    static constexpr int PFB_Eff_battleroyale_death_bullet = 29001013;
    static constexpr int Mat_ENDE_Stone = 29001014;
    static constexpr int PFB_Eff_Death_ToMouse = 29001015;

    // Any view
    static constexpr int PFB_EFF_aim_buff = 30004016;
    // The type int doesn't tell what kind of resource an id names. MonoMoveable::ShowPingEffect
    // passes this one to MonoSoundManager::PlaySound, but passes PFB_EFF_aim_buff to a
    // PooledObject.
    static constexpr int ping_point = 30003042;

    // Chefs, NPCs and map items
    static constexpr int Mesh_Shadow = 20000008;
    static constexpr int PFB_Eff_Knife_1 = 30001052;
    static constexpr int PFB_Eff_Knife = 30001080;
    static constexpr int KnifeChop = 30001082;
    static constexpr int Item_PickUp0 = 30003021;
    static constexpr int Arrow3D = 30004000;
    static constexpr int IndicatorArrow = 30004001;
    static constexpr int PFB_Knife = 30004002;
    static constexpr int Indicator_Ring_Blue = 30004004;
    static constexpr int Indicator_Ring_Green = 30004005;
    static constexpr int Indicator_Ring_Red = 30004006;
    static constexpr int Indicator_Ring_Yellow = 30004007;
    static constexpr int BigSmoke = 30004013;
    static constexpr int PFB_EFF_Reborn_CountDown = 30004014;
    static constexpr int PFB_FishingRod_Self = 30004015;
    static constexpr int UI_Born = 40001002;
    static constexpr int PFB_Eff_DeathSmoke = 41000000;
    static constexpr int PFB_Eff_DeathWater_001 = 41000001;
    // The ids have gaps: this one follows 41000001 directly. Use the names, and don't reach a
    // neighbour by adding to an id.
    static constexpr int PFB_Eff_DeathElec_001 = 41000003;
    static constexpr int PFB_Eff_DeathFire_001 = 41000004;
    static constexpr int UI_CommonDeath = 41001000;
    static constexpr int UI_Sink = 41001001;
    static constexpr int UI_Trap = 41001002;
    static constexpr int UI_Electric = 41001003;
    static constexpr int UI_Magma = 41001004;

    // Stations
    static constexpr int grow = 10007075;
    static constexpr int Ani_UI_SQFishing_0 = 10007114;
    static constexpr int Guide_OpreateRing = 10007115;
    static constexpr int Ani_UI_SQWaterpipe_0 = 10007121;
    static constexpr int PFB_Common_Smoke_001 = 21060322;
    static constexpr int Item_PutDown0 = 30003020;
    static constexpr int OpenBox = 30003030;
    static constexpr int blackcat_chuxian = 30003033;
    static constexpr int blackcat_xiaoshi = 30003037;
    static constexpr int diaoyu = 30003038;
    static constexpr int blackcat_jump_attack_00 = 30003039;
    static constexpr int blackcat_jump_attack_01 = 30003040;
    // A number at the end of a name is no offset either: the names ending in 01 and 03 have ids
    // just one apart, 30003040 and 30003041.
    static constexpr int blackcat_jump_attack_03 = 30003041;
    static constexpr int big_change01 = 30003050;
    static constexpr int big_change02 = 30003051;
    static constexpr int cut_big = 30003052;
    static constexpr int WashingPenguin = 30004003;
    static constexpr int eff_coin_big = 30004011;
    static constexpr int FinishPuff = 30004012;
    static constexpr int FinishPuff_2 = 30004017;
    static constexpr int PFB_luckycat_skill = 30004018;
    static constexpr int PFB_luckycat_heart = 30004019;
};

} // namespace brigade
