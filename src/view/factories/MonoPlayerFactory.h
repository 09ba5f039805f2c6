#pragma once

#include "battle/types/Team.h"
#include <memory>

namespace brigade
{

class MonoNpc;
class MonoPlayer;
class Npc;
class RoomPlayer;

/// Makes the views of chefs and NPCs; null, and logged, when there is no model.
struct MonoPlayerFactory
{
    static std::unique_ptr<MonoPlayer> Get(int guid, Team team, const RoomPlayer& roomPlayer);
    /// Hangs the model under the NPC's node of the map; null when that is missing.
    static std::unique_ptr<MonoNpc> Get(const Npc& npc);
};

} // namespace brigade
