#pragma once

namespace brigade
{

/// The phases of a mover.
enum class MoveState : int
{
    Idle,
    BeforeStart,
    Before,
    BeforeEnd,
    MoveStart,
    Moving,
    MoveEnd
};

/// The body of a moving item: a sensor box, a platform that carries what lands on it, or none.
enum class MoveType : int
{
    Station,
    Plane,
    RebornPoint
};

/// What starts a mover: its timetable or a trigger.
enum class MoveConfigType : int
{
    Spline,
    Trigger
};

/// A served order, or a chef who steps on the mover.
enum class TriggerType : int
{
    PayFood,
    Footboard
};

/// The segments of a path.
enum class SplineType : int
{
    Line,
    Bezier
};

/// Whether a move warning comes before or after a run.
enum class MoveSystemStepType : int
{
    Start,
    End
};

/// The state of a triggered mover, which selects its next move; the stage's tables give each its meaning.
enum class StationState : int
{
    S0,
    S1,
    S2,
    S3,
    S4,
    S5,
    S6,
    S7,
    S8,
    S9,
    S10,
    S11,
    S12,
    S13,
    S14,
    S15,
    S16,
    S17,
    S18,
    S19,
    S20
};

} // namespace brigade
