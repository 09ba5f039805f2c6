/*
 * Seats a customer at a table and turns what happens there into animations. A reset creates the
 * model from the id that the logic station holds, and clearing destroys it. In between, a timer
 * makes the customer fidget, served food makes it eat and a highlight makes it cheer. These go
 * through ExecuteAction, which does nothing without an animator, so the callers need not ask
 * whether anyone sits there.
 */
#include "view/stations/MonoCustomer.h"

#include "battle/engine/EngineBattle.h"
#include "battle/kitchen/stations/StationCustomer.h"
#include "core/Clock.h"
#include "events/EventViewToView.h"
#include "framework/resources/ResManager.h"
#include "platform/animation/Animator.h"
#include "platform/scene/EngineRandom.h"
#include "view/base/DB_RES_CONST.h"
#include "view/model/BindPointType.h"

namespace brigade
{

void MonoCustomer::MonoRebind(SceneObject& object)
{
    MonoStation::MonoRebind(object);
    mPuff = ParticleEffect(DB_RES_CONST::FinishPuff, AttachPoint.Get());
    mCoins = ParticleEffect(DB_RES_CONST::eff_coin_big, transform.Get());
}

void MonoCustomer::MonoReset(KitchenUtensilState state)
{
    MonoStation::MonoReset(state);
    CreateNpc();
}

void MonoCustomer::MonoClear()
{
    mPuff = {};
    mCoins = {};

    // The table's node outlives the view, and the next view seats a customer of its own.
    if (NpcSceneObject)
        NpcSceneObject->Destroy();
    MonoStation::MonoClear();
}

void MonoCustomer::CreateNpc()
{
    // The cast gives null for a station of another kind, and an id of 0 stands for no customer. A
    // customer who is already seated stays, so a second reset does not create another on the same
    // seat.
    const auto* const table = dynamic_cast<const StationCustomer*>(LogicSelf());
    // A stage need not have customers.
    if (NpcSceneObject || !table || table->CustomerId() == 0 ||
        EngineBattle::Instance()->GetFightMode() == FightMode::LiveRace)
        return;

    NpcSceneObject = ResManager::InstantiateForPathId(table->CustomerId());
    if (!NpcSceneObject)
        return;

    // The seat is searched for under the table's first child. Without one the customer is placed
    // at the origin of the table itself.
    Transform* const seat =
        transform->ChildCount() > 0 ? transform->GetChild(0)->Find(BindPointType::NpcPoint) : nullptr;
    Transform& npc = NpcSceneObject->GetTransform();
    npc.SetParent(seat ? seat : transform.Get(), false);
    npc.SetLocalPosition({});
    npc.SetLocalRotation({});

    const auto animators = NpcSceneObject->GetComponentsInChildren<Animator>(true);
    _npcAnimator = animators.empty() ? nullptr : animators.front();
    // The first wait is twice the number drawn: a 4 gives 8 seconds. Tables that draw different
    // numbers do not fidget in step.
    _relaxWaitTime = static_cast<float>(2 * EngineRandom::Range(0, 10));
}

void MonoCustomer::Update()
{
    MonoStation::Update();
    NpcUpdate();
}

void MonoCustomer::NpcUpdate()
{
    if (!_npcAnimator)
        return;

    // The update that uses up the wait still returns here, so the fidget comes with the next one.
    if (_relaxWaitTime > 0)
    {
        _relaxWaitTime -= Clock::DeltaTime();
        return;
    }
    ExecuteAction(NpcAction::Relax);
    // Later waits are three times the number drawn: a 4 gives 12 seconds, and a 0 lets the
    // customer fidget again at the next update.
    _relaxWaitTime = static_cast<float>(3 * EngineRandom::Range(0, 10));
}

void MonoCustomer::PutContent(MonoMoveable& content, int handler, bool top)
{
    MonoStation::PutContent(content, handler, top);
    // What lay there before the view was built is no news to the customer.
    if (handler != 0)
        ExecuteAction(NpcAction::EatFood);
}

void MonoCustomer::SetHighLight(bool highLight, bool forbidden, MonoContainer* mono)
{
    // Only a change of the light gets past this test. A call that repeats the present state does
    // not start the cheer again or turn it to another side. The test has to come before the base
    // call, which handles the light.
    if (highLight == Lighting)
        return;

    MonoStation::SetHighLight(highLight, forbidden, mono);
    if (mono && highLight)
        Cheers(mono->Position());
    else
        StopCheers();
}

void MonoCustomer::Cheers(Vector3 position)
{
    // Each part of the unit vector is the cosine of the angle to that axis.
    constexpr float Within45Degrees = 0.7071F;
    // The inverse rotation turns the offset into the table's own axes, with z to the front and x
    // to the right. An offset of (3, 0, 4) there becomes (0.6, 0, 0.8) and passes the front test;
    // (4, 0, 3) becomes (0.8, 0, 0.6) and gives a cheer to the right. Height counts as well: (3,
    // 4, 0) becomes (0.6, 0.8, 0) and passes no test, which leaves the animator as it was.
    const Vector3 direction = Normalized(Inverse(transform->Rotation()) * (position - Position()));
    if (direction.z >= Within45Degrees)
        ExecuteAction(NpcAction::Cheer);
    else if (direction.x >= Within45Degrees)
        ExecuteAction(NpcAction::Cheer_R);
    else if (-direction.x >= Within45Degrees)
        ExecuteAction(NpcAction::Cheer_L);
}

void MonoCustomer::ExecuteAction(NpcAction action)
{
    if (!_npcAnimator)
        return;

    switch (action)
    {
    case NpcAction::Relax:
        return _npcAnimator->SetTrigger("Rest");
    case NpcAction::Angry:
        return _npcAnimator->SetTrigger("Angry");
    case NpcAction::EatFood:
        return _npcAnimator->SetTrigger("Eat");
    case NpcAction::Leave:
        return _npcAnimator->SetTrigger("Out");
    case NpcAction::Happy:
        return _npcAnimator->SetTrigger("Happy");
    case NpcAction::Hungry:
        return _npcAnimator->SetTrigger("Hungry");
    case NpcAction::Cheer:
    case NpcAction::Cheer_L:
    case NpcAction::Cheer_R:
    case NpcAction::StopCheer:
        // A flag lasts until it is written again, unlike a trigger. Writing all three each time
        // keeps at most one cheer on: Cheer_L gives false, true, false, and StopCheer clears them
        // all.
        _npcAnimator->SetBool("Cheer", action == NpcAction::Cheer);
        _npcAnimator->SetBool("Cheer_L", action == NpcAction::Cheer_L);
        _npcAnimator->SetBool("Cheer_R", action == NpcAction::Cheer_R);
        return;
    default:
        return;
    }
}

void MonoCustomer::OnCasting()
{
    if (_npcAnimator)
        _npcAnimator->SetTrigger("Casting");
}

void MonoCustomer::OnShowDialogTips(std::string_view tips)
{
    DispatchEvent(EventViewToView::EVT_BATTLE_DIALOG_TIPS, Speaker(), tips);
}

void MonoCustomer::OnShowDialogImageTips(std::string_view tips, int img)
{
    DispatchEvent(EventViewToView::EVT_BATTLE_DIALOG_TIPS_IMAGE, Speaker(), tips, img);
}

// A dialog needs a place to hang at even when nobody is seated, so the table then stands in for
// the customer.
Transform* MonoCustomer::Speaker() const
{
    return NpcSceneObject ? &NpcSceneObject->GetTransform() : transform.Get();
}

} // namespace brigade
