/*
 * Lets scripts listen to and raise events on the view bus, and gives them the event numbers as
 * constants. A registration is wrapped in a LuaListener, which the bus calls with the event's
 * arguments; the listener pushes them onto the Lua stack and runs the script function. Whether a
 * listener belongs to the battle simulation is settled when it is registered and decides how it is
 * run later. Removal works by equality: a temporary listener with the same table and function
 * stands for the one to remove.
 */
#include "battle/engine/SimulationScope.h"
#include "bindings/Bindings.h"
#include "core/Console.h"
#include "events/EventBus.h"
#include "events/EventToLogic.h"
#include "platform/script/ScriptType.h"

#include <map>

namespace brigade
{
namespace
{

/// A script's registration for an event: the function, and the table that it gets as its first argument.
struct LuaListenerEntry
{
    // Empty for a plain function and for a property listener, which are registered without a
    // table.
    ScriptTable LuaTable;
    ScriptFunction LuaFunction;
    // ReadEntries fills this in from the bus's own mark. ReplaceEntries leaves out an entry in
    // which it is set.
    bool Removed = false;
    // False for plain functions, which then get the event's arguments from the first parameter on.
    bool passesTable = true;
    // Fixed at registration; a later change of the simulation scope does not alter it.
    bool inSimulation = false;

    // Replaces the whole entry, so the three flags return to their defaults too: an entry that
    // came from a plain function passes its table after a Reset.
    void Reset(ScriptTable luaTable, ScriptFunction luaFunction)
    {
        *this = {std::move(luaTable), std::move(luaFunction)};
    }
};

// Pushes exactly one Lua value for whichever alternative the event value holds.
void PushValue(lua_State* lua, const EventValue& value)
{
    std::visit(
        [lua]<class T>(const T& one)
        {
            // Integers become a script list by way of a temporary vector. Bytes become a Lua
            // string with an explicit length, so zero bytes inside them survive. A reference
            // carries its type along at run time, and the remaining alternatives have a conversion
            // chosen at compile time.
            if constexpr (std::is_same_v<T, std::span<const int>>)
                ScriptConversion<std::vector<int>>::Push(lua, {one.begin(), one.end()});
            else if constexpr (std::is_same_v<T, std::span<const uint8_t>>)
                lua_pushlstring(lua, reinterpret_cast<const char*>(one.data()), one.size());
            else if constexpr (std::is_same_v<T, EventReference>)
                ScriptClass::PushAny(lua, *one.type, one.value);
            else
                ScriptConversion<T>::Push(lua, one);
        },
        value);
}

class LuaListener : public ScriptListener
{
public:
    explicit LuaListener(LuaListenerEntry entry) : mEntry(std::move(entry)) {}

    const LuaListenerEntry& Entry() const { return mEntry; }

    void Call(std::span<const EventValue> arguments) override
    {
        // The script machine may have been closed without removing its listeners.
        if (!mEntry.LuaFunction)
            return;
        if (!mEntry.inSimulation)
            return Run(arguments);
        // What an onlooker raises in a shared battle, other clients' skills do not hear.
        const SimulationScope step = SimulationScope::Resume();
        // The guard from Resume lives until the function returns, so both this question and the
        // script run inside the resumed step.
        if (SimulationScope::MayChangeBattle())
            Run(arguments);
    }

    bool Equals(const ScriptListener& other) const override
    {
        // The cast relies on the bus being given no other kind of ScriptListener. The flags are
        // left out of the comparison, which is why removal can pass an entry with default flags.
        const LuaListenerEntry& entry = static_cast<const LuaListener&>(other).mEntry;
        return mEntry.LuaTable == entry.LuaTable && mEntry.LuaFunction == entry.LuaFunction;
    }

private:
    void Run(std::span<const EventValue> arguments) const
    {
        // A std::exception from pushing an argument or from the script ends here as a logged
        // error, so it does not reach the code that raised the event.
        try
        {
            lua_State* const lua = mEntry.LuaFunction.Lua();
            ScriptCall call(lua);
            // Lua expects the function below its arguments, so it is pushed first, then the table
            // if wanted, then the arguments in their order.
            mEntry.LuaFunction.Push(lua);
            if (mEntry.passesTable)
                mEntry.LuaTable.Push(lua);
            for (const EventValue& argument : arguments)
                PushValue(lua, argument);
            call.Run(0);
        }
        catch (const std::exception& error)
        {
            Console::Write(LogLevel::Error, error.what());
        }
    }

