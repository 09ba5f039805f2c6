-- What scripts may rely on: each member of each class, used once as its arguments say. `Name` is read, `Name=` also written
-- back, `Name=5` written, and `Name(...)` called on the object or on the class itself. A class that only answers bring is
-- listed with the names of its objects' members.

local pb = require 'pb'

function component(class)
    return SceneObject.Create(class):AddComponent(class)
end

local function numbers()
    return {
        { FP, [[
            Zero One NegativeOne Two Ten Half EN1 EN2 EN3 EN4 EN5 EN6 EN7 EN8 Epsilon FloatZero Pi PiOver2 PiTimes2 Deg2Rad
            Rad2Deg MaxValue MinValue PositiveInfinity NegativeInfinity NaN FromRaw(5) FromInt(5) FromFloat(0.5) Ratio(1,2)
            Mix(1,1,2) StringToFix('0.5') ToInt(1) ToFloat(1) Sign(1) Abs(1) Floor(1) Ceiling(1) Round(1) IsInfinity(1)
            IsNaN(1) Sqrt(1) Tan(1) Atan(1) Atan2(1,1) Asin(1) Acos(1) CountLeadingZeroes(5)]] },
        { FP(3), [[
            RawValue AsLong() AsInt() AsFloat() AsDouble() AsDecimal() Equals(1) CompareTo(1) GetHashCode() IsFloatZero()
            Equals(nil) IsFloatZero(FP.EN3) CheckFloatZero() ToString() ToString('f1')]] },
        { FPMath, [[
            Pi Epsilon Deg2Rad Rad2Deg Sqrt(1) Max(1,2) Max(1,2,3) Min(1,2) Clamp(1,0,2) Clamp01(1) Abs(1) Sign(1) Floor(1)
            Ceiling(1) Round(1) Frac(1) Distance(1,2) EqualAbs(1,1) Sin(1) Cos(1) Tan(1) SinRadian(1) CosRadian(1) Asin(1)
            Acos(1) Atan(1) Atan2(1,1) Lerp(1,2,1) InverseLerp(1,2,1) Barycentric(1,2,3,1,1) CatmullRom(1,2,3,4,1)
            Hermite(1,2,3,4,1) SmoothStep(1,2,1) MoveTowards(1,2,1) SmoothDamp(0,9,FP(0),1) SmoothDamp(0,9,FP(0),1,5)
            SmoothDamp(0,9,FP(0),1,5,1) Pow2(1) Log2(1) Ln(1) Pow(2,2) Exp(1) Repeat(5,2) DeltaAngle(1,2)
            MoveTowardsAngle(1,2,1) GetRotationDegree(1,2) GetDegree(at) GetDegree(at,at) GetDirection(90)
            GetPoint(at,at,at,1) GetFirstDerivative(at,at,at,1) GetPoint(at,at,at,at,1) GetFirstDerivative(at,at,at,at,1)
            Absolute(FPMatrix())]] },
        { FPVector2, [[
            Zero One Right Left Up Down NaN UnitX UnitY Add(v2,v2) Subtract(v2,v2) Multiply(v2,2) Multiply(v2,v2)
            Scale(v2,v2) Divide(v2,2) Divide(v2,v2) Negate(v2) Abs(v2) Dot(v2,v2) Distance(v2,v2) DistanceSquared(v2,v2)
            OrientedCCW(v2,v2,v2) Normalize(v2) ClampMagnitude(v2,2) Angle(v2,v2) Reflect(v2,v2) Min(v2,v2) Max(v2,v2)
            Clamp(v2,v2,v2) Barycentric(v2,v2,v2,1,1) CatmullRom(v2,v2,v2,v2,1) Hermite(v2,v2,v2,v2,1) SmoothStep(v2,v2,1)
            Lerp(v2,v2,1) LerpUnclamped(v2,v2,1)]] },
        { FPVector2(1, 2), [[
            X= Y= Magnitude normalized Set(1,2) ToFPVector() GetVector() ToString() Scale(v2) Equals(v2) GetHashCode()
            Equals(nil) Dot(v2) Cross(v2) LengthSquared() SquareMagnitude() Normalize()]] },
        { FPVector, [[
            Zero Left Right Up Down Back Forward One MinValue MaxValue NaN UnitX NegativeUnitX UnitY NegativeUnitY UnitZ
            NegativeUnitZ LeftDown RightDown LeftUp RightUp FromVector3Int(Vector3Int(1,2,3)) Add(at,at) Subtract(at,at)
            Negate(at) Multiply(at,2) Scale(at,at) Divide(at,2) Abs(at) Min(at,at) Max(at,at) Swap(FPVector(),FPVector())
            Lerp(at,at,1) Dot(at,at) Cross(at,at) DistanceSq(at,at) Distance(at,at) Normalize(at) ClampMagnitude(at,2)
            Project(at,at) ProjectToNorm(at,at) ProjectOnPlane(at,at) Angle(at,at) SignedAngle(at,at,at)
            Transform(at,FPMatrix()) TransposedTransform(at,FPMatrix())]] },
        { FPVector(1, 2, 3), [[
            X= Y= Z= SqrMagnitude Magnitude Normalized Set(1,2,3) ToFPVector2() ToXY() ToXZ() ToVector3Int() ToFPVector4()
            GetVector() ToString() Negate() Scale(at) Abs() MakeZero() Equals(at) GetHashCode() Dot(at) SquareMagnitude()
            IsZero() IsNearlyZero() IsNormalized() IsPerpendicular(at) Normalize() Perpendicular() Perpendicular(at)
            Equals(nil) Perpendicular(at,at) AnotherPerpendicular() AnotherPerpendicular(at,at) Reflect(at) Refract(at,1,1)]] },
        { FPVector4, [[
            zero one MinValue MaxValue Add(v4,v4) Subtract(v4,v4) Multiply(v4,2) Dot(v4,v4) Divide(v4,2) Negate(v4)
            Scale(v4,v4) Abs(v4) Min(v4,v4) Max(v4,v4) Swap(FPVector4(),FPVector4()) Distance(v4,v4) Normalize(v4)
            ClampMagnitude(v4,2) Lerp(v4,v4,1) Transform(v4,FPMatrix4x4()) Transform(at,FPMatrix4x4())]] },
        { FPVector4(1, 2, 3, 4), [[
            X= Y= Z= W= sqrMagnitude magnitude normalized Set(1,2,3,4) Negate() Scale(v4) Normalize() MakeZero() IsZero()
            IsNearlyZero() Equals(v4) Equals(nil) GetHashCode() ToString() ToFPVector2() ToFPVector()]] },
        { EngineVectorExtension, [[
            ToFP(0.5) ToFP(Vector2(1,2)) ToFP(Vector3(1,2,3)) ToFP(Quaternion()) ToFloat(FP.Half) ToEngine(FPQuaternion())
            ToEngine(FPMatrix4x4()) ToYZero3D(v2) To3D(v2,1)]] },
    }
end

