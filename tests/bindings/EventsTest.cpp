/*
 * Checks how events travel between C++ and Lua listeners through the event bus, with a script
 * machine that has just the fixed point and event bindings. The fixture registers `view.OnEvent`,
 * which appends its arguments to the global `heard`, and the tests dispatch from either side and
 * then count and inspect those entries. The bus outlives a single machine, so the fixture empties
 * the script listeners before and after each test.
 */
#include "bindings/Bindings.h"
#include "events/EventBus.h"
#include "events/EventToView.h"
#include "fixedpoint/FP.h"
#include "platform/script/ScriptMachine.h"
#include "support/CapturedLog.h"

#include <gtest/gtest.h>

namespace brigade
{
namespace
{

class EventBindings : public testing::Test
{
protected:
    // After this, `heard` is empty and `view` is the one script listener of EVT_ENTITY_DROP. The
    // old listeners must go first, or they would be called along with it.
    EventBindings()
    {
        BindFixedPoint(scripts);
        BindEvents(scripts);
        scripts.Run("EventManager.LuaEventListener = {}", "test"); // what an earlier application left
        scripts.Run(R"(
            heard = {}
            view = {name = 'view'}
            function view.OnEvent(self, ...) table.insert(heard, {self, ...}) end
            EventManager.AddEventListener(EventToView.EVT_ENTITY_DROP, view, view.OnEvent)
        )",
                    "test");
    }

    ~EventBindings() override
    {
        // This body runs before the members are destroyed, so the listeners are dropped while
        // their Lua state still exists.
        scripts.Run("EventManager.LuaEventListener = {}; EventManager.RemoveListenerOnFrameEnd()", "test");
    }

    void Check(const char* condition) { scripts.Run(std::string("assert(") + condition + ")", "test"); }

    /// The event's plain number, which carries any arguments.
    static constexpr int Number = EventToView::EVT_ENTITY_DROP;

    // Declared before the machine, so it is already capturing when the machine starts and still
    // there when the machine ends.
    CapturedLog log;
    ScriptMachine scripts;
};

TEST_F(EventBindings, ScriptsHearEventsWithTheirTableFirst)
{
    EventManager.DispatchEvent(Number, 10000, 10001, FP::Half);
    // The listener's table takes the first place, so the arguments 10000, 10001 and FP::Half sit
    // at 2, 3 and 4.
    Check("#heard == 1 and heard[1][1] == view and heard[1][3] == 10001 and heard[1][4] == FP.Half");
    EventManager.DispatchEvent(Number, "soup", std::vector<int>{3, 4}, std::vector<uint8_t>{0, 65});
    // A vector of ints arrives as a table, but a vector of bytes as a string: 0 and 65 become a
    // zero byte and "A".
    Check("heard[2][2] == 'soup' and heard[2][3][2] == 4 and heard[2][4] == '\\0A'");

    // A listener is the pair of table and function. A fresh `{}` does not match `view`, so nothing
    // is removed and the next dispatch is heard as the third.
    scripts.Run("EventManager.RemoveListener(EventToView.EVT_ENTITY_DROP, {}, view.OnEvent)", "test");
    scripts.Run("EventManager.DispatchEvent(EventToView.EVT_ENTITY_DROP)", "test");
    Check("#heard == 3");
    scripts.Run("EventManager.RemoveListener(EventToView.EVT_ENTITY_DROP, view, view.OnEvent)", "test");
    scripts.Run("EventManager.DispatchLuaEvent(EventToView.EVT_ENTITY_DROP)", "test");
    Check("#heard == 3");
}

TEST_F(EventBindings, AFailingScriptDoesNotEndTheDispatch)
{
    scripts.Run(R"(
        EventManager.AddEventListener(1, nil, function() error('burnt') end)
        EventManager.AddEventListener(1, nil, function(_, guid) table.insert(heard, guid) end)
    )",
                "test");
    EventManager.DispatchEvent(1, 7);
    Check("heard[1] == 7");
    EXPECT_TRUE(log.Has(LogLevel::Error, "burnt"));
}

TEST_F(EventBindings, ScriptsHearPropertyChanges)
{
    // The bus still lists the listeners of scripts that other tests have closed.
    EventManager.DumpAllListener();
    // Takes the number of lines dumped so far and empties the log, so that the later dump can be
    // compared with it.
    const size_t listedBefore = std::exchange(log.lines, {}).size();
    scripts.Run(R"(
        function onChange(guid, property)
            table.insert(heard, guid + property)
            EventManager.RemovePropListener(guid, onChange)
        end
        EventManager.AddPropListener(10000, onChange)
        EventManager.AddPropListener(10000, nil)
        EventManager.DumpAllListener()
        EventManager.DispatchPropEvent(10000, 5)
        EventManager.DispatchPropEvent(10000, 5)
    )",
                "test");
    Check("#heard == 1 and heard[1] == 10005");
    // One line more than before: onChange was listed, and the nil listener was not added. As
    // onChange removes itself during the first dispatch, the second adds nothing to `heard`.
    EXPECT_EQ(log.lines.size(), listedBefore + 1);
}

TEST_F(EventBindings, ScriptsReadAndReplaceTheirListeners)
{
    // The entry is live: Reset swaps its table, and moving it under key 5 makes it answer to event
    // 5 and no longer to the old key.
    scripts.Run(R"(
        local key = EventToView.EVT_ENTITY_DROP
        local entry = EventManager.LuaEventListener[key][1]
        assert(entry.LuaTable == view and entry.LuaFunction == view.OnEvent and not entry.Removed)
        entry:Reset({}, view.OnEvent)
        EventManager.LuaEventListener = {[5] = {entry}}
        EventManager.DispatchEvent(key)
        assert(#heard == 0)
        EventManager.DispatchEvent(5)
        assert(#heard == 1 and heard[1][1] ~= view)
        assert(next(EventManager.WaitRemoveLuaListener) == nil)
    )",
                "test");
}

TEST_F(EventBindings, APlainFunctionIsAnOrdinaryListener)
{
    // Without a table, the function joins the ordinary listeners and not LuaEventListener, whose
    // count stays 1. DispatchEvent reaches both kinds, so it adds two entries to `heard`, while
    // DispatchLuaEvent adds one.
    scripts.Run(R"(
        local key = EventToView.EVT_ENTITY_DROP
        function plain(guid) table.insert(heard, guid or 'plain') end
        EventManager.AddEventListener(key, plain)
        assert(#EventManager.LuaEventListener[key] == 1)

        EventManager.DispatchLuaEvent(key)
        assert(#heard == 1 and heard[1][1] == view, 'only the script channel hears this')
        EventManager.DispatchEvent(key)
        assert(#heard == 3 and heard[2] == 'plain', 'ordinary listeners come first')
    )",
                "test");
    EventManager.DispatchEvent(Number, 7);
    // Entry 4 is from `plain`, which got 7 as its first argument, and entry 5 from `view`.
    Check("#heard == 5 and heard[4] == 7");

    scripts.Run("EventManager.RemoveListener(EventToView.EVT_ENTITY_DROP, plain)", "test");
    EventManager.DispatchEvent(Number);
    Check("#heard == 6");
}

} // namespace
} // namespace brigade
