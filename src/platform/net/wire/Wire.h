#pragma once

#include <concepts>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

/// The packets of docs/wire.md.
namespace brigade::wire
{

constexpr uint8_t Version = 1;

/// The longest body of a packet on the stream.
constexpr size_t MaxStreamBody = 4 << 20;

/// The longest that this side sends: it passes every real network unfragmented.
constexpr size_t MaxDatagram = 1200;

/// The longest that it accepts: others fill an Ethernet frame.
constexpr size_t MaxAcceptedDatagram = 1500;

/// What precedes the body: the length or the connection's id, and the type.
constexpr size_t FrameHeaderSize = 4 + 1;
constexpr size_t DatagramHeaderSize = 8 + 1;

enum class PacketType : uint8_t
{
    Hello = 1,
    Welcome = 2,
    Bye = 3,
    Message = 4,  ///< the body is an envelope
    Segments = 5, ///< the body is KCP segments
    Ping = 6,
    Pong = 7
};

struct Packet
{
    PacketType type;
    std::string_view body;
};

struct Hello
{
    uint32_t magicNumber = 0;
    uint8_t version = Version;
    uint64_t connectionId = 0; ///< 0 asks for a new connection
    uint32_t attempt = 0;      ///< rises with each attempt to resume, so that a late one cannot oust a newer
    uint32_t received = 0;     ///< how many messages the client has had on the stream

    void Fields(auto& visit) { visit(magicNumber, version, connectionId, attempt, received); }
};

struct Welcome
{
    uint64_t connectionId = 0;
    std::string clientIp;
    std::string region;
    std::string provider;

    void Fields(auto& visit) { visit(connectionId, clientIp, region, provider); }
};

struct Bye
{
    uint8_t reason = 0; ///< a FiniReason

    void Fields(auto& visit) { visit(reason); }
};

/// The body of a Ping, which the Pong repeats.
struct Ping
{
    uint32_t stamp = 0;
    uint32_t received = 0;  ///< as in Hello; the server may forget these messages
    uint8_t carriesKcp = 0; ///< the server is to send its segments the way this came

    void Fields(auto& visit) { visit(stamp, received, carriesKcp); }
};

/// Appends fields: integers little-endian, texts behind a length byte.
class Writer
{
public:
    explicit Writer(std::string& bytes) : mBytes(bytes) {}

    void operator()(const auto&... fields) { (Write(fields), ...); }

private:
    void Write(std::unsigned_integral auto value)
    {
        for (size_t i = 0; i < sizeof value; ++i)
            mBytes.push_back(static_cast<char>(value >> 8 * i));
    }

    void Write(std::string_view text)
    {
        text = text.substr(0, UINT8_MAX);
        Write(static_cast<uint8_t>(text.size()));
        mBytes += text;
    }

    std::string& mBytes;
};

/// Reads what Writer wrote, and never beyond the end.
class Reader
{
public:
    explicit Reader(std::string_view bytes) : mRest(bytes) {}

    void operator()(auto&... fields) { (Read(fields), ...); }

    /// The next bytes, or as many as there are.
    std::string_view Take(size_t count)
    {
        mIsCut |= count > mRest.size();
        const std::string_view taken = mRest.substr(0, count);
        mRest.remove_prefix(taken.size());
        return taken;
    }

    std::string_view Rest() const { return mRest; }

    /// Whether more was asked for than there was.
    bool IsCut() const { return mIsCut; }

private:
    template <std::unsigned_integral Integer>
    void Read(Integer& value)
    {
        const std::string_view bytes = Take(sizeof value);
        value = 0;
        for (size_t i = 0; i < bytes.size(); ++i)
            value |= static_cast<Integer>(static_cast<uint8_t>(bytes[i])) << 8 * i;
    }

    void Read(std::string& text)
    {
        uint8_t length;
        Read(length);
        text = Take(length);
    }

    std::string_view mRest;
    bool mIsCut = false;
};

template <class Body>
std::string Encode(Body body)
{
    std::string bytes;
    Writer writer(bytes);
    body.Fields(writer);
    return bytes;
}

/// Nothing for a body that is too short. What follows the fields is left to later versions.
template <class Body>
std::optional<Body> Decode(std::string_view bytes)
{
    Body body;
    Reader reader(bytes);
    body.Fields(reader);
    return reader.IsCut() ? std::nullopt : std::optional(std::move(body));
}

/// Appends the packet as it travels on the stream.
inline void AppendFrame(std::string& bytes, Packet packet)
{
    Writer{bytes}(static_cast<uint32_t>(packet.body.size()), static_cast<uint8_t>(packet.type));
    bytes += packet.body;
}

/// Appends the packet as it travels over UDP.
inline void AppendDatagram(std::string& bytes, uint64_t connectionId, Packet packet)
{
    Writer{bytes}(connectionId, static_cast<uint8_t>(packet.type));
    bytes += packet.body;
}

struct Datagram
{
    uint64_t connectionId;
    Packet packet;
};

/// Nothing for one that is too short or too long.
inline std::optional<Datagram> DecodeDatagram(std::string_view bytes)
{
    if (bytes.size() < DatagramHeaderSize || bytes.size() > MaxAcceptedDatagram)
        return std::nullopt;
    uint64_t connectionId;
    uint8_t type;
    Reader reader(bytes);
    reader(connectionId, type);
    return Datagram{connectionId, {static_cast<PacketType>(type), reader.Rest()}};
}

} // namespace brigade::wire
