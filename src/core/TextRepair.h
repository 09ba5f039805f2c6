#pragma once

#include <string>
#include <string_view>

namespace google::protobuf
{
class Descriptor;
class Message;
} // namespace google::protobuf

namespace brigade
{

/// Parses messages whose strings may be invalid UTF-8. Protocol Buffers rejects a whole message for one such string,
/// such as a nickname that was cut inside a character.
class TextRepair
{
public:
    /// Parses the message as it is; when that fails for its texts alone, parses a repaired copy. False when the message
    /// is malformed beyond its texts.
    static bool Parse(google::protobuf::Message& message, std::string_view bytes);

    /// Replaces each bad byte inside the text fields of an encoded message by a question mark, and tells whether there
    /// was one. Nothing else changes, no length either.
    static bool Repair(std::string& bytes, const google::protobuf::Descriptor& type);
};

} // namespace brigade
