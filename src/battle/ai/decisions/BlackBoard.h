#pragma once

#include "core/OrderedMap.h"
#include "fixedpoint/FP.h"

#include <string>
#include <variant>
#include <vector>

namespace brigade
{

class EventObject;

/// The notes that the computer chefs of one team share; a note can fall back to another value after some frames.
class BlackBoard
{
public:
    /// Nothing, or one value of any kind that the board holds.
    using Value = std::variant<std::monostate, bool, int, FP, std::string, EventObject*>;

    /// Stores a value. A running timer of the key goes on.
    void SetValue(const std::string& key, Value value);

    /// Stores a value and sets a timer for it.
    void SetValue(const std::string& key, Value value, int expiredTime, Value expiredValue);

    /// Writes a value under the key after that many frames. Earlier timers of the key go on.
    void SetTimer(const std::string& key, int expiredTime, Value expiredValue);

    /// The value of a key; zero when the key is absent or holds another kind.
    int GetInt(const std::string& key) const;
    FP GetFp(const std::string& key) const;

    /// Whether the key holds a bool; `ret` is that, or false.
    bool GetBool(const std::string& key, bool& ret) const;

    /// The text of a key, or null.
    const std::string* GetString(const std::string& key) const;

    /// Whatever a key holds, or null.
    const Value* GetObject(const std::string& key) const { return mDatas.Find(key); }

    /// Advances the timers by one frame; those that run out together write in the order they were set.
    void Update();

    /// Forgets all values and timers.
    void Clear();

private:
    struct BlackBoardTimer
    {
        int timer; ///< frames left
        std::string key;
        Value value;
    };

    OrderedMap<std::string, Value> mDatas;
    std::vector<BlackBoardTimer> mTimers;
};

/// The keys of the black boards. They are short enough for a string to hold them without the heap.
struct AiBlackBoardKey
{
    /// Holds the element that a chef is on its way to take from a food source, or 0.
    static std::string GetTakeSourceFoodKeyStr(int playerId);
};

} // namespace brigade
