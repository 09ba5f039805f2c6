/*
 * Feeds random, mostly damaged protobuf messages to the battle codec until the time is up. Each
 * round makes a packet, a stored step and a stored match: fields are filled through reflection,
 * the message is serialised, and its bytes are then broken in a few places. Input may be refused,
 * but a packet that was read must be readable again after encoding, and a step must encode to the
 * same bytes twice. A breach aborts the program. One generator runs through all rounds, so
 * repeating a failure means starting again from the printed seed.
 */
#include "protocol/BattleCodec.h"
#include "protocol/Envelope.h"
#include "support/CapturedLog.h"

#include <google/protobuf/stubs/logging.h>
#include <msg.pb.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <random>

namespace brigade
{
namespace
{

using google::protobuf::FieldDescriptor;
using google::protobuf::Message;

// Knows the messages only through their descriptors, so new commands and fields are covered
// without a change here.
class Fuzzer
{
public:
    explicit Fuzzer(uint64_t seed) : mRandom(seed) {}

    /// An envelope with the message of any command.
    std::string Packet()
    {
        ProtoPkg::Msg message;
        const auto* commands = ProtoPkg::CSBody::descriptor();
        const FieldDescriptor* command = commands->field(Below(commands->field_count()));
        // Half the packets use one of these three. The numbers must exist in CSBody: an unknown
        // one gives a null pointer, which is dereferenced below.
        if (Below(2))
            command = commands->FindFieldByNumber(Pick({2, 5018, 9004})); // those that become plain records
        // Header and body name the same command; only the breaking of bytes can make them
        // disagree.
        message.mutable_head()->set_cmd(command->number());
        FillField(*message.mutable_cs_body(), *command, 8);
        return Encode(message);
    }

    /// A record on its own, as files and observer data keep them.
    template <typename Record>
    std::string Stored()
    {
        Record record;
        Fill(record, 8);
        return Encode(record);
    }

private:
    // The limit must be above zero, since it is used as a divisor.
    int Below(int limit) { return static_cast<int>(mRandom() % static_cast<uint64_t>(limit)); }

    template <typename T>
    T Pick(std::initializer_list<T> choices)
    {
        // The whole list is built before one entry is chosen, so a draw written inside it happens
        // on every call.
        return choices.begin()[Below(static_cast<int>(choices.size()))];
    }

    int64_t Number()
    {
        // Below(100) is therefore drawn each time, even if another entry wins. Callers with
        // narrower fields cut the value down: as int32, INT64_MAX becomes -1 and INT64_MIN becomes
        // 0.
        return Pick<int64_t>({0, 1, 2, 3, -1, 30, 1001, 300, INT32_MIN, INT64_MAX, INT64_MIN, Below(100)});
    }

    /// Its bytes, broken in up to four places.
    std::string Encode(const Message& message)
    {
        std::string bytes = message.SerializeAsString();
        // Zero to four breaks, so one message in five stays whole and reaches the code behind the
        // parser.
        for (int i = Below(5); i > 0; i--)
            Break(bytes);
        return bytes;
    }

    void Fill(Message& message, int depth)
    {
        const auto* type = message.GetDescriptor();
        // Depth zero leaves the message empty. The other test keeps a limit of zero from Below.
        if (type->field_count() == 0 || depth == 0)
            return;
        // One to six draws. The same field may come up twice, which overwrites a single value but
        // lengthens a list.
        for (int i = Below(6); i >= 0; i--)
            FillField(message, *type->field(Below(type->field_count())), depth);
    }

    void FillField(Message& message, const FieldDescriptor& field, int depth)
    {
        const auto& fields = *message.GetReflection();
        // Reflection treats a single setter on a repeated field as a fatal error, so each type
        // passes both calls and the field decides.
        const auto set = [&](auto setOne, auto addOne, auto value)
        {
            if (field.is_repeated())
                (fields.*addOne)(&message, &field, value);
            else
                (fields.*setOne)(&message, &field, value);
        };
        using Fields = google::protobuf::Reflection;
        switch (field.cpp_type())
        {
        case FieldDescriptor::CPPTYPE_INT32:
            return set(&Fields::SetInt32, &Fields::AddInt32, static_cast<int32_t>(Number()));
        case FieldDescriptor::CPPTYPE_INT64:
            return set(&Fields::SetInt64, &Fields::AddInt64, Number());
        case FieldDescriptor::CPPTYPE_UINT32:
            return set(&Fields::SetUInt32, &Fields::AddUInt32, static_cast<uint32_t>(Number()));
        case FieldDescriptor::CPPTYPE_UINT64:
            return set(&Fields::SetUInt64, &Fields::AddUInt64, static_cast<uint64_t>(Number()));
        case FieldDescriptor::CPPTYPE_BOOL:
            return set(&Fields::SetBool, &Fields::AddBool, true);
        case FieldDescriptor::CPPTYPE_FLOAT:
            return set(&Fields::SetFloat, &Fields::AddFloat, 0.5f);
        case FieldDescriptor::CPPTYPE_DOUBLE:
            return set(&Fields::SetDouble, &Fields::AddDouble, 0.5);
        case FieldDescriptor::CPPTYPE_ENUM:
            return set(&Fields::SetEnumValue, &Fields::AddEnumValue, Below(4));
        case FieldDescriptor::CPPTYPE_STRING:
            return set(&Fields::SetString, &Fields::AddString,
                       std::string(Pick({"", "cook", "\xE5\xA4\xA7", "\xE5\xA4", "\xF0\x9F\x8D\x9C\xFF"})));
        case FieldDescriptor::CPPTYPE_MESSAGE:
            // The only place where the depth falls. It bounds the recursion even for types that
            // contain themselves.
            Fill(field.is_repeated() ? *fields.AddMessage(&message, &field) : *fields.MutableMessage(&message, &field),
                 depth - 1);
        }
    }

