#pragma once

#include "view/stations/MonoStation.h"

namespace brigade
{

/// A fire that burns as high as it is fed. The interface shows a gauge for it, in place of a progress bar.
class MonoBonfire final : public MonoStation
{
public:
    MonoBonfire() : MonoStation(ContainerType::Bonfire) {}

    void MonoRebind(SceneObject& object) override;
    void MonoReset(KitchenUtensilState state) override;

    /// The flames of the level take the place of the state's effect. Always true.
    bool ChangeState(KitchenUtensilState state) override;
    void ResetProgress(FP /*progress*/, bool /*red*/) override {}

    /// Shows the flames of a level from 0 to 3.
    void ChangeWorkingState(int level);
    void ResetBonfireProgress(FP progress, bool isUp);

private:
    int mLevel = 0;
};

} // namespace brigade
