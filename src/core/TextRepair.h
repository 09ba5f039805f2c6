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

/// Reads encoded messages whose texts may be broken. Protocol Buffers refuses a whole message for one text that is not
/// valid UTF-8, such as a nickname that was cut inside a character.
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
