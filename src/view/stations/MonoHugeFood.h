#pragma once

#include "view/stations/MonoStation.h"
#include "view/stations/ParticleEffect.h"

#include <array>

namespace brigade
{

/// A giant ingredient, which shrinks in steps as chefs carve it.
class MonoHugeFood final : public MonoStation
{
public:
    MonoHugeFood() : MonoStation(ContainerType::HugeFood) {}

    void MonoReset(KitchenUtensilState state) override;
    void MonoClear() override;

    /// Takes a StationHugeFood::HugeFoodState.
    void OnChangeState(int targetState);
    void ShowCutAnimation() { ChangeAnimation("Giant_Shake"); }
    void OnMoving(bool move);

private:
    std::array<Handle<SceneObject>, 3> mSizes; ///< full, half and tiny
    ParticleEffect mPuff;
};

} // namespace brigade
