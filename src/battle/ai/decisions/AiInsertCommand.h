#pragma once

namespace brigade
{

/// What a tutorial's chart can order a computer chef to do.
enum class AiInsertCommand : int
{
    PotWarning = 1,
    MoveToPosition = 2,
    MoveToStationClick = 3,
    ReleaseSkill = 4
};

} // namespace brigade
