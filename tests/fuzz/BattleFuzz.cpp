// Plays the sample stages with robots, with cooks who run errands at random and with chefs who do whatever a player can
// do. Three battles in four also suffer hostile commands, a damaged map or damaged tables; in the others, what always
// holds is checked after each step. Each is played twice and must end with the same hash.

#include "battle/engine/room/RoomPlayer.h"
#include "battle/entities/MoveableManager.h"
#include "battle/entities/player/Player.h"
#include "config/TableRegistry.h"
#include "support/CapturedLog.h"
#include "support/EncodedMessage.h"
#include "support/battle/BattleRules.h"
#include "support/battle/Cook.h"
#include "support/battle/RandomChef.h"
#include "support/battle/SampleTables.h"
#include "support/battle/ServeLog.h"

#include "PB_MapStationData.pb.h"

#include <chrono>
#include <cstdio>
#include <fmt/core.h>
#include <limits>
#include <random>
#include <stdexcept>
#include <unistd.h>

namespace brigade
{
namespace
{

using google::protobuf::FieldDescriptor;
using google::protobuf::Message;

// One kind of trouble is fixed for each battle. The constructor casts seed % 4 to this type, so
// the order and number of the values matter: seed 5 gives 1, Commands, and seed 8 gives None, the
// only kind whose rules are checked.
enum class Trouble
{
    None,
    Commands,
    Map,
    Tables
};

// What one run leaves to compare. All three values must agree between the two runs of a seed. A
// battle that did not start yields the defaults, so a refusal must repeat too.
struct Outcome
{
    uint64_t hash = 0;
    bool ended = false; ///< by its own rules, neither refused nor given up
    int dishes = 0;

    bool operator==(const Outcome&) const = default;
};

// One battle made from one seed. Every choice here is drawn from mRandom, so the order of the
// draws is part of the result: an added or moved draw gives old seeds a different battle. An
// object is good for one Run, which uses up the generator and may change the tables.
class Fuzzer
{
public:
    // Stage and trouble come from the seed itself and not from the generator, so consecutive seeds
    // pass through them in turn.
    explicit Fuzzer(uint64_t seed)
        : mRandom(seed), mStage(Stages::All[seed % Stages::All.size()]), mTrouble{int(seed % 4)}
    {
    }

    Outcome Run()
    {
        auto map = mTables.MapOf(mStage);
        if (Below(2) == 0)
            RandomChef::LoosenTables(map);
        // One to six damages. The count is drawn whatever the trouble is; the condition then stops
        // the loop at once in the other battles.
        for (int i = 1 + Below(6); mTrouble == Trouble::Map && i > 0; --i)
            Damage(map);
        for (int i = 1 + Below(12); mTrouble == Trouble::Tables && i > 0; --i)
            DamageTable();

        // Members in braces are initialised in the order written, so these draws have a fixed
        // order. The seed of the room is 1 to 1000000, never 0.
        RoomSetup setup{.stage = mStage,
                        .seed = 1 + Below(1000000),
                        .mode = LockStepMode::Replay,
                        .viewEvents = Below(2) == 0,
                        .randomEvents = true};
        // Each seat is a robot three times in four, independently, so a battle may have none or
        // only robots.
        for (const char seat : {'0', '1', '2', '3'})
            if (Below(4) != 0)
                setup.robots += seat;
        // Made before the battle and therefore destroyed after it.
        const ServeLog serves;
        LocalBattle battle(map, setup);
        // A damaged map or table may be refused. This is no failure as long as the second run is
        // refused as well.
        if (!battle.Started())
            return {};

        std::vector<Cook> cooks;
        std::vector<RandomChef> chefs;
        for (int seat = 0; seat < Seats(); ++seat)
        {
            // Robots get neither a cook nor a chef, and no number is drawn for them.
            if (battle.Chef(seat).GetRoomPlayer()->IsRobot)
                continue;
            const auto random = static_cast<unsigned>(mRandom());
            if (Below(2) == 0)
                cooks.emplace_back(battle, seat, random);
            else
                chefs.emplace_back(battle, seat, random);
        }
        BattleRules rules;
        // A battle that is not over after 600 seconds' worth of steps is given up: it still
        // returns its hash, but with ended false.
        for (int step = 0; step < Seconds(600) && !battle.IsOver(); ++step)
        {
            // About one step in six carries a hostile command. One in a hundred of these is sent
            // for an arbitrary seat number, which may be negative or huge; the rest name a real
            // seat.
            if (mTrouble == Trouble::Commands && Below(6) == 0)
                battle.Send(Below(100) == 0 ? Number() : Below(Seats()), HostileCommand(battle.Step()));
            for (RandomChef& chef : chefs)
                chef.Play();
            Cook::Play(battle, cooks, 1);
            // The rules are checked only where nothing was damaged, since trouble may rightly
            // break them. main does not catch the exception, so the program ends and the last seed
            // printed is the one to play again.
            const std::string breach = mTrouble == Trouble::None ? rules.FirstBreach() : "";
            if (!breach.empty())
                throw std::runtime_error(fmt::format("step {}: {}", battle.Step(), breach));
        }
        // Looked for once at the end and with every kind of trouble, as the log has collected
        // messages since this object was made.
        if (mLog.Has(LogLevel::Error, "outside the step"))
            throw std::logic_error("something outside the step changed the battle");
        return {battle.Hash(), battle.IsOver(), serves.Dishes()};
    }

private:
    // Counts the players the manager holds now, so it is of use only once the battle has started.
    // It also serves as a limit for Below, which cannot take zero.
    static int Seats() { return static_cast<int>(MoveableManager::Instance()->GetAllPlayers().size()); }

