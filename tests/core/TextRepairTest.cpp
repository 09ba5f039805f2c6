#include "core/TextRepair.h"

#include <google/protobuf/any.pb.h>
#include <google/protobuf/struct.pb.h>
#include <gtest/gtest.h>

namespace brigade
{

using google::protobuf::Any;
using google::protobuf::Struct;

namespace
{

/// One tagged text or message of fewer than 128 bytes.
std::string Field(int number, const std::string& content)
{
    return std::string(1, static_cast<char>(number * 8 + 2)) + static_cast<char>(content.size()) + content;
}

} // namespace

TEST(TextRepair, ReplacesOnlyTheBadBytesOfTexts)
{
    const std::pair<std::string, std::string> cases[] = {
        {"plain", "plain"},
        {"\xE5\xA4\xA7\xE5\xA4", "\xE5\xA4\xA7??"},              // cut inside a character
        {"\xC3\xA9\xC3(\xA9", "\xC3\xA9?(?"},                    // a first byte and a later byte on their own
        {"\xF0\x9F\x8D\x9C\xF0\x9F\x8D", "\xF0\x9F\x8D\x9C???"}, // of four bytes
        {"\xC0\x80\xE0\x9F\xBF\xF0\x8F\xBF\xBF", "?????????"},   // longer forms than needed
        {"\xED\x9F\xBF\xED\xA0\x80\xEE\x80\x80", "\xED\x9F\xBF???\xEE\x80\x80"}, // around the surrogates
        {"\xF4\x8F\xBF\xBF\xF4\x90\x80\x80\xFF", "\xF4\x8F\xBF\xBF?????"},       // around the last character
    };
    for (const auto& [received, repaired] : cases)
    {
        Any message;
        EXPECT_TRUE(TextRepair::Parse(message, Field(1, received) + Field(2, received)));
        EXPECT_EQ(message.type_url(), repaired);
        EXPECT_EQ(message.value(), received) << "bytes are no text";
    }
}

TEST(TextRepair, FindsTextsAtAnyDepthAndPassesUnknownFields)
{
    const std::string broken = "\xE5\xA4";
    const std::string unknown = Field(9, broken) + std::string("\x5B\x0A\x02\xE5\xA4\x5C", 6); // a text and a group
    const std::string value = unknown + Field(3, broken);
    const std::string bytes =
        Field(1, Field(1, broken) + Field(2, Field(5, Field(1, Field(1, "key") + Field(2, value)))));

    Struct message;
    EXPECT_TRUE(TextRepair::Parse(message, bytes));
    const auto& inner = message.fields().at("??").struct_value().fields().at("key");
    EXPECT_EQ(inner.string_value(), "??");
    EXPECT_NE(message.SerializeAsString().find(unknown), std::string::npos) << "no text is known there";
}

TEST(TextRepair, GivesUpOnWhatIsBrokenBeyondItsTexts)
{
    const std::string cases[] = {
        Field(1, "\xE5\xA4") + std::string("\x0A\x05x", 3), // a length beyond the end
        Field(1, "\xE5\xA4") + std::string("\x0A\xFF\xFF\xFF\xFF\x0F", 6),
        Field(1, "\xE5\xA4") + std::string("\x07", 1),     // no such wire type
        Field(1, "\xE5\xA4") + std::string("\x0A\x80", 2), // the length itself is cut
    };
    for (const std::string& bytes : cases)
    {
        Any message;
        EXPECT_FALSE(TextRepair::Parse(message, bytes));
    }
}

} // namespace brigade
