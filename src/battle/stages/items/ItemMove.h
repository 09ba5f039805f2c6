#pragma once

#include "battle/stages/items/Item.h"

namespace brigade
{

/// What a mover drives when that is no station: a platform that carries what lands on it, a sensor box that stations
/// ride, or a bare point at which chefs are reborn.
class ItemMove : public Item
{
public:
    /// A body that touches a platform from further above falls onto it.
    static constexpr FP LandingHeight = FP::EN1;

    using Item::Reset;
    void Reset(ItemRecord record, const PB_MapTrain* train) override;
    void Rebuild() override { Announce(ItemType::Move); }
    void Clear() override;

    /// The guids of the objects that the record names as its surroundings.
    std::span<const int> AroundIds() const { return mAroundIds; }

    /// The body has moved.
    void OnPositionUpdateCallBack(FPVector /*position*/, FP /*angle*/) { AnnouncePlace(); }
    /// The mover moves, or stands.
    virtual void MovingAction() {}
    virtual void StopAction() {}

private:
    void CreateMovingBody(MoveType type);
    void CollectAroundIds();
    void OnContactBegin(int guid);
    void OnContactEnd(int guid);

    std::vector<int> mAroundIds;
};

} // namespace brigade
