#pragma once

#include "battle/entities/AbstractMoveable.h"
#include "battle/map/bodies/PhysicsBoxComponent.h"
#include "battle/stages/items/ItemType.h"

namespace brigade
{

/// The map record that an item is made from: an item's or a mover's. It must outlive the item.
struct ItemRecord
{
    ItemRecord() = default;
    ItemRecord(const PB_MapItem& record) : item(&record) {}
    ItemRecord(const PB_MapMoveDataList& record) : mover(&record) {}

    const PB_MapItem* item = nullptr;
    const PB_MapMoveDataList* mover = nullptr;
};

/// An object of the map that is no station. It has no team, holds nothing, and acts through its body's contacts.
class Item : public AbstractMoveable
{
public:
    using AbstractMoveable::Reset;
    /// Begins a life and builds the body. Only trains get a train record.
    virtual void Reset(ItemRecord record, const PB_MapTrain* train);
    void Rebuild2() override;
    void Release() override;
    void Clear() override;

    /// Null for an item that was made from a mover's record.
    const PB_MapItem* PbMapItem() const { return mRecord.item; }
    /// Null for any other.
    const PB_MapMoveDataList* PbMapMoveDataList() const { return mRecord.mover; }
    /// Does nothing for an item without a body.
    void SetBodyType(physics::BodyType type);

    bool TryMix(AbstractMoveable* /*content*/, int /*handler*/, bool /*valid*/, bool /*self*/) final { return false; }
    bool TryExchange(AbstractMoveable* /*content*/, int /*handler*/, bool /*valid*/) final { return false; }
    bool CanPutTo(AbstractContainer* /*container*/) final { return false; }
    bool TryPutTo(AbstractContainer* /*container*/, int /*handler*/, bool /*valid*/) final { return false; }
    void PutTo(AbstractContainer* /*container*/, int /*handler*/) final {}

protected:
    /// How a kind's body is built from the record.
    struct BodyRecipe
    {
        bool isPlane = false;
        bool walkable = false;
        EnumGroup group = EnumGroup::Kinematic;
        EDecimalToInt rounding = EDecimalToInt::Round;
    };

    PhysicsComponent& CreateBody(const BodyRecipe& recipe);
    /// Makes the view bind the scene node that the record names.
    void Announce(ItemType type, Team team = Team::NoTeam);

private:
    ItemRecord mRecord;
};

} // namespace brigade
