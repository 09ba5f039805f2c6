#pragma once

#include "battle/types/ContainerType.h"
#include "battle/types/Team.h"
#include "core/Singleton.h"
#include "fixedpoint/FP.h"

#include <vector>

namespace brigade
{

class Station;

/// Brings lost utensils back, so that a kitchen never runs out of cookware.
class RebornManager : public Singleton<RebornManager>
{
public:
    /// The seconds until a lost utensil returns, and between attempts while there is no room for it.
    static constexpr int RebornInterval = 10;

    /// Starts the wait of a utensil that was born on a station of that team.
    void AddReleaseUtensil(ContainerType type, Team team, Station* station);

    /// Counts the waits down and respawns what is due, in the order of loss.
    void Update(FP deltaTime);

    /// Where a plate returns: to a sink if its team has one, else to its born station; null when that is taken. Sinks
    /// and plate tables stack plates, so they never are.
    static Station* CheckPlateBornStation(Station& home, Team team);

    void Clear() override;

private:
    /// A pending respawn.
    struct RebornUtensil
    {
        ContainerType type;
        Team team;
        int station; ///< the guid of the born station
        FP wait;     ///< seconds
    };

    /// False when it has to be tried again.
    static bool Reborn(RebornUtensil lost);

    std::vector<RebornUtensil> mPending;
};

} // namespace brigade
