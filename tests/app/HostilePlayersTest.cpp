/*
 * Feeds a running battle 450 server steps full of random commands, passing each as a serialized
 * packet through the network manager and running one app frame after it. The battle starts as a
 * local one and is then switched to server mode. At the end the engine must still be advancing.
 */
#include "battle/engine/EngineBattle.h"
#include "battle/entities/AbstractGuidObject.h"
#include "client/net/NetManager.h"
#include "support/app/AppTest.h"

#include "msg.pb.h"

#include <random>

namespace brigade
{
namespace
{

/// A server relays what other players send, so a frame may hold anything.
using HostilePlayers = AppTest;

TEST_F(HostilePlayers, BreakNeitherTheViewsNorTheScripts)
{
    // The fixed seed makes each run send the same commands, so a failure can be repeated.
    std::mt19937 random(1);
    const auto number = [&]() -> int
    {
        constexpr int Edges[] = {0, -1, 1000, -1000, INT32_MAX, INT32_MIN};
        // About a third of the numbers are edges. The rest are split between 0 to 11 and the
        // hundred values from FirstGuid on, which may hit real objects.
        if (random() % 3 == 0)
            return Edges[random() % std::size(Edges)];
        return random() % 2 ? random() % 12 : AbstractGuidObject::FirstGuid + random() % 100;
    };

    Start().EnterBattle(1001);
    app->ExpectError("No entity found"); // a ping at nothing
    app->ExpectError("Predictable");     // the views were made for a local battle
    EngineBattle& engine = *EngineBattle::Instance();
    engine.SetLockStepMode(LockStepMode::Server);
    const int first = engine.StepCountClient(), last = first + 450;
    for (int step = first; step < last; ++step)
    {
        ProtoPkg::Msg msg;
        msg.mutable_head()->set_cmd(ProtoPkg::CSBody::kBattleFrameNtf);
        auto& frame = *msg.mutable_cs_body()->mutable_battle_frame_ntf();
        frame.set_frame(step);
        for (int count = random() % 6; count > 0; --count)
        {
            auto& seat = *frame.add_battle_frame_data();
            seat.set_seat_index(random() % 5);
            auto& command = *seat.mutable_operate_command()->add_cmds();
            command.set_command_type(random() % 6);
            command.set_sub_command_type(random() % 3);
            command.set_ping_type(number());
            command.set_start_time(random() % 2 ? INT64_MIN : INT64_MAX);
            for (int args = random() % 5; args > 0; --args)
                command.add_args(number());
        }
        const std::string packet = msg.SerializeAsString();
        NetManager::Instance()->OnReceive(ESessionType::Battle, packet, static_cast<int>(packet.size()), 0);
        app->Frame();
    }
    // The engine may trail by up to 29 steps, but a battle that stopped earlier fails.
    EXPECT_GT(engine.StepCountClient(), last - 30);
}

} // namespace
} // namespace brigade