    LuaListenerEntry mEntry;
};

/// What a script of the step does on a logic event belongs to the step too, although the view bus carries the event.
/// A lost connection has the number of one, but happens to one client only.
bool JoinsSimulation(int key)
{
    // Integer division compares blocks of ten thousand: 30000 and 39999 both give 3, while 40000
    // gives 4. The scope is asked first, so a listener registered outside a step stays outside
    // even for a number of the right block.
    return SimulationScope::IsActive() && key / 10000 == EventToLogic::EVT_SKILL_END / 10000 &&
           key != EventToLogic::EVT_BATTLE_LOST_CONNECT;
}

void Add(int key, const ScriptTable& table, const ScriptFunction& function)
{
    // An empty function is ignored without an error.
    if (function)
        EventManager.AddEventListener(
            key, std::make_shared<LuaListener>(LuaListenerEntry{table, function, false, true, JoinsSimulation(key)}));
}

/// A plain function is an ordinary listener: it gets only the event's arguments, and never hears DispatchLuaEvent.
void AddFunction(int key, const ScriptFunction& function)
{
    if (function)
        EventManager.AddScriptFunction(
            key, std::make_shared<LuaListener>(LuaListenerEntry{{}, function, false, false, JoinsSimulation(key)}));
}

void Remove(int key, const ScriptTable& table, const ScriptFunction& function)
{
    EventManager.RemoveListener(key, LuaListener({table, function}));
}

void RemoveFunction(int key, const ScriptFunction& function)
{
    // The empty table matches the one that AddFunction stored; with another table, Equals would
    // find no match.
    EventManager.RemoveScriptFunction(key, LuaListener({{}, function}));
}

using Entries = std::map<int, std::vector<LuaListenerEntry>>;

/// The scripts' listeners by event number: all of them, or only those that wait for the purge.
template <bool OnlyRemoved>
Entries ReadEntries()
{
    Entries entries;
    // The entries are copies, so a script that edits the result changes nothing on the bus until
    // it assigns the map back.
    EventManager.ForEachScript(
        [&](int key, const std::shared_ptr<ScriptListener>& listener, bool removed)
        {
            if (!removed && OnlyRemoved)
                return;
            entries[key].push_back(static_cast<const LuaListener&>(*listener).Entry());
            entries[key].back().Removed = removed;
        });
    return entries;
}

void RemoveEntries(const Entries& entries)
{
    for (const auto& [key, list] : entries)
        for (const LuaListenerEntry& entry : list)
            Remove(key, entry.LuaTable, entry.LuaFunction);
}

void ReplaceEntries(const Entries& entries)
{
    // The full snapshot is finished before the first removal, so the bus is not changed while it
    // is being walked. Copying an entry into its new listener keeps passesTable and inSimulation
    // as they were when it was read.
    RemoveEntries(ReadEntries<false>());
    for (const auto& [key, list] : entries)
        for (const LuaListenerEntry& entry : list)
            if (entry.LuaFunction && !entry.Removed)
                EventManager.AddEventListener(key, std::make_shared<LuaListener>(entry));
}

} // namespace

void BindEvents(ScriptMachine& scripts)
{
    ScriptType<LuaListenerEntry>(scripts, "LuaListenerEntry")
        .Constructor<LuaListenerEntry()>()
        .Fields<&LuaListenerEntry::LuaTable, &LuaListenerEntry::LuaFunction, &LuaListenerEntry::Removed>()
        .Methods<&LuaListenerEntry::Reset>();
    // A second global name for the same class table, so it can only be set once the class is
    // registered. It is separate from the EventManager property of the same name, which holds the
    // registrations.
    scripts.SetGlobal("LuaEventListener", scripts.Global<ScriptTable>("LuaListenerEntry"));

    // Scripts reach the view bus only, and raise events without arguments only.
    ScriptType<EventBus>(scripts, "EventManager")
        .Function<&AddFunction, &Add>("AddEventListener")
        .Function<&RemoveFunction, &Remove>("RemoveListener")
        .Function<&RemoveFunction>("RemoveEventListener")
        .Function<[](int key) { EventManager.DispatchEvent(key); }>("DispatchEvent")
        .Function<[](int key) { EventManager.DispatchLuaEvent(key); }>("DispatchLuaEvent")
        .Function<[](int guid, const ScriptFunction& function)
                  {
                      // Property listeners have no event number to judge by, so an active scope
                      // alone makes them part of the simulation.
                      const LuaListenerEntry entry{{}, function, false, false, SimulationScope::IsActive()};
                      if (function)
                          EventManager.AddPropListener(guid, std::make_shared<LuaListener>(entry));
                  }>("AddPropListener")
        .Function<[](int guid, const ScriptFunction& function) {
            EventManager.RemovePropListener(guid, LuaListener({{}, function}));
        }>("RemovePropListener")
        .Function<[](int guid, int cPropType) { EventManager.DispatchPropEvent(guid, cPropType); }>("DispatchPropEvent")
        .Function<[] { EventManager.RemoveListenerOnFrameEnd(); }>("RemoveListenerOnFrameEnd")
        .Function<[] { EventManager.DumpAllListener(); }>("DumpAllListener")
        .Property<&ReadEntries<false>, &ReplaceEntries>("LuaEventListener")
        .Property<&ReadEntries<true>, &RemoveEntries>("WaitRemoveLuaListener");

// Each line of the included lists becomes one name and number pair, and further arguments are
// dropped: EVENT(Foo, 7, int) turns into {"Foo", 7}. LOGIC_EVENT expands to EVENT, so both
// spellings give the same kind of entry.
#define EVENT(name, number, ...) {#name, number},
#define LOGIC_EVENT EVENT
    scripts.SetConstants("EventToView", {
#include "events/EventToView.inc"
                                        });
    scripts.SetConstants("EventToLogic", {
#include "events/EventToLogic.inc"
                                         });
    scripts.SetConstants("EventViewToView", {
#include "events/EventViewToView.inc"
                                            });
#undef LOGIC_EVENT
#undef EVENT
}

} // namespace brigade
