#pragma once

#include "physics/common/PhysicsLayerConfig.h"

#include <optional>

namespace brigade
{

/// Keeps the layer matrix, which is an asset of the game: a text with a line for each layer, such as "4: 1 4 32" for
/// the layer 4 and those that it collides with. Without that asset the kitchen's own matrix holds.
class PhysicsConfig
{
public:
    /// The asset's row in the resource table.
    static constexpr int PhysicsLayerSetting = 10000003;

    /// Loads the matrix on first use.
    static const PhysicsLayerConfig& Config()
    {
        if (!sConfig)
            sConfig = Load();
        return *sConfig;
    }

    /// Forgets the matrix; the next use loads it again.
    static void Clear() { sConfig.reset(); }

private:
    static PhysicsLayerConfig Load();

    static inline std::optional<PhysicsLayerConfig> sConfig;
};

} // namespace brigade
