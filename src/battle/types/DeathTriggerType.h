#pragma once

namespace brigade
{

/// How an object dies.
enum class DeathTriggerType : int
{
    Normal = 0,
    Water = 1,
    Sky = 2,
    Electrocution = 3,
    Fire = 4,
    None = 5,
    Trap = 6,
    Max = 7
};

} // namespace brigade
