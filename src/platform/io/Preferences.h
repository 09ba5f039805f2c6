#pragma once

#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <variant>

namespace brigade
{

/// A persistent key-value store of integers, floats and strings.
class Preferences
{
public:
    using Value = std::variant<int, float, std::string>;

    /// Loads the file. A missing one is an empty store; so is a damaged one, which is set aside.
    explicit Preferences(std::string path);

    /// The application's own store, a file in the writable folder.
    static Preferences& OfDevice();

    /// The value as a T (one of the kinds of Value); the fallback when the key is absent or holds another kind.
    template <typename T>
    T Get(std::string_view key, T fallback) const
    {
        const auto found = mValues.find(key);
        const T* value = found == mValues.end() ? nullptr : std::get_if<T>(&found->second);
        return value ? *value : fallback;
    }

    /// Keeps the value, replacing one of any kind.
    void Set(std::string_view key, Value value);

    /// Keeps all values of another store, too.
    void SetAll(const Preferences& others);

    /// Whether the key holds a value of any kind.
    bool Has(std::string_view key) const { return mValues.contains(key); }

    /// Forgets the key.
    void Delete(std::string_view key);

    /// Forgets everything.
    void Clear();

    /// Writes the changes since the last save to the file, and leaves what other processes have written there since.
    /// Answers why that failed; empty when it did not. The next save then tries again.
    std::string Save();

private:
    using Values = std::map<std::string, Value, std::less<>>;

    /// What the file holds; nothing without one. A damaged one is logged and renamed to "<path>.damaged".
    std::optional<Values> Read() const;

    std::string mPath;
    Values mValues;
    std::set<std::string, std::less<>> mChangedKeys; ///< since the last save
    bool mWasCleared = false;                        ///< since the last save
};

} // namespace brigade