    void Break(std::string& bytes)
    {
        // May equal the size, which insert, erase and resize all accept. The added 1 also keeps
        // the limit above zero when the bytes are empty.
        const size_t place = static_cast<size_t>(Below(static_cast<int>(bytes.size()) + 1));
        const size_t length = static_cast<size_t>(Below(16));
        switch (Below(6))
        {
        case 0: // cut
            bytes.resize(place);
            break;
        case 1: // a length or number beyond all bounds
            bytes.insert(
                place, Pick({"\xFF\xFF\xFF\xFF\x07", "\xFF\xFF\xFF\xFF\x0F", "\xFF\xFF\xFF\xFF\xFF\xFF\xFF\xFF\xFF\x01",
                             "\xFF\xFF\xFF\xFF\xFF\xFF\xFF\xFF\xFF\xFF\xFF", "\x80\x80\x80\x80"}));
            break;
        case 2:
            bytes.erase(place, length);
            break;
        case 3: // a part again, somewhere else
            // The part starts at or before the place and ends early if the bytes do. substr
            // returns a copy, so inserting it into the same string is sound.
            bytes.insert(place, bytes.substr(static_cast<size_t>(Below(static_cast<int>(place) + 1)), length));
            break;
        case 4: // messages within messages
            // Each round puts a tag for field 2 and a length in front of all that is there: 10
            // bytes get length 10, the resulting 12 get length 12. 127 is the largest length that
            // fits in one byte, so beyond it the outer lengths fall short of their contents.
            for (int i = Below(200); i > 0; i--)
                bytes.insert(0, {'\x12', static_cast<char>(std::min<size_t>(bytes.size(), 127))});
            break;
        default:
            // The place may be just past the end, where there is no byte to change.
            if (place < bytes.size())
                bytes[place] = static_cast<char>(Below(256));
        }
    }

    std::mt19937_64 mRandom;
};

// Unlike assert, this also checks in builds that define NDEBUG.
void Expect(bool holds, const char* what)
{
    if (holds)
        return;
    std::fprintf(stderr, "%s\n", what);
    std::abort();
}

/// Does with a packet whatever the client may do. Returns whether it was readable.
bool UsePacket(const std::string& packet)
{
    // Reused from packet to packet, so anything a decode fails to reset is carried into the next
    // one.
    static Envelope envelope;
    static BattleFrame frame;
    if (!envelope.Decode(packet))
        return false;
    // The results are ignored: whatever the packet holds, these calls only have to return.
    BattleCodec::ReadFrame(envelope, 4, 1, frame);
    BattleCodec::ReadHistory(envelope, 4);
    BattleCodec::ReadMatch(envelope);

    std::string bytes;
    envelope.Encode(bytes);
    Expect(envelope.Decode(bytes), "A packet that was readable is not after encoding it again.");
    return true;
}

// The first encoding is compared with the second and not with the input, which may be readable
// without having the form the encoder writes.
void UseStoredFrame(const std::string& stored)
{
    static BattleFrame frame;
    if (!BattleCodec::DecodeFrame(stored, 4, frame))
        return;
    std::string once, twice;
    BattleCodec::EncodeFrame(frame, once);
    // Decodes into the frame just encoded, so the second encoding shows what survived the round
    // trip.
    Expect(BattleCodec::DecodeFrame(once, 4, frame), "A step that was readable is not after encoding it again.");
    BattleCodec::EncodeFrame(frame, twice);
    Expect(once == twice, "A step changes when it is stored again.");
}

} // namespace
} // namespace brigade

int main(int argc, char** argv)
{
    // Seconds to run, then the seed. Zero seconds run no round at all.
    const std::chrono::seconds duration(argc > 1 ? std::atoi(argv[1]) : 60);
    const uint64_t seed = argc > 2 ? std::strtoull(argv[2], nullptr, 10) : 1;
    std::printf("seed %llu\n", static_cast<unsigned long long>(seed));
    std::fflush(stdout);

    // Keeps protobuf from reporting each broken message for as long as it lives.
    const google::protobuf::LogSilencer silence;
    brigade::Fuzzer fuzzer(seed);
    long packets = 0, readable = 0;
    for (const auto end = std::chrono::steady_clock::now() + duration; std::chrono::steady_clock::now() < end;
         packets++)
    {
        // Made anew each round, so no log is held for the whole run.
        const brigade::CapturedLog log;
        readable += brigade::UsePacket(fuzzer.Packet());
        brigade::UseStoredFrame(fuzzer.Stored<ProtoComm::BattleFrameInfo>());
        // Nothing is compared for matches; the decoder only has to cope with the bytes.
        brigade::BattleCodec::DecodeMatch(fuzzer.Stored<ProtoComm::MatchInfo>());
    }
    // The share of readable packets is only reported and does not affect the exit status.
    std::printf("%ld packets, %ld of them readable\n", packets, readable);
}
