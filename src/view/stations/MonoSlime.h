#pragma once

#include "view/stations/MonoStation.h"

namespace brigade
{

/// A slime that hops about with food on its back. The view stays on its node of the map, which shows nothing and
/// carries the collider; each life hangs a new body under it.
class MonoSlime final : public MonoStation
{
public:
    MonoSlime() : MonoStation(ContainerType::Slime) {}

    void MonoClear() override;

    /// Begins a life with a model of that resource id.
    void NewSlime(int res);
    void Death() { Wear({}); }
    bool IsDeath() const { return !mBody; }

    /// A chef has taken its food.
    void PlayTake() { ChangeAnimation("Hit"); }
    void Blew() { ChangeAnimation("HitHit"); }
    void Run(bool run);

    /// Shows nothing: the slime goes on as it was until Death.
    void PlayDeath() {}

private:
    void Wear(PooledObject body);

    PooledObject mBody;
};

} // namespace brigade
