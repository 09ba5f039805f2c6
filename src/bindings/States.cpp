/*
 * Gives scripts the game's states and the input of the rank view. BindStates runs BindGameStates
 * for the states, their manager, the loading scene and Main, then BindRankInput for the
 * RankInputHelper. The manager, the loading scene and Main are reached through their Instance
 * property.
 */
#include "bindings/Bindings.h"
#include "client/boot/Main.h"
#include "client/input/RankInputHelper.h"
#include "client/states/GameLogin.h"
#include "client/states/GameStateManager.h"
#include "client/states/LoadingScene.h"
#include "platform/scene/Transform.h"
#include "platform/script/ScriptType.h"

namespace brigade
{
namespace
{

void BindGameStates(ScriptMachine& scripts)
{
    // Registered before GameLogin, which names it as its base. Name comes from a getter and cannot
    // be assigned, unlike the two fields.
    ScriptType<GameState>(scripts, "GameState")
        .Fields<&GameState::SceneName, &GameState::SceneDataPath>()
        .Property<&GameState::Name>("Name");
    // Login, Logout and Relogin are called on the type, without a GameLogin object.
    ScriptType<GameLogin, GameState>(scripts, "GameLogin")
        .Functions<&GameLogin::Login, &GameLogin::Logout, &GameLogin::Relogin>();

    using States = GameStateManager;
    ScriptType<States>(scripts, "GameStateManager")
        .Property<&States::Instance>("Instance")
        .Methods<&States::ChangeNextState, &States::GetLastState, &States::GetCurState, &States::GetNextState,
                 &States::FromGamePlay2GameMain, &States::FromGameMain2GamePlay, &States::IsGo2GamePlay,
                 &States::ChangeState2GameMain, &States::ChangeState2GamePlay, &States::ChangeState2GameRestaurant>();

    using Loading = LoadingScene;
    // LoadValue is a field that scripts may set, whereas IsLoading can only be read.
    ScriptType<Loading, Component>(scripts, "LoadingScene")
        .Property<&Loading::Instance>("Instance")
        .Fields<&Loading::LoadValue>()
        .Property<&Loading::IsLoading>("IsLoading")
        .Methods<&Loading::StartLoad, &Loading::TaskReadDbTables, &Loading::Clear>();

    ScriptType<Main, Component>(scripts, "Main")
        .Property<&Main::Instance>("Instance")
        .Fields<&Main::firstBg>()
        .Methods<&Main::CloseSplash, &Main::Clear>();
}

void BindRankInput(ScriptMachine& scripts)
{
    using Rank = RankInputHelper;
    // RewardId and Mode have setters alone: scripts can assign them but not read them back.
    // OnEndDrag goes through a lambda that fixes its one argument, the event, and returns nothing.
    ScriptType<Rank, Component>(scripts, "RankInputHelper")
        .Fields<&Rank::RankPlayerId, &Rank::isSelf, &Rank::startThreshold, &Rank::sensitive, &Rank::OnRayCastHit>()
        .Setter<&Rank::SetRewardId>("RewardId")
        .Setter<&Rank::SetMode>("Mode")
        .Methods<&Rank::OnBeginDrag, &Rank::OnDrag, &Rank::OnPointerDown, &Rank::OnPointerUp, &Rank::OnPointerClick>()
        .Method<[](Rank& rank, const PointerEvent& event) { rank.OnEndDrag(event); }>("OnEndDrag");
}

} // namespace

void BindStates(ScriptMachine& scripts)
{
    BindGameStates(scripts);
    BindRankInput(scripts);
}

} // namespace brigade
