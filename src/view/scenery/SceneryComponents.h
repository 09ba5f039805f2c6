#pragma once

namespace brigade
{

/// Lets blueprints name the components of scenery/ and art/.
void RegisterSceneryComponents();

} // namespace brigade
