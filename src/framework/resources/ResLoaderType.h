#pragma once

namespace brigade
{

/// How long a bundle stays open after the load that opened it.
enum class ResLoaderType
{
    Temp = 0,         ///< only while the load runs
    Add = 1,          ///< until the next loading scene
    PersistentAB = 2, ///< until the resource manager is cleared, after an update of the bundles
};

} // namespace brigade
