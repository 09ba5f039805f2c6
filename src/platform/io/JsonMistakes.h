#pragma once

#include "platform/io/Json.h"

#include <set>
#include <string>
#include <string_view>
#include <unordered_set>
#include <utility>

namespace brigade
{

/// Names the mistakes of those who write JSON files by hand. Misspelt keys need no list of the right ones: while an
/// object of this class lives, it notes which keys the readers of its thread ask for, and nobody knows the others.
class JsonMistakes
{
public:
    JsonMistakes() : mOuter(sCurrent) { sCurrent = this; }
    ~JsonMistakes() { sCurrent = mOuter; }
    JsonMistakes(const JsonMistakes&) = delete;
    JsonMistakes& operator=(const JsonMistakes&) = delete;

    /// Json::Parse, but throws when the text is refused: why, and in which line.
    static JsonDocument Parse(std::string_view text);

    /// Notes that a reader asked an object for a key, and the member that it found, if any. Json::Find does that; who
    /// goes through the members of such an object has to.
    static void Note(const JsonValue& object, const JsonValue* member);

    /// Reports no key in the value: its reader checks them itself, or gave up before it had asked for all.
    static void Ignore(const JsonValue& value);

    /// Whether Report would still say something of the file. One without a name is none.
    static bool IsNew(const std::string& file) { return !file.empty() && !sReported.contains(file); }

    /// Logs the keys in a file that no reader asked for, once. Where an object was asked for none, they are names.
    void Report(const std::string& file, const JsonValue& content);

    /// The file has changed, and may be reported again.
    static void Forget(const std::string& file) { sReported.erase(file); }

    /// Has In() name the file whose values are being read, while it lives.
    class File
    {
    public:
        explicit File(const std::string& name) : mOuter(std::exchange(sFile, &name)) {}
        ~File() { sFile = mOuter; }
        File(const File&) = delete;
        File& operator=(const File&) = delete;

    private:
        const std::string* mOuter;
    };

    /// " in <file>", for a message about a value; empty when its file has no name.
    static std::string In() { return sFile && !sFile->empty() ? " in " + *sFile : ""; }

private:
    void FindUnknown(const JsonValue& value, std::set<std::string>& keys) const;

    JsonMistakes* mOuter;
    std::unordered_set<const JsonValue*> mAsked;
    std::unordered_set<const JsonValue*> mFound;
    std::unordered_set<const JsonValue*> mIgnored;

    static constinit thread_local JsonMistakes* sCurrent;
    static constinit thread_local const std::string* sFile;
    static std::unordered_set<std::string> sReported;
};

} // namespace brigade
