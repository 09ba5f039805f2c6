/*
 * Gives the tree of an Npc its clicks on stations, the list of bonfires and the lengths of its
 * pauses. Each call finds the objects anew by guid and keeps nothing between ticks; both pauses
 * share one conversion from the map's times.
 */
#include "battle/ai/decisions/AdamAgent.h"

#include "battle/ai/decisions/AiExtension.h"
#include "battle/engine/room/GameRoom.h"
#include "battle/kitchen/Station.h"
#include "battle/stages/npcs/NpcMarmot.h"

#include "PB_MapStationData.pb.h"

namespace brigade
{

namespace
{

/// The rest when the map names none.
constexpr int DefaultRestFrames = 60;

// The getter to read is passed in as a member pointer. At 30 frames per second, 1500 ms gives 45;
// a time of 0 or a missing map row gives the default, but a missing keeper gives 0.
int RestFrames(int player, int32_t (PB_MapStationData::PB_MapNpc::*restTime)() const)
{
    const Npc* const keeper = AiExtension::Get<Npc>(player);
    if (!keeper)
        return 0;

    const FP milliseconds = keeper->PbMapNpc() ? (keeper->PbMapNpc()->*restTime)() : 0;
    const FP frames = milliseconds / FP(1000) * FP(GameRoom::Instance()->FramesPerSecond);
    return frames == 0 ? DefaultRestFrames : frames.AsInt();
}

} // namespace

TreeStatus AdamAgent::DealClick(int player, int target)
{
    Npc* const keeper = AiExtension::Get<Npc>(player);
    Station* const station = AiExtension::Get<Station>(target);
    return keeper && station ? SuccessIf(keeper->DealClick(station)) : TreeStatus::Invalid;
}

void AdamAgent::GetBornFires(int player, std::vector<int>& retArray)
{
    // Cleared first, so a guid that is no NpcMarmot yields an empty list and not the previous one.
    retArray.clear();
    if (const NpcMarmot* const keeper = AiExtension::Get<NpcMarmot>(player))
    {
        for (const AbstractContainer* bonfire : keeper->TargetBonfires())
            retArray.push_back(bonfire->GetGuid());
    }
}

int AdamAgent::GetPutBonFireIdleTime(int player)
{
    return RestFrames(player, &PB_MapStationData::PB_MapNpc::resttime1);
}

int AdamAgent::GetPutBonFireDelta(int player)
{
    return RestFrames(player, &PB_MapStationData::PB_MapNpc::resttime2);
}

} // namespace brigade