local function battle()
    objects, orders, teams = MoveableManager.Instance, OrderManager.Instance, TeamManager.Instance
    chef, mate = objects:GetPlayerByIndex(0), objects:GetPlayerByIndex(1)
    id, player, member = chef:GetGuid(), chef.PlayerId, chef.RoomPlayer
    order = orders:GetOrders(A)[1]
    counter = objects:GetFirstContainer(ContainerType.Table, A)
    board = objects:GetFirstContainer(ContainerType.ChoppingBoard, A)
    window = objects:GetFirstContainer(ContainerType.CustomerTable, A)
    food, spare = FoodFactory.Get(10, ContainerType.Table, A), FoodFactory.Get(11, ContainerType.Table, A)
    plate, pot = UtensilFactory.Get(ContainerType.Plate, A), UtensilFactory.Get(ContainerType.Pot, A)
    operation = COMPropOpValue(CPropType.PlayerMoveSpeed, PropOPType.P, 1)
    observer = LogicStageManager.Instance:GetOverObservers()[1]
    area = RandomEventManager.Instance.AllArea[1]
    areaRecord = PB_MapEventDataList(pb.encode('PB_MapStationData.PB_MapEventDataList', { key = 'k' }))
    match = pb.encode('ProtoComm.MatchInfo', { battle_id = 1 })
    page = pb.encode('ProtoPkg.GetObserverBattleDataRsp', { battle_uid = 1 })
    formula = DataManager.Instance:Get('PB_Formula', order.Formula.id_key)
    cell, grid = Vector3Int(1, 0, 2), LatticeManager.Instance:GetGridByPos(1, 2)

    local moveable = [[
        Position= Angle= Paused= Team= InteractiveAuthority= LastHandler= PrepareReleaseSkill= Direction ActiveSelf Working
        WorkingState Data GetGuid() GetTeam() SetEventEnable(true) Radius MoveDirection PhyMoveDirection GetDirection(90)
        GetDirection() GetRotationDegree(1,2) GetRoot() ChangeHandler(id) AddReleaseCallback(f) AddTimer(100,f)
        AddTimer(7,100,f) RemoveTimer(7) InitializeSkill(0) CheckReleaseCondition(true) ReleaseSkill(1) CancelSkill()
        OnSkillReleaseEnd() BeforeSkillAnim() PlayAnimator('x',1,true) CanTakeOut(nil,false) GetVirtualTeam()
        ChangeWorking(true) ChangeWorkingState(KitchenUtensilState.Idle) CheckWorking()
        GetAttribute(AppendAttributeType.CookingSpeed,food) CheckSameTeam(food,id) CheckInsideSameTeam(food,id)
        ChangeActive(true,false) MoveInDirection(at) StopMove() TryMix(food,id,false,false) TryExchange(food,id,false)
        CanPutTo(counter) TryPutTo(counter,id,false) OnDeath(DeathTriggerType.Normal)]]
    local container = moveable .. [[
        ContainerType Capacity= GetContainerType() GetVirtualType() GetContents() GetContent(0) GetTopContent()
        GetBottomContent() GetInsideContent() HasContent() CheckEmpty() CanPut(food,id) CanPut(nil,id) CanExchange(food,id)
        TryGenContentTo(food,id,false) PutContent(food,id,true) TakeContent(food,id) ResetContentsTransform() ClearContent()]]
    local station = container .. [[
        PbStation PbMapStation PbStationKitchen WorkingPlayers Size TransformSize= AttachPointPos= PhysicsBoxComponent
        BoundingBox StationType GetStationType() GetStationId() GetCookProgress()
        GetAttributeRatio(AppendAttributeType.CookingSpeed) HasInsideContent(ContainerType.Pot) TryBeginWork(chef,false)
        StopWork(chef) HasWorkingPlayer(chef) CheckCanWork() GetCookingSpeed(food) GetDefaultCookingSpeed(food)
        CheckMultiContainer() CalcWorkSpeed(10) ExecuteWorkValue(1) WorkDone() CanPutUtensil(pot) CanPutUtensil(nil)
        PutMoveContent(food,id) ShowTips(chef) CanSelected() AddRestrictHandler(id) RemoveRestrictHandler(id)
        HasRestrictHandler(id) CheckRestrict(id) GetMoveableForward(chef) GetGridPos(1) ResetPosition() TryPush(chef)
        OnStopPush() PutToGround() SetPhysicsActive(true) SyncPositionRotation() ContainsPoint(at) ClosestPointOnBounds(at)
        ClosestPointOnBoundsMiddle(at) AllClosestPointOnBoundsMiddle() AllClosestPointIgnoreMovingTables()
        GetDirVec(Direction.PosX)]]
    return {
        { chef, container },
        { chef, [[
            PBMapPlayer RoomPlayer StopPlayerUpdate= PotentialIds RoundWin= Failed= RebornPosition Height
            PhysicsCharacterComponent PhysicsGroup= Scale= SetScale(at) AdjustModelScale(1.5) GetInitY()
            ShowPlayerPing(id,id) ToString() SetAxisMove(at,1) SetAxisMoveInvalid(1) UpdateAxisMove() CheckCanMove()
            CheckPlayerMove() GetDegree(at) OnPlayerRotation(90) SetPlayerDegree(90) PlayerDash() PlayerStopDash()
            GetHighLightTarget() GetHighLightTarget(at,90) IsHighLightTarget(counter) CheckHighLightIsChoppingBoard()
            IsHighLightTarget(nil)
            CheckHighLightIsSink() CheckHighLightIsSpray() CheckButtonAClick() DealClick(0) DoDealClick(0) TryPutGround()
            WorkStart(board,PlayerStateType.Cut,PlayerStateData()) WorkStop() WorkEnd() StopWorkState(PlayerStateType.Cut,1)
            CheckWorkStation() CalculateChopValue() StartPush(counter) TryStopPush() EndSkill() WolfCut(true) IsSkillInCD()
            GetSkillId() GetSkillIdKey() GetSkillLength() GetSkillMaxLevel() CheckButtonBUp() ShowSkillIndicator()
            HideHandObj() ShowHandObj() PlayAnimator('x',3,2) PlayAnimator('x',4,2.7)
            Transition2State(PlayerStateType.Run,PlayerStateData()) UpdateStateData(PlayerStateType.Run,PlayerStateData())
            CheckInState(PlayerStateType.Run) CheckInState(PlayerStateType.Run,PlayerStateType.Cut)
            ExitState(PlayerStateType.Run) PlayerChangeState(PlayerStateType.Run,true)
            AbleTransitionState(PlayerStateType.Run) SetOffline() SetOnline() RemoveMonitorOffline() ResetMonitorOption()
            StopAllMonitor() AddAllRestrictType() RemoveAllRestrictType() AddRestrictStateType(PlayerStateType.Run)
            RemoveRestrictState(PlayerStateType.Run) GetContactGroundIDs() RoundReset()]] },
        { food, moveable },
        { food, [[
            FoodTrack ElementIds DBElementModel AddFoodValue(1) ResetCookingValue() CanAction(ContainerType.ChoppingBoard)
            GetTransformElementsModelWrap(ContainerType.ChoppingBoard) GetMixElementsModelWrap({10},ContainerType.Table)
            GetOnlyOneCookingAction(A) GetSourceFoodGroup() IsSourceFood() CheckGarbage() GetFoodMaterialCount()
            GetCookProgress() GetWarningProgress() GetWarningCountDown() TryGenContentTo(chef,10,id,false)
            TryGenContentTo(nil,10,id,false)
            TryFoodTransform(ContainerType.ChoppingBoard,id) TryCompleteTransform() ReplaceToGarbage()]] },
        { food.FoodTrack, [[
            InitPlayerId RobberIds CutterIds OldFoodTracks SetBindFood(food) Rebind(food,food.DBElementModel,id)
            CheckCookingDone(food) ChangeParent(counter) SetCurrPlayer(chef) SetCurrPlayer(nil) PutTo(food,counter,id)
            PlayerPickUpFood(food,chef) PlayerPickUpFood(nil,nil) AddCutter(player) GetRobCount() RecorderChopFood(food,id)
            StatisticsTakeSourceFoods() StatisticsChopFoods() StatisticsMixFoods() StatisticsTakeCookFoods()
            StatisticsPassCookFoods()]] },
        { CustomFactory, 'Get(190101,A) Put(CustomFactory.Get(190101,A))' },
        { counter, station },
        { window, 'NotAccept= AcceptWithoutScore= CustomerId= CheckFood(food,A) CheckFood(nil,A)' },
        { pot, container },
        { pot, 'BornStation DbUtensil SetBornStation(counter) CanExchange(nil,id)' },
        { plate, 'NeedWash= PlateState ChangePlateState(PlateState.Dirty)' },
        { StationFactory, [[
            GetStationBuilder() Get(StationType.Table,counter.PbMapStation,false,0)
            Get(StationFactory.GetStationBuilder(),0)]] },
        { StationFactory.GetStationBuilder(), [[
            SetStationType(10) SetTeam(1) SetPos(at) SetSize(at) SetRotation(at) SetMoveAble(true) SetElementId(1)
            SetAttachPoint(at) SetIsMoveStation(false) SetActionType(1) SetPlayerHandle(0) SetPutToTable(true)
            SetPutToBin(true) SetImmediately(1) SetDirection(1) Build()]] },

        { LatticeManager.Instance, [[
            GridUnit ShiftLen RangeLen RowIdxNum HalfRowIdxNum MaxIdx MinIdx InitMinPos InitMaxPos InitMinIdx InitMaxIdx
            SlimeGrid GetIndexByPos(1) GetPosByIndex(1) GetPosByXZ(1,2) GetIndex(1,2) IsInRange(1,2) GetGridXZ(5)
            GetGridByIndex(1,2) GetGridByIndex(5) GetGridByPos(1,2) VisitPhyComAllGrids(counter.PhysicsBoxComponent,f)
            IsStationGroup(id) GetAroundGrid(grid) GetAroundGrid(nil) GetNeighborGrid(1,2) Get4CornerGrid(1,2)
            GetDirGrid(1,2,at) IsWalkableAt(1,2) SetWalkableAt(1,2,true) GetNeighbors(grid,DiagonalMovement.Always)
            ResetFindPathInfo() GetStationAtPoint(at) GetNearestEmptyStation(counter,{ContainerType.Table})
            IsCorner(counter) IsCorner(counter,at) GetNextStation(counter,at) GetNextStation(counter,Direction.PosZ,true)
            GetDirStations(counter,Direction.PosZ,true) GetRangeGrids(at,1,1) GetNearStation(counter,at)
            IsCanInteractive(counter) IsCanInteractive(nil) GetNeighborStation(counter,true,true)
            GetNeighborStation(at,true,true) GetNeighborStation(cell,true,true) Get4CornerStation(counter,true,true)
            Get4CornerStation(nil,true,true) Get4CornerStation(at,true,true) Get4CornerStation(cell,true,true)
            GetCornerStation(counter,Direction.NegXNegZ) GetAroundStation(counter) GetAroundStation(at)
            SortAroundStation({counter,board},1) CheckNearStation(counter,board,true,true)
            CheckNearStation(nil,board,true,true) CheckNearStation(counter,board,{board},true,true)
            GetDirStation(cell,cell,at,f) GetStationsInRange(at,2,f,at,true) GetStationsInRange(at,2,{})
            Comparison(counter,board) GetAroundEmptyPos(counter) GetAroundEmptyPos(at) GetAroundEmptyPos(cell,cell)]] },
        { grid, [[
            GridX GridZ Index Stations PhyComs IsWalkAble IsMoveAble WorkAreaMask GetPos()]] },
        { area or AreaData(areaRecord), [[
            BindObjectKey Id Position= Euler= AreaType Team FixPlaneArea GenerateEventFixPoint ChildAreas
            GetWorldSpaceArea() AddChildArea(AreaData(areaRecord)) GeneratePoint()]] },
        { PhysicsSphereComponent(AbstractGuidObject.GetNextGuid()), 'Initialize(at,at,1,EnumGroup.Trap)' },

        { order, [[
            Reminded= GenerateSkill Special AssContainer= TimePercent OrderId PlateStationController Team PrimitiveSum=
            TimeOutTimes TipsDegree OrderWaitTime= Data Formula= Time= IsDestroyed= Quality= TeamArray= ElementSourceIds=
            AddTime(10) ChangeStopTimeCount(true) TimeOut() OrderStartWarning() OrderStopWarning() NotifyUiOrder()
            HasNotifyUIOrder() HasFinish() GetDataElements() GetElementsCount() GetDataElementIds() IsElementsEqual({1})
            GetElementIntermediatedId(1) GetElementIntermediatedIds() GetSourceIdByIntermediateId(1) GetElementsAction()
            GetElementsIconPath() GetFinalElements(A) GetFinalElementIds(A) UnKnowElementsCount(A)
            FinalOrderRefresh(order,chef) GetGain(chef,true,food) Remove(false)]] },
        { orders.Mode, [[
            Data FightMode PrepareOrder() StopPrepareOrder() ContinuePrepareOrder() GetGenOrderNum() RefreshTeamOrder(A)
            GenerateNextFormula(1,A) GenerateOrder(formula,A,nil,false) CalcuNextOrderTime(A) TeamGenMinOrder(A)
            GenerateOrder(nil,A,nil,false)
            GetOrders(A) GetOrder(1,A) GetFirstOrder(window) HasOrder(A,{1}) CheckFood(food,A) CheckFoodIds({1},A)
            CheckLuckCatFood(id,food,A) OnOrderTimeOut(order) FinishOrder(chef,window,order,food,true)
            FinishLuckyCatOrder(chef,id,order,food,true) RemoveOrder(order,false) DeleteOrder(order) DeleteTeamOrder(A)]] },
        { orders, [[
            FightMode Mode PrepareOrder() StopPrepareOrder() ContinuePrepareOrder() RefreshTeamOrder(A)
            GenerateOrder(formula,A,nil,false) GetOrders(A) GetOrderCustomer() GetOrdersCount(A) GetOrder(1,A) GetOrder(1)
            GenerateOrder(nil,A,nil,false) GetOrders(A,{}) GetFoodAction(1,nil)
            GetFirstOrder(window) HasOrder(A,{1}) HasOrder(id,{1}) GetLuckyCatOrders() CheckFood(food,A) CheckFood(nil,A)
            CheckFoodByStation(window,food,A) CheckLuckCatFood(id,food,A) GetFinalOrders() GetFinalOrder(id)
            isNormalOrderinished(id) PrepareNextRound() FinishSpeOrder(A) GetGoldOrderAmount(A) GetSilverOrderAmount(A)
            GetGoldFinishedOrderNumber(A) GetSilverFinishedOrderNumber(A) TeamGoldNumber(A) SlotRefreshTime()
            EnableUseSlotMachine(A) RandomOrderHandle(A,{1},1,1) UseSlotMachine(A) OnSlotMachineUpdateOrder(A,order)
            GetGoldPoolNumber() GetFoodAction(1,order) GetFoodAction(1) GetNextFoodId(1,CookingFoodAction.Cut)
            CheckFood({order},food,A) CheckFood({order},food,A,{1}) CheckSurfaceFood(food,A,{1})
            GetOrderInContainerIds(order,AIContainerType.Pot) GetOrderInContainerIdsCustomer(order,AIContainerType.Pot,{1})
            FinishLuckyCatOrder(chef,id,order,food,true) FinishOrder(chef,window,order,food,true)]] },

        { EngineBattle.Instance, [[
            StepCountClient FightMode= DataStage AutoBeginBattle= LockStepMode= ReEnterTimes= ReEnterMaxTimes=
            PredictionEnable= EnginePeriod= EngineDoneSelf EngineLoadingReady FlagNetworkDisconnect FlagHistoryRequesting
            FrameLength FrameSpeed= Paused= StopReadyCook= ObserverEndTime ReconnectRebuild PredictionStepCount
            RepairMissingFrame() OBCanSpeedUp() CheckNeedServer() CheckCanInput() CheckPredictionEnable()
            GetHistoryFrameCount() CheckLoadingReady() SetEngineLoadingReady(true) SetEnginePeriod(EnginePeriod.Running)
            SwitchEnginePeriod(EnginePeriod.End,EnginePeriod.End) AddTimer(100,f) Rebuild() TryUpdateMultiFrame(1,1)
            TryUpdateToRealFrame(1) UpdateBattle(33) ResetBattle() RunningBattle() RealRunningBattle() BeginBattle()
            EndBattle() ForceEndBattle() ClearBattle()]] },
        { LockStepActionManager.Instance, 'StepCountAxes= StepCountServer= StepCountHiatus= StepCountBeginHiatus=' },
        { InputManager.Instance, [[
            SendMove(Vector3()) OnButtonADown() OnButtonBDown() SendBattleTips(1) SendBattlePing(id,id,1) OnGmTool(0)]] },
        { objects, [[
            SelfPlayer DeathTrigger= DeathHeight= GetMoveable(id) GetContainer(id) GetAllMoveables() GetAllStation()
            GetAllFood() GetAllContainers(ContainerType.Table) GetContainers(ContainerType.Table,A)
            GetAllTeamContainers(A,ContainerType.Table) GetContentContainers(ContainerType.Table,A,true)
            GetFoodContainers(ContainerType.Table,A,10) GetStationByID(ContainerType.Table,'1') GetStationByKey('k')
            GetMoveableByKey('k') GetNpcByNpcId(1) GetAllTeamStationList(A) GetAllTeamStation(A,{}) GetAllGround()
            GetPlayerByIndex(0) GetPlayerByPlayerId(player) GetTeamPlayers(A) GetPlayerSeatIndex() GetSelfPlayer()
            SetSelfPlayer(player)
            CheckSelfCanMove() CheckSelfSameTeam(A) StopAllMonitor() StopPlayerUpdate(true) RefreshHugeFood() FinishOrder(A)]] },
        { EvolutionManager, [[
            FrameStatus CurrLogTrackIds CurrLogTrackArgs CurrLogTrackFrame RecordMatchInfo= RecordFrame= CurFrame=
            GetFrameData= AddMatchInfo(match) RecordFrameData(page) LogTrack(500) LogTrack(500,1,2,3,4,5,6,7,8,9,10)
            LogLuaTrack('x') IgnoreTrack() GetCurrentFrameHash() GetAllEvolutionStatus() CheckEvolution() AddFrames({'x'})
            RecordObserverBin() Check()]] },
        { RandomManager.Instance, 'Range(0,9,A) RandomProbability(FP.Half,A) RangeDistinct(2,0,9,A)' },
        { RandomEventManager.Instance, 'AllArea SetEventIntervalFactor(1) ReGenerateEventPoint()' },
        { LogicStageManager.Instance, [[
            FireType= RaceMode BattleMode ChangeCountDown(true) GetOverObservers()
            GetObserverValue(OverConditionType.Timeout)
            AddOverObserver(OverConditionType.Score,5,1,OverConditionWinType.Quit,{1},{},A) EndTime() RaceOver()]] },
        { LogicStageManager.Instance.RaceMode, [[
            StartCount= Seconds= ElapsedTime InSuperMode CheckDone() LeftSecondsAudio() GetIncreaseTime(1) GetReduceTime(1)
            GetOrderOutReduceTime(1) GetStarCount() StartBattle() SendGameResult() SetStoryDone() SetDone() SettleMsg]] },
        { observer, 'Id Limit OutcomeType Team CurStartParam ObserverValue ObserverType' },
        { teams, [[
            SelfTeam= TeamDataDict GetTeamController(A) AddScore(A,5,player) ReduceScore(A,5) GetScore(A) SetWinnerTeam(A)
            GetWinnerTeam() CheckTeamWinner(A) GetLiveRaceNotLoseTeam()]] },
        { teams:GetTeamController(A), [[
            Data Lose= RoundWin= Score Team Rank= ScoreLeft10s ScoreInLast60s AddScore(5,player) ReduceScore(5)]] },
        { TeamExtension, 'GetString(A)' },

        { chef.Data, [[
            BindController Team PropGroup GetPropertyValue(CPropType.PlayerMoveSpeed)
            GetDefaultPropertyValue(CPropType.PlayerMoveSpeed) AddPropOpValue(CPropType.PlayerMoveSpeed,PropOPType.P,1)
            AddPropOpValue(operation) SubPropOpValue(CPropType.PlayerMoveSpeed,PropOPType.P,1) SubPropOpValue(operation)
            GetOPValue(CPropType.PlayerMoveSpeed,PropOPType.P) SetPropOpValue(CPropType.PlayerMoveSpeed,PropOPType.P,1) ToString() DeleteState(1) DeleteState('x')
            DeleteAllState(EffectType.CutFaster) RemoveAllState() HasStateType(1) FindStateInst('x') FindStateInst(1)
            HasStateInst('x') FindAllStateInst('x') ExistState(1) AddRestrictType(PlayerStateType.Run)
            RemoveRestrictType(PlayerStateType.Run) RemoveAllRestrictType() CheckRestrictState(PlayerStateType.Run)
            ContainerRestrictLabel(PlayerStateType.Run) ContainImmunityLabel(1) AddImmunityLabel(1) RemoveImmunityLabel(1)
            AddPlayerDataState(1) RemovePlayerDataState(1) GetPlayerDataStates() CheckPlayerDataStates(1)
            CheckPlayerBuffState(EffectType.CutFaster)]] },
        { chef.Data.DefaultPropertyGroup, [[
            GetPropertyValue(CPropType.PlayerMoveSpeed) GetPropertyDefaultValue(CPropType.PlayerMoveSpeed)]] },
        { food.Data, 'CombineFoodData(food.Data)' },
        { PropertyManager.Instance, [[
            AddProperty(operation) SubProperty(operation) AddProperty(operation,A) SubProperty(operation,A)
            GetAllPropertyDataByType(PropGroup.PlayerProp) GetTeamAllPropertyDataByType(PropGroup.PlayerProp,A)
            GetAllPropertyContainerStateId(PropGroup.PlayerProp,'x')]] },
        { PropUtils, [[
            StringToPropOpValue('') GenerateComPropOpValue(CPropType.PlayerMoveSpeed,'P',1) FloatStrToFixStr('1.5')]] },

        { GameInfoRecorder.Instance, [[
            _pourCount RecordRobToServe(food,chef) UseCookingUtensil(pot,id,food) UseCookingUtensil(pot,id,nil)
            UseAutomaticStation(counter,id,food) RecordGetFoodFromFoodBox(id,10) RecorderWashPlate(id)
            UseAutomaticStation(nil,id,nil) PlayerPickUpContent(nil,nil)
            FinishChopFood(10,1,{player},{chef}) FinishChopFood(food,player) FinishChopFood(player)
            RecordWinCustomer(player,A,1,1,1,1) RecordLiveRaceLose({A},1) RecordPlayerGetGoldenCoin(player,1)
            RecordWinScoreTime(player,1,1) RecordComeFromBehindTime(1,2,3,2,true) PlayerPickUpContent(chef,food)
            TakeSourceFood(player) ChopFood(food,player) MixFood(player) TakeCookFood(player) RecordOrderNeedPlate(chef)
            RecordOrderNeedPlate(nil) RecordErrorOrder(chef) RecordOrderOverTime(order)
            RecordPlayerFinishOrder(chef,order,1,1,food) RecordPlayerFinishOrder(chef,order,1,1,nil)
            GetServeOrderTimes(player) RecordPlayerFinishOrderLast1M(player,1) RecorderLuckyCat(player)
            RecorderPlayerDeath(player,DeathTriggerType.Normal) RecordSendSignalCommandQuickChat(player)
            RecordAITrusteeship(player,1) RecordNoOperationTime(player,1) RecorderOffline(player,1) RecorderHangUp(player,1)
            RecordUseSkill(player,1) RecordUseSkillHitTarget(player,1) RecordPlayerStepOnBananaPeel(id)
            RecordPlayerStepOnHoney(id) RecordPlayerSkillChopChargeValue(id,1) RecordPlayerSkillSendChargeValue(id,1)
            PourGarbage(id,food) RecordPutDityPlateToAutoSinkCount(id,plate) RecordTakePlateFromAutoSinkCount(id,food)
            RecordOperateStationFailed(id,counter) RecorderOverCook(1) RecordTeamAddScore(player,A,5,teams.TeamDataDict)
            RecordRobBehaviour(1) OBShowTip(member,1,1) SetTestPA(1) CheckAIAction() SendBattleRecordToRUM()
            GetBattleBehaviorScorePA(player) GetBattleBehaviorScorePAC(player,1) GetSendMsg(true) GetStageStatisticsData()
            GetTeamStatisticsData() GetStatisticsData(member) GetWonderfulPoints()]] },
        { GameInfoRecorder.Instance, [[
            GetTakeSourceFoodCount(player) GetEffTakeSourceFoodCount(player) GetChopFoodCount(player)
            GetEffChopFoodCount(player) GetMixFoodCount(player) GetEffMixFoodCount(player) GetTakeCookFoodCount(player)
            GetEffTakeCookFoodCount(player) GetEffPassFoodCount(player) GetErrorOrderCount(player)
            GetOrderNeedPlateCount(player) GetStepOnBananaPeelCount(player) GetStepOnHoneyCount(player)
            GetSkillChopChargeValue(player) GetSkillSendChargeValue(player) GetSendSignalCommandQuickChatCount(player)
            GetNoOperationTime(player) GetAITrusteeshipTime(player) GetFinishedOrderCount(player)
            GetFinishOrderTimes(player) GetServeOrderTips(player) GetPourTotal(player) GetPourWaste(player)
            GetPourNotWasteCount(player) GetUseSkillInfo(player) GetUseSkillCount(player)
            GetUseSkillCountInLast75Seconds(player) GetPlayerSkillHit(player) GetDeathCountTotal(player)
            GetDeathCountByDeathType(player,DeathTriggerType.Normal) GetPlayerOffLine(player) GetPlayerHangUp(player)
            GetPlayerMaxHangUp(player) GetWashPlate10S(player) GetFinishChop10S(player) GetServeOrder10S(player)
            GetTakeCleanPlateCount(id) GetPutDirtyPlateCount(id) GetPutToStationFailedCount(id,ContainerType.Table)
            GetTakeFromStationFailedCount(id,ContainerType.Table) GetTeamRobBehaviourCount(A) GetTeamOverCookCount(A)
            GetTeamOrderOverTimeCount(A) GetTeamScoreCatchUpCount(A) WinInLast10s(A) GetAllSkillHit() GetMaxIn10S({1})]] },
    }
