/*
 * Wraps message bodies in envelopes and sends them to one client; answers repeat the sequence
 * number of their request, while notices carry 0.
 */
#include "support/standin/Peer.h"

#include "msg.pb.h"

namespace brigade
{

void Peer::Notify(const ProtoPkg::CSBody& body, Channel channel) const
{
    Send(body, 0, 0, channel);
}

void Peer::Answer(const ProtoPkg::Msg& request, const ProtoPkg::CSBody& body) const
{
    Send(body, request.head().seq(), 0, Channel::Stream);
}

void Peer::Answer(const ProtoPkg::Msg& request, int result) const
{
    // A response has the number after that of its request.
    ProtoPkg::CSBody body;
    // A request with field number 20 is answered with field 21. Creating that message, though
    // empty, selects it in the body, and Send takes the command number of the envelope from there.
    const auto* const response = body.GetDescriptor()->FindFieldByNumber(request.cs_body().cs_body_case() + 1);
    if (response && response->message_type())
        body.GetReflection()->MutableMessage(&body, response);
    Send(body, request.head().seq(), result, Channel::Stream);
}

void Peer::Send(const ProtoPkg::CSBody& body, uint64_t sequence, int result, Channel channel) const
{
    if (!mWire)
        return;
    ProtoPkg::Msg msg;
    msg.mutable_head()->set_cmd(body.cs_body_case());
    msg.mutable_head()->set_seq(sequence);
    msg.mutable_head()->set_ret(result);
    *msg.mutable_cs_body() = body;
    mWire->Send(mId, channel, msg.SerializeAsString());
}

} // namespace brigade
