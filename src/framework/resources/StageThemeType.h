#pragma once

namespace brigade
{

/// The look of a stage, which names the folder of its materials.
enum class StageThemeType : int
{
    NoTheme,
    Common,
    Japan,
    Dungeons,
    City,
    Desert,
    China,
    Space,
    Giantvege,
    College
};

} // namespace brigade