end

local function views()
    local all = MonoMoveableManager.Instance
    chefView, tableView = all:GetSelfPlayer(), all:GetMonoMoveable(counter:GetGuid())
    foodView = all:GetMonoMoveable(food:GetGuid())
    thing = SceneObject.Create('thing')
    thing:AddComponent('MeshRenderer')
    local moveable = [[
        transform= sceneObject= Rebinded= AttachPoint= Lighting= Working= MonoRoot= LogicSelf= Team= Position Rotation Scale
        MonoParent ActiveSelf GetBindGUID() GetBindTeam() Instantiate(thing,thing.transform) DispatchEvent(1)
        SetBind(self:GetBindGUID(),A) ClearPredictionData() OnPredictionAxisBegin() OnPredictionAxisRevise()
        OnPredictionAxisEnd() SetPredictionEnable(true) SetPosition(at) AppendPosition(Vector3()) SetRotation(FP(90))
        SetRotation(self.transform.rotation) SetForcePosition(at) SetForceRotation(FP(90)) SetLocalPosition(Vector3())
        GetBindPoint('AttachPoint') RefreshBindPoint() SetMonoParent(nil,nil) SetParent(thing.transform,true)
        SetScale(Vector3(1,1,1)) SetLocalRotation(self.transform.rotation) Update() ChangeState(KitchenUtensilState.Idle)
        OnActiveChanged(true) ChangeWorking(false) ChangeAnimation('x') ChangeLoopAudio(KitchenUtensilState.Idle,0)
        StopAllLoopAudio() ClearIcon() OnDrop(1) OnShowDialogTips('x') OnShowDialogImageTips('x',0)
        SetHighLight(true,false,nil) ClearProgress() ResetProgress(FP.Half,false) ResetOwnerProgress(id,FP.Half,false)
        ResendOwnerProgress(id) RemoveOwnerProgress(id) DestroyDelay(SceneObject.Create('x'),FP(100)) ShowPingEffect(A)
        ShowMoveWarning(0,100)]]
    local container = moveable .. [[
        Capacity GetVirtualType() ResetContentsTransform() PutContent(foodView,id,true) TakeContent(foodView,id)
        PutContent2(foodView,true) TakeContent2(foodView) SpecialTakeOut(id,10) GetTopContent()]]
    local ending = ' MonoReset(0) MonoRebind(thing) MonoClear() MonoRelease()'
    return {
        { tableView, container .. ending },
        { foodView, moveable .. ending },
        { chefView, container },
        { chefView, [[
            FishingRod FishingRodNode IsDead= Knife= LiveRaceSelfGameOver= MeshRenderers MonoStateType= ObserverTargetGuid=
            PendantObjectDict PendantResIdDict PlayerId WaitForRebornTrans AdjustCurrentSpeed(FP(1)) GetSelectedStation()
            HideHandContent() ShowHandContent() OnCameraHandle(thing.transform) OnChangeState(PlayerStateType.Run,true)
            ExitState(1) UpdateState() PlayAnimator('x',1,true) PlayAnimator('x',3,2) PlayAnimator('x',4,2.7)
            PlayAnimatorLayer(1,1) ReplaceCutAudio(0) ReplaceCutCritEffect(0) ReplaceCutEffect(0,'AttachPoint')
            ReplaceModel(0) ResumeModel() ResetAttachPointPosition(0,1,0) SetMaterial(LuaUtils.LoadMaterial(50000001))
            WolfCut(true) OnDeathHandle(DeathTriggerType.Normal,100,100,at) OnRebornHandle(at) Reset(member)]] .. ending },
        { MonoNpc, 'ChangeNpcState PlayAnimator MonoRebind MonoClear Update' },
        { all, [[
            LookGuid= SelfGuid= SelfTeam= LookTeam= GetMonoMoveable(id) GetLookPlayer() GetSelfPlayer() CheckSelfPlayer(id)
            CheckLookPlayer(id) CheckSelfSameTeam(A) CheckLookSameTeam(A) CheckLookSameTeam(id) SetSelfPlayer(id)
            SetLookPlayer(id) ChangeLookPlayer(id) CheckGodView() ChangeGodView(true) SetGodView(false)
            OnNewLuckyCatOrder(order,id) OnLuckyCatAnimator(id,1,true) ResetPlayerAttachPointPosition(id,0,1,0)
            RemoveMoveable(counter:GetGuid()) Update() Clear() Initialize()]] },
        { BaseMonoManager.Instance, 'SceneRoot StopWorld() Resume() Clear() Init()' },
        { MonoStageManager.Instance, [[
            RunReadyCook() OnRunningBattle(FP(0)) OnEndBattle() OnForceClearBattle() Clear() Initialize()]] },
        { MonoSoundManager.Instance, [[
            PlaySound(0,false) PlaySound(0,PB_SoundVisibility.ALL,0,false) StopSound(nil) StopSound() Clear() Initialize()]] },
        { CameraControl, 'CamSpeed= BufferMinCamSpeed= MaxCamSpeed= Aspect MaxEdge' },
        { CameraControl.Instance, [[
            StartPosition= StartRotation= CameraPinch= CameraMinHeight= CameraComponent= Height= CameraEulerAngleX=
            MoveDurationTime= TargetTransform= EnableDrag= LastMode= CameraConfig= Mode= TargetMono
            InitCamera(thing.transform) InitCameraSettingConfig() InitCameraByTeam(A) GetPos() SetPos(Vector3())
            SetHeight(9) LookAtFocus() LateUpdate() SelfUpdate() CalcuPosAndSpeed() CheckCameraEdge() InitCameraSceneEdge()
            CalcuCameraSceneEdge() CalcuCameraPosEdge() InitCameraDragEdge() ObserverResetCameraEdge(A) ClearEdgeBuffer()
            ResetEdgeBuffer() StartDrag() Drag(Vector2(1,1)) Drag(1,1) EndDrag() AttachLerp(thing.transform)
            AttachNoLerp(chefView) SetCameraHeight(1) CalcuCameraSpaceVector(Vector3()) InvertCameraSpaceVector(Vector3())
            Stop() Clear()]] },
        { component 'PlayerBindPoint', "BindPointSetting= InitDict() RefreshBindPoint() GetPoint('x')" },
        { component 'StationBindPoint', '_bindPoints=' },
        { component 'UtensilBindPoint', '_bindPoints=' },
        { component 'AFXUIBehaviour', [[
            idleName= PlayAnimation('x',false) PlayAnimation('x',true,false) PlayOnlyAnimation('x',false)
            ChangeMaterial('x',true,'x',1) RevertMaterial(1) GetBindAnimLength('x') AnimationStop('x') Clear()]] },
        { ChangeMaterialInfo(0.5, {}, 2), 'Priority Time Materials' },
        { component 'StoneEventUtil', 'EnableStoneGroup(1)' },

        { TutorialManager, 'SkipDialog= StationCheckMgr SaveStep(1)' },
        { TutorialManager.Instance, 'Gate ShowPlayerArrow= StartTutorial() Clear()' },
        { TutorialHelper, [[
            _showBubble GetPlayer(1) GetPlayer('1') GetMonoPlayer('1') GetCustomerNpc() GetBindPoint(thing,'x')
            ParseFPVector2_10({'5','5'},0) ParseVector3_10({'1','2','3'},0) ParseVec2({'1','2'},0) Vector2To3(v2)
            GetStation(FP(1),FP(1)) GetStation(v2) GetStation({'5','5'},0) GetMonoMoveable({'5','5'},0)
            SubArray({'1','2','3'},1,-1) ShowBubble(1,1,thing.transform,'x',true,Vector2()) HideBubble() SkipDialog()
            EnableStation(counter) DisableStation(counter) DisableStation(id) DisableStations() EnableStations()
            EnableStation(nil) DisableStation(nil) GenerateOrder(A,nil,false)
            RefreshTeamOrder(A) GenerateOrder(A,formula,false) GenerateOrder(A,formula.id_key,true)
            ReceiveMessage(1,{1,'x'})]] },
    }
