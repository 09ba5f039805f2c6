/*
 * Runs small Lua chunks against LuaManager and checks both directions: what C++ reaches of a
 * script's globals, and what scripts reach through require, lpeg, rapidjson and pb. StartScripts
 * starts the state with the given source, and Lua() runs further chunks in that same state, so
 * globals kept by one are there for the next. Script-side checks are Lua asserts; errors that the
 * host only logs are looked up in the captured log.
 */
#include "frontend/FrontendTest.h"

#include <filesystem>
#include <google/protobuf/descriptor.pb.h>

namespace brigade
{
namespace
{

using LuaHost = FrontendTest;

// GetCMD comes into being only while InitLua runs, so the manager must look up its functions after
// that call. A SetDebug made before the start does not carry over: InitLua still sees debugLua as
// false.
TEST_F(LuaHost, FetchesTheSlotsAfterInitLua)
{
    LuaManager& manager = *LuaManager::Instance();
    manager.SetDebug(true);
    StartScripts(R"(
        function InitLua()
            debugAtStart = debugLua
            function GetCMD(bytes, session) received = #bytes .. ':' .. session end
        end
        function GetHeroSkinInUsePendantIds() return {4, 5} end
        function OpenTipOkLoading(key, button, callBack) kept = callBack end
        function NotifyLoadingProgress(who) loader = who end
        function ReLogin() error('broken') end
        Skill_Manager = {name = 'skills'})");

    // The explicit length keeps the NUL and the byte that is not UTF-8; as a C string this would
    // reach Lua with length 1.
    manager.GetCMD(std::string_view("a\0\xff", 3), 2);
    // Lua integers are signed 64-bit, so this value arrives as itself minus 2^64, which is -15.
    manager.NotifyLoadingProgress(0xFFFFFFFFFFFFFFF1, 50);
    int calls = 0;
    manager.OpenTipOkLoading("key", "ok", [&calls] { ++calls; });
    manager.SetDebug(true);
    Lua("assert(debugAtStart == false and debugLua and received == '3:2' and loader == -15) kept()");
    EXPECT_EQ(calls, 1);
    EXPECT_EQ(manager.GetHeroSkinInUsePendantIds(), (std::vector{4, 5}));
    EXPECT_EQ(manager.LuaSkillManager.Get<std::string>("name"), "skills");

    manager.ReLogin();
    EXPECT_TRUE(log.Has(LogLevel::Error, "broken"));
    // No script defines this function. Calling it gives 0, and two calls log one message, so
    // repeated calls do not flood the log.
    EXPECT_EQ(manager.GetHeroSkinIdInUse() + manager.GetHeroSkinIdInUse(), 0);
    EXPECT_EQ(CountLogged("GetHeroSkinIdInUse"), 1);
}

TEST_F(LuaHost, NamesTheGlobalThatIsOfTheWrongKind)
{
    // A wrong result type shows only at the call, which logs it and falls back to 0. A global that
    // is no function is found at the start already, and throws.
    StartScripts("function GetHeroSkinIdInUse() return 'much' end");
    EXPECT_EQ(LuaManager::Instance()->GetHeroSkinIdInUse(), 0);
    EXPECT_TRUE(log.Has(LogLevel::Error, "GetHeroSkinIdInUse: a script returned string in place of whole number"));
    EXPECT_THAT([&] { StartScripts("StartObTest = false"); },
                testing::ThrowsMessage<ScriptError>(testing::StartsWith("StartObTest: ")));
}

TEST_F(LuaHost, BindsNothingWithoutInitLua)
{
    EXPECT_THROW(StartScripts("InitLua = nil function ReLogin() end"), ScriptError);
    EXPECT_FALSE(LuaManager::Instance()->ReLogin);
}

TEST_F(LuaHost, ClosesItsStateWhenItEndsOrStartsAnew)
{
    // Closing a Lua state runs its outstanding finalizers, so each 'closed' in the log stands for
    // one closed state. Reset runs the scripts again, and their new guard gives the second
    // message.
    StartScripts("guard = setmetatable({}, {__gc = function() print('closed') end}) function ReLogin() end");
    LuaManager& manager = *LuaManager::Instance();
    manager.Reset();
    EXPECT_EQ(CountLogged("closed"), 1);
    EXPECT_TRUE(manager.ReLogin);

    manager.Object().DestroyImmediate();
    EXPECT_EQ(CountLogged("closed"), 2);
    EXPECT_FALSE(LuaManager::Instance()->IsInit);
}

TEST_F(LuaHost, CollectsAlsoWhatScriptsThatAllocateNothingLeave)
{
    StartScripts("setmetatable({}, {__gc = function() print('collected') end})");
    // With Lua's automatic collection stopped, the table can go only if the running frames drive a
    // collection themselves.
    Lua("collectgarbage('stop')");
    Run(400);
    EXPECT_EQ(CountLogged("collected"), 1);
}

TEST_F(LuaHost, RequiresFromTheBundleAndThePackageOnly)
{
    assets.Add("@Lua/ui/lobby.lua.txt", "return {new = function() return {name = 'lobby'} end}");
    assets.Add("@Lua/ui/nothing.lua.txt", "return {new = function() return nil end}");
    assets.Add("@Lua/ui/silent.lua.txt", "return {new = function() end}");
    assets.Add("@Lua/ui/number.lua.txt", "return {new = function() return 1 end}");
    Files::Write(assets.Folder() / "package/Resources/tools/list.lua", "return 7");
    Files::Write(assets.Folder() / "stray.lua", "return 8");
    StartScripts();

    EXPECT_EQ(Lua<int>("return (require 'tools.list')"), 7);
    // '/' binds tighter than '+', so the folder is first joined with the rest of the script. Even
    // a package.path that leads straight to stray.lua must not make it loadable.
    EXPECT_THROW(Lua("package.path = '" + assets.Folder() / "?.lua' require 'stray'"), ScriptError);
    LuaManager& manager = *LuaManager::Instance();
    EXPECT_EQ(manager.LuaDoFile("Lua.ui", "lobby").Get<std::string>("name"), "lobby");
    // LuaDoFile returns what the module's new returns. An explicit nil is allowed and gives an
    // empty result; returning no value at all is an error, as is a number.
    EXPECT_FALSE(manager.LuaDoFile("Lua.ui", "nothing"));
    for (const char* const name : {"silent", "number", "missing"})
        EXPECT_THROW(manager.LuaDoFile("Lua.ui", name), ScriptError) << name;
}

TEST_F(LuaHost, MatchesPatternsAndSurvivesTheirErrors)
{
    StartScripts();
    Lua(R"(local lpeg = require 'lpeg'
           assert((lpeg.R'09' ^ 1 / tonumber):match('42x') == 42)
           assert(not pcall(lpeg.match, lpeg.P'a' / function() error('inside') end, 'a')))");
}

// The round trip holds what is easily lost: [] against {}, null in an array, and 9007199254740993,
// which is 2^53 + 1 and has no exact double. Keys are written sorted, so whole texts can be
// compared.
TEST_F(LuaHost, ReadsAndWritesJson)
{
    StartScripts();
    // The factor after 1.37 ^ i is 1 for odd i and -1 for even i, to cover both signs. Decoding
    // wraps 2^64 - 1 to -1, lets 1e-400 underflow to 0 and answers bad text with nil and a
    // message. Encoding raises instead: for a cycle, a function, NaN or a table as key.
    Lua(R"(local json = require 'rapidjson'
           for _, text in ipairs{'{"a":[],"b":{},"c":[1,null,"x\\u0000y"],"d":9007199254740993,"e":0.5}', 'true'} do
               assert(json.encode(json.decode(text)) == text, text)
           end
           for i = -300, 300 do
               local number = 1.37 ^ i * (i % 2 * 2 - 1)
               assert(json.decode(json.encode(number)) == number, i)
           end
           assert(json.decode('-9223372036854775808') == math.mininteger and json.decode('18446744073709551615') == -1)
           assert(json.decode('1e-400') == 0 and json.decode('-12E+2') == -1200 and json.decode('9e308') == nil)
           assert(json.decode('[null]')[1] == json.null)
           assert(json.encode{z = 1, [7] = 2, a = json.array()} == '{"7":2,"a":[],"z":1}')
           assert(json.encode({1}, {pretty = true}) == '[\n    1\n]')
           local value, message = json.decode('{"a":')
           assert(value == nil and message)
           local loop = {}
           loop.self = loop
           for _, bad in ipairs{loop, {print}, 0 / 0, {[{}] = 1}} do assert(not pcall(json.encode, bad)) end)");
}

TEST_F(LuaHost, EncodesTheProgramsMessagesWithExactNumbers)
{
    StartScripts();
    // In the wire format 0x10 is field 2 as a varint, and 0x1a is field 3 with a length, here 2
    // bytes holding the packed 3 and 4. 0x22 opens field 4: its invalid UTF-8 byte becomes '?',
    // but a length of 5 with one byte left makes decode return nil. Unset submessages stay out of
    // the table, while unset plain fields get defaults.
    Lua(R"(local pb = require 'pb'
           local type = 'ProtoPkg.ProsecuteReq'
           assert(pb.encode(type, {battle_uid = 1, reason = {3, 4}, other = true}) == '\x10\x01\x1a\x02\x03\x04')
           local report = pb.decode('.' .. type, pb.encode(type, {prosecuted_uid = -2, battle_uid = 9007199254740993}))
           assert(report.prosecuted_uid == -2 and report.battle_uid == 9007199254740993)
           assert(report.content == '' and #report.reason == 0)
           assert(pb.decode(type, '\x22\x02a\xff').content == 'a?')
           assert(pb.decode(type, '\x22\x05a') == nil)

           local body = pb.decode('ProtoPkg.CSBody', pb.encode('ProtoPkg.CSBody', {voice_ctrl_req = {}}))
           assert(next(body) == 'voice_ctrl_req' and next(body, 'voice_ctrl_req') == nil)
           assert(select(3, pb.field('ProtoPkg.CSBody', 5023)) == 'ProtoPkg.VoiceCtrlReq')
           assert(pb.enum('RES.LanguageType', 2) == 'LANGUAGE_TYPE_ENGLISH')
           for _, bad in ipairs{{reason = {1 << 40}}, {battle_uid = 0.5}, {content = {}}, {reason = 1}} do
               assert(not pcall(pb.encode, type, bad))
           end
           assert(not pcall(pb.encode, 'No.Such', {})))");
}

TEST_F(LuaHost, LoadsSchemasOfItsOwn)
{
    google::protobuf::FileDescriptorSet set;
    ASSERT_TRUE(google::protobuf::TextFormat::ParseFromString(R"(file { name: "tree.proto" syntax: "proto3"
        enum_type { name: "Kind" value { name: "OAK" number: 0 } value { name: "ELM" number: 1 } }
        message_type { name: "Tree"
            field { name: "child" number: 1 type_name: "Tree" label: LABEL_OPTIONAL }
            field { name: "kind" number: 2 type_name: "Kind" label: LABEL_OPTIONAL }
            field { name: "ages" number: 3 type_name: "AgesEntry" label: LABEL_REPEATED }
            nested_type { name: "AgesEntry" options { map_entry: true }
                field { name: "key" number: 1 type: TYPE_STRING label: LABEL_OPTIONAL }
                field { name: "value" number: 2 type: TYPE_SINT32 label: LABEL_OPTIONAL } } } })",
                                                              &set));
    StartScripts();
    LuaManager::Instance()->luaEnv()->SetGlobal("schema", set.SerializeAsString());
    // Enums may be written by name but are read as numbers, so 'ELM' comes back as 1. A tree that
    // is its own child has no end, so encoding it must raise an error.
    Lua(R"(local pb = require 'pb'
           assert(not pb.load('\xff') and pb.load(schema))
           local tree = pb.decode('Tree', pb.encode('Tree', {child = {kind = 'ELM'}, ages = {a = -3, b = 4}}))
           assert(tree.kind == 0 and tree.child.kind == 1 and tree.child.child == nil)
           assert(tree.ages.a == -3 and tree.ages.b == 4)
           tree.child = tree
           assert(not pcall(pb.encode, 'Tree', tree)))");
}

} // namespace
} // namespace brigade
