/*
 * Runs one battle in this process through the engine's singletons. The constructor fills the room,
 * sets the engine's options and starts the battle; commands then go to the lock step manager under
 * the current step, and Run advances the engine. The destructor clears the battle and the room. As
 * all of this state is shared, one battle must be gone before the next is made.
 */
#include "support/battle/LocalBattle.h"

#include "battle/engine/BattleDef.h"
#include "battle/engine/EngineBattle.h"
#include "battle/engine/EvolutionManager.h"
#include "battle/engine/LockStepActionManager.h"
#include "battle/engine/room/GameRoom.h"
#include "battle/entities/MoveableManager.h"
#include "config/DataManager.h"
#include "events/EventBus.h"
#include "support/Existing.h"

#include "PB_MapStationData.pb.h"
#include "battle_mode_info.pb.h"
#include "battleinfo.pb.h"

#include <stdexcept>

namespace brigade
{

namespace
{

void FillRoom(const PB_MapStationData::PB_MapStations& map, const RoomSetup& setup)
{
    GameRoom& room = *GameRoom::Instance();
    // Must come first, because the seats below are counted from the players already in the room.
    room.ClearRoom();
    room.StageId = setup.stage;
    room.Seed = setup.seed;
    room.FramesPerSecond = 30;
    room.HasRandomEvent = setup.randomEvents;
    room.PVEDifficulty = 1;
    room.IsRequired = Stages::IsSchool(setup.stage);
    room.MissionId = room.IsRequired ? 1 : 0;

    // Seats are dealt team by team, and in the map's order within a team: slots of the teams 2, 1,
    // 2 get the seats 1, 0, 2. A slot of any other team gets none.
    for (int team = 1; team <= 4; ++team)
        for (const auto& slot : map.players())
        {
            if (slot.team() != team)
                continue;
            // Humans take a robot's hero and abilities too.
            const int seat = static_cast<int>(room.GetPlayer().size());
            RoomPlayer& member = *room.GetNewRoomPlayer(seat + 1, 1, team);
            // The setup names robots by the digits of their seats: "13" makes robots of seats 1
            // and 3.
            member.IsRobot = setup.robots.find(static_cast<char>('0' + seat)) != std::string::npos;
            if (seat == setup.ownSeat)
                room.SetSelfPlayer(&member);
        }
}

} // namespace

FightMode Stages::ModeOf(int stage)
{
    const auto* const row = DataManager::Instance()->Get<RES::PB_BattleInfo>(stage);
    return row ? static_cast<FightMode>(row->battle_mode()) : FightMode::Invalid;
}

bool Stages::IsSchool(int stage)
{
    // The mere presence of a row decides, so the tables must be loaded before.
    return DataManager::Instance()->Has<RES::BM_School>(stage);
}

LocalBattle::LocalBattle(const PB_MapStationData::PB_MapStations& map, const RoomSetup& setup)
{
    FillRoom(map, setup);
    EngineBattle& engine = *EngineBattle::Instance();
    engine.SetLockStepMode(setup.mode);
    engine.SetAutoBeginBattle(true);
    BattleDef::EventEnable = setup.viewEvents;
    // The last chance to change something before the start; the room and the engine's options are
    // set by now.
    if (setup.beforeInit)
        setup.beforeInit();
    // A failed start does not throw. IsOver is then true from the beginning, and Run does nothing.
    mStarted = engine.InitBattle(map);
}

LocalBattle::~LocalBattle()
{
    EngineBattle::Instance()->ClearBattle();
    GameRoom::Instance()->ClearRoom();
    // Run does this after each step; after the clearing no further step would.
    EventManager.RemoveListenerOnFrameEnd();
    LogicEventManager.RemoveListenerOnFrameEnd();
}

bool LocalBattle::IsOver() const
{
    return !mStarted || EngineBattle::Instance()->GetEnginePeriod() >= EnginePeriod::End;
}

uint64_t LocalBattle::Hash() const
{
    return EvolutionManager::GetCurrentFrameHash();
}

int LocalBattle::Step() const
{
    return EngineBattle::Instance()->StepCountClient();
}

Player& LocalBattle::Chef(int seat) const
{
    Player* const chef = MoveableManager::Instance()->GetPlayerByIndex(seat);
    if (!chef)
        throw std::out_of_range("no chef in seat " + std::to_string(seat));
    return *chef;
}

Station& LocalBattle::StationOf(std::string_view key)
{
    return Existing(MoveableManager::Instance()->GetStationByKey(key), "station " + std::string(key));
}

void LocalBattle::Run(int steps)
{
    EngineBattle& engine = *EngineBattle::Instance();
    for (int i = 0; i < steps && !IsOver(); ++i)
    {
        // Hands the engine one frame's worth of time per turn, whatever the real clock says.
        engine.UpdateBattle(engine.FrameLength());
        EventManager.RemoveListenerOnFrameEnd();
        LogicEventManager.RemoveListenerOnFrameEnd();
    }
}

bool LocalBattle::RunUntil(const std::function<bool()>& condition, int limit)
{
    // The condition is asked before the limit: with a limit of 2 it is asked up to three times
    // around two steps, and with 0 just once. RunToEnd relies on this order to succeed when the
    // battle ends in the last step.
    for (int i = 0; !condition(); ++i)
    {
        if (i == limit || IsOver())
            return false;
        Run();
    }
    return true;
}

bool LocalBattle::RunToEnd(int limit)
{
    return RunUntil([this] { return IsOver(); }, limit);
}

void LocalBattle::Send(int seat, const SingleCommand& command)
{
    LockStepActionManager::Instance()->AddLockStepAction(Step(), seat, command);
}

void LocalBattle::Stick(int seat, FPVector direction)
{
    // Directions travel as whole thousandths, without the height: (0.5, 0, -1) is sent as 500 and
    // -1000.
    Send(seat, {.type = OperateCommandType::Joystick,
                .args = {(direction.X * 1000).AsInt(), (direction.Z * 1000).AsInt(), Step()}});
}

void LocalBattle::Click(int seat, int targetGuid)
{
    Send(seat, {.type = OperateCommandType::Operation, .args = {targetGuid}});
}

} // namespace brigade
