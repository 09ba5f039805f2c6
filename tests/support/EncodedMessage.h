#pragma once

#include <google/protobuf/descriptor.h>
#include <google/protobuf/message.h>
#include <memory>
#include <sstream>
#include <string>

namespace brigade
{

/// An empty message of the schema with that name; null when there is no such schema.
inline std::unique_ptr<google::protobuf::Message> MakeMessage(const std::string& name)
{
    using namespace google::protobuf;
    const auto* const schema = DescriptorPool::generated_pool()->FindMessageTypeByName(name);
    return std::unique_ptr<Message>(schema ? MessageFactory::generated_factory()->GetPrototype(schema)->New()
                                           : nullptr);
}

/// The bytes of a text such as "0A 02 61".
inline std::string Bytes(const std::string& hexadecimal)
{
    std::istringstream words(hexadecimal);
    std::string bytes;
    for (int byte; words >> std::hex >> byte;)
        bytes += static_cast<char>(byte);
    return bytes;
}

/// Such a text of the bytes.
inline std::string Hexadecimal(const std::string& bytes)
{
    std::string text;
    for (const unsigned char byte : bytes)
    {
        constexpr char Digits[] = "0123456789ABCDEF";
        text += {Digits[byte >> 4], Digits[byte & 15], ' '};
    }
    text.resize(text.empty() ? 0 : text.size() - 1);
    return text;
}

} // namespace brigade
