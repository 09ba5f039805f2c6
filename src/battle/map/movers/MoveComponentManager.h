#pragma once

#include "battle/map/movers/MoveComponent.h"
#include "core/OrderedMap.h"
#include "core/Singleton.h"

#include <memory>

namespace brigade
{

class Station;

/// Makes and steps the battle's movers, and tells the path finder and the random events when the kitchen starts and
/// stops moving.
class MoveComponentManager final : public Singleton<MoveComponentManager>
{
public:
    /// Makes each mover of the map with its object and its passengers. The map must live as long as the battle.
    void Init(const PB_MapStations& map);
    void Update(FP deltaTime);
    void Clear() override;

    /// In the order of the map.
    const std::vector<std::unique_ptr<MoveComponent>>& AllMoveComponents() const { return mMovers; }
    const OrderedMap<std::string, MoveComponent*>& AllMoveComponentDict() const { return mByKey; }
    /// The stations that are driven or carried, without station groups.
    std::span<Station* const> AllMoveStation() const { return mStations; }
    /// Whether a station is on its way right now.
    bool CheckFixBezierMove() const;

    /// Takes a body that is being destroyed out of all lists.
    void ForgetBody(const PhysicsComponent& body);

private:
    void AddMover(const PB_MapMoveDataList& record, const PB_MapStations& map);
    AbstractMoveable* CreateDrivenObject(const PB_MapMoveDataList& record, const PB_MapStations& map);
    void CreatePassengers(MoveComponent& mover, AbstractMoveable& driven);

    std::vector<std::unique_ptr<MoveComponent>> mMovers;
    OrderedMap<std::string, MoveComponent*> mByKey;
    std::vector<Station*> mStations;
    bool mIsInMotion = false; ///< from the step in which a mover starts until all have stopped
};

} // namespace brigade
