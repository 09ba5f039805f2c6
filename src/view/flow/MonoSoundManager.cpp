/*
 * Turns battle and view events into sound effects and filters them by who is listening. Each
 * request passes through PlaySound, which checks the id, the loading state and then IsAudible
 * before AudioManager gets it. Order events take a detour through PlayOrderSound, which picks the
 * variant and drops repeats within one battle step. Who is watched comes from MonoMoveableManager
 * or, for an observer, from the camera's target. Initialize must have run for the events to be
 * heard.
 */
#include "view/flow/MonoSoundManager.h"

#include "battle/engine/EngineBattle.h"
#include "battle/orders/Order.h"
#include "battle/stages/AbstractStageMode.h"
#include "battle/stages/TeamController.h"
#include "battle/stages/TeamManager.h"
#include "events/EventBus.h"
#include "events/EventToView.h"
#include "events/EventViewToView.h"
#include "framework/sound/AudioManager.h"
#include "framework/sound/MusicManager.h"
#include "view/camera/CameraControl.h"
#include "view/characters/MonoPlayer.h"
#include "view/flow/MonoMoveableManager.h"

namespace brigade
{

namespace
{

// In a slot machine battle the order's quality picks one of the two slot sounds in place of this
// one.
constexpr int NewOrderSound = 40001052;
constexpr int NewSlotOrderSound = 40001050;
constexpr int NewRareSlotOrderSound = 40001053;
constexpr int OrderTimeOutSound = 40001049;
constexpr int OrderFinishSound = 40001048;
constexpr int RareSlotOrderFinishSound = 40001051;
constexpr int WinSound = 30003026;
constexpr int LoseSound = 30003031;
constexpr int ErrorTipSound = 30003029;
constexpr int JoystickHighlightSound = 30003032;

} // namespace

void MonoSoundManager::Initialize()
{
    // Drops earlier subscriptions, so that a second Initialize does not make every event sound
    // twice.
    Clear();
    const auto listen = [this](auto event, const auto& listener)
    { mSubscriptions.push_back(EventManager.Subscribe(event, listener)); };
    listen(EventToView::EVT_PLAY_SOUND, Listen<&MonoSoundManager::OnPlaySound>(this));
    listen(EventViewToView::EVT_END_GAME, Listen<&MonoSoundManager::PlayGameOver>(this));
    listen(EventToView::EVT_SHOW_TIPS, Listen<&MonoSoundManager::OnErrorTips>(this));
    listen(EventViewToView::EVT_HIGHLIGHT_OP_BTN, Listen<&MonoSoundManager::OnJoystickHighlight>(this));
    listen(EventToView::EVT_NEW_ORDER, Listen<&MonoSoundManager::OnOrderNew>(this));
    listen(EventToView::EVT_ORDER_TIMEOUT, Listen<&MonoSoundManager::OnOrderTimeOut>(this));
    listen(EventToView::EVT_ORDER_FINISH, Listen<&MonoSoundManager::OnOrderFinish>(this));
}

void MonoSoundManager::Clear()
{
    mSubscriptions.clear();
    // Otherwise an order in the next battle with the same sound at the same step would pass for a
    // repeat.
    mLastBell = {};
}

AudioSource* MonoSoundManager::PlaySound(int resId, PB_SoundVisibility soundVisibility, int args, bool loop)
{
    // The id is checked first, so an id below 1 is turned down without asking the engine. Callers
    // must expect null.
    if (resId < 1 || !EngineBattle::Instance()->EngineLoadingReady() || !IsAudible(soundVisibility, args))
        return nullptr;
    return AudioManager::Instance()->PlaySound(resId, loop, 0);
}

void MonoSoundManager::StopSound(const Handle<AudioSource>& source)
{
    if (source)
        AudioManager::Instance()->StopSound(source, 0);
}

void MonoSoundManager::StopSound()
{
    AudioManager::Instance()->StopAll();
}

void MonoSoundManager::StopBGM()
{
    MusicManager::Instance()->StopAll();
}

bool MonoSoundManager::IsAudible(PB_SoundVisibility soundVisibility, int args)
{
    const MonoMoveableManager& views = *MonoMoveableManager::Instance();
    // God view hears everything, whatever team or chef the sound is meant for.
    if (views.CheckGodView())
        return true;

    // An observer hears whom the camera follows.
    const bool isObserving = EngineBattle::Instance()->GetLockStepMode() == LockStepMode::Observer;
    // Null for players, and for an observer whose camera has no target; the watched chef and team
    // of MonoMoveableManager decide then.
    const MonoPlayer* const followed = isObserving ? CameraControl::Instance()->TargetMono() : nullptr;
    // Meaningful only in the team cases. For SELF the argument is a guid, and this value is not
    // used.
    const auto team = static_cast<Team>(args);
    switch (soundVisibility)
    {
    case PB_SoundVisibility::SELF_TEAM:
        return followed ? team == followed->GetBindTeam() : views.CheckLookSameTeam(team);
    case PB_SoundVisibility::SELF:
        return followed ? args == followed->GetBindGUID() : views.CheckLookPlayer(args);
    case PB_SoundVisibility::TEAM_1:
        // An observer with a camera target hears these sounds for either team.
        return followed || team == Team::TeamA;
    default:
        return true;
    }
}

void MonoSoundManager::PlayOrderSound(const Order* order, int sound, int normalSlotSound, int rareSlotSound)
{
    if (!order)
        return;
    const Team team = order->GetTeam();
    if (team == Team::NoTeam && order->TableGuid() == 0)
        return; // a lucky cat's wish, which has sounds of its own
    // A team without a controller is not held back here.
    if (const TeamController* const record = TeamManager::Instance()->GetTeamController(team); record && record->Lose())
        return;
    if (EngineBattle::Instance()->GetFightMode() == FightMode::SlotMachine)
        sound = order->Quality() == OrderQuality::Normal ? normalSlotSound : rareSlotSound;

    // A guest has all his orders at once. Their bells would add up to one that is far too loud.
    const std::pair bell(sound, EngineBattle::Instance()->StepCountClient());
    // An order that still has no team here belongs to a guest at a table whom all teams serve, so
    // everybody may hear it.
    const auto listeners = team == Team::NoTeam ? PB_SoundVisibility::ALL : PB_SoundVisibility::SELF_TEAM;
    // If a guest places three orders at step 120, the first plays and stores its sound with 120,
    // and the other two match that pair and stay silent. At step 121 the pair differs and the bell
    // rings again. It is stored only when a sound was really played, so an order that nobody here
    // may hear does not silence an audible one in the same step.
    if (bell != mLastBell && PlaySound(sound, listeners, static_cast<int>(team), false))
        mLastBell = bell;
}

void MonoSoundManager::OnOrderNew(Order* order)
{
    PlayOrderSound(order, NewOrderSound, NewSlotOrderSound, NewRareSlotOrderSound);
}

void MonoSoundManager::OnOrderTimeOut(Order* order)
{
    // A timeout sounds the same in all battles, so the one id fills all three places.
    PlayOrderSound(order, OrderTimeOutSound, OrderTimeOutSound, OrderTimeOutSound);
}

void MonoSoundManager::OnOrderFinish(Order* order)
{
    // Only rare slot orders have a finishing sound of their own.
    PlayOrderSound(order, OrderFinishSound, OrderFinishSound, RareSlotOrderFinishSound);
}

void MonoSoundManager::OnPlaySound(int resId)
{
    // In a live race each team has a clock of its own, and that of the stage runs out in mid-battle.
    const bool isOfStageClock =
        resId == AbstractStageMode::CountdownSound || resId == AbstractStageMode::LastSecondSound;
    if (!isOfStageClock || EngineBattle::Instance()->GetFightMode() != FightMode::LiveRace)
        PlaySound(resId, false);
}

void MonoSoundManager::PlayGameOver()
{
    const EngineBattle& engine = *EngineBattle::Instance();
    const MonoMoveableManager& views = *MonoMoveableManager::Instance();
    const TeamManager& teams = *TeamManager::Instance();
    // An endless battle has no loser, so its end always gets the winning sound.
    if (engine.GetFightMode() == FightMode::Endless)
    {
        PlaySound(WinSound, false);
        return;
    }

    // An observer hears how it ends for whom he follows. Whoever watches the whole kitchen has neither won nor lost.
    const bool isObserving = engine.GetLockStepMode() == LockStepMode::Observer;
    // A player is judged by his own team, even if he was watching another chef at the end. An
    // observer is judged by the watched team, and in god view hears neither sound.
    if (!isObserving || !views.CheckGodView())
        PlaySound(teams.CheckTeamWinner(isObserving ? views.LookTeam : teams.SelfTeam()) ? WinSound : LoseSound, false);
}

void MonoSoundManager::OnErrorTips(int owner, int /*guid*/, std::string_view /*tips*/)
{
    // Tips meant for chefs other than the watched one make no sound.
    if (owner == MonoMoveableManager::Instance()->LookGuid)
        PlaySound(ErrorTipSound, false);
}

void MonoSoundManager::OnJoystickHighlight(std::string_view name, bool highlight)
{
    // The sound belongs to the highlight being switched on; switching it off is silent.
    if (highlight && name == "Joystick")
        PlaySound(JoystickHighlightSound, false);
}

} // namespace brigade
