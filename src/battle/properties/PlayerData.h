#pragma once

#include "battle/properties/PropertyData.h"

namespace brigade
{

class Player;

/// Markers that scripts put on a chef.
enum class PlayerDataState : int
{
    Dizzy = 0,
    Magnet = 1
};

/// A chef's property set: the abilities of its room member, and what the formulas derive from them. Its buffs are kept
/// in the order of their animation priority.
class PlayerData : public PropertyData
{
public:
    /// Sets the properties of a chef up.
    void Init(Player& chef);

    void Release() override;

    /// Whether a buff has that effect.
    bool CheckPlayerBuffState(EffectType effect) const { return ExistState(effect); }

    /// Markers; one that was added twice must be removed twice.
    void AddPlayerDataState(PlayerDataState marker) { mMarkers.push_back(marker); }
    void RemovePlayerDataState(PlayerDataState marker);
    bool CheckPlayerDataStates(PlayerDataState marker) const;
    std::span<const PlayerDataState> GetPlayerDataStates() const { return mMarkers; }

private:
    void StepStates(FP deltaTime) override;
    void SortAnimationPriority();
    void AttachFormulas();

    std::vector<PlayerDataState> mMarkers;
    std::shared_ptr<IState> mCurrAnimationState;
};

} // namespace brigade
