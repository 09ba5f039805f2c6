#pragma once

#include "core/Debugger.h"
#include "platform/script/ScriptMachine.h"
#include "platform/script/ScriptSlot.h"

#include <concepts>
#include <exception>
#include <string>
#include <utility>

namespace brigade
{

template <class Signature>
class LuaGlobal;

/// A global function that the scripts are expected to define. Calling one that they lack is logged once, and answers a
/// default value.
template <class Result, class... Arguments>
class LuaGlobal<Result(Arguments...)>
{
public:
    explicit LuaGlobal(const char* name) : mName(name) {}

    void Fetch(const ScriptMachine& scripts)
    {
        mFunction = scripts.Global<ScriptFunction>(mName);
        mHasWarned = false;
    }

    Result operator()(Arguments... arguments) const
    {
        if (!mFunction && !std::exchange(mHasWarned, true))
            Debugger::LogError("The scripts define no function {0}", mName);
        return CallOr([] { return Result(); }, arguments...);
    }

    /// Answers with the fallback when the function fails, and also when there is none, which is then no fault.
    template <std::invocable Fallback>
    Result CallOr(const Fallback& fallback, Arguments... arguments) const
    {
        try
        {
            if (mFunction)
                return mFunction.Call<Result>(arguments...);
        }
        catch (const std::exception& error)
        {
            Console::Write(LogLevel::Error, std::string(mName) + ": " + error.what());
        }
        return fallback();
    }

    explicit operator bool() const { return static_cast<bool>(mFunction); }

private:
    const char* mName;
    ScriptFunction mFunction;
    mutable bool mHasWarned = false;
};

} // namespace brigade
