#pragma once

#include "sdk/records/Enumerations.h"
#include "sdk/records/SdkValue.h"

#include <stdexcept>
#include <tuple>
#include <type_traits>

namespace brigade
{

/// One row of a record's property table: a JSON key and its field.
template <class Record, class Field>
struct SdkProperty
{
    std::string_view key;
    Field Record::*field;
};

template <class Record, class Field>
SdkProperty(std::string_view, Field Record::*) -> SdkProperty<Record, Field>;

/// A plain struct whose static `Properties()` returns a tuple of SdkProperty, in the order of its JSON.
template <class T>
concept SdkRecord = requires
{
    T::Properties();
};

/// Converts the SDK's records to JSON objects and back, by their property tables.
class XQKVObject
{
public:
    /// The record as an object. Absent properties are skipped; empty ones are written.
    template <SdkRecord Record>
    static SdkMap KeyValues(const Record& record)
    {
        SdkMap map;
        ForEachProperty<Record>(
            [&](const auto& property)
            {
                if (SdkValue value = ToValue(record.*property.field); !value.IsNull())
                    map[std::string(property.key)] = std::move(value);
            });
        return map;
    }

    template <SdkRecord Record>
    static std::string ToJSON(const Record& record)
    {
        return SdkValue(KeyValues(record)).ToJson();
    }

    /// A record filled from an object; a default one for any other value. Unknown keys and nulls are ignored, and what
    /// is no number, boolean or member of an enumeration where one belongs reads as 0 or false, so that an account of a
    /// kind that is newer than this client is no obstacle. Other mismatches throw std::invalid_argument.
    template <SdkRecord Record>
    static Record ModelObject(const SdkValue& object)
    {
        Record record;
        if (const SdkMap* const map = object.As<SdkMap>())
            for (const SdkMap::Entry& entry : *map)
                ForEachProperty<Record>(
                    [&](const auto& property)
                    {
                        if (IsKeyOf(entry.first, property.key) && !entry.second.IsNull())
                            Read(entry.second, record.*property.field);
                    });
        return record;
    }

    /// An enumeration's value from a member's name or any integer. Throws std::invalid_argument for anything else.
    template <class Enum>
    static Enum ConvertObject(const SdkValue& value)
    {
        const std::optional<int> number = ReadEnum(value, MembersOf(Enum{}));
        if (!number)
            throw std::invalid_argument("neither a member of the enumeration nor an integer");
        return static_cast<Enum>(*number);
    }

private:
    template <class Record, class Visitor>
    static void ForEachProperty(const Visitor& visit)
    {
        std::apply([&](const auto&... properties) { (visit(properties), ...); }, Record::Properties());
    }

    template <class T>
    static SdkValue ToValue(const T& value)
    {
        if constexpr (SdkRecord<T>)
            return KeyValues(value);
        else if constexpr (std::is_enum_v<T>)
            return static_cast<int>(value);
        else
            return value;
    }

    template <class T>
    static SdkValue ToValue(const std::optional<T>& value)
    {
        return value ? ToValue(*value) : SdkValue();
    }

    static SdkValue ToValue(const std::vector<uint8_t>& bytes) { return bytes; }

    template <class T>
    static SdkValue ToValue(const std::vector<T>& elements)
    {
        SdkList list;
        list.reserve(elements.size());
        for (const T& element : elements)
            list.push_back(ToValue(element));
        return list;
    }

    template <class T>
    static void Read(const SdkValue& value, T& target)
    {
        if (value.As<SdkList>())
            throw std::invalid_argument("an array where no list belongs");
        if constexpr (SdkRecord<T>)
            target = ModelObject<T>(value);
        else if constexpr (std::is_enum_v<T>)
            target = static_cast<T>(ReadEnum(value, MembersOf(target)).value_or(0));
        else
            ReadPlain(value, target);
    }

    template <class T>
    static void Read(const SdkValue& value, std::optional<T>& target)
    {
        Read(value, target.emplace());
    }

    template <class T>
    static void Read(const SdkValue& value, std::vector<T>& target)
    {
        const SdkList* const list = value.As<SdkList>();
        if (!list)
            return;
        for (const SdkValue& element : *list)
        {
            if (element.IsNull())
                continue;
            // Elements are not converted: each must be of the list's own kind.
            if (!element.As<
                    std::conditional_t<SdkRecord<T>, SdkMap, std::conditional_t<std::is_integral_v<T>, int64_t, T>>>())
                throw std::invalid_argument("a list element of another kind");
            Read(element, target.emplace_back());
        }
    }

    /// The first letter of a key may be a capital. An empty key throws.
    static bool IsKeyOf(std::string_view given, std::string_view key);

    static std::optional<int> ReadEnum(const SdkValue& value, const EnumMembers& members);
    static void ReadPlain(const SdkValue& value, bool& target);
    static void ReadPlain(const SdkValue& value, int& target);
    static void ReadPlain(const SdkValue& value, int64_t& target);
    static void ReadPlain(const SdkValue& value, float& target);
    static void ReadPlain(const SdkValue& value, std::string& target);
};

} // namespace brigade
