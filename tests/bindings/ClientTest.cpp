/*
 * Drives the real application through Lua chunks and checks what scripts can do with the bound
 * client classes, and how the bindings answer misuse. The fixture starts the application and
 * enters the lobby, so a test body begins there. Globals that one chunk sets, such as `stage`,
 * `food` or `chef`, stay readable in later chunks of the same test, which is how a test looks at
 * an object again after C++ has changed the world around it. Expected failures are wrapped in
 * `pcall`, so they do not reach the test as errors.
 */
#include "client/net/LocalNetwork.h"
#include "client/player/PlayerInfoManager.h"
#include "config/DataManager.h"
#include "frontend/lua/LuaManager.h"
#include "platform/io/Files.h"
#include "support/SavedValue.h"
#include "support/app/AppTest.h"
#include "view/prediction/MonoPredictableManager.h"

namespace brigade
{
namespace
{

/// Scripts of the test beside the sample's, in the real application. A failed `assert` fails the test.
class ClientBindings : public AppTest
{
protected:
    ClientBindings() { Start().EnterLobby(); }

    static std::string Lua(const std::string& chunk) { return RunningApp::Lua(chunk); }
};

TEST_F(ClientBindings, ScriptsReadTablesAndFillThePlayer)
{
    // `stage` and `me` are globals on purpose, as later chunks and the C++ checks come back to
    // them. An id without a row gives nil, while an unknown table name raises an error.
    Lua(R"(
        local tables = DataManager.Instance
        stage = tables:Get('PB_BattleInfo', 1001)
        assert(tables:Has('PB_BattleInfo', 1001) and not tables:Has('PB_BattleInfo', 5))
        assert(tables:Get('PB_BattleInfo', -1) == nil and #tables:GetAll('PB_BattleInfo') >= 7)
        assert(not pcall(tables.Get, tables, 'PB_Nothing', 1))

        me = PlayerInfoManager.Instance.SelfPlayerInfo
        me.NickName, me.Id = 'Ada', -2
        assert(me.HeroSkinIdInUse == GetHeroSkinIdInUse())
    )");
    EXPECT_EQ(PlayerInfoManager::Instance()->SelfPlayerInfo.NickName, "Ada");
    // The script wrote -2 into an unsigned 64-bit field, so it wraps to 2^64 - 2, which is
    // UINT64_MAX - 1.
    EXPECT_EQ(PlayerInfoManager::Instance()->SelfPlayerInfo.Id, UINT64_MAX - 1);

    // The row that the script kept in `stage` must stay readable after its table has been cleared.
    DataManager::Instance()->Clear();
    // Several results come back as one text, joined by tabs.
    EXPECT_EQ(Lua("return stage.id, GameStateManager.Instance:GetCurState().Name"), "1001\tGameMain");
}

TEST_F(ClientBindings, MessagesTravelAsBytes)
{
    // Stands in for the host: it decodes what the client sends and leaves it in the global `sent`
    // for the asserts below.
    Lua(R"(
        pb = require 'pb'
        function local_network_receive_from_host(session, bytes)
            sent = pb.decode('ProtoPkg.Msg', bytes)
            sent.session = session
        end
    )");
    LocalNetwork::InitLua(*LuaManager::Instance()->luaEnv());
    // The flag is static and outlives this test, so its value is saved before it is changed.
    const SavedValue<bool> emulation(LocalNetwork::Enable);
    LocalNetwork::Enable = true;
    // Announced beforehand, as the chunk below feeds in broken bytes on purpose.
    app->ExpectError("malformed packet");
    // A lone 0xff is a varint that never ends, so it cannot be decoded as a message. The recorded
    // page holds two frames, 'a' and 'b', which take CurFrame from 1 to 3. The last lines of the
    // chunk put the recorder and the room back, since both are reached as shared instances.
    Lua(R"(
        SendMsg.MonitFightLatencyReq('from', 'to', 2, 90, 10, 40, 70, 5, 'region', 'provider')
        local r = sent.cs_body.monit_fight_latency_req
        assert(table.concat({r.origin_ip, r.target_ip, r.flag, r.ping_max, r.ping_min, r.ping_avg, r.fps_high, r.fps_low,
                             r.server_region, r.server_provider}, ' ') == 'from to 2 90 10 40 70 5 region provider')

        SendMsg.SendVoiceCtrlReq(0, 1)
        local voice = sent.cs_body.voice_ctrl_req
        assert(voice.micphone == 0 and voice.earphone == 1)

        local net = NetManager.Instance
        net:Send(ESessionType.Battle, pb.encode('ProtoPkg.Msg', {head = {cmd = 5019}}), true)
        assert(sent.session == 2 and sent.head.cmd == 5019)
        for _, read in ipairs {SendMsg.SendResult, EvolutionManager.RecordFrameData} do assert(not pcall(read, '\xff')) end
        assert(not pcall(net.Send, net, 1, '\xff') and not pcall(net.GetSequenceGame, net, 3))
        assert(select(2, pcall(net.GetPing, net, 7)):find('ESessionType expected'))

        GameRoom.Instance.BattleUUID = 77
        EvolutionManager.RecordFrame = true
        local page = pb.encode('ProtoPkg.GetObserverBattleDataRsp', {battle_frame_info_array = {'a', 'b'}})
        EvolutionManager.RecordFrameData(page)
        assert(EvolutionManager.CurFrame == 3)
        EvolutionManager.RecordObserverBin()
        EvolutionManager.RecordFrame, EvolutionManager.CurFrame = false, 1
        GameRoom.Instance:ClearRoom()
    )");
    // The recording is named after the BattleUUID that the script set, 77.
    EXPECT_TRUE(Files::Exists(app->DataFolder() + "/ob/77.bytes"));
}

TEST_F(ClientBindings, ScriptsReadKeysAndTheCameraAndMakeStickCommands)
{
    app->Hold(Key::F1);
    // A stick command holds thousandths: 0.5 becomes 500 and -1 becomes -1000. A key code that
    // does not exist, like -1, reads as not pressed.
    Lua(R"(
        assert(Input.GetKey(KeyCode.F1) and not Input.GetKey(KeyCode.BackQuote) and not Input.GetKey(-1))
        Camera.main.fieldOfView = 33
        assert(Camera.main.fieldOfView == 33)
        local stick = AxesDirection(Vector3(0.5, 0, -1), 12)
        assert(stick.X == 500 and stick.Z == -1000 and stick.PredictionFrame == 12 and stick.PredictionCount == 2)
    )");
    app->Release(Key::F1);
}

TEST_F(ClientBindings, ScriptsPlayEffectsOfTheirOwn)
{
    // Neither later change displaces the grey material: the first has the same priority 2 but
    // lasts 1 instead of 1.5, and the second lasts 9 but names no priority. Reverting the change
    // that holds brings back the renderer's own material. PlayActive finds the child by the name
    // 'hat' and hides it, and an effect of the wrong kind raises an error.
    Lua(R"(
        local model = SceneObject.Create('model')
        local renderer = SceneObject.Create('hat', model.transform):AddComponent('MeshRenderer')
        local effects = model:AddComponent('AFXBehaviour')

        local own, grey = renderer.sharedMaterial, LuaUtils.LoadMaterial(50000001)
        local change = ChangeMaterialInfo(1.5, {grey}, 2)
        assert(change.Priority == 2 and change.Time == 1.5)
        effects:ChangeMaterial(renderer, change)
        for _, below in ipairs {ChangeMaterialInfo(1, {own}, 2), ChangeMaterialInfo(9, {own})} do
            effects:ChangeMaterial(renderer, below)
        end
        assert(renderer.sharedMaterial == grey and effects:RevertMaterial(renderer, change))
        assert(renderer.sharedMaterial == own)

        local bytes = require('pb').encode('PB_AFXData.PB_AFXActive', {name = 'hat', active = false, duration = 5})
        effects:PlayActive(PB_AFXActive(bytes))
        assert(not renderer.sceneObject.activeSelf)
        assert(not pcall(effects.PlayScale, effects, PB_AFXActive(bytes)) and not pcall(PB_AFXActive, '\xff'))
    )");
}

TEST_F(ClientBindings, AHurriedAuthorsScreenWorks)
{
    LuaManager::Instance()->luaEnv()->SetGlobal("Source", *Files::Read(BRIGADE_TEST_SCRIPTS "careless_shop.lua"));
    Lua("shop = load(Source, 'careless_shop')().Open(100)");
    app->Run(1);
    app->Click("Ring/191020");
    app->Run(1);
    // The ring costs 8, so a purse of 100 shows 92.
    EXPECT_EQ(Lua("return table.concat(shop.log, ', '), shop.purse.text, shop.items[3].label.text, shop.clock.text"),
              "grown, 191020 for 8\t92\t602\t123");
    Lua("shop:Close()");
    app->Run(1);
    // The script calls its shop again after closing it, which must neither fail nor bring the
    // screen back.
    Lua("shop:ShowCoins()");
    EXPECT_EQ(app->Find("Shop"), nullptr);
}

TEST_F(ClientBindings, APathAlsoFillsTheListOfTheScript)
{
    // Just the row y = 1 is passable, so the path is (0,1), (1,1), (2,1). The list comes in with
    // five old entries and must be cut to these three, not merely overwritten at its start.
    Lua(R"(
        local floor = SceneObject.Create('Floor'):AddComponent('RestaurantManager'):GenerateAStarUtil(3, 3)
        for x = 0, 2 do floor:SetNodePassable(x, 1, true) end
        local list = {1, 2, 3, 4, 5}
        local path = floor:FindPath(floor:GetNode(0, 1), floor:GetNode(2, 1), list)
        assert(#path == 3 and #list == 3 and list[3] == floor:GetNode(2, 1))
    )");
}

TEST_F(ClientBindings, AReplacedTransformStillMovesItsObject)
{
    // AddCanvas gives the object another transform, yet `before` must still act for the same
    // object. Setting its parent to `object.transform` would thus make the object its own child,
    // which is ignored, as the child count of 0 shows.
    Lua(R"(
        local top, object = SceneObject.Create('top'), SceneObject.Create('object')
        local before = object.transform
        UIManager.Instance:AddCanvas(before, 0)
        assert(object.transform ~= before)
        before:SetParent(object.transform)
        before:SetParent(top.transform)
        assert(object.transform.parent == top.transform and object.transform.childCount == 0)
    )");
}

TEST_F(ClientBindings, ViewsThatScriptsKeepEndWithTheBattle)
{
    Lua(R"(
        function onIcon(_, view, icons) food, foodIcons = view, icons end
        EventManager.AddEventListener(EventViewToView.EVT_CREATE_FOOD_ICON, nil, onIcon)
    )");
    app->EnterBattle(1001);
    // Food comes up while the battle runs, so the chunk below has to wait until the listener has
    // caught a view.
    ASSERT_TRUE(app->RunUntil([] { return Lua("return food ~= nil") == "true"; }, 60));
    // Putting a chef into himself must raise an error, both for the view and for the logic behind
    // it. Removed views count as null after the next Update, so the chunk calls it before each
    // IsNull check.
    Lua(R"(
        EventManager.RemoveListener(EventViewToView.EVT_CREATE_FOOD_ICON, nil, onIcon)
        local views = MonoMoveableManager.Instance
        assert(views:GetMonoMoveable(food:GetBindGUID()) == food and #foodIcons > 0)
        assert(food.LogicSelf:GetGuid() == food:GetBindGUID() and food.MonoParent:GetTopContent() == food)

        chef = views:GetSelfPlayer()
        CameraControl.Instance:AttachNoLerp(chef)
        assert(CameraControl.Instance.TargetMono == chef)
        assert(views:CheckLookSameTeam(chef.Team) and views:CheckLookSameTeam(chef:GetBindGUID()))
        assert(not pcall(chef.PutContent, chef, chef, 0, true))
        assert(not pcall(chef.LogicSelf.PutContent, chef.LogicSelf, chef.LogicSelf, 0, true))

        -- A listener may remove the very view that the registry is at, but not free it.
        food:ResetOwnerProgress(views.LookGuid, 50, false)
        local function onClear()
            assert(not pcall(views.Clear, views) and not pcall(views.Update, views))
            views:RemoveMoveable(food:GetBindGUID())
        end
        EventManager.AddEventListener(EventViewToView.EVT_CLEAR_SLIDER, nil, onClear)
        views:ChangeGodView(true)
        EventManager.RemoveListener(EventViewToView.EVT_CLEAR_SLIDER, nil, onClear)
        views:Update()
        assert(food:IsNull())

        rival = views:GetMonoMoveable(MoveableManager.Instance:GetPlayerByIndex(3):GetGuid())
        views:RemoveMoveable(rival:GetBindGUID())
        views:Update()
        assert(rival:IsNull())
    )");
    // Ends the stick prediction after a chef's view has been removed, which it has to survive.
    MonoPredictableManager::Instance()->OnAxisViewPredictionEnd();
    Lua("LuaUtils.LeaveRoom()");
    app->WaitForState("GameMain");
    // IsNull still answers on a view that is gone, while methods and properties raise errors. The
    // property read sits in a function because pcall needs something to call.
    Lua("assert(chef:IsNull() and not pcall(chef.ResumeModel, chef) and not pcall(function() return chef.Position "
        "end))");
}

} // namespace
} // namespace brigade
