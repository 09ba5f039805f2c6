/*
 * Makes an encoded message parseable when invalid UTF-8 in its string fields is what stops it.
 * Parse tries the bytes unchanged and copies them only on failure; Repair then sends a Walk over
 * that copy. The walk reads through mInput and writes through mBytes, both over the same buffer,
 * and Message and SubMessage call each other to descend. Bytes are overwritten, never inserted or
 * removed, so the length prefixes around them stay right.
 */
#include "core/TextRepair.h"

#include <google/protobuf/descriptor.h>
#include <google/protobuf/io/coded_stream.h>
#include <google/protobuf/message.h>
#include <google/protobuf/wire_format_lite.h>

#include <climits>
#include <cstdint>

namespace brigade
{

namespace
{

using google::protobuf::Descriptor;
using google::protobuf::FieldDescriptor;
using google::protobuf::internal::WireFormatLite;

/// The length of the character that begins here; 0 when no valid one does.
size_t CharacterLength(const uint8_t* bytes, size_t left)
{
    const uint8_t first = bytes[0];
    const auto follows = [&](size_t index, uint8_t lowest = 0x80, uint8_t highest = 0xBF)
    { return index < left && bytes[index] >= lowest && bytes[index] <= highest; };

    if (first < 0x80)
        return 1;
    // C0 and C1 could only begin overlong forms of ASCII, so two-byte characters start at C2. A
    // stray continuation byte such as 0xBD matches no branch and gets 0.
    if (first >= 0xC2 && first <= 0xDF)
        return follows(1) ? 2 : 0;

    // The second byte's range excludes overlong encodings, surrogates, and code points beyond U+10FFFF.
    if (first >= 0xE0 && first <= 0xEF)
        return follows(1, first == 0xE0 ? 0xA0 : 0x80, first == 0xED ? 0x9F : 0xBF) && follows(2) ? 3 : 0;
    if (first >= 0xF0 && first <= 0xF4)
        return follows(1, first == 0xF0 ? 0x90 : 0x80, first == 0xF4 ? 0x8F : 0xBF) && follows(2) && follows(3) ? 4 : 0;
    return 0;
}

/// Walks the wire format field by field, guided by the descriptor.
class Walk
{
public:
    explicit Walk(std::string& bytes)
        : mBytes(reinterpret_cast<uint8_t*>(bytes.data())), mInput(mBytes, static_cast<int>(bytes.size()))
    {
    }

    /// Repairs up to the end of the message, or up to where it is malformed and no parser can read on.
    bool Message(const Descriptor& type)
    {
        // ReadTag gives 0 at the end of the input or of the pushed limit, but also on a bad tag;
        // for a submessage, the check while popping the limit tells these apart.
        while (const uint32_t tag = mInput.ReadTag())
        {
            const FieldDescriptor* field = type.FindFieldByNumber(WireFormatLite::GetTagFieldNumber(tag));
            const bool hasLength = WireFormatLite::GetTagWireType(tag) == WireFormatLite::WIRETYPE_LENGTH_DELIMITED;
            bool readable;
            if (hasLength && field && field->type() == FieldDescriptor::TYPE_STRING)
                readable = Text();
            else if (hasLength && field && field->type() == FieldDescriptor::TYPE_MESSAGE)
                readable = SubMessage(*field->message_type());
            else
                readable = WireFormatLite::SkipField(&mInput, tag);
            if (!readable)
                return false;
        }
        return true;
    }

    bool HasRepaired() const { return mHasRepaired; }

private:
    bool SubMessage(const Descriptor& type)
    {
        int length;
        if (!mInput.ReadVarintSizeAsInt(&length))
            return false;
        // The limit makes the nested Message stop at the submessage's last byte. A negative depth
        // means nesting beyond the stream's recursion limit, which ends the walk.
        const auto [limit, depthLeft] = mInput.IncrementRecursionDepthAndPushLimit(length);
        return depthLeft >= 0 && Message(type) && mInput.DecrementRecursionDepthAndPopLimit(limit);
    }

    bool Text()
    {
        int length;
        if (!mInput.ReadVarintSizeAsInt(&length))
            return false;
        // Taken after the length is read and before Skip moves on, so it points at the text's
        // first byte.
        uint8_t* text = mBytes + mInput.CurrentPosition();
        if (!mInput.Skip(length))
            return false;

        for (uint8_t* const end = text + length; text < end;)
        {
            if (const size_t character = CharacterLength(text, static_cast<size_t>(end - text)))
            {
                text += character;
                continue;
            }
            *text++ = '?';
            mHasRepaired = true;
        }
        return true;
    }

    uint8_t* mBytes;
    google::protobuf::io::CodedInputStream mInput;
    bool mHasRepaired = false;
};

} // namespace

bool TextRepair::Parse(google::protobuf::Message& message, std::string_view bytes)
{
    if (bytes.size() > INT_MAX)
        return false;
    const int size = static_cast<int>(bytes.size());
    if (message.ParseFromArray(bytes.data(), size))
        return true;

    std::string copy(bytes);
    // Without a replaced byte the copy equals the input and would fail again, so the second parse
    // is skipped.
    return Repair(copy, *message.GetDescriptor()) && message.ParseFromArray(copy.data(), size);
}

bool TextRepair::Repair(std::string& bytes, const Descriptor& type)
{
    if (bytes.size() > INT_MAX)
        return false;
    Walk walk(bytes);
    walk.Message(type);
    return walk.HasRepaired();
}

} // namespace brigade
