/*
 * Offers a text field for a command, a button to send it, and a list of templates that fill the
 * field. Choosing a template only replaces the text in m_GM; nothing goes to the server until the
 * send button is pressed. The console passed to Initialize is kept for its height, which sizes the
 * list.
 */
#include "devtools/console/SkarnelWindowGM.h"

#include "client/net/SendMsg.h"
#include "devtools/console/DebuggerComponent.h"

#include <algorithm>
#include <fmt/core.h>
#include <imgui.h>
#include <imgui_stdlib.h>
#include <stdexcept>
#include <string_view>

namespace brigade
{

namespace
{

// One row of the list: both parts appear on the button, but only the command reaches the text
// field.
struct GmTemplate
{
    std::string_view label;
    std::string_view command; ///< a word and its arguments, with "#" between
};

// The rows appear in this order, and mSelect is an index into it.
constexpr GmTemplate GM_LIST[] = {
    {"超级命令", BRIGADE_GM_SUPER_COMMAND},
    {"设置货币", "currency#currency_type#value"},
    {"设置金币", "currency#1#10000 或money#10000"},
    {"设置钻石", "currency#2#10000 或 diamond#10000"},
    {"设置绑定钻石", "currency#3#10000"},
    {"增加货币", "currency#currency_type#value"},
    {"增加受限货币", "addlimitcurrency#currency_type#value"},
    {"增加单个英雄", "addhero#hero_id"},
    {"删除单个英雄", "delHero#hero_id"},
    {"增加所有英雄", "allhero"},
    {"清除所有英雄", "clearhero"},
    {"增加体验英雄", "addexpirehero#heroid#expireday"},
    {"增加英雄皮肤", "addheroskin#hero_skin_id"},
    {"增加英雄体验皮肤", "addexpireheroskin#hero_skin_id"},
    {"删除单个英雄皮肤", "delheroskin#hero_skin_id"},
    {"增加英雄经验", "addheroexp#hero_id#exp_value"},
    {"增加英雄Rank经验", "addherorankexp#rank_exp_value"},
    {"设置服务器时间", "setgametime#2020:1:2:18:31:01"},
    {"恢复服务器时间", "restoregametime"},
    {"经验", "addexp#exp_value"},
    {"受限经验", "addlimitexp#exp_value"},
    {"增加所有物品", "allitem"},
    {"增加物品", "additem#id#count"},
    {"增加宝箱", "addchest#chest_id#fight_hero_id"},
    {"增加副属性碎片", "addherodeputypropertiespieces#id#count"},
    {"增加饮料", "addherodrinks#id#count"},
    {"增加勋章宝箱点数", "addmedalchestpoints#count"},
    {"增加挂件", "addpendant#id#count"},
    {"设置Rank赛季最大Rank经验值", "setseasonmaxrankexp#count"},
    {"开启贵族", "setnoble"},
    {"增加BattlePass经验", "addbattlepassexp#exp"},
    {"设置魅力值", "setmaxcharm#value"},
    {"设置挑战模式战斗结果", "addendlessstar#endless_id#star#score"},
    {"增加体验头像", "addexpireportrait#id#day"},
    {"增加体验头像框", "addexpireportraitframe#id#day"},
    {"好友列表随意添加随机好友数量", "  "},
    {"好友列表随意添加recent人员数量", " "},
    {"外卖送餐直接完成指令", "finishtakeout#slot"},
    {"增加成就总积分", "addachievementpoint#value"},
    {"设置任务活跃", "addliveness#value"},
    {"改变周经验上限值", "addlimitexp#value"},
    {"改变周金币上限值", "addlimitcurrency#currency_type#value CurrencyType: 金币=1，钻石=2，绑定钻石=3"},
    {"增加好友度", "addintimacy#value#uid"},
    {"清除改语言cd时间", "clearchangelanguagecd"},
    {"设置餐厅经验值，从而调整餐厅等级", "addrestaurantexp#exp"},
    {"阵营活动增加阵营积分", "addcampscore#score"},
    {"增加个人信用分", "addcreditpoint#point"},
    {"删除个人信用分", "delcreditpoint#point"},
    {"增加新潜能碎片", "addheropieces#hero_id#count"},
    {"增减elo分", "setrankelo#2100"},
    {"增减玩家菜系熟练度", ""},
    {"增加新勋章宝箱点数", "addmedalchestpoints#value"},
    {"增加新勋章宝箱幸运值", "addmedalchestluckvalue#value"},
    {"增减对应任务ID完成计数", "finishquest#quest_id"},
    {"设置连败次数", "setrankstreaklosecount#count"},
    {"设置累计温暖局相关当前战斗次数", "setrankcumulativefightcount#count"},
    {"增加Rank战斗结果记录", "addrecentlyrankfight#fight_mode#battle_result"},
};

/// The command up to where its arguments are to be typed.
std::string_view WithoutArguments(std::string_view command)
{
    // "currency#1#10000" becomes "currency#", ready for the arguments. "allhero" has no mark and
    // stays whole, as does a command that begins with the mark.
    const size_t mark = command.find('#');
    return mark == 0 || mark == std::string_view::npos ? command : command.substr(0, mark + 1);
}

} // namespace

void SkarnelWindowGM::Initialize(std::span<Component* const> args)
{
    // An empty list and a component of another type both end as null, so one check covers them.
    m_DebuggerHost = args.empty() ? nullptr : dynamic_cast<DebuggerComponent*>(args.front());
    // DebuggerComponent initialises a window before adding it, so this exception keeps the window
    // out of the console. Drawing can therefore use the pointer without a check.
    if (!m_DebuggerHost)
        throw std::invalid_argument("Debugger component is invalid.");
}

void SkarnelWindowGM::OnDrawScrollableWindow()
{
    Space();
    ImGui::SetNextItemWidth(600);
    ImGui::InputText("##Command", &m_GM);
    ImGui::SameLine();
    // Testing the text after the button keeps the button visible while the field is empty.
    if (ImGui::Button("GM命令", {100, 0}) && !m_GM.empty())
        SendMsg::GM(m_GM);
    Space();

    // Leaves 200 for what is above the list, but never lets it shrink below 60: a console 560 high
    // gives 360, and one 240 high gives 60 instead of 40. DrawConsole measures the height before
    // it draws this window, so the list follows a resize.
    ImGui::BeginChild("Templates", {0, std::max(m_DebuggerHost->WindowHeight() - 200, 60.0f)}, true);
    DrawTemplates();
    ImGui::EndChild();
}

void SkarnelWindowGM::DrawTemplates()
{
    const ImVec4 cyan{0, 0.6f, 0.6f, 1};
    for (size_t i = 0; i < std::size(GM_LIST); ++i)
    {
        const auto& [label, command] = GM_LIST[i];
        // A colour is pushed for every row, selected or not, so that the pop below always has its
        // match. A click changes mSelect after this point, and the highlight moves in the next
        // frame.
        ImGui::PushStyleColor(ImGuiCol_Button, i == mSelect ? cyan : ImGui::GetStyleColorVec4(ImGuiCol_Button));
        // ImGui tells buttons apart by their text, so the label is needed to separate rows with
        // the same command, such as 设置货币 and 增加货币. The width of -1 stretches the button to the
        // right edge.
        if (ImGui::Button(fmt::format("{}  {}", label, command).c_str(), {-1, 40}))
        {
            mSelect = i;
            // Replaces whatever was typed before.
            m_GM = WithoutArguments(command);
        }
        ImGui::PopStyleColor();
    }
}

} // namespace brigade
