#pragma once

#include "core/OrderedMap.h"

#include <chrono>
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

namespace brigade
{

/// Reads and writes INI texts: "[section]" and "key=value" lines, compared exactly. Any other line is a comment; there
/// is no marker for one. The first section of a name counts, and the first line of a key. Main thread only.
class INIParser
{
public:
    using DateTime = std::chrono::local_seconds;
    using Bytes = std::vector<uint8_t>;

    int error = 0; ///< 1 after opening a packaged text that does not exist

    /// Opens a file, creating an empty one if there is none. Throws std::runtime_error when that fails.
    void Open(const std::string& path);

    /// Opens a packaged text, or its saved copy in the writable folder.
    void OpenResource(const std::string& name);

    void OpenFromString(std::string text);

    /// Saves the changes, then forgets the file and the text; the values stay readable. Throws std::runtime_error when
    /// the file cannot be written.
    void Close();

    /// The text "<name>.bytes" of the package; nothing when there is none.
    static std::optional<std::string> PackagedText(const std::string& name);

    bool IsSectionExists(const std::string& section) const { return mSections.contains(section); }
    bool IsKeyExists(const std::string& section, const std::string& key) const { return Find(section, key); }

    /// The value; the fallback when it is missing or not of that type. A bool is an integer other than 0.
    std::string ReadValue(const std::string& section, const std::string& key, const std::string& fallback) const;
    std::string ReadValue(const std::string& section, const std::string& key, const char* fallback) const;
    bool ReadValue(const std::string& section, const std::string& key, bool fallback) const;
    int32_t ReadValue(const std::string& section, const std::string& key, int32_t fallback) const;
    int64_t ReadValue(const std::string& section, const std::string& key, int64_t fallback) const;
    uint64_t ReadValue(const std::string& section, const std::string& key, uint64_t fallback) const;
    double ReadValue(const std::string& section, const std::string& key, double fallback) const;
    DateTime ReadValue(const std::string& section, const std::string& key, DateTime fallback) const;
    Bytes ReadValue(const std::string& section, const std::string& key, const Bytes& fallback) const;

    /// Sets a value; the text and the file get it with Close.
    void WriteValue(const std::string& section, const std::string& key, const std::string& value);
    void WriteValue(const std::string& section, const std::string& key, const char* value);
    void WriteValue(const std::string& section, const std::string& key, bool value);
    void WriteValue(const std::string& section, const std::string& key, int32_t value);
    void WriteValue(const std::string& section, const std::string& key, int64_t value);
    void WriteValue(const std::string& section, const std::string& key, double value);
    void WriteValue(const std::string& section, const std::string& key, DateTime value);
    void WriteValue(const std::string& section, const std::string& key, const Bytes& value);

    void KeyDelete(const std::string& section, const std::string& key);
    void SectionDelete(const std::string& section);

    /// The text as it was opened.
    const std::string& ToString() const { return mText; }

    /// The file that Close writes; empty for a text from memory.
    const std::string& FileName() const { return mFileName; }

private:
    using Section = std::map<std::string, std::string>;
    using PendingValues = OrderedMap<std::string, std::string>;

    void Initialize(std::string fileName, std::string text);
    const std::string* Find(const std::string& section, const std::string& key) const;
    void PerformFlush();

    std::string mFileName;
    std::string mText;
    std::map<std::string, Section> mSections;
    OrderedMap<std::string, PendingValues> mModified; ///< written, but not yet in the text
    bool mIsChanged = false;
};

} // namespace brigade
