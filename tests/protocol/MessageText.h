#pragma once

#include <google/protobuf/text_format.h>
#include <gtest/gtest.h>
#include <msg.pb.h>

#include <string>

namespace brigade
{

/// A message written down as text.
template <typename Message>
Message FromText(const std::string& text)
{
    Message message;
    EXPECT_TRUE(google::protobuf::TextFormat::ParseFromString(text, &message)) << text;
    return message;
}

/// The packet of an envelope that is written down as text.
inline std::string Packet(const std::string& text)
{
    return FromText<ProtoPkg::Msg>(text).SerializeAsString();
}

} // namespace brigade
