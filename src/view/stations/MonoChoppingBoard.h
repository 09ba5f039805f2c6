#pragma once

#include "view/stations/MonoStation.h"
#include "view/stations/ParticleEffect.h"

namespace brigade
{

/// A board, on which a knife lies while it is empty.
class MonoChoppingBoard final : public MonoStation
{
public:
    MonoChoppingBoard() : MonoStation(ContainerType::ChoppingBoard) {}

    void MonoRebind(SceneObject& object) override;
    void MonoReset(KitchenUtensilState state) override;
    void MonoClear() override;
    void PutContent(MonoMoveable& content, int handler, bool top) override;
    void TakeContent(MonoMoveable& content, int handler) override;
    void OnWorkDone() override { mPuff.Play(); }

    /// Shows or hides the board on the counter; for the tutorial.
    void ChangeBoardActive(bool active);

private:
    Handle<SceneObject> mKnifeSceneObject;
    ParticleEffect mPuff;
};

} // namespace brigade
