/*
 * Gives a teamless character its place on the map, its physics body and its skill, and passes its
 * state changes to the view. Update runs the walking hooks that derived kinds override, first the
 * move and then its announcement. What belongs to one life sits in a single struct that Clear
 * replaces.
 */
#include "battle/stages/npcs/Npc.h"

#include "battle/entities/PlayerFactory.h"
#include "battle/kitchen/Station.h"
#include "battle/map/bodies/PhysicsCharacterComponent.h"
#include "events/EventToView.h"

#include "PB_MapStationData.pb.h"

namespace brigade
{

void Npc::Reset(const PB_MapNpc* npc)
{
    EvolutionManager::LogTrack(TraceId::NpcReset);
    Reset(Team::NoTeam);
    mNpc.record = npc;
    mNpc.rebornPosition = MapRecords::Position(npc->npc().pos());

    const auto body = std::make_shared<PhysicsCharacterComponent>(GetGuid());
    SetPhysicsComponent(body);
    body->Initialize(mNpc.rebornPosition, /*height=*/1, /*radius=*/FP::Half, /*mass=*/1, {0, FP::Half, 0});
    // Set after Initialize, so this callback announces only later changes of position.
    body->SetPositionUpdatedCallback([this](FPVector, FP) { AnnouncePlace(); });

    SetAngle(180);
    InitializeSkill(npc->skill_id());
}

void Npc::SetData(int resId, NPCType type)
{
    mNpc.resId = resId;
    mNpc.type = type;
}

void Npc::Rebuild()
{
    DispatchEvent(EventToView::EVT_NPC_NEW, GetGuid());
}

void Npc::Rebuild2()
{
    ForcePlace();
    Character::Rebuild2();
}

void Npc::Update(FP deltaTime)
{
    Character::Update(deltaTime);
    // An NPC that is not alive neither walks nor announces anything.
    if (!IsAlive())
        return;
    UpdateAxisMove();
    CheckPlayerMove();

    // It walks without a velocity, so the body has only what others gave it.
    if (auto* const body = static_cast<PhysicsCharacterComponent*>(GetPhysicsComponent()))
        body->Stop();
}

void Npc::Release()
{
    Character::Release();
    // Last, since the factory may hand the object out again once it has it.
    PlayerFactory::Put(this);
}

void Npc::Clear()
{
    EvolutionManager::LogTrack(TraceId::NpcClear);
    mNpc = {};
    Character::Clear();
}

void Npc::NpcChangeState(NpcState state)
{
    DispatchEvent(EventToView::EVT_NPC_CHANGE_STATE, GetGuid(), static_cast<int>(state));
}

void Npc::SetSpecialSensor(int guid, bool isSensor)
{
    if (PhysicsComponent* const body = GetPhysicsComponent())
        body->SetSpecialSensor(guid, isSensor);
}

// The limit itself is out of reach: a distance of exactly One + FP0_2 gives false, as does a null
// station.
bool Npc::IsHighLightTarget(Station* target)
{
    return target && FPVector::Distance(Position(), target->Position()) < FP::One + FP::FP0_2;
}

} // namespace brigade
