#pragma once

#include "battle/types/Team.h"
#include "platform/scene/Component.h"

#include <set>
#include <vector>

namespace brigade
{

class MonoPlayer;

/// What a scene does to the chefs of a team that is eliminated from a live race. The stage flow starts and ends it.
class BaseLiveRaceUtil : public Component
{
public:
    virtual void Init() = 0;
    virtual void Clear() = 0;

protected:
    /// The first chef of each team that has lost and was not answered before.
    std::vector<MonoPlayer*> TakeEliminatedChefs();

    std::set<Team> _failedTeam;
};

} // namespace brigade
