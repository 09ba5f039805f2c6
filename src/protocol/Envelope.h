#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>

namespace ProtoPkg
{
class CSBody;
class Msg;
} // namespace ProtoPkg

namespace brigade
{

/// What travels between the client and its servers: a head, and the message of one command as its body.
/// The generated messages cost seconds in every file that includes them, so only this folder and the sessions do;
/// everybody else reads and writes plain records through them.
class Envelope
{
public:
    /// For packets to come; each one reuses the memory of the one before.
    Envelope();

    /// To be sent, with an empty body.
    explicit Envelope(int32_t command);

    ~Envelope();

    /// Reads a packet, all of it. False when it must be dropped: it is malformed, which is logged, or has no head.
    bool Decode(std::string_view packet);

    /// Replaces the bytes by the packet to send.
    void Encode(std::string& packet) const;

    /// Fills a buffer of exactly EncodedSize bytes with it.
    void Encode(std::span<char> packet) const;
    size_t EncodedSize() const;

    /// The command's id, known or not.
    int32_t Command() const;

    /// The result code of the request that this message answers; 0 is success.
    int32_t Result() const;

    /// The sequence number of a request and of its response; 0 for none.
    uint64_t Sequence() const;
    void SetSequence(uint64_t sequence);

    /// The body, for a handler of that command. Null when it carries another message, which is logged: the handler
    /// would read its own as an empty one.
    const ProtoPkg::CSBody* BodyOf(int32_t command) const;

    /// The body of a message to send.
    ProtoPkg::CSBody& Body();

    /// The command's name for the log; its number when nobody knows it.
    static std::string CommandName(int32_t command);

private:
    struct Memory;

    std::unique_ptr<Memory> mMemory;
    ProtoPkg::Msg* mMessage; ///< lives in mMemory
};

} // namespace brigade
