// A frame notice of four seats into plain records, and one stick command into a packet, beside the bare calls of
// Protocol Buffers. Each may cost 1.2 times as much. Both sides work in an arena with a first block of its own, and
// both reuse the message of the command.

#include "protocol/BattleCodec.h"
#include "protocol/BattleRequest.h"

#include <benchmark/benchmark.h>
#include <msg.pb.h>

namespace brigade
{
namespace
{

using google::protobuf::Arena;

// The input that both parsing benchmarks share, built before the timed loop. Each seat gets one
// joystick command with three arguments, so the notice has four entries and twelve arguments.
std::string FrameNotice()
{
    ProtoPkg::Msg message;
    message.mutable_head()->set_cmd(ProtoPkg::CSBody::kBattleFrameNtf);
    ProtoPkg::BattleFrameNtf& notice = *message.mutable_cs_body()->mutable_battle_frame_ntf();
    notice.set_frame(1200);
    for (int seat = 0; seat < 4; seat++)
    {
        ProtoComm::MultiFightFrameData& entry = *notice.add_battle_frame_data();
        entry.set_seat_index(seat);
        ProtoComm::SingleCommand& command = *entry.mutable_operate_command()->add_cmds();
        command.set_command_type(ProtoComm::OPERATE_COMMAND_TYPE_JOYSTICK);
        for (const int32_t argument : {707, -707, 1203})
            command.add_args(argument);
    }
    return message.SerializeAsString();
}

void ParseFrameNotice(benchmark::State& state)
{
    const std::string packet = FrameNotice();
    alignas(std::max_align_t) char block[4096];
    // The arena takes memory from this block first and turns to the heap only when the block is
    // full.
    Arena arena(block, sizeof block);
    for (auto _ : state)
    {
        // Ends the life of the last round's message and makes the block free again. Without it the
        // arena would grow with every round, and the loop would time heap allocation as well.
        arena.Reset();
        auto* message = Arena::CreateMessage<ProtoPkg::Msg>(&arena);
        benchmark::DoNotOptimize(message->ParseFromArray(packet.data(), static_cast<int>(packet.size())));
    }
}
BENCHMARK(ParseFrameNotice);

void ReadFrameNotice(benchmark::State& state)
{
    const std::string packet = FrameNotice();
    Envelope envelope;
    BattleFrame frame;
    for (auto _ : state)
    {
        envelope.Decode(packet);
        benchmark::DoNotOptimize(BattleCodec::ReadFrame(envelope, 4, 1, frame));
        // The line above keeps only the returned value alive. This makes the compiler assume that
        // frame is read too, so the writes to it cannot be dropped.
        benchmark::ClobberMemory();
    }
}
BENCHMARK(ReadFrameNotice);

void SerializeStickCommand(benchmark::State& state)
{
    alignas(std::max_align_t) char block[4096];
    Arena arena(block, sizeof block);
    auto* message = Arena::CreateMessage<ProtoPkg::Msg>(&arena);
    message->mutable_head()->set_cmd(ProtoPkg::CSBody::kProcBattleReq);
    // Stays valid through the loop, since only the command itself is cleared there, never the
    // message that holds it.
    ProtoComm::SingleCommand& command =
        *message->mutable_cs_body()->mutable_proc_battle_req()->mutable_operate_command()->add_cmds();
    std::string packet;
    for (auto _ : state)
    {
        // Arguments are appended, so without this the packet would carry three in the first round,
        // six in the second and nine in the third.
        command.Clear();
        command.set_command_type(ProtoComm::OPERATE_COMMAND_TYPE_JOYSTICK);
        for (const int32_t argument : {707, -707, 1203})
            command.add_args(argument);
        benchmark::DoNotOptimize(message->SerializeToString(&packet));
    }
}
BENCHMARK(SerializeStickCommand);

void WriteStickCommand(benchmark::State& state)
{
    BattleRequest request;
    SingleCommand command{.type = OperateCommandType::Joystick, .args = {707, -707, 1203}};
    std::string packet;
    for (auto _ : state)
    {
        // The compiler must assume that the command may have changed here, so it cannot work out
        // the packet once and reuse it.
        benchmark::DoNotOptimize(command);
        request.WithCommand(command).Encode(packet);
        benchmark::DoNotOptimize(packet);
    }
}
BENCHMARK(WriteStickCommand);

} // namespace
} // namespace brigade
