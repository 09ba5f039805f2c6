/*
 * Holds the strings by which BindPointGroup finds nodes in a model and by which its points are
 * looked up. The comparison is exact, including case and spaces, so a changed value no longer
 * matches the nodes of existing models.
 */
#pragma once

#include <string_view>

namespace brigade
{

/// The names of the bind points.
struct BindPointType
{
    static constexpr std::string_view AttachPoint = "AttachPoint";
    static constexpr std::string_view AttachPoint2 = "AttachPoint2";
    static constexpr std::string_view KnifePoint = "KnifePoint";
    static constexpr std::string_view WavePoint = "WavePoint";
    static constexpr std::string_view VFXPoint = "VFXPoint";
    static constexpr std::string_view HidePuffPoint = "HidePuffPoint";
    // The node's name differs from the constant's here and in several lines below, so use the
    // constant and not its spelling.
    static constexpr std::string_view DizzyPoint = "DizzyStarPoint";
    static constexpr std::string_view EffectPoint = "specialEffectPos";
    static constexpr std::string_view TalkPoint = "TalkPoint";
    static constexpr std::string_view BuffPoint = "BuffPoint";
    // The "Bip001" names have spaces where the constants have underscores, while the "Pendant"
    // names keep their underscores.
    static constexpr std::string_view Bip001_Head = "Bip001 Head";
    static constexpr std::string_view Bip001_L_Hand = "Bip001 L Hand";
    static constexpr std::string_view Bip001_L_Toe0 = "Bip001 L Toe0";
    static constexpr std::string_view Bip001_Pelvis = "Bip001 Pelvis";
    static constexpr std::string_view Bip001_R_Hand = "Bip001 R Hand";
    static constexpr std::string_view Bip001_R_Toe0 = "Bip001 R Toe0";
    static constexpr std::string_view Bip001_Spine1 = "Bip001 Spine1";
    static constexpr std::string_view Bip001_Spine = "Bip001 Spine";
    static constexpr std::string_view Pendant_Back_A = "Pendant_Back_A";
    static constexpr std::string_view Pendant_Back_B = "Pendant_Back_B";
    static constexpr std::string_view Pendant_Head_A = "Pendant_Head_A";
    static constexpr std::string_view Pendant_Head_B = "Pendant_Head_B";
    static constexpr std::string_view Pendant_Head_C_L = "Pendant_Head_C_L";
    static constexpr std::string_view Pendant_Head_D_L = "Pendant_Head_D_L";
    static constexpr std::string_view Pendant_Head_C_R = "Pendant_Head_C_R";
    static constexpr std::string_view Pendant_Head_D_R = "Pendant_Head_D_R";
    // A different node from "Bip001 Head"; a chef's group lists both.
    static constexpr std::string_view Head = "head";
    static constexpr std::string_view PingAimRoot = "ping_aim_root";
    static constexpr std::string_view NpcPoint = "Npc";
    // Not the same as KnifePoint: this one is in the list of a station, the other in that of a
    // chef.
    static constexpr std::string_view Knife = "knife";
    static constexpr std::string_view Board = "Board";
    static constexpr std::string_view Order = "OrderPoint";
    static constexpr std::string_view Tip = "SpeakPoint";
    static constexpr std::string_view InnerPoint = "InnerPoint";
};

} // namespace brigade
