#pragma once

#include "battle/entities/Character.h"
#include "battle/map/MapRecords.h"
#include "battle/types/NPCType.h"

namespace brigade
{

/// What an NPC tells the view that it does.
enum class NpcState : int
{
    Take = 0,
    Put = 1,
    SkillStart = 2,
    SkillEnd = 3,
    Run = 4,
    Idle = 5,
    Stop = 6
};

/// A character that the map places and that belongs to no team. The plain kind only stands there.
class Npc : public Character
{
public:
    Npc() : Character(ContainerType::Npc) {}

    using Character::Reset;
    /// Places the NPC. The record must outlive it.
    virtual void Reset(const PB_MapNpc* npc);
    /// The model and the kind, from the stage's row.
    void SetData(int resId, NPCType type);
    using Character::SetData;
    void Rebuild() override;
    void Rebuild2() override;
    void Update(FP deltaTime) override;
    void Release() override;
    void Clear() override;

    int NpcRes() const { return mNpc.resId; }
    void SetNpcRes(int resId) { mNpc.resId = resId; }
    NPCType NpcType() const { return mNpc.type; }
    void SetNpcType(NPCType type) { mNpc.type = type; }
    /// Null after the release.
    const PB_MapNpc* PbMapNpc() const { return mNpc.record; }
    void SetPbMapNpc(const PB_MapNpc* record) { mNpc.record = record; }
    /// Where the map placed it.
    FPVector RebornPosition() const { return mNpc.rebornPosition; }
    void SetRebornPosition(FPVector position) { mNpc.rebornPosition = position; }
    /// The station that it is about to put into or take from, or null.
    Station* Target() const { return mNpc.target; }
    void SetTarget(Station* target) { mNpc.target = target; }

    /// Tells the view what the NPC does.
    void NpcChangeState(NpcState state);
    /// Turns towards an angle.
    void OnPlayerRotation(FP degreeY) { TurnBy(GetRotationDegree(Angle(), degreeY)); }
    /// The angle that faces along a unit vector.
    FP GetDegree(FPVector direction) const { return DegreeOf(direction); }
    /// Lets the body pass through one object, or collide with it again.
    void SetSpecialSensor(int guid, bool isSensor);
    /// Whether the station is within reach.
    bool IsHighLightTarget(Station* target) override;
    /// What an NPC holds looks as it does on a table.
    ContainerType GetVirtualType() const override { return ContainerType::Table; }

    /// This step's walking, and then its announcement.
    virtual void UpdateAxisMove() {}
    virtual void CheckPlayerMove() {}
    /// Starts to put into the station or take from it; false when the NPC cannot.
    virtual bool DealClick(Station* /*target*/) { return false; }
    /// Carries that out.
    virtual void DoDealClick() {}

private:
    /// What Clear resets.
    struct NpcLife
    {
        int resId = 0;
        NPCType type = NPCType::NoNpc;
        const PB_MapNpc* record = nullptr;
        Station* target = nullptr;
        FPVector rebornPosition;
    };

    NpcLife mNpc;
};

} // namespace brigade
