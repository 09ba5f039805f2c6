/*
 * Makes the tutorial classes of a battle usable from Lua. The conversions at the top settle how
 * gates, chart arguments and message values cross between C++ and scripts, and the two binding
 * functions list the members that scripts may use. Members are bound directly except where a
 * lambda or a small wrapper first does a check, a lookup or a conversion. A message value without
 * a plain form is kept as a reference into Lua and pushed back from it later.
 */
#include "battle/engine/EngineBattle.h"
#include "battle/entities/player/Player.h"
#include "battle/kitchen/Station.h"
#include "battle/orders/Order.h"
#include "bindings/Bindings.h"
#include "bindings/Records.h"
#include "bindings/battle/BattleType.h"
#include "config/DataManager.h"
#include "core/Enumerators.h"
#include "tutorial/GameStateHelper.h"
#include "tutorial/GateController.h"
#include "tutorial/TutorialHelper.h"
#include "tutorial/TutorialManager.h"
#include "view/characters/MonoPlayer.h"

#include <stdexcept>

#include <element.pb.h>

namespace brigade
{

template <>
struct ScriptHolder<StationCheckManager>
{
    using Type = StationCheckManager*;
};

/// Until its tutorial is cleared.
template <>
struct ScriptHolder<GateController>
{
    // Each use through the arrow asks the TutorialManager for its present gate and compares
    // addresses. Once the tutorial is cleared or has another gate, the result is null rather than
    // the old pointer.
    struct Type
    {
        Type(GateController* object = nullptr) : gates(object) {}
        GateController* operator->() const { return TutorialManager::Instance()->Gate() == gates ? gates : nullptr; }

        // This struct compares the address but does not dereference it, so it may be kept after
        // the gate is gone.
        GateController* gates;
    };
};

/// A list of texts.
template <>
struct ScriptConversion<ChartArguments> : ScriptConversion<std::vector<std::string>>
{
    using Texts = ScriptConversion<std::vector<std::string>>;

    static void Push(lua_State* lua, const ChartArguments& args) { Texts::Push(lua, args.Texts()); }
    static ChartArguments Get(lua_State* lua, int index) { return ChartArguments(Texts::Get(lua, index)); }
};

/// Plain values reach the client's listeners too; anything else only those of the scripts.
template <>
struct ScriptConversion<TutorialHelper::MessageArgument>
{
    static const char* Name() { return "value"; }
    // Accepts whatever is on the stack, nil included, because Get ends in a branch that can hold
    // anything.
    static bool Is(lua_State* /*lua*/, int /*index*/) { return true; }

