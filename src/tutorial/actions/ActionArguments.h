#pragma once

#include "tutorial/chart/ChartArguments.h"

#include <initializer_list>
#include <optional>
#include <string_view>

namespace brigade
{

class AbstractContainer;

// What several actions read or check. An enumeration's member goes by its exact name, or by its number.

/// Whether there are exactly so many arguments; logs an error when not.
bool CheckArgumentCount(const ChartArguments& args, int expected);

/// Logs an error when the argument is not in its form.
std::optional<bool> CheckedBool(const ChartArguments& args, int index);
std::optional<int> CheckedInt(const ChartArguments& args, int index);

/// Logs that the first argument is neither "Player" nor "Station".
void RefuseHolderKind(const ChartArguments& args);

/// The number of a member of an enumeration whose names count up from `first`.
std::optional<int> TryMember(const ChartArguments& args, int index, std::initializer_list<std::string_view> names,
                             int first = 0);

/// The number of a member of an enumeration of the tables, such as "FireType", by its short name.
std::optional<int> TrySchemaMember(const ChartArguments& args, int index, std::string_view enumeration);

/// The same, but throws a ChartError when there is no such member.
int SchemaMember(const ChartArguments& args, int index, std::string_view enumeration);

/// The utensil on top of the station at the first two arguments, else that station; null without a station.
AbstractContainer* UtensilOrStation(const ChartArguments& args);

} // namespace brigade
