#pragma once

#include "battle/kitchen/utensils/PlateState.h"
#include "battle/kitchen/utensils/Utensil.h"

namespace brigade
{

/// A plate: it belongs to no team, and is dirty after a meal. The statistics hear when another team's chef takes it.
class UtensilPlate final : public Utensil
{
public:
    UtensilPlate() : Utensil(ContainerType::Plate) {}

    /// Whether the team of its born station has a sink.
    bool NeedWash() const { return mLife.needWash; }
    void SetNeedWash(bool needWash) { mLife.needWash = needWash; }

    PlateState GetPlateState() const { return mLife.state; }

    /// Sets the state and, when it is another one, tells the view.
    void ChangePlateState(PlateState state);

    void SetBornStation(Station* station) override;
    void Clear() override;
    void Rebuild2() override;
    void Release() override;
    void ChangeParent(AbstractContainer* parent) override;

    /// Takes no food while it is dirty or stands on a customer table.
    bool CanPut(AbstractMoveable* content, int handler) override;
    bool CanExchange(AbstractMoveable* content, int handler) override;

private:
    struct Life
    {
        bool needWash = false;
        PlateState state = PlateState::Clean;
        Team ownTeam = Team::NoTeam; ///< of the chef who held it last
    };

    void TrackOwner(AbstractContainer* parent);

    Life mLife;
};

} // namespace brigade