    static TutorialHelper::MessageArgument Get(lua_State* lua, int index)
    {
        if (lua_isboolean(lua, index))
            return ScriptConversion<bool>::Get(lua, index);
        // The type is compared directly, since lua_isstring would also accept numbers.
        if (lua_type(lua, index) == LUA_TSTRING)
            return ScriptConversion<std::string_view>::Get(lua, index);
        // Lua keeps integers and floats apart: 2 leaves here as an int, while 2.0 goes on to the
        // float branch. An integer that the int conversion refuses is turned away by that branch
        // too and ends as a reference, so it is not rounded to a float.
        if (lua_isinteger(lua, index) && ScriptConversion<int>::Is(lua, index))
            return ScriptConversion<int>::Get(lua, index);
        if (lua_type(lua, index) == LUA_TNUMBER && !lua_isinteger(lua, index))
            return ScriptConversion<float>::Get(lua, index);
        return ScriptReference(lua, index);
    }
};

namespace
{

/// A chef's index may also be given as its text, as in a chart.
int ChefIndexOf(const std::string& text)
{
    // A chart of one entry is built from the text and entry 0 is read, so the text is parsed by
    // the chart's own rules.
    return ChartArguments({text}).Int(0);
}

/// A chart that began between battles would run on into the next, which may be a shared one.
void StartTutorialInBattle(TutorialManager& manager)
{
    // Checked before the manager is touched, so a refused call leaves its state as it was.
    if (!EngineBattle::Instance()->DataStage())
        throw std::logic_error("there is no battle to teach");
    manager.StartTutorial();
}

void BindTutorialManager(ScriptMachine& scripts)
{
    using Gates = GateController;
    BattleType<Gates>(scripts, "GateController")
        .Commands<&Gates::InitAnim, &Gates::AddGate, &Gates::AddGateNoAnim, &Gates::RemoveGate, &Gates::Clear>();

    using Checks = StationCheckManager;
    ScriptType<Checks>(scripts, "StationCheckManager")
        .Methods<&Checks::Init, &Checks::Clear, &Checks::AddTrigger, &Checks::RemoveTrigger,
                 &Checks::RemoveAllTrigger>();

    // Scripts may tidy up between battles, too.
    using Manager = TutorialManager;
    BattleType<Manager, Component, &BattleAccess::Setup>(scripts, "TutorialManager")
        .Values<&Manager::Instance, &Manager::Gate, &Manager::IsRunning>()
        .Value<[] { return &Manager::StationCheckMgr; }>("StationCheckMgr")
        .Switch<[] { return Manager::SkipDialog; }, [](bool skip) { Manager::SkipDialog = skip; }>("SkipDialog")
        .Switch<&Manager::ShowPlayerArrow, ScriptFieldSetter<&Manager::ShowPlayerArrow>(&Manager::ShowPlayerArrow)>()
        .Controls<&Manager::SaveStep>()
        .Command<&StartTutorialInBattle>("StartTutorial")
        .Commands<&Manager::Clear>();

    using States = GameStateHelper;
    scripts.SetConstants("StateName", EnumeratorsUpTo<StateName::Max_Number>());
    BattleType<States, void, &BattleAccess::Setup>(scripts, "GameStateHelper")
        .Controls<&States::Push, &States::Pop, &States::GetName, &States::Clear>()
        .Control<Pick<void(StateName, bool)>(&States::SetState), Pick<void(std::string_view, bool)>(&States::SetState)>(
            "SetState")
        .Commands<&States::ApplyGameState, &States::Apply, &States::HideAll, &States::PushAndHideAll,
                  &States::PopAndApply>();
}

void BindTutorialHelper(ScriptMachine& scripts)
{
    // The way back for the references made by the MessageArgument conversion. The value arrives as
    // an untyped pointer, and the cast holds because the function is registered under exactly this
    // type.
    ScriptClass::RegisterPusher(typeid(ScriptReference), [](lua_State* lua, const void* value)
                                { static_cast<const ScriptReference*>(value)->Push(lua); });

    using Helper = TutorialHelper;
    // GetPlayer and GetMonoPlayer take a chef's index as a number or as text. GetStation takes two
    // coordinates, a vector, or a chart with an int beside it. An unset _showBubble is passed on
    // as an empty optional.
    BattleType<Helper>(scripts, "TutorialHelper")
        .Value<[] { return Helper::_showBubble ? std::optional(Helper::_showBubble) : std::nullopt; }>("_showBubble")
        .Queries<&Helper::ParseFPVector2_10, &Helper::ParseVector3_10, &Helper::ParseVec2, &Helper::Vector2To3,
                 &Helper::GetMonoMoveable, &Helper::GetBindPoint, &Helper::GetCustomerNpc>()
        .Query<[](const ChartArguments& args, int start, int length) { return args.SubArray(start, length); }>(
            "SubArray")
        .Query<&Helper::GetPlayer, [](const std::string& index) { return Helper::GetPlayer(ChefIndexOf(index)); }>(
            "GetPlayer")
        .Query<&Helper::GetMonoPlayer,
               [](const std::string& index) { return Helper::GetMonoPlayer(ChefIndexOf(index)); }>("GetMonoPlayer")
        .Query<[](FP x, FP z) {
            return Helper::GetStation({x, z});
        },
               Pick<Station*(FPVector2)>(&Helper::GetStation),
               Pick<Station*(const ChartArguments&, int)>(&Helper::GetStation)>("GetStation")
        .Controls<&Helper::ShowBubble, &Helper::HideBubble, &Helper::SkipDialog>()
        .Control<[](int key, const std::vector<Helper::MessageArgument>& args) { Helper::ReceiveMessage(key, args); }>(
            "ReceiveMessage")
        .Commands<&Helper::EnableStations, &Helper::DisableStations, &Helper::RefreshTeamOrder>()
        .Command<AllowingNil<&Helper::EnableStation, Station*>()>("EnableStation")
        .Command<AllowingNil<Pick<void(Station*)>(&Helper::DisableStation), Station*>(),
                 Pick<void(int)>(&Helper::DisableStation)>("DisableStation")
        .Command<Pick<void(Team, int, bool)>(&Helper::GenerateOrder),
                 [](Team team, const RES::PB_Formula* row, bool isFinal)
                 {
                     // The order keeps its row, so it takes the battle's own rather than a script's copy.
                     if (row)
                         row = DataManager::Instance()->Get<RES::PB_Formula>(row->id_key());
                     // A row given by a script has been looked up again by its id_key, so edits to
                     // the other fields of a copy do not reach the order. A null row skips the
                     // lookup and is passed on as null.
                     return Helper::GenerateOrder(team, row, isFinal);
                 }>("GenerateOrder");
}

} // namespace

void BindTutorial(ScriptMachine& scripts)
{
    BindTutorialManager(scripts);
    BindTutorialHelper(scripts);
}

} // namespace brigade
