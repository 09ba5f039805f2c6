/*
 * Turns the events of a chef's clips into effects, sounds and footprints, and writes the
 * animator's parameters. A clip event enters through OnAnimationEvent, which picks a handler by
 * the event's name, while critical chops arrive through the subscription that Init makes. What
 * appears goes through Show, which keeps the instance in mAllSceneObjects until ReturnLater drops
 * it or Clear empties the list. Init has to run first, since it finds the animator and sets the
 * effect ids.
 */
#include "view/characters/NewPlayerAnimator.h"

#include "battle/entities/player/Player.h"
#include "battle/kitchen/Station.h"
#include "core/Debugger.h"
#include "events/EventToView.h"
#include "events/EventViewToView.h"
#include "view/base/DB_RES_CONST.h"
#include "view/flow/MonoMoveableManager.h"
#include "view/flow/MonoSoundManager.h"
#include "view/model/BindPointType.h"
#include "view/stations/MonoStation.h"

#include <cmath>

namespace brigade
{
namespace
{

constexpr double ChopEffectSeconds = 1;
constexpr double FootprintSeconds = 3;

} // namespace

void NewPlayerAnimator::Init()
{
    CutEffectResId = DB_RES_CONST::PFB_Eff_Knife;
    CutEffectAttachPoint = BindPointType::KnifePoint;
    CutCritEffectResId = DB_RES_CONST::PFB_Eff_Knife_1;
    mAnimator = GetComponent<Animator>();
    mChopCrit = EventManager.Subscribe(EventToView::EVT_PLAYER_CHOPPING_CRIT,
                                       Listen<&NewPlayerAnimator::OnPlayerChopCrit>(this));
}

void NewPlayerAnimator::Clear()
{
    mChopCrit.Cancel();
    // The routines stop before the list is emptied, so no delayed return is left to search it for
    // an object that has already gone back.
    Routines::StopAll(*this);
    mAllSceneObjects.clear();
    Player = nullptr;
}

// The speed is the ratio of the clip's own period to the wanted one: half of DefaultCutTime gives
// 2, twice gives 0.5. A period of zero or less leaves the last speed in place, which also avoids a
// division by zero.
void NewPlayerAnimator::AdjustCurrentSpeed(FP period)
{
    if (period > 0)
        SetFloat(Names::CutSpeedFloat, DefaultCutTime / period.AsFloat());
}

void NewPlayerAnimator::OnAnimationEvent(const AnimationEvent& event)
{
    if (event.name == "PlayKnifeChop")
        PlayKnifeChop();
    else if (event.name == "Foot_L")
        Foot_L();
    else if (event.name == "Foot_R")
        Foot_R();
}

void NewPlayerAnimator::PlayKnifeChop()
{
    if (!Player)
        return;
    Show(CutEffectResId, Player->GetBindPoint(CutEffectAttachPoint), ChopEffectSeconds);

    auto* const chef = Player->Chef();
    const Station* const target = chef ? chef->GetHighLightTarget(chef->Position(), chef->Angle()) : nullptr;
    if (!target)
        return;
    if (const auto* const station = MonoMoveableManager::Instance()->Find<MonoStation>(target->GetGuid()))
    {
        // The first positive id wins: the chef's own sound, then the station's, then the common
        // knife sound.
        const int special = CutAudioResId > 0 ? CutAudioResId : station->CutAudioResId;
        MonoSoundManager::Instance()->PlaySound(special > 0 ? special : DB_RES_CONST::KnifeChop,
                                                PB_SoundVisibility::SELF_TEAM, static_cast<int>(Player->GetBindTeam()),
                                                false);
    }
    EventManager.DispatchEvent(EventViewToView::EVT_PLAYER_CUT_FOOD, target->GetGuid());
}

// The event carries the guid of the chef who chopped, so other chefs' animators drop it here.
void NewPlayerAnimator::OnPlayerChopCrit(int guid)
{
    if (!Player || guid != Player->BindGuid)
        return;
    if (SceneObject* const effect =
            Show(CutCritEffectResId, Player->GetBindPoint(CutEffectAttachPoint), ChopEffectSeconds))
        effect->GetTransform().SetLocalPosition({});
}

// The toe's name serves twice, as the key of the pendants and as the bind point that gives the
// position.
void NewPlayerAnimator::LeaveFootprints(std::string_view toe)
{
    if (!Player)
        return;
    const auto pendants = Player->PendantResIdDict().find(toe);
    const Transform* const point = Player->GetBindPoint(toe);
    if (pendants == Player->PendantResIdDict().end() || !point)
        return;

    for (const int resId : pendants->second)
    {
        // Without a parent the print stays where the foot fell while the chef walks on.
        SceneObject* const footprint = Show(resId, nullptr, FootprintSeconds);
        if (!footprint)
            return;
        // The height is fixed at 0.2 rather than taken from the raised or lowered toe, and just
        // the chef's yaw is copied, so the print lies flat.
        footprint->GetTransform().SetPosition({point->Position().x, 0.2f, point->Position().z});
        footprint->GetTransform().SetEulerAngles({0, Player->Rotation().y, 0});
    }
}

SceneObject* NewPlayerAnimator::Show(int resId, Transform* parent, double seconds)
{
    PooledObject instance(resId, parent);
    SceneObject* const object = instance.Get();
    if (object)
    {
        mAllSceneObjects.push_back(std::move(instance));
        // The pointer was taken before the move, because the list now owns the instance; callers
        // may use it until the delay ends or Clear runs.
        StartRoutine(ReturnLater(object, seconds));
    }
    return object;
}

Routine<> NewPlayerAnimator::ReturnLater(const SceneObject* instance, double seconds)
{
    co_await WaitSeconds(seconds);
    std::erase_if(mAllSceneObjects, [instance](const PooledObject& shown) { return shown.Get() == instance; });
}

void NewPlayerAnimator::SetFloat(std::string_view name, float value)
{
    if (mAnimator)
        mAnimator->SetFloat(name, value);
}

// The parameter is shared: 1 is server mode and 2 is the dance. At 2 the difference is 1, far
// above the tolerance, so the dance goes on.
void NewPlayerAnimator::PlayerExitServerMode()
{
    if (mAnimator && std::abs(mAnimator->GetFloat(Names::ServerModeFloat) - 1) < 1e-6f)
        SetFloat(Names::ServerModeFloat, 0);
}

void NewPlayerAnimator::PlayerFallAction()
{
    // A stand-up trigger that is still pending would otherwise end the fall as soon as it began.
    SetTrigger(Names::StandUpTirgger, false);
    SetTrigger(Names::FallTirgger, true);
}

void NewPlayerAnimator::PlayerDead()
{
    Debugger::Log("Player Dead");
    SetTrigger(Names::Dead, true);
}

} // namespace brigade
