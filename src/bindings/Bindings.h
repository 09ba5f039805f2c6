#pragma once

namespace brigade
{

class ScriptMachine;

// What scripts can call: one function, in a source file of its own, for each module.

void BindFixedPoint(ScriptMachine& scripts);

} // namespace brigade
