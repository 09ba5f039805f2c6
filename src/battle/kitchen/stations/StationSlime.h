#pragma once

#include "battle/kitchen/Station.h"

namespace RES
{
class Slime;
} // namespace RES

namespace brigade
{

class Grid;

/// A creature that hops about its region with a plate or a food on its back. Robbed of it, it bursts, and another is
/// born somewhere in the region.
class StationSlime final : public Station
{
public:
    StationSlime() : Station(ContainerType::Slime, InteractiveAuthority::All) {}

    using Station::Reset;
    void Reset(const MapRecord& record, int resId) override;
    void Clear() override;
    void Rebuild2() override;
    void Update(FP deltaTime) override;
    Team GetVirtualTeam() const override { return Team::NoTeam; }
    void TakeContent(AbstractMoveable* content, int handler) override;
    void OnDeath(DeathTriggerType deathType) override;

    /// Claims one more of the lattice's free slime cells; false when the region cannot grow.
    bool InitArea();

private:
    void ReadBirthLists();
    void GetSlime();
    bool CheckGrid(Grid* grid);
    void StartDying();
    void Reborn();
    void Rest(FP deltaTime);
    void Hop(FP deltaTime);
    void SetSlimeMoveDir(int range);

    /// From one birth to the next. Times are milliseconds.
    struct Creature
    {
        const RES::Slime* row = nullptr; ///< null when the tables name no slime: the station then lies still
        bool robbed = false;             ///< dies in the next update
        bool bursting = false;           ///< was loaded again, and dies after a delay
        bool dead = false;
        bool hopping = false;
        FP waitToReborn;
        FP restTime;
        FP hopTime;
        FPVector moveDir;
    };

    Creature mSlime;
    std::vector<Grid*> mAreaGrids;
    std::vector<int> mOrderSlime; ///< born once each, before any random one
    std::vector<int> mRandomSlime;
};

} // namespace brigade
