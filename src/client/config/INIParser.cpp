/*
 * Parses INI text into sections and keys, answers typed reads from them, and merges changes back
 * into the text. Each of the Open methods ends in Initialize, which rebuilds mSections from mText.
 * Writes go to mSections, where reads see them at once, and to mModified, where they wait for
 * Close. Close has PerformFlush work the waiting values into the old text line by line and save
 * the result if there is a file name.
 */
#include "client/config/INIParser.h"

#include "client/config/IniValues.h"
#include "core/TrimSpace.h"
#include "framework/resources/PackagedResources.h"
#include "framework/resources/ResManager.h"
#include "platform/io/Files.h"

#include <fmt/format.h>

#include <stdexcept>
#include <utility>

namespace brigade
{

namespace
{

struct IniLine
{
    enum class Kind
    {
        Comment,
        Header,
        Key
    };

    Kind kind = Kind::Comment;
    std::string_view text; ///< trimmed
    std::string name{};    ///< of the section or the key
    std::string value{};
};

IniLine ClassifyLine(std::string_view line)
{
    // The brackets are tested first, so "[a=b]" is a header. At least one character must stand
    // between them: "[]" is a comment.
    if (line.size() >= 3 && line.front() == '[' && line.back() == ']')
        return {IniLine::Kind::Header, line, std::string(line.substr(1, line.size() - 2))};
    // Splits at the first equals sign: "a = b=c" gives the key "a" and the value "b=c". With
    // nothing before the sign there is no key.
    const size_t equals = line.find('=');
    if (equals == 0 || equals == std::string_view::npos)
        return {IniLine::Kind::Comment, line};
    return {IniLine::Kind::Key, line, std::string(TrimSpace(line.substr(0, equals))),
            std::string(TrimSpace(line.substr(equals + 1)))};
}

std::vector<IniLine> IniLinesOf(std::string_view text)
{
    std::vector<IniLine> lines;
    while (!text.empty())
    {
        const std::string_view line = text.substr(0, text.find_first_of("\r\n"));
        lines.push_back(ClassifyLine(TrimSpace(line)));
        text.remove_prefix(line.size());
        // "\r\n" counts as one break, a lone "\r" or "\n" as one each, and at the end of the text
        // nothing is left to remove.
        text.remove_prefix(text.starts_with("\r\n") ? 2 : !text.empty());
    }
    return lines;
}

std::string ReadIniFile(const std::string& path)
{
    const std::optional<std::string> bytes = Files::Read(path);
    if (!bytes)
        throw std::runtime_error("Cannot read " + path);
    return IniValues::DecodeFile(*bytes);
}

void WriteIniFile(const std::string& path, std::string_view text)
{
    if (!Files::Write(path, text))
        throw std::runtime_error("Cannot write " + path);
}

} // namespace

void INIParser::Open(const std::string& path)
{
    if (!Files::Exists(path))
        WriteIniFile(path, "");
    Initialize(path, ReadIniFile(path));
}

void INIParser::OpenResource(const std::string& name)
{
    const std::optional<std::string> packaged = PackagedText(name);
    error = packaged ? 0 : 1;
    if (!packaged)
        return Initialize({}, {});
    // The file name is set even when the packaged text is used, so Close saves a changed text
    // there, and the next call prefers that copy.
    const std::string path = ResManager::persistentDataPath() + "/" + name;
    Initialize(path, Files::Exists(path) ? ReadIniFile(path) : *packaged);
}

void INIParser::OpenFromString(std::string text)
{
    Initialize({}, std::move(text));
}

void INIParser::Close()
{
    PerformFlush();
    mFileName.clear();
    mText.clear();
}

std::optional<std::string> INIParser::PackagedText(const std::string& name)
{
    const auto text = PackagedResources::Load<TextAsset>(name + ".bytes");
    return text ? std::optional(IniValues::DecodeFile(text->Bytes())) : std::nullopt;
}

void INIParser::Initialize(std::string fileName, std::string text)
{
    mFileName = std::move(fileName);
    mText = std::move(text);
    mSections.clear();
    mModified.clear();
    mIsChanged = false;

    // Null means that keys are skipped: before the first header, and under a repeated one. With
    // "[A]", "x=1", "x=2", "[A]", "y=3" only x=1 remains, as emplace never replaces a value.
    Section* section = nullptr;
    for (const IniLine& line : IniLinesOf(mText))
        if (line.kind == IniLine::Kind::Header)
            section = IsSectionExists(line.name) ? nullptr : &mSections[line.name];
        else if (line.kind == IniLine::Kind::Key && section)
            section->emplace(line.name, line.value);
}

const std::string* INIParser::Find(const std::string& section, const std::string& key) const
{
    const auto values = mSections.find(section);
    if (values == mSections.end())
        return nullptr;
    const auto value = values->second.find(key);
    return value == values->second.end() ? nullptr : &value->second;
}

std::string INIParser::ReadValue(const std::string& section, const std::string& key, const std::string& fallback) const
{
    const std::string* const value = Find(section, key);
    return value ? *value : fallback;
}

// Without this overload a string literal would go to the bool one, since a pointer converts to
// bool in preference to std::string.
std::string INIParser::ReadValue(const std::string& section, const std::string& key, const char* fallback) const
{
    return ReadValue(section, key, std::string(fallback));
}

bool INIParser::ReadValue(const std::string& section, const std::string& key, bool fallback) const
{
    // "2" is true and "0" false, while a word such as "true" is no integer and gives the fallback.
    return IniValues::PlainInt(ReadValue(section, key, "")).value_or(fallback) != 0;
}

int32_t INIParser::ReadValue(const std::string& section, const std::string& key, int32_t fallback) const
{
    const int64_t value = ReadValue(section, key, int64_t{fallback});
    return std::in_range<int32_t>(value) ? static_cast<int32_t>(value) : fallback;
}

int64_t INIParser::ReadValue(const std::string& section, const std::string& key, int64_t fallback) const
{
    return IniValues::Int64(ReadValue(section, key, "")).value_or(fallback);
}

uint64_t INIParser::ReadValue(const std::string& section, const std::string& key, uint64_t fallback) const
{
    return IniValues::UInt64(ReadValue(section, key, "")).value_or(fallback);
}

double INIParser::ReadValue(const std::string& section, const std::string& key, double fallback) const
{
    return IniValues::Double(ReadValue(section, key, "")).value_or(fallback);
}

INIParser::DateTime INIParser::ReadValue(const std::string& section, const std::string& key, DateTime fallback) const
{
    return IniValues::DateTime(ReadValue(section, key, "")).value_or(fallback);
}

INIParser::Bytes INIParser::ReadValue(const std::string& section, const std::string& key, const Bytes& fallback) const
{
    const std::string* const value = Find(section, key);
    return value ? IniValues::Bytes(*value).value_or(fallback) : fallback;
}

void INIParser::WriteValue(const std::string& section, const std::string& key, const std::string& value)
{
    mIsChanged = true;
    mSections[section][key] = value;
    mModified[section][key] = value;
}

void INIParser::WriteValue(const std::string& section, const std::string& key, const char* value)
{
    WriteValue(section, key, std::string(value));
}

void INIParser::WriteValue(const std::string& section, const std::string& key, bool value)
{
    WriteValue(section, key, value ? "1" : "0");
}

void INIParser::WriteValue(const std::string& section, const std::string& key, int32_t value)
{
    WriteValue(section, key, std::to_string(value));
}

void INIParser::WriteValue(const std::string& section, const std::string& key, int64_t value)
{
    WriteValue(section, key, std::to_string(value));
}

void INIParser::WriteValue(const std::string& section, const std::string& key, double value)
{
    // Fifteen significant digits: a third becomes 0.333333333333333, so a value read back can
    // differ slightly.
    WriteValue(section, key, fmt::format("{:.15G}", value));
}

void INIParser::WriteValue(const std::string& section, const std::string& key, DateTime value)
{
    // floor rounds towards the past, so the time of day is not negative even before 1970. The 5th
    // of March 2024, 07:08:09 becomes "03/05/2024 07:08:09".
    const auto day = std::chrono::floor<std::chrono::days>(value);
    const std::chrono::year_month_day date(day);
    const std::chrono::hh_mm_ss time(value - day);
    WriteValue(section, key,
               fmt::format("{:02}/{:02}/{:04} {:02}:{:02}:{:02}", unsigned(date.month()), unsigned(date.day()),
                           int(date.year()), time.hours().count(), time.minutes().count(), time.seconds().count()));
}

void INIParser::WriteValue(const std::string& section, const std::string& key, const Bytes& value)
{
    // Two lower-case hex digits a byte: 1 and 171 give "01ab".
    WriteValue(section, key, fmt::format("{:02x}", fmt::join(value, "")));
}

void INIParser::KeyDelete(const std::string& section, const std::string& key)
{
    if (!IsKeyExists(section, key))
        return;
    mIsChanged = true;
    mSections[section].erase(key);
    // A value still waiting would otherwise be written back by PerformFlush. The old line goes
    // because the key is no longer in mSections.
    if (PendingValues* const pending = mModified.Find(section))
        pending->Remove(key);
}

void INIParser::SectionDelete(const std::string& section)
{
    if (!mSections.erase(section))
        return;
    mIsChanged = true;
    // PerformFlush then leaves out the header and the keys; comment lines of the section stay in
    // the text.
    mModified.Remove(section);
}

void INIParser::PerformFlush()
{
    if (!std::exchange(mIsChanged, false))
        return;

    std::string output;
    const auto writeAll = [&](PendingValues& values)
    {
        for (const auto& [key, value] : values)
            output += key + "=" + value + "\n";
        // Emptied so that a repeated header of the section does not add the values again.
        values.clear();
    };
    PendingValues* pending = nullptr;
    const auto finishSection = [&]
    {
        if (!pending || pending->empty())
            return;
        // New keys join the section's last line, ahead of the blank lines that followed it: adding
        // y=2 to "[A]", "x=1", "", "[B]" puts it right after x=1.
        output.erase(output.find_last_not_of("\r\n") + 1);
        output += '\n';
        writeAll(*pending);
        output += '\n';
    };

    // The old text is kept line by line, so that its comments and its order survive.
    std::optional<std::string> section;
    for (const IniLine& line : IniLinesOf(mText))
    {
        // Holds for comments and for keys before the first header, which mSections does not know.
        bool isKept = true;
        if (line.kind == IniLine::Kind::Header)
        {
            finishSection();
            section = line.name;
            pending = mModified.Find(line.name);
            isKept = IsSectionExists(line.name);
        }
        else if (line.kind == IniLine::Kind::Key && pending && pending->Contains(line.name))
        {
            output += line.name + "=" + (*pending)[line.name] + "\n";
            // What is left in pending at the section's end is new. A second line with the same key
            // is kept as it stands, and Initialize ignores it.
            pending->Remove(line.name);
            continue;
        }
        else if (line.kind == IniLine::Kind::Key && section)
            isKept = IsKeyExists(*section, line.name);
        if (isKept)
            output.append(line.text) += '\n';
    }
    finishSection();

    // What is still pending belongs to sections that the text did not have.
    for (auto& [name, values] : mModified)
        if (!values.empty())
        {
            output += "\n[" + name + "]\n";
            writeAll(values);
        }
    mModified.clear();

    // Replaced only after the loop, whose lines are views into the old text.
    mText = std::move(output);
    if (!mFileName.empty())
        WriteIniFile(mFileName, mText);
}

} // namespace brigade
