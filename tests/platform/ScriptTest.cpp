/*
 * Runs short Lua texts in a script machine and checks what crosses between Lua and C++ in either
 * direction. The fixture binds a value type and two object classes to a new machine for each test,
 * so Lua globals do not carry over from one test to the next. Tests put C++ objects into globals,
 * run a text and read the outcome back as a typed value or as an error message. Errors take two
 * paths: a direct run throws, while a script function called through a slot logs its error and
 * gives zero.
 */
#include "platform/script/ScriptMachine.h"
#include "platform/script/ScriptSlot.h"
#include "platform/script/ScriptType.h"
#include "support/CapturedLog.h"
#include "support/SavedValue.h"

#include <gmock/gmock.h>
#include <stdexcept>

namespace brigade
{
namespace
{

using testing::HasSubstr;
using testing::StartsWith;

// Bound as a value: scripts get copies and work on those, in contrast to the engine objects below.
struct Spice
{
    Spice(int initialHeat, std::string initialName = "") : heat(initialHeat), name(std::move(initialName)) {}

    int Heat() const { return heat; }
    void Warm(int degrees) { heat += degrees; }

    int heat;
    std::string name;
    // Can only be declared here, since the class is still incomplete inside its own body; the
    // definition follows it.
    static const Spice Salt;
};
const Spice Spice::Salt{1, "salt"};

/// Something that others own and may destroy.
class Tool : public EngineObject
{
public:
    int Weight() const { return mWeight; }
    void SetWeight(int weight) { mWeight = weight; }

    // Scripts assign a function to this as to a field, and C++ then calls it like a function
    // object.
    ScriptSlot<int(int)> onUse;

private:
    int mWeight = 0;
};

class Knife : public Tool
{
public:
    std::string Cut(const std::string& what) { return "cut " + what; }
};

/// Scripts do not know this class.
class BreadKnife : public Knife
{
};

class ScriptTest : public testing::Test
{
protected:
    ScriptTest()
    {
        // A function type carries no default arguments, so the forms with and without a name are
        // listed separately. Spice has no C++ operator for addition; the lambda supplies one, and
        // its sum has an empty name.
        ScriptType<Spice>(scripts, "Spice")
            .Constructor<Spice(int), Spice(int, std::string)>()
            .Methods<&Spice::Heat, &Spice::Warm>()
            .Operator<[](const Spice& a, const Spice& b) { return Spice(a.heat + b.heat); }>("__add")
            .Fields<&Spice::heat>()
            .Constants<&Spice::Salt>();
        ScriptType<Tool>(scripts, "Tool").Property<&Tool::Weight, &Tool::SetWeight>("weight").Fields<&Tool::onUse>();
        ScriptType<Knife, Tool>(scripts, "Knife").Methods<&Knife::Cut>();
    }

    /// Runs one expression.
    template <class T>
    T Eval(const std::string& expression)
    {
        // The prefix turns the text into a chunk that gives its value back, so a statement such as
        // an assignment would not compile here. The chunk name is what error messages start with,
        // as in "test:1:".
        return scripts.Run<T>("return " + expression, "test");
    }

    /// What goes wrong with a script; empty when nothing does.
    std::string ErrorOf(const std::string& text)
    {
        // Only script errors become text. Another kind of exception passes through and fails the
        // test.
        try
        {
            scripts.Run(text, "test");
            return {};
        }
        catch (const ScriptError& error)
        {
            return error.what();
        }
    }

