/*
 * Checks two paths between Lua and the SDK: tables that become the JSON of a traced event, and the
 * error observer, a C++ function variable that scripts can read, wrap, replace and clear. The
 * events are collected in monitoring, so the test compares texts.
 */
#include "bindings/Bindings.h"
#include "platform/script/ScriptError.h"
#include "platform/script/ScriptMachine.h"
#include "support/RecordingSdk.h"

#include <gmock/gmock.h>

namespace brigade
{
namespace
{

class SdkBindings : public RecordingSdkTest
{
protected:
    SdkBindings()
    {
        BindAll(scripts);
        Start();
    }

    void Lua(const std::string& text) { scripts.Run(text, "test"); }

    ScriptMachine scripts;
};

TEST_F(SdkBindings, TablesBecomeMapsAndListsWithTheirTypes)
{
    Lua("XQManager.TraceEvent(XQEventType.CRUM, 'sale', {z = 1.5, id = 1 << 60, tags = {'a', true}, at = {x = 1}})");
    EXPECT_THAT(monitoring,
                testing::ElementsAre(R"(raw sale {"at":{"x":1},"id":1152921504606846976,"tags":["a",true],"z":1.5})"));

    // A function, a list with a gap, a table that holds itself, a bound object and a bare number:
    // each must raise an error and leave no event, so monitoring stays at one.
    for (const std::string payload : {"{f = print}", "{[2] = 1}", "loop", "{v = Vector2(1, 2)}", "7"})
        EXPECT_THROW(Lua("local loop = {}; loop.next = loop; XQManager.TraceEvent(5, 'bad', " + payload + ")"),
                     ScriptError)
            << payload;
    EXPECT_EQ(monitoring.size(), 1u);
}

TEST_F(SdkBindings, ScriptsWrapTheErrorObserverOfTheClient)
{
    std::string heard;
    XQManager::ErrorLogTrace = [&](const std::string& key, int code, const std::string&)
    { heard = key + std::to_string(code); };
    // before is the C++ observer as a Lua function, which still checks its argument types. The
    // call with Login passes through the Lua observer first and arrives as 'my Login7'.
    Lua(R"(
        local before = XQManager.ErrorLogTrace
        local function observer(key, code, message) before('my ' .. key, code, message) end
        XQManager.ErrorLogTrace = observer
        assert(XQManager.ErrorLogTrace == observer)
        assert(not pcall(before, 'key', 'no number'))
    )");
    XQManager::ErrorLogTrace("Login", 7, "");
    EXPECT_EQ(heard, "my Login7");

    Lua("XQManager.ErrorLogTrace = nil; assert(XQManager.ErrorLogTrace == nil)");
    EXPECT_FALSE(XQManager::ErrorLogTrace);
}

} // namespace
} // namespace brigade
