/*
 * Reads and checks the arguments of chart actions. The Checked functions log a bad value and
 * return an empty optional, the Try functions return it silently, and SchemaMember insists on a
 * value through Require. Enumerations are accepted by name or by number.
 */
#include "tutorial/actions/ActionArguments.h"

#include "battle/kitchen/Station.h"
#include "core/Debugger.h"
#include "framework/ui/ShortName.h"
#include "tutorial/TutorialHelper.h"

#include <google/protobuf/descriptor.h>

namespace brigade
{

namespace
{

// Hands the value through unchanged, so that a caller can log and return in one expression.
template <class T>
std::optional<T> LoggedWhenBad(const ChartArguments& args, int index, std::optional<T> value)
{
    if (!value)
        Debugger::LogError("参数错误: {0}", args.Text(index));
    return value;
}

} // namespace

bool CheckArgumentCount(const ChartArguments& args, int expected)
{
    // A wrong count is logged and answered with false; stopping is left to the caller.
    if (args.Count() != expected)
        Debugger::LogError("参数个数是{0}; 应该是{1}.", args.Count(), expected);
    return args.Count() == expected;
}

std::optional<bool> CheckedBool(const ChartArguments& args, int index)
{
    return LoggedWhenBad(args, index, args.TryBool(index));
}

std::optional<int> CheckedInt(const ChartArguments& args, int index)
{
    return LoggedWhenBad(args, index, args.TryInt(index));
}

void RefuseHolderKind(const ChartArguments& args)
{
    Debugger::LogError("类型错误，传入类型是：{0}, 可以是：Player、Station", args.Text(0));
}

// Names are numbered upwards from `first`. With the names A and B and a first of 1, both "B" and
// "2" give 2, while "3" gives nothing. Names must match exactly, apart from the trimming.
std::optional<int> TryMember(const ChartArguments& args, int index, std::initializer_list<std::string_view> names,
                             int first)
{
    int number = first;
    for (const std::string_view name : names)
    {
        if (args.Trimmed(index) == name || args.TryInt(index) == number)
            return number;
        ++number;
    }
    return std::nullopt;
}

std::optional<int> TrySchemaMember(const ChartArguments& args, int index, std::string_view enumeration)
{
    // The enumeration must be in the RES package and linked into the program, since the descriptor
    // found is dereferenced at once.
    const auto& type =
        *google::protobuf::DescriptorPool::generated_pool()->FindEnumTypeByName(fmt::format("RES.{0}", enumeration));
    for (int member = 0; member < type.value_count(); ++member)
    {
        const google::protobuf::EnumValueDescriptor& value = *type.value(member);
        // Compares with the number declared in the schema, not with the position in the list, so
        // enumerations with gaps work too.
        if (args.Trimmed(index) == ShortName(value) || args.TryInt(index) == value.number())
            return value.number();
    }
    return std::nullopt;
}

int SchemaMember(const ChartArguments& args, int index, std::string_view enumeration)
{
    return args.Require(index, TrySchemaMember(args, index, enumeration), fmt::format("a {0}", enumeration));
}

AbstractContainer* UtensilOrStation(const ChartArguments& args)
{
    Station* const station = TutorialHelper::GetStation(args, 0);
    // Only a container on top counts. With anything else there, or nothing, the station itself is
    // the answer, and without a station it is null.
    AbstractContainer* const utensil = station ? As<AbstractContainer>(station->GetTopContent()) : nullptr;
    return utensil ? utensil : station;
}

} // namespace brigade
