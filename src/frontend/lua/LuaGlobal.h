#pragma once

#include "core/Debugger.h"
#include "platform/script/ScriptMachine.h"
#include "platform/script/ScriptSlot.h"

#include <concepts>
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
        mSlot = scripts.Global<ScriptFunction>(mName);
        mHasWarned = false;
    }

    Result operator()(Arguments... arguments) const
    {
        if (!mSlot && !std::exchange(mHasWarned, true))
            Debugger::LogError("The scripts define no function {0}", mName);
        return mSlot(arguments...);
    }

    /// Answers with the fallback when the function fails, and also when there is none, which is then no fault.
    template <std::invocable Fallback>
    Result CallOr(const Fallback& fallback, Arguments... arguments) const
    {
        return mSlot.CallOr(fallback, arguments...);
    }

    explicit operator bool() const { return static_cast<bool>(mSlot); }

private:
    const char* mName;
    ScriptSlot<Result(Arguments...)> mSlot;
    mutable bool mHasWarned = false;
};

} // namespace brigade