end

local function client()
    node, other, rect = thing.transform, SceneObject.Create('other').transform, component 'RectTransform'
    image, label, rich, input = component 'Image', component 'Label', component 'RichLabel', component 'InputField'
    button, scroll, group = component 'Button', component 'ScrollRect', component 'CanvasGroup'
    animator, renderer, camera = component 'Animator', component 'MeshRenderer', Camera.main
    body, source = counter.PhysicsBoxComponent, component 'AudioSource'
    role = '{"PlayerId":"1", "PlayerName":"x", "ServerId":"1", "Level":"1", "VipLevel":"1", "CreateTime":"1"}'
    invitation = '{"Title": "x", "Message": "x", "Data": "x", "FilterType": "0"}'
    list, tween = component 'CircleLayoutGroup', TweenUtil.GetSequence()
    packet = pb.encode('ProtoPkg.Msg', { head = { cmd = 5009 } })
    cells = component('RestaurantManager'):GenerateAStarUtil(3, 3)
    first, last = cells:GetNode(0, 0), cells:GetNode(2, 2)
    return {
        { _G, [[
            LuaComponent LuaEventHandler LuaPointerEventHandler LuaEventScrollRect BaseUI AudioVolumeType AudioSourceType
            LuaEventListener EventToView EventToLogic EventViewToView LockStepMode FightMode StationType EffectType
            PB_BattleInfo PB_HeroProp PB_HeroSkinProp]] },
        { TimeStrType, 'HHMMSS Day Day_L' },

        { LuaUtils, [[
            CreateObj('x') CreateObj('x',node) CreateObj('x',node,'UI') CreateObj('x',node,'UI',true) CreateObj(1)
            CreateObj(1,node) CreateObj(1,node,'UI',true) ClearChild(other) ClearPoolChild(other) HideChild(other)
            SetActive(thing,true) SetActive(node,true) SetCompEnable(image,true) AddComponent(node,'Image')
            GetComponentInChildren(node,'','Image') RemoveComponent(node,'Image') SetParent(node,other,true)
            SetParentAndTransform(node,other) SetLayerRecursively(thing,'UI') SetLayerRecursively(node,5) PreloadResource(1)
            GetResPathById(1) Move(node,true) Move(rect,false) SetPosition(node,1,2,3) SetLocalPosition(node,1,2,3)
            SetLocalPosition(node,Vector3()) SetRotation(thing,1,2,3) SetRotation(thing,thing) SetLocalRotation(node,1,2,3)
            SetRectRotation(rect,90) SetLocalScale(node,1,1,1) SetTargetTransform(node,other)
            SetAnchoredPosition(rect,Vector2()) SetAnchoredPosition(rect,1,2,0) SetAnchoredPosition(image,Vector2())
            SetAnchoredPositionX(image,1) SetAnchoredPivot(rect,2) SetAnchorPosInNomalCanvas(rect,node) SetRectSize(rect,1)
            SetRectSize(rect,1,2) LayoutRebuild(rect) SetContentSizeFilterSize(rect) SetCanvasGroupAlpha(rect,0.5)
            CenterOnItem(scroll,rect,rect,1) DestroyObj(SceneObject.Create('x'))]] },
        { LuaUtils, [[
            SetText(label,'x',false) Set3dText(component('WorldLabel'),'x',false) ReplaceText(rich,'','x',false)
            AppendText(rich,'','x') SetTextSize(label,20) GetStringForKey('x') GetStringFormatByTable('{0}',{'x'})
            CheckStringLength('x') GetStringPlaceholder('x') GetChatLineBreakString('x',5) LimitInputField(input,5)
            LimitRichInputField(input,5) SetServerListDropdownOptions(component('Dropdown')) SetSpriteAtlasInfo(image,1)
            SetSpriteResource(image,'x') GetSprites(1) SetSpriteInfo_Gray(image,1) GetSpriteTexture(1) GetSprite(1)
            SetImageBytes(image,'') SetImageFromUrl(image,'') SetImageGray(image,true) SetImageGray(button,false)
            SetButtonInteractable(button,true) SetColor(image,'FF0000') HexToColor('FF0000') ChangeShader(renderer,1)
            ChangeMaterial(renderer,1) LoadMaterial(50000001) UnloadMaterial(LuaUtils.LoadMaterial(50000001))
            SetMeshRenderQueue(renderer,1,true) SetRenderMatColor(renderer,1,1,1,1,'_Color',true)
            SetParticleOrder(thing,thing,true) SetDisplay(node,1)]] },
        { LuaUtils, [[
            Raycast(camera,Vector3()) RaycastReturnPoint(camera,Vector3())
            PlaneRaycast(Plane(Vector3(0,1,0),Vector3()),Vector3()) IsScenePointer() IsMobilePointer(0) CheckClickScene()
            SetDragThreshold(9) ResetDragThreshold() GetDpi() OpenCmdLoading(1) CloseCmdLoading() Clear() IsGameStateLogin()
            IsGameStateMain() IsGameStatePlay() IsGameStateRestaurant() IsGameStateLoading() GetFirstGameMain()
            GetAnimatorClipLength(animator,'x') SetAnimatorCallBack(animator,'x',f) SetAnimatorLayerWeight(animator,0,1)
            SetPlayerAudio(node,true) PlayVideo(node,1,f) AddFrameAction(f) StartFrameActions() IsTimeToOpenActivity(10,12)
            GetTimeDifference('2026-01-01','d') GetActivityStatusByBitMap(39,3) SetMainCameraActive(true)
            CopyToClipboard('x') SharePhoto(1,1,f) AddLocalNotification('x','x',5) GetSystemLanguage() GetKpiAttrsCountry()
            GetPhysicsComponent(id) RunDropImitate(body,true) IsContactGround(body) EndDropImitate(body)
            RemovePhysicsComponent(body) FixToFloat(FP.Half) FPVectorToEngine(at) GetTeamIndex(A) EnumToInt(A) LeaveRoom()]] },
        { component 'LuaRaycast', 'OnRaycastHit= CheckRaycast(Vector3())' },
        { component 'LuaBindingComponent', "AddComponet(image,'x') GetBindingsComponents() Init()" },
        { component 'ItemBrokenLineLoading', 'DoOpen() DoClose() DoShow(true)' },
        { UIManager.Instance, [[
            IsInit= AddNormal(node) AddBG(node) AddPopUp(node) AddInvite(node) AddTips(node) AddLoading(node)
            AddCanvas(node,3) Clear()]] },
        { component 'UIFollowing3D', '_focus= SetFocus(thing,camera,Vector2()) SetFocus(node,camera,Vector2())' },
        { component 'UIFollowingMenu', [[
            scaleMin= scaleMax= fovMin= fovMax= SetFocus(thing,camera) SetFocus(thing,camera,Vector2())]] },
        { list, [[
            RadiusX= RadiusY= MinScale= MaxScale= OriginalRotation= AddItem(node) InsertItem(0,node) BatchAddItem({node})
            mItemTransformList= mAssistmItemTransformList= mRotateAngle= mDeltaAngle= GetItemCount() GetAngleOffset()
            AddToRotateAngle(5) SetPositionByDistance(5) IndexToAngle(0) AngleToIndex(5) ItemToIndex(node) CurrentIndex()
            RemoveItem(node) ClearItem()]] },
        { component 'CircleScrollRect', [[
            circleListGroup= OnChildSelect= currentIndex= attachSpeed= dragSpeed= autoMoveSpeed= AutoMove= mIsDragging=
            _snapRoutine SetSelectIndex(0)]] },
        { component 'Dialog', "Init('x') IsReadOver= OnDespawned()" },
        { component 'Curve', 'AnimationCurve= OrderLerp(Vector2())' },
        { component 'NewFunctionUnlock', 'BeforeMoveTime= MoveTime= AfterMoveTime= Set(button,f)' },
        { component 'NoDrawingRayCast', 'CastRay=' },
        { component 'PanelStatus', 'OnSettingCLick() OnStatusClick() OnControlClick()' },
        { WorldTypeHelper, "Init('x') GetWord(1) RawLength=" },

        { ResManager, "GetABPath('x') GetResourcePath(1) LoadAtlasSprite(1) Instantiate(thing,node,true) UnloadUnusedAssets()" },
        { ResManager.Instance, 'InstantiateForPathId(1)' },
        { InstancePoolManager.Instance, [[
            Get('x',node) Get(1,node) GetAsync(1,node,f) PreLoad(1,1) StartPreLoad() Put(SceneObject.Create('x'))
            ReleaseAllUnused() Clear()]] },
        { TweenUtil, [[
            GetSequence() AddForeverCache(tween) RemoveForeverCache(tween) CompleteCallBack(tween,true)
            TweenPause(tween,true) AppendTweener(tween,TweenUtil.GetSequence()) SetDelay(tween,1)
            SetLoop(tween,2,LoopType.Restart) SetStepCompleteCallBack(tween,f) InsertCallBack(tween,f) SetTimeScale(tween,2)
            DelayCallBack('x',1,f,false) LoopCallBack('x',1,f,false) AnimationCallBack(component('Animation'),f,false)
            ObjMoveToTarget(node,1,1,Vector3(),Vector3(),f,false) PosMoveToTarget(node,1,Vector3(),f,false)
            PosMoveToTarget(node,1,1,2,3,f) RotMoveToTarget(node,1,Vector3(),f,false) rotateY(node,Vector3(),1,f,false)
            LocalPosToTarget(node,1,Vector3(),f,false) ScaleToTarget(node,1,Vector3(),f,false)
            AnchorPosToTarget(rect,Vector2(),1,f) DoScale(node,Vector3(),1,f,0,Ease.Linear)
            DoScale(node,1,1,1,1,f,0,Ease.Linear) DoMove(node,1,2,3,1,f,0,Ease.Linear) DOLocalRotate(node,1,1,2,3,f)
            DOLookAt(node,1,Vector3(1,1,1),f) DoAnchorPos(rect,Vector2(),1,f) DoAnchorPos(rect,1,2,1,f)
            DoAnchorPosY(rect,1,1,f) DoFade(image,1,1) DoCanvasAlpha('x',group,1,1,f) DoFloat(0,1,1,f) DoInt(0,1,1,f,f)
            DoMovePath(node,1,1,{Vector3(),Vector3(1,1,1)},f) ClearCallBack(tween) KillAll(false) Clear()]] },
        { AudioManager.Instance, [[
            PlaySound(0,false,0) PlaySound(nil,AudioSourceType.Effect,false,0) StopSound(source,0) PauseSound(source,0)
            ResumeSound(source,0) SetAudioMaxNumber(9) GetBgmSource() SetAudioMixerGroup(source,AudioSourceType.Effect)
            SetSoundEnable(AudioVolumeType.VolumeMusic,true) SetVolume(AudioVolumeType.VolumeMusic,1) StopAll() Clear()]] },
        { MusicManager.Instance, 'Play(0) Play(nil) Play(source,nil,true,2) Pause() Resume() Stop(true) StopAll() Clear()' },
        { VoiceManager.Instance, [[
            EnableLocalAudio= EnableRemoteAudio= PrepareChannel('x',1) JoinChannel(true,true) SetVoiceVolume(1)
            IsSelfSpeaking() IsOtherSpeaking() ReLogin() LeaveChannel() ClearChannel()]] },
        { PlayerprefsManager, [[
            SetInt('x',1) GetInt('x',7) SetFloat('y',1) GetFloat('y',7) SetString('z','a') GetString('z','b')
            SetBool('b',true) GetBool('b',false) HasKey('x') WrapRoleId('x') Delete('x') Save()]] },
        { UtilsTime, 'HaveGameServerTime SetGameServerTime(1000) GetGameServerTime() ToLocalDateTime() GetTime("2026-01-01")' },
        { TimeTools, 'Time2TimeStr(59,TimeStrType.HHMMSS)' },
        { PermissionManager, "HasUserAuthorizedPermission('x') RequestUserPermission('x')" },
        { HttpHelper, "GetString('http://127.0.0.1:9',f) GetBytes('http://127.0.0.1:9',f)" },
        { NoticeDownload, "DownloadString('x',false,f) DownloadBytes('x',false,f) Clear()" },
        { GFUtils, "SetActive(thing,true) IsPointerOverUI() isFileExist('x') HttpPost('http://127.0.0.1:9','',f)" },
        { HashHelper, "HashData('x') MD5Data('x') MD5File('x') MD5String('x')" },
        { GraphicSettings, 'GetLightShadows() RefreshGraphicsQuality(GraphicLevel.Low)' },
        { EventManager, [[
            LuaEventListener= WaitRemoveLuaListener= AddEventListener(1,{},f) RemoveListener(1,{},f) AddEventListener(1,f)
            RemoveEventListener(1,f) AddPropListener(id,f) RemovePropListener(id,f) DispatchEvent(1) DispatchLuaEvent(1)
            DispatchPropEvent(id,1) RemoveListenerOnFrameEnd() DumpAllListener()]] },

        { Config, "Get('x') HasObb()" },
        { ConfigServer, "Get('x') GetBool('x') GetInt('x') GetLong('x') Init(f) ReInit(f)" },
        { ChannelManager.Instance, 'channelId= Init() GetPB()' },
        { VersionManager, [[
            GetApkVersion() GetResVersion() GetApkResVersion() GetFullVersion() GetFightCheckNum() GetSvnVersion()]] },
        { PlayerInfoManager.Instance, 'SelfPlayerInfo= CountryIsoCode= ClientIp= Isp= Asn= City=' },
        { PlayerInfoManager.Instance.SelfPlayerInfo, [[
            Id= NickName= Rank= Level= HeroIdInUse= BPEnableAdvanced= BPLevel= Noble= Gender= ServerRegion= ServerProvider=
            HeroSkinIdInUse HeroSkinInUseIsAdvance HeroSkinInUsePendantIds]] },
        { ChatLocalDataManager, [[
            SavePrivateChatLocalDataAsync(1,2,'x') ReadChatLocalDataAsync(1,f) RemovePrivateChatLocalData(1,2)
            ClearAllPrivateChatLocalData()]] },
        { SettingManager, [[
            GetDeviceGraphicLevel() GetDeviceQualityString() GetGraphicsQualityString() SetGraphicsQuality(GraphicLevel.Low)
            ChangeFrameRate(30) ChangeLanguage(LanguageType.English)]] },
        { LocalizationManager.Instance, [[
            CurLanguageName GetString('x',true) SysLanguageMapping(1) GetLanguageName(LanguageType.English)
            ChangeLanguage(LanguageType.English) Init()]] },
        { DataSaveManager, [[
            CachePlayerDataControlPos(0,{Vector2()}) GetVector2s(0) ResetPlayerDataControlPos(0)]] },
        { ResourceLoader.Instance, [[
            AddPreLoadResources(1) AddPreLoadSprites(1) AddPreInstanceResources(1,1)
            CoPreLoadResourceAsync(GameStateManager.Instance:GetCurState(),1001,f,f) Clear()]] },
        { RTManager.Instance, [[
            CreatRt(thing,1,90,component('RawImage'),64,64) ResetRt(0,thing,1,90) SetEffRt(0,thing,1,90) ReleaseRt(0)
            Clear()]] },
        { component 'RankInputHelper', [[
            RankPlayerId= isSelf= startThreshold= sensitive= OnRayCastHit= RewardId=1 Mode=thing]] },

        { GameRoom.Instance, [[
            MissionId= IsRequired= IsTutorial= PVEStageId= PVEDifficulty= HasPVEStory= StageId= RoomId= HasRandomEvent=
            CustomerID= ServerID= BattleHandle= Seed= FramesPerSecond= CurMatchType= SpecFightMode= SelfPlayer=
            ObserverPlayerId= BattleUUID= StartTime= ServerRegion= ServerProvider= LocalStageId= IsSceneList=
            SetMatchInfo(match) GetSelfPlayer() GetPlayer() GetPlayer(player) GetPlayerByTeam(A) GetTeamMate(member)
            SetSelfPlayer(member) GetNewRoomPlayer(1,0,1) GetLicensePlayer(10001,100011) SetTeamMateData() ClearRoom()
            InitStandAloneRoom(1001,true) InitLicenseRobot()
            InitBatchTest(DataManager.Instance:Get('PB_BattleInfo',1001),{})]] },
        { member, [[
            playerId= playerName= playerGender= RobotNameKey= teamId= Team= level= rankGradeId= isFriendWithSelf= props=
            pendant_ids= HeroData= PbSkill= HeroDisplay= IsAdvance= IsRobot= IqLevel= DeputyPropertiesInfos= PotentialIds=
            BattlePassLevel= PlayerNobleIcon= PlayerHighLightType= SetRoomPlayerData(true,0,10001,100011) AdjustProp()]] },
        { SendMsg, [[
            SendSyncLockMove(AxesDirection()) SendOperation(id) SendSkill(1) SendAction(1,1) SendPingMsg(id,id,1)
            ProcBattleReq_StatusHash(EvolutionManager.FrameStatus) ReportHistoryReq(1,1) ReportLoadingReq(1)
            ReportBattleReq(1,1,1) SendVoiceCtrlReq(1,1) SendMissionEnd(true,false) GetObserverBattleDataReq(1,1,1,true)
            GetBattleCheckStatReq('x') ReportBattleCheckStatReq('x','x',1,'x') GM('x')
            MonitFightLatencyReq('x','x',1,1,1,1,1,1,'x','x') SendResult(packet)]] },
        { NetManager.Instance, [[
            AddIPAddr(1,'127.0.0.1',9) SetFastUDPIPAddr(1,'127.0.0.1',9) ClearIPAddr(1) SetAsyncCallback(1,f)
            AsyncMultiIPConnect(1,f) GetSequenceGame(1) SendLua(1,'x',1,1) Send(1,packet,true) OnReceive(1,'x',1,1)
            IsConnected(1) GetPing(1) GetInternetPing(1) GetFastPing(1) IsEnableFastMode(1) IsFastModeInUse(1)
            GetKcpJitter(1) Traceroute(1,'127.0.0.1',1,f) Ping(1,'127.0.0.1',1,f) SetNetworkBIAppID(1,'x')
            SetNetworkBIGameUid(1,'x') SetNetworkBIBattleUid(1,'x') SetNetworkBINetwork(1,'x')
            SetNetworkBISamplingDuration(1,1) UploadTraceroute(1,'127.0.0.1') FinishNetworkBI(1)
            StartRecordNetworkTraffic(1) GetUploadBytes(1) GetDownloadBytes(1) GetUploadPacketCount(1)
            GetDownloadPacketCount(1) GetConnClientVersion(1) GetClientIP(1) GetServerRegion(1) GetServerProvider(1)
            Close(1) Init()]] },
        { GameStateManager.Instance:GetCurState(), 'SceneName= SceneDataPath= Name' },
        { GameStateManager.Instance, [[
            GetLastState() GetCurState() GetNextState() FromGamePlay2GameMain() FromGameMain2GamePlay() IsGo2GamePlay()
            ChangeState2GamePlay(LockStepMode.Local) ChangeState2GameRestaurant() ChangeState2GameMain() ChangeNextState()]] },
        { GameLogin, 'Logout() Relogin() Login(0,f)' },
        { LoadingScene.Instance, 'LoadValue= IsLoading TaskReadDbTables() StartLoad()' },
        { Main.Instance, 'CloseSplash()' },

        { XQManager, [[
            ErrorLogTrace= EnterGame(role) Login(1,f) ResetAccount(f) SwitchAccount(1,true,f) BindAccount(1,true,f)
            UpdateBindAccount(1) IsBound(1) IsConnected(1) Disconnect(1) IsInstalled(1) TraceEvent(XQEventType.QDA,'x',{})
            TraceRTBIEvent('x',true,{},f) BattleTraceEvent('x',{}) TraceCompleteTutorial() SetUserProperties({a='b'})
            SetSessionTimeout(1) SetTracerUserId('x') SetCrashlyticsProperties('x','x') RegistNotifications(f)
            ClearAllNotifications() CancelAllNotifications() SendLocalNotification(XQNotification())
            HasGranted(XQGrantType.Notification,f) ShowFAQs() ShowWebView('x',true,'x',f) ShowSurveyMonkey('x','{}',f)
            StoreReview() LocalizedProducts('x',f) Pay('x','x',f) HistoryOrders(XQOrderType.AutoRenewable,f) Restore()
            SharePhoto(XQSocialType.LINE,'x','x',f) Friends(1,f) Request(1,invitation,f) Invite(1,invitation,f)
            ShowCommunity(1) GetRumRid() GetRumSid() GetQDABasics() GetQDAProperties() GetDeviceId() CopyPasteboard('x')
            PastePasteboard() ShowDialog('x','x') Init('1','1')]] },
        { XQPassportResult, 'User Code Message' },
        { XQUser, 'ClientId QvId SessionKey CreateTime IsNew Facebook Google Gamecenter Twitter Siwa GameParams' },
        { XQGameClient, "RefreshHead('x','x') BattleTraceEvent('x',{})" },
        { SystemInfoMgr.Instance, 'Reset() SendPerformanceData()' },
        { DataStatManager.Instance, [[
            StartParam() AddParam('x','x') LogAppEvent('x') LogAppEventWithStart('x') StartQdaParam() AddQdaParam('x','x')
            LogAppQdaEvent('x',false)]] },
        { APMManager.Instance, "RUMStartParam() RUMAddParam('x','x') RUM('x')" },

        { cells, [[
            GetNode(0,0) SetNodePassable(1,1,true) FindPath(0,0,2,2) FindPath(first,last) FindPath(first,last,{})
            WalkableRange(first,3) AddUnit(1,1,true) RemoveUnit(1,1,self:AddUnit(1,1,true)) Clear() Destroy()]] },
        { first, [[
            nodeX= nodeY= parentNode= binaryHeapNode= links= searchPathCheckNum= walkableRangeCheckNum= walkable= f= g=
            units= unitCount aStarCallback aStarNodeParam= SetPassable(true) AddHeuristic(f,first) RemoveHeuristic(f)
            RefreshPassCost() ToString() Destroy()]] },
        { RestaurantManager.Instance, 'GenerateGridUID(1,1) GenerateAStarUtil(3,3)' },
    }