    // Declared before the machine and therefore destroyed after it, so the log is still there
    // while the machine shuts down.
    CapturedLog log;
    ScriptMachine scripts;
};

TEST_F(ScriptTest, UsesValuesLikeItsOwn)
{
    EXPECT_EQ(Eval<int>("(Spice(2) + Spice(3, 'x')):Heat()"), 5);
    // Heat goes from 1 to 5 by the method and to 10 by the field.
    scripts.Run("local s = Spice(1); s:Warm(4); s.heat = s.heat * 2; result = s", "test");
    EXPECT_EQ(scripts.Global<Spice>("result").heat, 10);

    // The method runs without an error, but on a copy: the constant still reads 1 afterwards.
    scripts.Run("Spice.Salt:Warm(99)", "test");
    EXPECT_EQ(Eval<int>("Spice.Salt.heat"), 1) << "scripts only ever get copies of a constant";
}

TEST_F(ScriptTest, ReachesObjectsOnlyWhileTheyLive)
{
    // The object's real class is one that was not bound. Scripts see it as a Knife, its nearest
    // bound base, even through the Tool pointer below.
    std::unique_ptr<Knife> knife = std::make_unique<BreadKnife>();
    scripts.SetGlobal("tool", static_cast<Tool*>(knife.get()));
    scripts.SetGlobal("knife", knife.get());
    EXPECT_TRUE(Eval<bool>("rawequal(tool, knife)")) << "the same object is the same table key";
    EXPECT_EQ(Eval<std::string>("tool:Cut('leek')"), "cut leek")
        << "of the closest known class, whatever it was given as";
    scripts.Run("tool.weight = 7", "test");
    EXPECT_EQ(knife->Weight(), 7);
    EXPECT_EQ(scripts.Global<Handle<Tool>>("knife").Get(), knife.get());

    // The Lua globals still refer to the object after it is gone. Reading one as a pointer gives
    // null, while using it in a script is an error that names the class it had.
    knife.reset();
    EXPECT_EQ(scripts.Global<Tool*>("tool"), nullptr);
    EXPECT_THAT(ErrorOf("tool.weight = 8"), HasSubstr("Tool expected, got destroyed Knife"));
}

TEST_F(ScriptTest, SlotsHoldTheScriptsFunctions)
{
    Tool tool;
    EXPECT_EQ(tool.onUse(1), 0) << "an empty slot does nothing";
    scripts.SetGlobal("tool", &tool);
    scripts.Run("tool.onUse = function(times) return times * 2 end", "test");
    EXPECT_EQ(tool.onUse(21), 42);
    EXPECT_TRUE(Eval<bool>("tool.onUse ~= nil"));

    // The error does not leave the slot's call: C++ gets 0, and the log gets the message with a
    // traceback.
    scripts.Run("tool.onUse = function(times) local function bend() error('bent') end bend() end", "tools");
    EXPECT_EQ(tool.onUse(1), 0);
    EXPECT_TRUE(log.Has(LogLevel::Error, "bent"));
    EXPECT_TRUE(log.Has(LogLevel::Error, "in local 'bend'")) << "with the calls that led there";

    // The function itself succeeds here; its result does not convert to int, which is handled like
    // an error.
    scripts.Run("tool.onUse = function() return 'much' end", "test");
    EXPECT_EQ(tool.onUse(1), 0);
    EXPECT_TRUE(log.Has(LogLevel::Error, "returned string in place of whole number"));
    scripts.Run("tool.onUse = nil", "test");
    EXPECT_FALSE(tool.onUse);
}

TEST_F(ScriptTest, ErrorsAndExceptionsTurnIntoEachOther)
{
    // Counts what is cleaned up on the way of an error through C++ code.
    static int cleaned;
    struct Cleaner
    {
        ~Cleaner() { ++cleaned; }
    };
    // A static outlives a single run of the test, so it has to be reset for repeated runs in one
    // process.
    cleaned = 0;
    // No Cleaner is passed to scripts; the type serves to hold free functions under the name
    // Kitchen.
    ScriptType<Cleaner>(scripts, "Kitchen")
        .Function<[](const ScriptFunction& inner)
                  {
                      const Cleaner cleaner;
                      inner.Call();
                  }>("Run")
        .Function<[](int) { throw std::out_of_range("no such pan"); }>("Throw")
        .Function<[](int shelf) {
            // Index 7 is beyond the two elements, so at() throws the same exception type as Throw
            // does. Throw's own text is kept, while here the message names the function instead of
            // quoting the standard library.
            return std::array{2, 5}.at(shelf);
        }>("CountPans");

    // The error passes through two nested Run calls, each with a cleaner on its stack, hence the
    // count of 2.
    EXPECT_THAT(ErrorOf("Kitchen.Run(function() Kitchen.Run(function() Kitchen.Throw(1) end) end)"),
                StartsWith("test:1: no such pan\nstack traceback:\n\t[C]: in field 'Throw'"));
    EXPECT_EQ(cleaned, 2);
    EXPECT_THAT(ErrorOf("Kitchen.CountPans(7)"), StartsWith("test:1: 'CountPans' got a number that is out of range"));
    // pcall returns false and the message; Eval reads just the first. Lua catches this error
    // itself, and the third cleaner has still run.
    EXPECT_EQ(Eval<bool>("pcall(Kitchen.Run, function() error('spilt') end)"), false);
    EXPECT_EQ(cleaned, 3);
    // An error of Lua's own, which would skip the cleaner if Lua were built as C.
    lua_pushcfunction(scripts.Lua(),
                      [](lua_State* lua)
                      {
                          const Cleaner cleaner;
                          return luaL_error(lua, "burnt");
                      });
    EXPECT_EQ(lua_pcall(scripts.Lua(), 0, 0, 0), LUA_ERRRUN);
    // A failed pcall leaves its error value on the stack, which must be taken off to keep the
    // stack balanced.
    lua_pop(scripts.Lua(), 1);
    EXPECT_EQ(cleaned, 4);
    // In a coroutine the calls arrive with a different lua_State from the main one, and calling
    // back into Lua has to work there too.
    EXPECT_EQ(ErrorOf("coroutine.wrap(function() Kitchen.Run(function() Spice(1):Warm(2) end) end)()"), "");
}

TEST_F(ScriptTest, RefusesArgumentsThatDoNotFit)
{
    // Each text is paired with a part of its message. 1 << 31 is 2147483648, one more than a
    // 32-bit int holds, and 0 / 0 is not a number. Calling Warm with a dot makes 3 the object. The
    // metatable reads as a boolean, which keeps scripts away from its __gc.
    const std::pair<const char*, const char*> cases[] = {
        {"Spice(1):Warm('much')", "bad argument #1 to 'Warm' (whole number expected, got string)"},
        {"Spice(1):Warm(1 << 31)", "whole number expected"},
        {"Spice(1):Warm(0 / 0)", "whole number expected"},
        {"Spice(1):Warm(nil)", "got nil"},
        {"Spice(1).Warm(3, 4)", "Spice expected, got number"},
        {"Spice(io.stdout)", "no form of 'Spice' takes these arguments"},
        {"Spice('1', 'y')", "no form of 'Spice' takes these arguments"},
        {"Spice(1, 2)", "no form of 'Spice' takes these arguments"},
        {"Spice(1).weight = 3", "'weight' cannot be set"},
        {"Spice.Salt = 3", "'Salt' cannot be set"},
        {"getmetatable(Spice(1)).__gc()", "attempt to index a boolean value"},
        {"local x <const> = ", "unexpected symbol"},
    };
    for (const auto& [text, error] : cases)
        EXPECT_THAT(ErrorOf(text), HasSubstr(error)) << text;
    // Reading an unknown member gives nil, although setting the same one is an error in the cases
    // above.
    EXPECT_TRUE(Eval<bool>("Spice(1).weight == nil"));
}

TEST_F(ScriptTest, TakesWhatCanOnlyBeMeantForTheParameter)
{
    Knife knife;
    scripts.SetGlobal("knife", &knife);
    // Fractions are cut off and a missing number counts as 0: 2, then 3 after '1', 4 after 1.5,
    // still 4 after the empty call, and 4.5 is stored as 4.
    const std::string calls = R"(
        local spice = Spice(2.9)
        spice:Warm('1')
        spice:Warm(1.5)
        spice:Warm()
        spice.heat = spice.heat + 0.5
        assert(spice.heat == 4 and Spice().heat == 0))";
    EXPECT_EQ(ErrorOf(calls), "");
    // A bound class given as text becomes its name.
    EXPECT_EQ(Eval<std::string>("knife:Cut(5) .. knife:Cut(0.5) .. knife:Cut(Spice)"), "cut 5cut 0.5cut Spice");
    EXPECT_EQ(Eval<std::vector<std::string>>("{1, 'b', 2.5}"), (std::vector<std::string>{"1", "b", "2.5"}));

