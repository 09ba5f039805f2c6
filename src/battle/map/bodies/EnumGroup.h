#pragma once

namespace brigade
{

/// The collision layers of bodies, one bit each. The world's collision matrix says which of them meet.
enum class EnumGroup : int
{
    Kinematic = 1,
    Dynamic = 2,
    Character = 4,
    Event = 8,
    Missile = 16,
    Ground = 32,
    Trap = 64,
    DeathLayer = 512,
    MoveStation = 1024,
    Max = 2048
};

} // namespace brigade
