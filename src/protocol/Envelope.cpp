/*
 * Wraps one protobuf message together with the arena it lives in. Decode starts the arena over for
 * each packet, so whatever BodyOf or Body returned before is gone after it. An envelope to send is
 * made with its command, filled through Body and then encoded. Malformed packets and bodies of the
 * wrong command share one count of drops, which thins out their log lines.
 */
#include "protocol/Envelope.h"

#include "core/Debugger.h"
#include "core/TextRepair.h"

#include <msg.pb.h>

#include <bit>
#include <cstddef>

namespace brigade
{

using google::protobuf::Arena;

struct Envelope::Memory
{
    /// Holds a whole frame notice, so that a battle's traffic allocates nothing.
    alignas(std::max_align_t) char firstBlock[4096];
    // Must stay declared after firstBlock, which it uses from construction to destruction. A
    // message that outgrows the block makes the arena allocate more.
    Arena arena{firstBlock, sizeof firstBlock};
    int dropped = 0;

    /// Logs the first, second, fourth ... packet that is dropped: a peer can send thousands in a second.
    void LogDropped(std::string_view what)
    {
        if (std::has_single_bit(static_cast<unsigned>(++dropped)))
            Debugger::LogError("Dropped {0}; {1} so far", what, dropped);
    }
};

Envelope::Envelope()
    : mMemory(std::make_unique<Memory>()), mMessage(Arena::CreateMessage<ProtoPkg::Msg>(&mMemory->arena))
{
}

Envelope::Envelope(int32_t command) : Envelope()
{
    mMessage->mutable_head()->set_cmd(command);
    mMessage->mutable_cs_body();
}

Envelope::~Envelope() = default;

bool Envelope::Decode(std::string_view packet)
{
    // This destroys the previous message but keeps the first block for reuse. mMessage dangles
    // until the next line replaces it.
    mMemory->arena.Reset();
    mMessage = Arena::CreateMessage<ProtoPkg::Msg>(&mMemory->arena);
    if (!TextRepair::Parse(*mMessage, packet))
    {
        mMemory->LogDropped(
            fmt::format("a malformed packet of {0} bytes, command {1}", packet.size(), CommandName(Command())));
        return false;
    }
    return mMessage->has_head();
}

void Envelope::Encode(std::string& packet) const
{
    mMessage->SerializeToString(&packet);
}

void Envelope::Encode(std::span<char> packet) const
{
    mMessage->SerializeToArray(packet.data(), static_cast<int>(packet.size()));
}

size_t Envelope::EncodedSize() const
{
    return mMessage->ByteSizeLong();
}

int32_t Envelope::Command() const
{
    return mMessage->head().cmd();
}

int32_t Envelope::Result() const
{
    return mMessage->head().ret();
}

uint64_t Envelope::Sequence() const
{
    return mMessage->head().seq();
}

void Envelope::SetSequence(uint64_t sequence)
{
    mMessage->mutable_head()->set_seq(sequence);
}

const ProtoPkg::CSBody* Envelope::BodyOf(int32_t command) const
{
    const ProtoPkg::CSBody& body = mMessage->cs_body();
    // A body with nothing set has the case 0, so without the second test command 0 would match an
    // empty message.
    if (body.cs_body_case() == command && command != 0)
        return &body;
    mMemory->LogDropped(fmt::format("a message of command {0}: it carries {1}", CommandName(command),
                                    body.cs_body_case() ? CommandName(body.cs_body_case()) : "nothing"));
    return nullptr;
}

ProtoPkg::CSBody& Envelope::Body()
{
    return *mMessage->mutable_cs_body();
}

std::string Envelope::CommandName(int32_t command)
{
    // The body's field numbers serve as command ids, so the descriptor can supply the name.
    const auto* field = ProtoPkg::CSBody::descriptor()->FindFieldByNumber(command);
    return field ? field->name() : std::to_string(command);
}

} // namespace brigade
