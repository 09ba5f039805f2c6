/*
 * Moves stations by hand and brings them home. A pushed station is welded to the chef by TryPush,
 * and OnStopPush breaks the weld and snaps it to the grid. A lifted one goes through TryPutTo and
 * PutTo into a holder, and PutToGround sets it down again. OnDeath ends either state and returns
 * the station to Home(). mLife.pushPlayer tells whether it is pushed, and Parent() whether it is
 * held.
 */
#include "battle/kitchen/Station.h"

#include "battle/engine/EvolutionManager.h"
#include "battle/entities/player/Player.h"
#include "battle/map/MapRecords.h"
#include "battle/map/bodies/PhysicsBoxComponent.h"
#include "battle/map/bodies/PhysicsComponent.h"
#include "battle/map/movers/MoveComponent.h"
#include "config/DataManager.h"
#include "events/EventToView.h"
#include "physics/PhysicsManager.h"
#include "physics/joints/WeldJoint.h"

#include <utility>

#include "PB_MapStationData.pb.h"
#include "battleinfo.pb.h"

namespace brigade
{

namespace
{

FP HandlingOption(RES::BattleOptionClientType option)
{
    return DataManager::Instance()->GetBattleOptionValue(option);
}

} // namespace

// Reduces the facing to its longer axis: (0.8, 0, 0.6) gives UnitX. On a tie Z wins, so (0.5, 0,
// -0.5) gives NegativeUnitZ.
FPVector Station::GetMoveableForward(const AbstractMoveable* moveable)
{
    const FPVector facing = moveable->GetDirection();
    if (FP::Abs(facing.X) > FP::Abs(facing.Z))
        return facing.X > 0 ? FPVector::UnitX : FPVector::NegativeUnitX;
    return facing.Z > 0 ? FPVector::UnitZ : FPVector::NegativeUnitZ;
}

// Rounds to the nearest half: 1.3 doubles to 2.6, rounds to 3 and gives 1.5.
FP Station::GetGridPos(FP value)
{
    return FPMath::Round(value * 2) * FP::Half;
}

void Station::ResetPosition()
{
    const FPVector position = Position();
    SetPosition({GetGridPos(position.X), position.Y, GetGridPos(position.Z)});
}

bool Station::TryPush(Player* player)
{
    // Both sides must be free: the station is empty and has no pusher, and the chef neither holds
    // nor pushes anything.
    if (mLife.handle != PlayerHandle::Push || HasContent() || mLife.pushPlayer || player->HasContent() ||
        player->PushStation())
        return false;

    mLife.pushPlayer = player;
    player->StartPush(this);

    const FPVector forward = GetMoveableForward(player);
    // The size along the push direction is in tenths, so dividing by 20 gives half of it in world
    // units: 10 becomes 0.5. The option's distance is added to that.
    const int depthTenths = forward.Z == 0 ? mRecord->dtm().dtmsize().x() : mRecord->dtm().dtmsize().z();
    const FP distance =
        HandlingOption(RES::BATTLE_OPTION_CLIENT_TYPE_PUSH_STATION_DISTANT) + FP::Ratio(depthTenths, 20);
    SetPosition(player->Position() + forward * distance);

    physics::Body* const chefBody = player->GetPhysicsComponent()->Body();
    // Without a body on either side the push goes on unwelded; OnStopPush accepts a missing joint.
    // The station is placed before the weld is set up from the two bodies.
    if (chefBody && mLife.box->Body())
    {
        physics::WeldJointDef weld;
        weld.Initialize(*chefBody, *mLife.box->Body(), player->Position().ToXZ());
        mLife.joint = PhysicsManager::Instance()->CreateJoint(weld);
    }
    return true;
}

void Station::OnStopPush()
{
    // Clearing the pusher first makes a second call return at once, so EndPushForGood can call
    // this even if leaving the push state already did.
    if (!std::exchange(mLife.pushPlayer, nullptr))
        return;

    if (const auto joint = std::exchange(mLife.joint, nullptr))
        PhysicsManager::Instance()->DestroyJoint(*joint);
    ResetPosition();
}

void Station::EndPushForGood()
{
    // Kept in a local because mLife.pushPlayer may be cleared while the chef leaves the push
    // state.
    Player* const pusher = mLife.pushPlayer;
    if (!pusher)
        return;

    if (pusher->IsAlive())
        pusher->ExitState(PlayerStateType::Push);

    // A chef who was refused the push state has none to leave, and is welded on all the same.
    if (pusher->PushStation() == this)
        pusher->SetPushStation(nullptr);
    OnStopPush();
}

void Station::SettleAfterPush()
{
    // Snaps to the grid once, on the call where a station that was sliding is found at rest.
    // mLife.sliding carries the answer to the next call, and a station without a body counts as
    // resting.
    const physics::Body* const body = mLife.box->Body();
    const bool sliding = body && body->LinearVelocity().Magnitude() != 0;
    if (mLife.sliding && !sliding)
        ResetPosition();
    mLife.sliding = sliding;
}

// Accepts two kinds of container. A chef may take the station unless a chef already holds it or he
// is pushing one. A station may receive it if the record allows this one on tables and the lower
// one is puttable or a bin.
bool Station::CanPutTo(AbstractContainer* container)
{
    if (mLife.handle != PlayerHandle::Take || HasContent() || !CheckBothTeams(container, 0))
        return false;

    if (const auto* const chef = As<Player>(container))
        return !As<Player>(Parent()) && !chef->PushStation();

    const auto* const below = As<Station>(container);
    return below && mRecord->puttotable() &&
           (below->Rules().puttable() || below->GetContainerType() == ContainerType::Bin);
}

bool Station::TryPutTo(AbstractContainer* container, int handler, bool valid)
{
    if (!CanPutTo(container))
        return false;
    // With valid false this is only a question: the answer is the same, but nothing moves.
    if (valid)
        PutTo(container, handler);
    return true;
}

void Station::PutTo(AbstractContainer* container, int handler)
{
    EvolutionManager::LogTrack(TraceId::StationPutTo, handler);
    // The old holder lets go before the new one receives, so that the station is not in two
    // containers at once.
    if (Parent())
        Parent()->TakeContent(this, 0);
    container->PutContent(this, 0, true);
    SetPhysicsActive(false);
    // A train does not notice what is taken off it, or put back.
    if (MoveComponent* const mover = mLife.box->ParentMoveComponent())
        mover->RemoveChild(mLife.box);
    SyncPositionRotation();
}

void Station::PutToGround()
{
    AbstractContainer* const holder = Parent();
    if (!holder)
        return;
    holder->TakeContent(this, 0);

    const FP reach = HandlingOption(RES::BATTLE_OPTION_CLIENT_TYPE_PUT_STATION_DISTANT);
    const FPVector place = holder->Position() + GetMoveableForward(holder) * reach;
    // Whole units only: a recorded height of 17 tenths becomes 1.
    const int wholeHeight = mRecord->pos().position().y() / 10;
    SetAngle(0);
    StandAt({GetGridPos(place.X), wholeHeight, GetGridPos(place.Z)});
    // Set down less than half a unit from home, measured on the floor, it rides its carrier again;
    // at exactly half it does not.
    if (mLife.carrier && FPVector2::Distance(Position().ToXZ(), Home().ToXZ()) < FP::Half)
        mLife.carrier->AddChild(mLife.box);
    SyncPositionRotation();
}

void Station::StandAt(FPVector place)
{
    // It may have been lifted in mid-fall.
    if (mLife.box)
        PhysicsManager::Instance()->EndDropImitate(*mLife.box);
    SetPhysicsActive(true);
    SetPosition(place);
    PhysicsManager::Instance()->NotifyRefreshContact();
}

void Station::SetPhysicsActive(bool active)
{
    if (mLife.box)
        mLife.box->SetActive(active);
    DispatchEvent(EventToView::EVT_SYNC_PHYSICS_ACTIVE, GetGuid(), active);
}

void Station::SyncPositionRotation()
{
    // A held station is announced relative to its holder, with the offset from the options if that
    // is a chef. Otherwise its place in the world is sent.
    if (!Parent() || mLife.handle != PlayerHandle::Take)
    {
        AnnouncePlace();
        return;
    }

    FPVector offset;
    if (Parent()->GetContainerType() == ContainerType::Player)
    {
        offset = {HandlingOption(RES::BATTLE_OPTION_CLIENT_TYPE_TAKE_STATION_OFFSET_X),
                  HandlingOption(RES::BATTLE_OPTION_CLIENT_TYPE_TAKE_STATION_OFFSET_Y),
                  HandlingOption(RES::BATTLE_OPTION_CLIENT_TYPE_TAKE_STATION_OFFSET_Z)};
    }
    DispatchEvent(EventToView::EVT_SYNC_LOCAL_ROTATION, GetGuid(), FP::Zero);
    DispatchEvent(EventToView::EVT_SYNC_LOCAL_POSITION, GetGuid(), offset);
}

void Station::OnPositionUpdateCallBack(FPVector /*position*/, FP /*angle*/)
{
    AnnouncePlace();
}

void Station::OnDeath(DeathTriggerType /*deathType*/)
{
    // The weld must go before the station is moved, or it would still be tied to the chef.
    EndPushForGood();

    const FPVector home = Home();
    if (AbstractContainer* const holder = Parent())
    {
        holder->TakeContent(this, 0);
        // A chef may have hidden what he holds.
        ChangeActive(true, true);
        StandAt(home);
    }
    else
        SetPosition(home);
    SettleAtHome();
    OnPositionUpdateCallBack(home, Angle());
    DispatchEvent(EventToView::EVT_STATION_REBORN, GetGuid(), home);
}

void Station::SettleAtHome()
{
    if (!mLife.box || !mLife.box->Body())
        return;
    // Asleep it would notice neither what it leaves nor what it comes to.
    mLife.box->Body()->SetAwake(true);
    // Stops what is left of a push or slide, which would carry the station away from home again.
    mLife.box->Body()->SetLinearVelocity({});
    mLife.box->AwaitGround();
    if (mLife.carrier)
        mLife.carrier->AddChild(mLife.box);
}

void Station::SendHomeFrom(const AbstractContainer& holder)
{
    // Runs backwards because OnDeath takes the station out of its holder, which would shift the
    // contents still to be visited. Contents that are not stations stay.
    for (int index = holder.ContentCount() - 1; index >= 0; --index)
    {
        if (auto* const held = As<Station>(holder.GetContent(index)))
            held->OnDeath(DeathTriggerType::Normal);
    }
}

} // namespace brigade