    // The limit must be above zero, or the remainder divides by zero.
    int Below(int limit) { return static_cast<int>(mRandom() % static_cast<unsigned>(limit)); }

    /// Small numbers, which name something, and those at which arithmetic breaks.
    int Number()
    {
        constexpr int most = std::numeric_limits<int>::max();
        static constexpr std::array Edges{0, 0, 1, -1, 100, 1000, -1000, 10000, 65536, most, -most - 1};
        // Half the results are edges. Of the rest, half lie in 0 to 7 and half in 0 to 119, so low
        // numbers come up often.
        return Below(2) ? Edges[Below(Edges.size())] : Below(Below(2) ? 8 : 120);
    }

    SingleCommand HostileCommand(int step)
    {
        // Drawn before the switch whether it is used or not. It lies within 300 numbers from the
        // first guid, so it has a fair chance of naming an object.
        const int guid = AbstractGuidObject::FirstGuid + Below(300);
        switch (Below(12))
        {
        case 0:
        case 1:
            return {.type = OperateCommandType::Joystick, .args = {Number(), Number(), Number()}};
        // A believable joystick: both values lie between -1000 and 1000 and the step is the
        // current one. The cases above send arbitrary numbers instead.
        case 2:
        case 3:
            return {.type = OperateCommandType::Joystick, .args = {Below(2001) - 1000, Below(2001) - 1000, step}};
        case 4:
            return {.type = OperateCommandType::Skill, .args = {Below(2) ? step : Number()}};
        case 5:
            return {.type = OperateCommandType::Status, .subType = Below(3)};
        case 6:
            return {
                .type = OperateCommandType::Signal, .subType = Below(3), .args = {Below(2) ? guid : Number(), guid}};
        case 7:
            // Seldom a debug command, which ends the battle.
            return {.type = static_cast<OperateCommandType>(Below(300) == 0 ? 6 : 7 + Below(9)), .subType = Below(3)};
        // Covers 8 to 11, so a third of all commands are operations, three in four of them with a
        // guid from the likely range.
        default:
            return {.type = OperateCommandType::Operation, .args = {Below(4) ? guid : Number()}};
        }
    }

    void DamageTable()
    {
        const TableEntry& entry = RegisteredTables()[Below(RegisteredTables().size())];
        const std::string path = fmt::format("Data/@db/{}.bytes", entry.table);
        const auto bytes = mTables.Read(path);
        const auto file = MakeMessage(fmt::format("RES.{}Array", entry.record));
        // A table without a file, or with bytes that do not parse, is left alone, so fewer tables
        // may be damaged than Run asked for.
        if (!bytes || !file->ParseFromString(*bytes))
            return;
        // Only some of the rows belong to this stage.
        for (int i = Below(4); i >= 0; --i)
            Damage(*file);
        mTables.SetFile(path, file->SerializeAsString());
    }

    /// Changes one field somewhere in a message, mostly one that is set.
    void Damage(Message& message)
    {
        // Goes down through nested messages until it clears a field, changes a value or alters a
        // list. MutableMessage creates a part that was not set, so the way down may lead into new,
        // empty messages.
        const auto& reflection = *message.GetReflection();
        const auto& schema = *message.GetDescriptor();
        std::vector<const FieldDescriptor*> fields;
        reflection.ListFields(message, &fields);
        // Without fields there is nothing to change, and Below would get a limit of zero.
        if (schema.field_count() == 0)
            return;
        // One time in five, or when nothing is set, any field of the schema is taken; otherwise
        // one that is set.
        const FieldDescriptor& field = *(fields.empty() || Below(5) == 0 ? schema.field(Below(schema.field_count()))
                                                                         : fields[Below(fields.size())]);

        // Clearing is tried at each level of nesting and takes away a whole list or submessage at
        // once.
        if (Below(25) == 0)
            reflection.ClearField(&message, &field);
        else if (field.cpp_type() != FieldDescriptor::CPPTYPE_MESSAGE)
            DamageValue(message, field);
        else if (field.is_repeated())
            DamageList(message, field);
        else
            Damage(*reflection.MutableMessage(&message, &field));
    }

