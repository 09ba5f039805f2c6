#pragma once

#include "battle/entities/AbstractContainer.h"

namespace RES
{
class PB_KitchenUtensil;
} // namespace RES

namespace brigade
{

class Station;

/// Movable cookware that holds one food. A lost one comes back after a while, near the station it was born on.
class Utensil : public AbstractContainer
{
public:
    /// The table row of its kind, or null.
    const RES::PB_KitchenUtensil* DbUtensil() const { return mLife.row; }

    /// The station it was born on; null when it has none or the station is gone, and then it does not respawn.
    Station* BornStation() const;
    virtual void SetBornStation(Station* station);

    /// Tells a chef at the station below that the food is not done yet; whether it did.
    virtual bool ShowTips(AbstractContainer* other, Station* station);

    void Reset(Team team) override;
    void ResetPropertyData() override;
    void Clear() override;
    void Rebuild() override;
    void Release() override;

    /// Takes one food, and nothing else.
    bool CanPut(AbstractMoveable* content, int handler) override;
    bool CanExchange(AbstractMoveable* content, int handler) override;
    void PutContent(AbstractMoveable* content, int handler, bool top) override;

    /// Goes anywhere: the holder decides.
    bool CanPutTo(AbstractContainer* container) override;
    bool TryPutTo(AbstractContainer* container, int handler, bool valid) override;
    void PutTo(AbstractContainer* container, int handler) override;

protected:
    explicit Utensil(ContainerType type) : AbstractContainer(type) {}

private:
    struct Life
    {
        const RES::PB_KitchenUtensil* row = nullptr;
        int bornStation = 0; ///< its guid
    };

    Life mLife;
};

/// A utensil that is nothing but its kind; each kind has its own pool.
template <ContainerType Kind>
class Cookware final : public Utensil
{
public:
    Cookware() : Utensil(Kind) {}
};

using UtensilPot = Cookware<ContainerType::Pot>;
using UtensilMixingBowl = Cookware<ContainerType::MixingBowl>;
using UtensilRiceCookerInner = Cookware<ContainerType::RiceCookerInner>;
using UtensilPan = Cookware<ContainerType::Pan>;
using UtensilFryingBasket = Cookware<ContainerType::FryingBasket>;

} // namespace brigade
