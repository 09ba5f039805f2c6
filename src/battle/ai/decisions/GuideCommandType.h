#pragma once

namespace brigade
{

/// What a tutorial can order a computer chef to do.
enum class GuideCommandType : int
{
    MoveToPosition = 0,
    MoveToStationClick = 1,
    ReleaseSkill = 2
};

/// The same orders as tutorial charts name them.
enum class AiInsertCommand : int
{
    PotWarning = 1,
    MoveToPosition = 2,
    MoveToStationClick = 3,
    ReleaseSkill = 4
};

} // namespace brigade
