#pragma once

#include <string>

namespace google::protobuf
{
class EnumValueDescriptor;
} // namespace google::protobuf

namespace brigade
{

/// The name by which scripts, charts and stored settings know a value of a schema's enumeration: `FoodBox` for
/// CONTAINER_TYPE_FOOD_BOX.
std::string ShortName(const google::protobuf::EnumValueDescriptor& value);

} // namespace brigade