end

local classes = {} -- the metatables of the bound classes, by the table that scripts know them as
for _, entry in pairs(debug.getregistry()) do
    if type(entry) == 'table' and rawget(entry, 'methods') then classes[entry.functions] = entry end
end

--- Whether reading the name gives something of the object's class, even if it is nil now.
local function isKnown(target, name)
    local class = classes[target]
    if class then
        return class.functions[name] or class.classGetters[name] or class.methods[name] or class.getters[name]
    end
    class = debug.getmetatable(target)
    return target[name] ~= nil or type(target) == 'userdata' and class.getters[name]
end

local function touch(target, uses)
    local failures = {}
    for use in uses:gmatch('%S+') do
        local name, rest = use:match('^([%w_]+)(.*)$')
        local code = 'return self.' .. name
        if rest == '=' then
            code = ('self.%s = self.%s'):format(name, name)
        elseif rest:find('^=') then
            code = 'self.' .. use
        elseif rest ~= '' then
            code = 'return self' .. (classes[target] and '.' or ':') .. use
        end
        self = target
        local ok, message = pcall(assert(load(code, use)))
        if ok and not rest:find('^=') and not isKnown(target, name) then ok, message = false, 'unknown' end
        if not ok then failures[#failures + 1] = use .. ': ' .. tostring(message) end
    end
    assert(#failures == 0, table.concat(failures, '\n'))
end

--- What only the battles of one stage have.
local others = {
    [1002] = function()
        local book = OrderManager.Instance.Mode
        window = MoveableManager.Instance:GetFirstContainer(ContainerType.CustomerTable, Team.NoTeam)
        chef, id = MoveableManager.Instance:GetPlayerByIndex(0), window:GetGuid()
        order, food = book.NormalOrderDict[id][1], FoodFactory.Get(10, ContainerType.Table, A)
        return {
            { book, [[
                NormalOrderDict FinalOrderDict PrepareFirstOrder() GetGenOrderNum() RefreshOrder(id,false)
                GenNextFormula(id,1,false) CheckFinalOrderRefresh(order,chef,window) GetFinalOrder(id)
                isNormalOrderinished(id) CheckFood(food,A) CheckFoodByStation(window,food,A)
                CheckOrders(id,self.NormalOrderDict[id],{1}) GetOrders(A) GetFinalOrders() GetOrder(1,A)
                FinishOrder(chef,window,order,food,true) RemoveOrder(window,self:GetFinalOrder(id),false) FinishSpeOrder(A)
                PrepareNextRound()]] },
        }
    end,
    [1006] = function()
        cat = MoveableManager.Instance:GetFirstContainer(ContainerType.LuckyCat, A)
        return {
            { LogicStageManager.Instance.RaceMode, 'HasStarted StartCount= SettleMsg SetStoryDone() StartBattle()' },
            { OrderManager.Instance.Mode, 'GetLuckCatOrder(id) GetLuckCatOrders() GenerateLuckyCatOrder(nil,cat)' },
        }
    end,
    [1005] = function()
        return {
            { OrderManager.Instance.Mode, [[
                SlotRefreshTime GoldPoolNumber EnableUseSlotMachine(A) UseSlotMachine(A) RandomOrderHandle(A,{},1,1)
                OnSlotMachineUpdateOrder(A,self:RandomOrderHandle(A,{},1,1)) SetGoldPoolNumber(5,A) TeamGoldNumber(A)
                GetGoldOrderAmount(A) GetSilverOrderAmount(A) GetGoldFinishedOrderNumber(A) GetSilverFinishedOrderNumber(A)
                GetGoldPoolAmount(A) GetOrderQuality(A)]] },
        }
    end,
}

return function(stage)
    A, at, v2, v4, f = Team.TeamA, FPVector(1, 0, 0), FPVector2(1, 2), FPVector4(1, 2, 3, 4), function() end
    local calls = {}
    for _, part in ipairs(others[stage] and { others[stage] } or { numbers, battle, views, client }) do
        for _, group in ipairs(part()) do
            calls[#calls + 1] = function() touch(group[1], group[2]) end
        end
    end
    return calls
end
