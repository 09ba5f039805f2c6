/*
 * Compares the keys that a JSON file holds with those that its readers asked for. While a
 * JsonMistakes lives, Note collects the addresses of the objects asked and the members found;
 * Report then walks the content and logs the keys left over, once per file until Forget. Parse
 * turns a refused text into an exception that tells the line.
 */
#include "platform/io/JsonMistakes.h"

#include "core/Console.h"

#include <rapidjson/error/en.h>

#include <algorithm>
#include <utility>

namespace brigade
{

namespace
{

/// Why Json::Parse refuses the text, and in which line.
std::string Explain(std::string_view text)
{
    rapidjson::MemoryStream bytes(text.data(), text.size());
    rapidjson::EncodedInputStream<rapidjson::UTF8<>, rapidjson::MemoryStream> input(bytes);
    rapidjson::BaseReaderHandler<> nobody;
    // Recursion could exhaust the stack on the very nesting that Json::Parse refuses, so this
    // parse is iterative.
    const rapidjson::ParseResult result = rapidjson::Reader().Parse<rapidjson::kParseIterativeFlag>(input, nobody);
    if (!result.IsError())
        return "it is nested too deeply";

    // A missing comma shows only at what follows it, which often stands on a later line.
    std::string_view before = text.substr(0, result.Offset());
    if (result.Code() == rapidjson::kParseErrorObjectMissCommaOrCurlyBracket ||
        result.Code() == rapidjson::kParseErrorArrayMissCommaOrSquareBracket)
        before = before.substr(0, before.find_last_not_of(" \t\r\n") + 1);
    return "line " + std::to_string(std::ranges::count(before, '\n') + 1) + ": " +
           rapidjson::GetParseError_En(result.Code());
}

} // namespace

constinit thread_local JsonMistakes* JsonMistakes::sCurrent = nullptr;
constinit thread_local const std::string* JsonMistakes::sFile = nullptr;
std::unordered_set<std::string> JsonMistakes::sReported;

JsonDocument JsonMistakes::Parse(std::string_view text)
{
    auto json = Json::Parse(text);
    if (!json)
        throw std::runtime_error(Explain(text));
    return std::move(*json);
}

void JsonMistakes::Note(const JsonValue& object, const JsonValue* member)
{
    if (!sCurrent)
        return;
    // Values are known by their addresses, so the document must not be moved or changed between
    // its reading and Report.
    sCurrent->mAsked.insert(&object);
    if (member)
        sCurrent->mFound.insert(member);
}

void JsonMistakes::Ignore(const JsonValue& value)
{
    if (sCurrent)
        sCurrent->mIgnored.insert(&value);
}

void JsonMistakes::Report(const std::string& file, const JsonValue& content)
{
    if (!IsNew(file))
        return;
    sReported.insert(file);
    // A set, so that a key misspelt in many objects is logged once.
    std::set<std::string> keys;
    FindUnknown(content, keys);
    for (const std::string& key : keys)
        Console::Write(LogLevel::Error, "Nothing reads the key \"" + key + "\" in " + file);
}

void JsonMistakes::FindUnknown(const JsonValue& value, std::set<std::string>& keys) const
{
    if (mIgnored.contains(&value))
        return;
    if (value.IsArray())
        for (const JsonValue& element : value.GetArray())
            FindUnknown(element, keys);
    else if (value.IsObject())
        for (const auto& [key, member] : value.GetObject())
        {
            // An object that was asked for nothing is taken for a list of names, and only the
            // values below them are searched. Below an unknown key the search stops.
            if (mAsked.contains(&value) && !mFound.contains(&member))
                keys.insert(key.Get<std::string>());
            else
                FindUnknown(member, keys);
        }
}

} // namespace brigade
