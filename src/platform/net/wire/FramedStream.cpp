#include "platform/net/wire/FramedStream.h"

#include <utility>

namespace brigade
{

bool FramedStream::Send(wire::Packet packet)
{
    if (IsCongested())
        return false;
    wire::AppendFrame(mOutput, packet);
    Flush();
    return true;
}

bool FramedStream::SendFramed(std::string_view bytes)
{
    if (IsCongested())
        return false;
    mOutput += bytes;
    Flush();
    return true;
}

bool FramedStream::IsCongested() const
{
    return mOutput.size() > 2 * wire::MaxStreamBody;
}

void FramedStream::Flush()
{
    if (!mOutput.empty())
        mOutput.erase(0, mSocket.Write(mOutput));
}

bool FramedStream::Poll()
{
    Flush();
    mInput.erase(0, std::exchange(mReadPosition, 0));

    // A flood must not hold up the frame.
    constexpr size_t MaxBytesPerPoll = 512 << 10;
    size_t total = 0;
    char buffer[16 << 10];
    while (total < MaxBytesPerPoll && !IsMalformed())
    {
        const size_t count = mSocket.Read(buffer);
        if (count == 0)
            break;
        mInput.append(buffer, count);
        total += count;
    }
    return total > 0;
}

std::optional<wire::Packet> FramedStream::Next()
{
    const auto packet = Peek();
    if (packet)
        mReadPosition += wire::FrameHeaderSize + packet->body.size();
    return packet;
}

std::optional<wire::Packet> FramedStream::Peek() const
{
    uint32_t length;
    uint8_t type;
    wire::Reader reader(Unread());
    reader(length, type);
    const std::string_view body = reader.Take(length);
    if (reader.IsCut() || length > wire::MaxStreamBody)
        return std::nullopt;
    return wire::Packet{static_cast<wire::PacketType>(type), body};
}

bool FramedStream::IsMalformed() const
{
    uint32_t length;
    wire::Reader{Unread()}(length);
    return length > wire::MaxStreamBody;
}

} // namespace brigade