    const SavedValue<bool (*)()> exactness(ScriptsMustBeExact);
    // The machine and its bindings already exist, so this shows that the setting is consulted at
    // the time of a call. The texts below resemble ones that were accepted above.
    ScriptsMustBeExact = [] { return true; };
    for (const char* const text : {"Spice(2.9)", "Spice(1):Warm('1')", "Spice(1):Warm()", "knife:Cut(5)"})
        EXPECT_NE(ErrorOf(text), "") << text;
}

TEST_F(ScriptTest, ReferencesOutlastTheMachine)
{
    ScriptFunction function, same, other;
    ScriptSlot<int(int)> slot;
    {
        ScriptMachine brief;
        brief.Run("function f() return 1 end g = f; h = function() return 1 end", "test");
        // f and g name one function, while h has the same body but is another one. Comparison goes
        // by identity.
        function = brief.Global<ScriptFunction>("f");
        same = brief.Global<ScriptFunction>("g");
        other = brief.Global<ScriptFunction>("h");
        slot = function;
        EXPECT_TRUE(function == same);
        EXPECT_FALSE(function == other);
        EXPECT_FALSE(function == ScriptFunction());
        EXPECT_FALSE(brief.Global<ScriptFunction>("missing"));
        EXPECT_EQ(slot(1), 1);
    }
    // The machine is gone. The reference turns false, the slot acts as if empty, and a direct call
    // throws because it has no default result to give.
    EXPECT_FALSE(function);
    EXPECT_EQ(slot(1), 0);
    EXPECT_THROW(function.Call(), ScriptError);
}

TEST_F(ScriptTest, LoadsModulesThroughTheLoader)
{
    // The loader returns the source, or nullopt when there is no such module. It may also rewrite
    // the name it is given: the new one appears in error messages, while the module still receives
    // the name that was asked for.
    scripts.SetLoader(
        [](std::string& module) -> std::optional<std::string>
        {
            if (module == "@Lua.broken")
                return "x = = 1";
            if (module != "@Lua.main")
                return std::nullopt;
            module = "@Lua/main";
            return "return {name = ..., fail = function() error('oh') end}";
        });
    EXPECT_EQ(Eval<std::string>("require('@Lua.main').name"), "@Lua.main");
    EXPECT_THAT(ErrorOf("require('@Lua.main').fail()"), HasSubstr("@Lua/main"));
    EXPECT_THAT(ErrorOf("require('@Lua.broken')"), HasSubstr("unexpected symbol"));
    EXPECT_THAT(ErrorOf("require('@Lua.missing')"), HasSubstr("no script '@Lua.missing'"));
}

} // namespace
} // namespace brigade
