#pragma once

#include "view/stations/MonoPlateTable.h"
#include "view/stations/ParticleEffect.h"

#include <vector>

namespace brigade
{

/// A sink with two piles: the clean plates are its contents, and the dirty ones wait in the water for the penguin.
class MonoAutoSink final : public MonoPlateTable
{
public:
    MonoAutoSink() : MonoPlateTable(ContainerType::Sink) {}

    void MonoRebind(SceneObject& object) override;
    void MonoClear() override;
    void Update() override;
    Transform* GetAttachPoint() override;
    void ResetContentsTransform() override { AdjustCleanContentsOrder(); }

    /// A dirty plate arrives; with `head` it goes to the bottom.
    void PutContent2(MonoMoveable& content, bool head) override;

    /// A plate is washed. It stays where it is until it is put on the clean pile.
    void TakeContent2(MonoMoveable& content) override;

private:
    void AdjustDirtyContentsOrder();

    Handle<Transform> mAttachPoint2; ///< of the dirty pile, though the model names it "AttachPoint"
    ParticleEffect mPuff;
    PooledObject mWashingPenguin;
    PooledObject mWashingPuff;
    std::vector<Handle<MonoMoveable>> mDirtyContents;
};

} // namespace brigade
