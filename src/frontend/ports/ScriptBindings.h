#pragma once

#include "core/Port.h"

namespace brigade
{

class ScriptMachine;

/// What the libraries below add to the Lua state.
class ScriptBindings : public Port<ScriptBindings>
{
public:
    /// Binds the types that scripts call, before the main script runs.
    virtual void BindTypes(ScriptMachine& /*scripts*/) {}

    /// Fetches the script globals that the tutorial and the local network call, after "InitLua".
    virtual void FetchGlobals(ScriptMachine& /*scripts*/) {}

    /// Drops what FetchGlobals took: the state is about to close.
    virtual void DropGlobals() {}
};

} // namespace brigade
