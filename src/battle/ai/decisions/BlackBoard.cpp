/*
 * Stores values by key in one map and counts down a separate list of timers, whose expired values
 * go back in through the plain SetValue.
 */
#include "battle/ai/decisions/BlackBoard.h"

namespace brigade
{

void BlackBoard::SetValue(const std::string& key, Value value)
{
    mDatas[key] = std::move(value);
}

void BlackBoard::SetValue(const std::string& key, Value value, int expiredTime, Value expiredValue)
{
    SetValue(key, std::move(value));
    SetTimer(key, expiredTime, std::move(expiredValue));
}

void BlackBoard::SetTimer(const std::string& key, int expiredTime, Value expiredValue)
{
    mTimers.push_back({expiredTime, key, std::move(expiredValue)});
}

int BlackBoard::GetInt(const std::string& key) const
{
    // std::get_if gives null both for a null pointer and for another kind, so an absent key needs
    // no test of its own.
    const int* const value = std::get_if<int>(GetObject(key));
    return value ? *value : 0;
}

FP BlackBoard::GetFp(const std::string& key) const
{
    const FP* const value = std::get_if<FP>(GetObject(key));
    return value ? *value : FP::Zero;
}

bool BlackBoard::GetBool(const std::string& key, bool& ret) const
{
    const bool* const value = std::get_if<bool>(GetObject(key));
    ret = value && *value;
    return value != nullptr;
}

const std::string* BlackBoard::GetString(const std::string& key) const
{
    return std::get_if<std::string>(GetObject(key));
}

void BlackBoard::Update()
{
    for (BlackBoardTimer& timer : mTimers)
    {
        // A time of 3 writes at the third call; 0 or less writes at the next one. The two-argument
        // SetValue leaves mTimers alone, so the loop's references stay valid.
        if (--timer.timer <= 0)
            SetValue(timer.key, timer.value);
    }
    std::erase_if(mTimers, [](const BlackBoardTimer& timer) { return timer.timer <= 0; });
}

void BlackBoard::Clear()
{
    mDatas.clear();
    mTimers.clear();
}

std::string AiBlackBoardKey::GetTakeSourceFoodKeyStr(int playerId)
{
    return "TKSF_" + std::to_string(playerId);
}

} // namespace brigade