    /// Drops, doubles or damages one record of a list.
    void DamageList(Message& message, const FieldDescriptor& field)
    {
        const auto& reflection = *message.GetReflection();
        // An empty list first gets one record, so that there is an index to draw.
        if (reflection.FieldSize(message, &field) == 0)
            reflection.AddMessage(&message, &field);
        const int size = reflection.FieldSize(message, &field);
        const int index = Below(size);
        Message& record = *reflection.MutableRepeatedMessage(&message, &field, index);
        switch (Below(8))
        {
        case 0:
            // Only the last record can be removed, so the chosen one changes places with it first.
            // Dropping index 1 of a b c d gives a d c b, then a d c: the order changes as well.
            reflection.SwapElements(&message, &field, index, size - 1);
            reflection.RemoveLast(&message, &field);
            break;
        case 1:
            // Records of a repeated field are allocated one by one, so the reference stays valid
            // while the list grows.
            reflection.AddMessage(&message, &field)->CopyFrom(record);
            break;
        default:
            Damage(record);
        }
    }

    /// Sets a plain field, or appends to a list of them.
    void DamageValue(Message& message, const FieldDescriptor& field)
    {
        using Reflection = google::protobuf::Reflection;
        // Reflection has separate calls for single and repeated fields and fails hard if the wrong
        // one is used, so the choice is made here for every type.
        const auto write = [&](auto set, auto add, auto value)
        { (message.GetReflection()->*(field.is_repeated() ? add : set))(&message, &field, value); };
        // The long numbers are the raw values of FP.
        const int64_t raw = int64_t{Number()} << (Below(3) * 16);
        static constexpr std::array Texts{"", "1", "2", "T1", "K1", "V1", "ferry", "no such key"};
        switch (field.cpp_type())
        {
        case FieldDescriptor::CPPTYPE_INT32:
            return write(&Reflection::SetInt32, &Reflection::AddInt32, Number());
        case FieldDescriptor::CPPTYPE_UINT32:
            return write(&Reflection::SetUInt32, &Reflection::AddUInt32, static_cast<uint32_t>(Number()));
        case FieldDescriptor::CPPTYPE_INT64:
            return write(&Reflection::SetInt64, &Reflection::AddInt64, raw);
        case FieldDescriptor::CPPTYPE_UINT64:
            return write(&Reflection::SetUInt64, &Reflection::AddUInt64, static_cast<uint64_t>(raw));
        case FieldDescriptor::CPPTYPE_FLOAT:
            // The divisor may be 0, which gives an infinity, or NaN for 0 / 0. With 2, odd numbers
            // give halves.
            return write(&Reflection::SetFloat, &Reflection::AddFloat, static_cast<float>(Number()) / Below(3));
        case FieldDescriptor::CPPTYPE_DOUBLE:
            return write(&Reflection::SetDouble, &Reflection::AddDouble, static_cast<double>(Number()) / Below(3));
        case FieldDescriptor::CPPTYPE_BOOL:
            return write(&Reflection::SetBool, &Reflection::AddBool, Below(2) == 0);
        case FieldDescriptor::CPPTYPE_ENUM:
            // Set by number, which need not belong to a value of the enum.
            return write(&Reflection::SetEnumValue, &Reflection::AddEnumValue, Number());
        case FieldDescriptor::CPPTYPE_STRING:
            return write(&Reflection::SetString, &Reflection::AddString, Texts[Below(Texts.size())]);
        // Damage handles messages itself and never sends them here.
        case FieldDescriptor::CPPTYPE_MESSAGE:
            break;
        }
    }

    std::mt19937_64 mRandom;
    int mStage;
    Trouble mTrouble;
    // Declared before the tables, so it exists while they are constructed.
    CapturedLog mLog;
    SampleTables mTables{BRIGADE_SAMPLE_FILES};
};

} // namespace
} // namespace brigade

int main(int argc, char** argv)
{
    using namespace brigade;
    // The arguments are the seconds to run and the first seed. Text that is no number gives 0
    // seconds, which still plays one seed.
    const std::chrono::seconds duration(argc > 1 ? std::atoi(argv[1]) : 60);
    uint64_t seed = argc > 2 ? std::strtoull(argv[2], nullptr, 10) : 1;
    const auto end = std::chrono::steady_clock::now() + duration;
    int battles = 0, served = 0;
    do
    {
        // Printed and flushed before playing, so the seed is known even if the program dies in the
        // battle.
        fmt::print("seed {}\n", seed);
        std::fflush(stdout);
        // Each call replaces the alarm before it, so the 200 seconds cover both runs of one seed.
        alarm(200); // a hang ends the program
        // The first Fuzzer is gone before the second is made, so only what outlives a battle in
        // the process can carry over and make them differ.
        const Outcome outcome = Fuzzer(seed).Run();
        if (Fuzzer(seed).Run() != outcome)
        {
            std::puts("The second run differs.");
            return 1;
        }
        ++battles;
        served += outcome.ended && outcome.dishes > 0;
        ++seed;
    } while (std::chrono::steady_clock::now() < end);
    fmt::print("{} of {} battles reached their end and served dishes\n", served, battles);
    // More than half the battles must have ended and served something: 5 of 9 pass, 4 of 8 do not.
    // Fewer than four battles are too few to judge.
    return 2 * served > battles || battles < 4 ? 0 : 1;
}
