#pragma once

namespace PB_MapStationData
{
class PB_MapNpc;
class PB_MapPlayer;
} // namespace PB_MapStationData

namespace brigade
{

class Character;
class Npc;
class Player;
class RoomPlayer;
enum class NPCType : int;

/// Makes chefs and NPCs, registers and announces them. The records must outlive the battle's objects.
class PlayerFactory
{
public:
    static Player* Get(const PB_MapStationData::PB_MapPlayer* pbMapPlayer, RoomPlayer* roomPlayer);
    /// A marmot, a ninja cat, or a plain NPC for any other type.
    static Npc* GetNpc(const PB_MapStationData::PB_MapNpc* pbMapNpc, NPCType type);
    /// Unregisters a released chef or NPC.
    static void Put(Character* character);
};

} // namespace brigade
