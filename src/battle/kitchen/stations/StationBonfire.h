#pragma once

#include "battle/kitchen/stations/StationCooker.h"

#include <array>

namespace brigade
{

/// A fire for pots and pans that burns down. Any food put on it is fuel; the higher it burns, the faster it cooks.
class StationBonfire final : public StationCooker
{
public:
    StationBonfire() : StationCooker(ContainerType::Bonfire) {}

    using Station::Reset;
    void Reset(const MapRecord& record, int resId) override;
    void Clear() override;
    void Rebuild() override;
    void Update(FP deltaTime) override;
    /// Unlike other stations, the fire has the first go at a food, before the pot on it.
    bool TryMix(AbstractMoveable* content, int handler, bool valid, bool self) override;
    bool CanPut(AbstractMoveable* content, int handler) override;
    void PutContent(AbstractMoveable* content, int handler, bool top) override;
    FP GetCookingSpeed(ContainerType utensil) const override;
    using StationCooker::GetCookingSpeed;

    /// From 0, out, to 3.
    int FirePowerLevel() const { return mLife.level; }
    /// Works the level out from the power, and tells the view.
    void RefreshFirePower(bool isUp);

private:
    int LevelOfPower() const;
    /// From 0 to 1; each level fills a third.
    FP Gauge() const;

    struct Life
    {
        std::array<FP, 4> ceilings;     ///< the power at which each level ends
        std::array<FP, 4> coefficients; ///< what each level multiplies the cooking rate by
        FP fuelPerElement;
        FP consumption; ///< per millisecond
        FP power;
        int level = 0;
    };

    Life mLife;
};

} // namespace brigade
