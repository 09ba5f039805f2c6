/*
 * Checks the script bindings as a whole, without running the game: the names in ExposedNames must
 * exist in Lua, and bound members must not mention classes that are not bound. A row of the table
 * pairs class names with member names, both separated by spaces, and a class may be spread over
 * several rows, as LuaUtils is. The first test lets a Lua chunk collect the class metatables from
 * the registry and then asks it about one row after another. The second asks ScriptClass for its
 * list of unbound classes. Both call BindAll first, since they examine what it has registered.
 */
#include "bindings/Bindings.h"
#include "platform/script/ScriptMachine.h"

#include <gmock/gmock.h>

namespace brigade
{
namespace
{

/// The names that downloaded scripts rely on, each class with its members. "=" marks what they may also write.
constexpr std::pair<const char*, const char*> ExposedNames[] = {
    // Script services
    {"LuaUtils", "CreateObj DestroyObj ClearChild ClearPoolChild HideChild SetActive SetCompEnable AddComponent "
                 "RemoveComponent GetComponentInChildren SetParent SetParentAndTransform SetLayerRecursively "
                 "PreloadResource GetResPathById Move SetPosition SetLocalPosition SetRotation SetLocalRotation "
                 "SetRectRotation SetLocalScale SetTargetTransform SetAnchoredPosition SetAnchoredPositionX "
                 "SetAnchoredPivot SetAnchorPosInNomalCanvas SetRectSize LayoutRebuild SetContentSizeFilterSize "
                 "SetCanvasGroupAlpha CenterOnItem SetText Set3dText ReplaceText AppendText SetTextSize "
                 "GetStringForKey GetStringFormatByTable CheckStringLength GetStringPlaceholder GetChatLineBreakString "
                 "LimitInputField LimitRichInputField SetServerListDropdownOptions SetSpriteAtlasInfo "
                 "SetSpriteResource GetSprites SetSpriteInfo_Gray GetSpriteTexture GetSprite SetImageBytes "
                 "SetImageFromUrl SetImageGray SetButtonInteractable SetColor HexToColor ChangeShader ChangeMaterial "
                 "LoadMaterial UnloadMaterial SetMeshRenderQueue SetRenderMatColor SetParticleOrder SetDisplay"},
    {"LuaUtils", "Raycast RaycastReturnPoint PlaneRaycast IsScenePointer IsMobilePointer CheckClickScene "
                 "SetDragThreshold ResetDragThreshold GetDpi OpenCmdLoading CloseCmdLoading Clear IsGameStateLogin "
                 "IsGameStateMain IsGameStatePlay IsGameStateRestaurant IsGameStateLoading GetFirstGameMain LeaveRoom "
                 "GetAnimatorClipLength SetAnimatorCallBack SetAnimatorLayerWeight SetPlayerAudio PlayVideo "
                 "AddFrameAction StartFrameActions IsTimeToOpenActivity GetTimeDifference GetActivityStatusByBitMap "
                 "SetMainCameraActive CopyToClipboard SharePhoto AddLocalNotification GetSystemLanguage "
                 "GetKpiAttrsCountry GetPhysicsComponent RemovePhysicsComponent RunDropImitate EndDropImitate "
                 "IsContactGround FixToFloat FPVectorToEngine GetTeamIndex EnumToInt"},
    {"LuaComponent LuaEventHandler LuaPointerEventHandler LuaEventScrollRect BaseUI", ""},
    {"LuaRaycast", "OnRaycastHit= CheckRaycast"},
    {"LuaBindingComponent", "AddComponet GetBindingsComponents Init"},
    {"Binding", "component= name="},
    {"BaseItem", "DoOpen DoClose DoShow"},
    {"UIManager", "Instance IsInit Clear AddNormal AddBG AddPopUp AddInvite AddTips AddLoading AddCanvas"},
    {"UIFollowing3D", "SetFocus _focus="},
    {"UIFollowingMenu", "SetFocus scaleMin= scaleMax= fovMin= fovMax="},

    // Framework
    {"ResManager InstancePoolManager AudioManager MusicManager VoiceManager DataStatManager APMManager", "Instance"},
    {"AudioVolumeType AudioSourceType PlayerprefsManager UtilsTime TimeTools TweenUtil PermissionManager", ""},
    {"HttpHelper", "GetString GetBytes"},
    {"NoticeDownload", "DownloadString DownloadBytes Clear"},
    {"GraphicSettings", "RefreshGraphicsQuality GetLightShadows"},
    {"SystemInfoMgr", "Instance Reset SendPerformanceData"},
    {"EventManager", "AddEventListener RemoveListener DispatchEvent LuaEventListener= WaitRemoveLuaListener="},
    {"LuaEventListener EventToView EventToLogic EventViewToView", ""},

    // Client
    {"NetManager", "Instance Init Clear SetFastUDPIPAddr AddIPAddr ClearIPAddr AsyncMultiIPConnect SetAsyncCallback "
                   "Close SendLua GetSequenceGame Send OnReceive IsConnected GetPing GetInternetPing GetFastPing "
                   "IsEnableFastMode IsFastModeInUse GetKcpJitter Traceroute Ping SetNetworkBIAppID "
                   "SetNetworkBIGameUid SetNetworkBIBattleUid SetNetworkBINetwork SetNetworkBISamplingDuration "
                   "UploadTraceroute FinishNetworkBI StartRecordNetworkTraffic GetUploadBytes GetDownloadBytes "
                   "GetUploadPacketCount GetDownloadPacketCount GetConnClientVersion GetClientIP GetServerRegion "
                   "GetServerProvider"},
    {"SendMsg", "SendSyncLockMove SendOperation SendSkill SendAction SendPingMsg ProcBattleReq_StatusHash "
                "ReportHistoryReq ReportLoadingReq ReportBattleReq SendVoiceCtrlReq SendMissionEnd "
                "GetObserverBattleDataReq GetBattleCheckStatReq ReportBattleCheckStatReq GM MonitFightLatencyReq "
                "SendResult"},
    {"GameStateManager", "Instance ChangeNextState GetLastState GetCurState GetNextState FromGamePlay2GameMain "
                         "FromGameMain2GamePlay IsGo2GamePlay ChangeState2GameMain ChangeState2GamePlay "
                         "ChangeState2GameRestaurant"},
    {"GameLogin", "Login Logout Relogin"},
    {"GameRoom", "Instance MissionId= PVEStageId= PVEDifficulty= HasPVEStory= SetMatchInfo GetNewRoomPlayer "
                 "SetSelfPlayer GetSelfPlayer SetTeamMateData GetLicensePlayer InitLicenseRobot InitStandAloneRoom "
                 "InitBatchTest GetPlayer GetPlayerByTeam ClearRoom"},
    {"RoomPlayer", "HeroData= PlayerNobleIcon= isFriendWithSelf= SetRoomPlayerData AdjustProp"},
    {"Main", "Instance CloseSplash"},
    {"LoadingScene", "Instance StartLoad TaskReadDbTables Clear LoadValue= IsLoading"},
    {"Config", "Get HasObb"},
    {"ConfigServer", "Init ReInit Get GetBool GetInt GetLong"},
    {"VersionManager", "GetApkVersion GetResVersion GetApkResVersion GetFullVersion GetFightCheckNum GetSvnVersion"},
    {"ChannelManager", "Instance Init GetPB Clear channelId="},
    {"PlayerInfoManager", "Instance SelfPlayerInfo= CountryIsoCode= ClientIp= Isp= Asn= City="},
    {"PlayerInfoWrap", "Id= NickName= Rank= Level= HeroIdInUse= BPEnableAdvanced= BPLevel= Noble= Gender= "
                       "ServerRegion= ServerProvider= HeroSkinIdInUse HeroSkinInUseIsAdvance HeroSkinInUsePendantIds"},
    {"ChatLocalDataManager", "ReadChatLocalDataAsync SavePrivateChatLocalDataAsync RemovePrivateChatLocalData "
                             "ClearAllPrivateChatLocalData"},
    {"RankInputHelper", "RankPlayerId= isSelf= startThreshold= sensitive= OnRayCastHit= RewardId= Mode="},
    {"SettingManager", "GetDeviceGraphicLevel SetGraphicsQuality ChangeLanguage ChangeFrameRate "
                       "GetDeviceQualityString GetGraphicsQualityString"},
    {"LocalizationManager", "Init ChangeLanguage GetString SysLanguageMapping GetLanguageName Clear CurLanguageName"},
    {"DataSaveManager", "CachePlayerDataControlPos ResetPlayerDataControlPos GetVector2s"},

    // Battle
    {"EngineBattle LogicStageManager OrderManager TeamManager MoveableManager RandomManager RandomEventManager "
     "InputManager LatticeManager GameInfoRecorder",
     "Instance"},
    {"EvolutionManager",
     "LogTrack LogLuaTrack GetCurrentFrameHash CheckEvolution FrameStatus RecordMatchInfo= RecordFrame= "
     "CurFrame= GetFrameData= AddMatchInfo AddFrames RecordFrameData RecordObserverBin"},
    {"Station Food Order Player Npc PropertyData PhysicsSphereComponent LockStepMode EnginePeriod FightMode "
     "ContainerType StationType KitchenUtensilState PlayerStateType EffectType",
     ""},
    {"EngineBattle", "BeginBattle UpdateBattle ResetBattle EndBattle ForceEndBattle ClearBattle Rebuild FrameSpeed="},
    {"PVERaceMode", "SettleMsg StartBattle SetStoryDone HasStarted= StartCount="},
    {"AreaData", "BindObjectKey Id Position= Euler= AreaType Team FixPlaneArea GenerateEventFixPoint ChildAreas "
                 "GetWorldSpaceArea GeneratePoint"},
    {"GameInfoRecorder", "RecordUseSkillHitTarget RecordPlayerStepOnBananaPeel RecordPlayerStepOnHoney "
                         "RecordPlayerSkillChopChargeValue RecordPlayerSkillSendChargeValue FinishChopFood"},
    {"FoodTrack", "InitPlayerId RobberIds CutterIds OldFoodTracks AddCutter GetRobCount StatisticsChopFoods"},
    {"FP FPMath FPVector FPVector2 FPVector4 EngineVectorExtension", ""},
    {"PB_BattleInfo PB_Formula PB_HeroProp PB_HeroSkinProp", ""},

    // Views
    {"BaseMonoManager", "Instance Init Clear StopWorld Resume SceneRoot"},
    {"MonoMoveableManager", "Instance LookGuid= SelfGuid= SelfTeam= LookTeam= Initialize Clear Update RemoveMoveable "
                            "GetMonoMoveable SetGodView CheckGodView ChangeGodView SetLookPlayer ChangeLookPlayer "
                            "GetSelfPlayer GetLookPlayer CheckSelfPlayer CheckLookPlayer CheckSelfSameTeam "
                            "CheckLookSameTeam OnNewLuckyCatOrder OnLuckyCatAnimator ResetPlayerAttachPointPosition"},
    {"MonoFood MonoStation MonoUtensil",
     "MonoRebind MonoClear Instantiate DispatchEvent SetBind MonoReset MonoRelease GetBindPoint RefreshBindPoint "
     "SetMonoParent Update GetBindTeam ChangeState OnActiveChanged ChangeWorking ChangeAnimation ChangeLoopAudio "
     "StopAllLoopAudio ClearIcon OnDrop OnShowDialogTips OnShowDialogImageTips SetHighLight SetParent SetScale "
     "SetRotation SetLocalRotation ClearProgress ResetProgress ResetOwnerProgress ResendOwnerProgress "
     "RemoveOwnerProgress DestroyDelay ShowPingEffect ShowMoveWarning Position Rotation Scale MonoParent ActiveSelf "
     "transform= sceneObject= Rebinded= AttachPoint= LogicSelf= Lighting= Team= Working= MonoRoot= GetBindGUID "
     "ClearPredictionData OnPredictionAxisBegin OnPredictionAxisRevise OnPredictionAxisEnd SetPredictionEnable "
     "SetPosition AppendPosition SetForcePosition SetForceRotation SetLocalPosition"},
    {"MonoContainer", "GetVirtualType ResetContentsTransform PutContent TakeContent PutContent2 TakeContent2 "
                      "SpecialTakeOut GetTopContent Capacity"},
    {"MonoPlayer", "FishingRod FishingRodNode IsDead= Knife= LiveRaceSelfGameOver= MeshRenderers MonoStateType= "
                   "ObserverTargetGuid= PendantObjectDict PendantResIdDict PlayerId WaitForRebornTrans "
                   "AdjustCurrentSpeed ExitState GetSelectedStation HideHandContent OnCameraHandle OnChangeState "
                   "OnDeathHandle OnRebornHandle PlayAnimator PlayAnimatorLayer ReplaceCutAudio ReplaceCutCritEffect "
                   "ReplaceCutEffect ReplaceModel Reset ResetAttachPointPosition ResumeModel SetMaterial "
                   "ShowHandContent UpdateState WolfCut"},
    {"MonoNpc", "ChangeNpcState PlayAnimator"},
    {"MonoStageManager", "Instance Initialize OnRunningBattle OnEndBattle OnForceClearBattle Clear RunReadyCook"},
    {"MonoSoundManager", "Instance Initialize Clear PlaySound StopSound"},
    {"CameraControl", "Instance CamSpeed= BufferMinCamSpeed= MaxCamSpeed= Aspect MaxEdge EnableDrag= Mode= TargetMono "
                      "InitCameraByTeam ObserverResetCameraEdge ClearEdgeBuffer ResetEdgeBuffer Drag AttachNoLerp"},
    {"PlayerBindPoint", "GetPoint InitDict RefreshBindPoint BindPointSetting="},
    {"StationBindPoint UtensilBindPoint", "_bindPoints="},
    {"AFXUIBehaviour", "PlayAnimation PlayOnlyAnimation ChangeMaterial RevertMaterial GetBindAnimLength idleName="},
    {"StoneEventUtil", "EnableStoneGroup"},

    // Tutorial, restaurant, preloading, widgets, SDK
    {"TutorialManager", "Instance SaveStep StartTutorial Clear Gate SkipDialog="},
    {"TutorialHelper", "GenerateOrder ReceiveMessage SkipDialog Vector2To3 GetCustomerNpc"},
    {"RestaurantManager", "Instance GenerateAStarUtil GenerateGridUID"},
    {"AStarUtils", "GetNode SetNodePassable FindPath WalkableRange AddUnit RemoveUnit Clear Destroy"},
    {"AStarNode", "nodeX= nodeY= parentNode= binaryHeapNode= links= searchPathCheckNum= walkableRangeCheckNum= "
                  "walkable= f= g= units= unitCount aStarCallback aStarNodeParam="},
    {"ResourceLoader", "Instance Clear CoPreLoadResourceAsync"},
    {"CircleLayoutGroup CircleScrollRect WorldTypeHelper Dialog Curve NewFunctionUnlock NoDrawingRayCast", ""},
    {"XQManager",
     "ErrorLogTrace= Init EnterGame Login ResetAccount SwitchAccount BindAccount UpdateBindAccount IsBound "
     "IsConnected Disconnect IsInstalled TraceEvent TraceRTBIEvent BattleTraceEvent TraceCompleteTutorial "
     "SetUserProperties SetSessionTimeout SetTracerUserId SetCrashlyticsProperties RegistNotifications "
     "ClearAllNotifications CancelAllNotifications SendLocalNotification HasGranted ShowFAQs ShowWebView "
     "ShowSurveyMonkey StoreReview LocalizedProducts Pay HistoryOrders Restore SharePhoto Friends Request "
     "Invite ShowCommunity GetRumRid GetRumSid GetQDABasics GetQDAProperties GetDeviceId CopyPasteboard "
     "PastePasteboard ShowDialog"},
    {"XQGameClient", "RefreshHead BattleTraceEvent"},
    {"XQPassportResult", "User= Code= Message="},
    {"XQUser",
     "ClientId= QvId= SessionKey= CreateTime= IsNew= Facebook= Google= Gamecenter= Twitter= Siwa= GameParams="},
};

// Where a row names several classes, each of them must have all members of the row, so a member
// that just one of them has belongs in a row of its own. A row with an empty member text checks
// merely that its classes exist as globals. For a name marked with "=", a setter is looked up and
// nothing else, so the mark does not prove that the member can be read. The test looks at names
// alone: it does not call anything, and a member with changed parameters still passes.
TEST(ExposedNames, AreAllBound)
{
    // Declared before `missing`, which is a function inside this machine. Locals are destroyed in
    // reverse order, so the function is let go while its Lua state still exists.
    ScriptMachine scripts;
    // Has to come before the chunk below, which takes its picture of the class metatables once. A
    // class bound after that would be found in `_G` but not among the metatables, and looking up
    // its members would raise an error.
    BindAll(scripts);
    // The chunk runs once and returns a function that keeps `metatables`, so the registry is
    // walked a single time for all rows. A registry entry counts as a class if it is a table with
    // a `methods` field of its own; rawget keeps an unrelated table's `__index` from answering.
    // The classes are filed under `__name`, which has to equal the global name, as the same word
    // is looked up in both places. Functions of a class are read with rawget too, so a name that
    // `functions` gets through a metatable does not count.
    const auto missing = scripts.Run<ScriptFunction>(R"(
        local metatables = {}
        for _, entry in pairs(debug.getregistry()) do
            if type(entry) == 'table' and rawget(entry, 'methods') then metatables[entry.__name] = entry end
        end
        local function has(class, name, written)
            if written then return class.setters[name] or class.classSetters[name] end
            return class.methods[name] or rawget(class.functions, name) or class.getters[name] or class.classGetters[name]
        end
        return function(classes, members)
            local missing = {}
            for class in classes:gmatch('%S+') do
                if not _G[class] then missing[#missing + 1] = class end
                for name, mark in members:gmatch('([%w_]+)(=?)') do
                    if _G[class] and not has(metatables[class], name, mark == '=') then
                        missing[#missing + 1] = class .. '.' .. name .. mark
                    end
                end
            end
            return table.concat(missing, ' ')
        end)",
                                                     "names");
    // For the row "LuaRaycast" with "OnRaycastHit= CheckRaycast", the pattern yields OnRaycastHit
    // with the mark and CheckRaycast without. The first must be among the setters of the object or
    // the class, the second among the methods, functions or getters. If both were absent, the
    // result would be "LuaRaycast.OnRaycastHit= LuaRaycast.CheckRaycast", and an empty text means
    // that nothing is missing. A class that is absent itself is reported by its bare name, without
    // its members. EXPECT_EQ lets the loop go on, so one run shows what is missing in all rows.
    for (const auto& [classes, members] : ExposedNames)
        EXPECT_EQ(missing.Call<std::string>(classes, members), "");
}

// A member whose parameter or result is of a class that is not bound compiles, but fails at every call.
TEST(ExposedNames, TakeAndGiveOnlyBoundClasses)
{
    // A machine of its own, so that the result does not depend on whether the test above has run.
    ScriptMachine scripts;
    // Everything has to be bound before the question below, or classes whose turn had not come yet
    // would be taken for unbound.
    BindAll(scripts);
    // The list is not const because the next line takes a name out of it. It holds string views,
    // which point to the names and do not own them.
    std::vector<std::string_view> unbound = ScriptClass::Unbound(scripts.Lua());
    // Erasing by value does nothing when the name is not there, so the check holds whether or not
    // "Menu" was listed. A class of the game does not belong here: it should be bound, as scripts
    // could not call the members that use it.
    std::erase(unbound, "Menu"); // a class of the tests
    // The matcher prints the elements that are left, so a failure names the classes that still
    // need a binding, which a comparison of the size with 0 would not.
    EXPECT_THAT(unbound, testing::IsEmpty());
}

} // namespace
} // namespace brigade
