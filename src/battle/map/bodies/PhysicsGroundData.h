#pragma once

#include "battle/map/bodies/PhysicsData.h"

namespace brigade
{

/// Tracks the grounds that a body stands on, lets it fall when it leaves the last, and reports its death far below.
class PhysicsGroundData final : public PhysicsData
{
public:
    /// How far a body must sink below the stage's death height.
    static constexpr FP PlayerHeight = FP::Ratio(75, 100);

    PhysicsGroundData() : PhysicsData(PhysicsDataID::Ground) { mContactGroundIds.reserve(8); }

    /// In the order in which they were found.
    const std::vector<int>& ContactGroundIds() const { return mContactGroundIds; }
    /// False before the first ground is found: such a body does not fall.
    bool IsOnGround() const { return mIsOnGround; }

    void SetPhysicsComp(PhysicsComponent& component) override;
    void OnCollisionEnter(int guid) override { CheckContact(guid); }
    void OnCollisionStay(int guid, FPVector /*position*/, FPVector /*normal*/) override { CheckContact(guid); }
    void OnCollisionExit(int guid) override;
    void OnPositionUpdate() override;
    void UpdateData() override;
    /// The body falls unless it finds a ground in the next step.
    void Clear() override;
    /// The body does not fall before it has found a ground.
    void AwaitGround();
    const std::vector<int>* GetContactGroundIDs() const override { return &mContactGroundIds; }

private:
    void CheckContact(int guid);

    std::vector<int> mContactGroundIds;
    bool mIsOnGround = false;
};

} // namespace brigade
