/*
 * Turns a figure towards served tables and replaces the chefs of eliminated teams with creatures.
 * A death event only starts the casting animation; the change itself waits for the animation's
 * event, which leads to RatMagic. The begin flag spans that time and keeps further death events
 * from starting the cast again. Chefs already out at Init are hidden without a cast or a creature.
 */
#include "view/scenery/LiveRaceThrone.h"

#include "events/EventBus.h"
#include "events/EventToView.h"
#include "events/EventViewToView.h"
#include "framework/resources/ResManager.h"
#include "framework/ui/TweenUtil.h"
#include "platform/animation/Animator.h"
#include "platform/scene/Blueprint.h"
#include "platform/scene/Fields.h"
#include "view/base/DB_RES_CONST.h"
#include "view/characters/MonoPlayer.h"
#include "view/flow/MonoMoveableManager.h"

namespace brigade
{

void LiveRaceThrone::Describe(Fields& fields)
{
    fields("ratTemplate", ratTemplate);
}

void LiveRaceThrone::Init()
{
    _failedTeam.clear();
    begin = false;
    mServed = EventManager.Subscribe(EventToView::EVT_TOWARD_TO_PLATE_STATION, Listen<&LiveRaceThrone::TowardTo>(this));
    mDeath = EventManager.Subscribe(EventToView::EVT_BEGIN_DEATH_ANIM, Listen<&LiveRaceThrone::BeginDeathAnim>(this));
    if (!ratTemplate)
        ratTemplate = ResManager::Load<Blueprint>(DB_RES_CONST::PFB_Eff_Death_ToMouse);

    // Those who were out before the view was built.
    for (const MonoPlayer* const chef : TakeEliminatedChefs())
        Hide(*chef);
}

void LiveRaceThrone::Clear()
{
    mServed.Cancel();
    mDeath.Cancel();
}

void LiveRaceThrone::TowardTo(int guid)
{
    // The target takes the figure's own height, so it turns sideways without tilting up or down to
    // the table.
    if (const MonoMoveable* const table = MonoMoveableManager::Instance()->GetMonoMoveable(guid))
        TweenUtil::DOLookAt(GetTransform(), 1, table->Position().x, GetTransform().Position().y, table->Position().z,
                            {});
}

void LiveRaceThrone::BeginDeathAnim()
{
    // Sets the flag and tests its old value in one step, so only the first death event of a cast
    // gets through.
    if (std::exchange(begin, true))
        return;
    if (auto* const animator = GetComponent<Animator>())
        animator->SetTrigger("Casting");
}

void LiveRaceThrone::OnAnimationEvent(const AnimationEvent& event)
{
    if (event.name == "RatMagic")
        RatMagic();
}

void LiveRaceThrone::Hide(const MonoPlayer& chef)
{
    chef.sceneObject->SetActive(false);
    EventManager.DispatchEvent(EventViewToView::EVT_HIDE_PLAYER_NAME, chef.BindGuid);
}

void LiveRaceThrone::RatMagic()
{
    constexpr float CreatureSeconds = 5;
    // The lost teams are gathered now and not at the death event, so one that drops out during the
    // cast is changed along with the others.
    for (const MonoPlayer* const chef : TakeEliminatedChefs())
    {
        Hide(*chef);
        // The chef is hidden even when there is no creature to take its place.
        if (!ratTemplate)
            continue;
        SceneObject& creature = ratTemplate->Instantiate(&GetTransform());
        // The creature is a child of the figure, so it has to be moved to the chef's place before
        // it is shown.
        creature.GetTransform().SetPosition(chef->Position());
        creature.SetActive(true);
        ResManager::Destroy(Handle<SceneObject>(creature), CreatureSeconds);
    }
    begin = false;
}

} // namespace brigade
