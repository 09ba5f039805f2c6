#pragma once

namespace brigade
{

/// The kinds of NPC.
enum class NPCType : int
{
    NoNpc = 0,
    Mouse = 1,
    Cat = 2
};

} // namespace brigade
