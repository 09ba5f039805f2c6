#pragma once

#include "physics/common/PhysicsLayerConfig.h"

#include <functional>
#include <memory>

namespace brigade
{

/// Keeps the layer matrix, which is an asset of the game.
class PhysicsConfig
{
public:
    using Loader = std::function<std::shared_ptr<const PhysicsLayerConfig>()>;

    /// Loads the asset (resource 10000003). Without a loader, or when it gives nothing, the kitchen's own matrix is
    /// taken.
    static inline Loader LoadConfig;

    /// Loads the matrix on first use.
    static const PhysicsLayerConfig& Config()
    {
        if (!sConfig)
            sConfig = LoadConfig ? LoadConfig() : nullptr;
        if (!sConfig)
            sConfig = std::make_shared<PhysicsLayerConfig>(PhysicsLayerConfig::Kitchen());
        return *sConfig;
    }

    /// Forgets the matrix; the next use loads it again.
    static void Clear() { sConfig = nullptr; }

private:
    static inline std::shared_ptr<const PhysicsLayerConfig> sConfig;
};

} // namespace brigade
