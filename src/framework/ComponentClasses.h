#pragma once

namespace brigade
{

/// Makes the components of the framework known to scenes, models and scripts. Once, before the first scene loads.
void RegisterFrameworkComponents();

} // namespace brigade
